// Tests keep off the user's own parameters, however they are started.
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace {

struct ScratchParameters {
    const std::string file = std::filesystem::temp_directory_path() / ("grabix-" + std::to_string(getpid()));
    ScratchParameters() { setenv("GRABIX_PARAMETERS", file.c_str(), 1); }
    ~ScratchParameters()
    {
        std::error_code ignored;
        std::filesystem::remove(file, ignored);
    }
} parameters;

} // namespace
