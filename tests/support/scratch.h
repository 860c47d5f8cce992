// Tests keep off the user's own files and language, however they are started: each process speaks English, and has a
// folder of its own, which holds its parameters and its camera files and goes when it ends.
#pragma once

#include <filesystem>

const std::filesystem::path& scratchFolder();
