// Whole files as one text.
#pragma once

#include <optional>
#include <string>

std::optional<std::string> readFile(const std::string& path); // none when it can't be read to its end
