/* A minimal run time of the graphical environment, with functions that let a test observe it. */
#ifndef TESTS_GRAPHICAL_HOST_H
#define TESTS_GRAPHICAL_HOST_H

#include "grabix/graphical.h"

#ifdef __cplusplus
extern "C" {
#endif

unsigned hostCountCleanups(void);
void hostAbort(void); /* calls all registered clean-up procedures */

/* Waits until the occurrence has fired `wanted` times or the time is over, and returns how often it has fired. */
unsigned hostAwaitFirings(uint64_t occurrence, unsigned wanted, unsigned milliseconds);

unsigned hostCountHandles(void);
void hostRefuseHandles(int refuse);

#ifdef __cplusplus
}
#endif

#endif
