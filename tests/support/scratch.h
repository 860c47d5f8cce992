// Keeps tests independent of the user's files and language. Each process gets English texts, and a temporary folder for
// its parameters and camera files, which is deleted when the process ends.
#pragma once

#include <filesystem>

const std::filesystem::path& scratchFolder();
