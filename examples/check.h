/* Ends the program after an error. Every function of the library returns a status: 0 for success, a negative number for
   an error, or a positive number for a warning. A call that returns a warning has succeeded, so the program continues.
 */
#include <stdio.h>
#include <stdlib.h>

#include "grabix/grabix.h"

static void check(int32_t status, const char* step)
{
    char text[255];
    if (status == 0) return;
    imgShowError(status, text);
    fprintf(stderr, "%s: %s%s (0x%08X)\n", step, status > 0 ? "Warning: " : "", text, (unsigned)status);
    if (status < 0) exit(1);
}
