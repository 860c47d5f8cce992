/*
 * A single static object creates a new temporary folder at program start, points GRABIX_PARAMETERS
 * into it and clears the language variables. It removes the folder at normal exit. scratchFolder()
 * returns the path.
 */
#include "tests/support/scratch.h"

#include <unistd.h>

#include <cstdlib>
#include <string>

namespace {

struct Scratch {
    std::filesystem::path folder;
    const pid_t owner = getpid();

    Scratch()
    {
        std::string name = std::filesystem::temp_directory_path() / "grabix-test-XXXXXX";
        if (!mkdtemp(name.data())) std::abort();
        folder = name;
        setenv("GRABIX_PARAMETERS", (folder / "parameters").c_str(), 1);
        for (const char* language : {"LC_ALL", "LC_MESSAGES", "LANG"}) unsetenv(language);
    }
    ~Scratch()
    {
        std::error_code ignored;
        // A forked child that exits normally runs this destructor too. Its process id differs from
        // `owner`, so the parent's folder survives.
        if (getpid() == owner) std::filesystem::remove_all(folder, ignored);
    }
} scratch;

} // namespace

const std::filesystem::path& scratchFolder()
{
    return scratch.folder;
}
