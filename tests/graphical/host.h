/* The least run time of the graphical environment, and how a test looks into it. */
#ifndef TESTS_GRAPHICAL_HOST_H
#define TESTS_GRAPHICAL_HOST_H

#include "grabix/graphical.h"

#ifdef __cplusplus
extern "C" {
#endif

unsigned hostCountCleanups(void);
void hostAbort(void); /* calls each clean-up that is registered */

/* How often the occurrence has fired, once that is at least as often as wanted or the time is over. */
unsigned hostAwaitFirings(uint64_t occurrence, unsigned wanted, unsigned milliseconds);

unsigned hostCountHandles(void);
void hostRefuseHandles(int refuse);

#ifdef __cplusplus
}
#endif

#endif
