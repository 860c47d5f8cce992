/* Between the numbers of signals.h and those of the component library Actx, for programs that use both.

   These functions need no board and may be called from any thread. A NULL pointer is GRABIX_ERROR_NULL_POINTER, and
   nothing is written; everything else succeeds.

   Actx numbers its line types as signals.h does from GRABIX_SIGNAL_EXTERNAL to GRABIX_SIGNAL_ISO_OUTPUT. Its sources
   are 0 acquisition done, 1 frame start, 2 frame done, 3 buffer done, 4 acquisition started, 5 at once, 6 an external
   line, 7 a Synlink line and 8 an isolated input line. */
#ifndef GRABIX_SIGNAL_MAPPINGS_H
#define GRABIX_SIGNAL_MAPPINGS_H

#include <stdint.h>

#include "grabix/signals.h"
#include "grabix/status.h"

#ifdef __cplusplus
extern "C" {
#endif

/* An unknown action is GRABIX_TRIGGER_OFF. Some give 5 to 9, which no trigger takes. */
int32_t imgMapActionActxtoGrabix(uint32_t actxAction, uint32_t* action);

/* ---- With GRABIX_LINE_ constants; note that the line comes back first ------------------------------------------ */

/* Every type but the external one is Synlink. A line without a constant is GRABIX_LINE_NONE. */
int32_t imgMapSignalLineActxtoGrabix(uint32_t lineType, uint32_t line, uint32_t* constant);

/* An unknown constant is external line 0. */
int32_t imgMapSignalLineGrabixtoActx(uint32_t constant, uint32_t* line, uint32_t* lineType);

/* Unknown sources, and isolated inputs, are GRABIX_AT_ONCE. */
int32_t imgMapSignalSourceActxtoGrabix(uint32_t source, uint32_t line, uint32_t* constant);

/* The line is written only for a line's constant. An unknown constant is source 16. */
int32_t imgMapSignalSourceGrabixtoActx(uint32_t constant, uint32_t* line, uint32_t* source);

/* ---- With a type and a number ---------------------------------------------------------------------------------- */

/* The same both ways. The type is written only when it is one of the four. */
int32_t imgMapNewSignalLineActxtoGrabix(uint32_t lineType, uint32_t line, uint32_t* mappedType, uint32_t* mappedLine);
int32_t imgMapNewSignalLineGrabixtoActx(uint32_t lineType, uint32_t line, uint32_t* mappedType, uint32_t* mappedLine);

int32_t imgMapNewSignalSourceActxtoGrabix(uint32_t source, uint32_t line, uint32_t* type, uint32_t* signal);

/* A GRABIX_SIGNAL_STATUS goes as in imgMapSignalSourceGrabixtoActx. Types that Actx has no source for are Synlink. */
int32_t imgMapNewSignalSourceGrabixtoActx(uint32_t type, uint32_t signal, uint32_t* source, uint32_t* line);

#ifdef __cplusplus
}
#endif

#endif
