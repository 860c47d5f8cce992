/* Loads the library with dlopen, and calls dlclose during an acquisition. The library must remain loaded until the
   process ends, and the process must end normally. */
#define _GNU_SOURCE
#include <dlfcn.h>
#include <pthread.h>
#include <stdint.h>
#include <stdio.h>
#include <unistd.h>

/* Returns the library's thread-local variables of the calling thread. They must exist from the start of the thread. If
   they were allocated at their first use and memory was short, the process would be aborted. */
static void* findThreadLocals(void* library)
{
    void* variables = NULL;
    dlinfo(library, RTLD_DI_TLS_DATA, &variables);
    return variables;
}

int main(void)
{
    /* The library is loaded by a relative path, and the program then changes its working folder. Nevertheless, the
       library must find the files beside it. */
    void* library = chdir(GRABIX_FOLDER) == 0 ? dlopen("./" GRABIX, RTLD_NOW) : NULL;
    if (!library || chdir("/") != 0) {
        fprintf(stderr, "%s\n", dlerror());
        return 1;
    }
    pthread_t thread;
    void* variables = NULL;
    if (pthread_create(&thread, NULL, findThreadLocals, library) == 0) pthread_join(thread, &variables);
    if (!variables) {
        fprintf(stderr, "A new thread lacks the library's thread-local variables.\n");
        return 1;
    }

    int32_t (*open)(const char*, uint32_t*) = (int32_t(*)(const char*, uint32_t*))dlsym(library, "imgInterfaceOpen");
    int32_t (*grab)(uint32_t, uint32_t) = (int32_t(*)(uint32_t, uint32_t))dlsym(library, "imgGrabSetup");
    uint32_t board;
    if (open("boardIndex:0", &board) != 0 || grab(board, 1) != 0) return 1;
    return dlclose(library);
}
