// Tests keep off the user's own files, however they are started: each process has a folder of its own, which holds its
// parameters and its camera files and goes when it ends.
#pragma once

#include <filesystem>

const std::filesystem::path& scratchFolder();
