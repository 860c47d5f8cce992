// Memory for what applications get pointers to. Each piece has pages of its own, so that a use of it after its end
// harms nobody else's data. Some of what was given back stays mapped, for new pages cost more time than an image takes.
#pragma once

#include "platform/types.h"

void* takePages(u64 size); // all zeros; throws std::bad_alloc
void givePagesBack(void* pages) noexcept;
void unmapPages(void* pages) noexcept; // at once

// Whether the address lies in pages that were given back and are still mapped.
bool areUnusedPages(u64 address);
