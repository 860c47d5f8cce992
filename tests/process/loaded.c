/* Loads the library at run time, and drops it while an acquisition runs. It must stay until the process ends, and the
   process must end. */
#include <dlfcn.h>
#include <stdint.h>
#include <stdio.h>

int main(void)
{
    void* library = dlopen(GRABIX, RTLD_NOW);
    if (!library) {
        fprintf(stderr, "%s\n", dlerror());
        return 1;
    }
    int32_t (*open)(const char*, uint32_t*) = (int32_t(*)(const char*, uint32_t*))dlsym(library, "imgInterfaceOpen");
    int32_t (*grab)(uint32_t, uint32_t) = (int32_t(*)(uint32_t, uint32_t))dlsym(library, "imgGrabSetup");
    uint32_t board;
    if (open("boardIndex:0", &board) != 0 || grab(board, 1) != 0) return 1;
    return dlclose(library);
}
