// Tests that several programs can start at the same time with a new home folder. Each of them opens every interface by
// its name, so none may replace the files that another one has just written. No temporary files may remain.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "tests/support/scratch.h"

namespace {

int openAll()
{
    uint32_t boards = 0, id = 0;
    imgGetNumBoards(&boards);
    for (uint32_t index = 0; index < boards; ++index) {
        const int32_t status = imgInterfaceOpen(("img" + std::to_string(index)).c_str(), &id);
        if (status != 0) return std::printf("img%u: 0x%08X\n", index, status);
    }
    return boards == 0;
}

} // namespace

int main(int argc, char** argv)
{
    if (argc > 1) {
        unsetenv("GRABIX_PARAMETERS");
        unsetenv("XDG_CONFIG_HOME");
        setenv("HOME", argv[1], 1);
        return openAll();
    }

    constexpr int programs = 6;
    for (int i = 0; i < programs; ++i)
        if (fork() == 0) _exit(execl(argv[0], argv[0], scratchFolder().c_str(), nullptr));
    bool good = true;
    for (int i = 0, status = 0; i < programs; ++i) good = wait(&status) > 0 && status == 0 && good;

    for (const auto& entry : std::filesystem::directory_iterator(scratchFolder() / ".config/grabix/cameras")) {
        if (entry.path().extension() == ".qif" || entry.path().extension() == ".qcf") continue;
        std::printf("left behind: %s\n", entry.path().c_str());
        good = false;
    }
    return good ? 0 : 1;
}
