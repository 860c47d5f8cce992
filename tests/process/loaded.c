/* Loads the library at run time, and drops it while an acquisition runs. It must stay until the process ends, and the
   process must end. */
#define _GNU_SOURCE
#include <dlfcn.h>
#include <pthread.h>
#include <stdint.h>
#include <stdio.h>
#include <unistd.h>

/* A thread must have them from its start: when their allocation fails at their first use, the process is aborted. */
static void* findThreadLocals(void* library)
{
    void* variables = NULL;
    dlinfo(library, RTLD_DI_TLS_DATA, &variables);
    return variables;
}

int main(void)
{
    /* By a relative path; and the program has left before the library looks for what stands beside it. */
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
