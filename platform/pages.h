// Allocates memory that applications get pointers to, such as image buffers. Each allocation has its own pages. So an
// application that still uses freed memory usually damages nothing except other allocations of this kind. Some freed
// pages stay mapped and are used again, because getting new pages from the system can take longer than acquiring an
// image.
#pragma once

#include "platform/types.h"

void* allocatePages(u64 size); // returns zeroed memory; throws std::bad_alloc
void freePages(void* pages) noexcept;
void unmapPages(void* pages) noexcept; // frees pages, and returns them to the system immediately

// Returns whether the address lies in pages that were freed and are still mapped.
bool areFreedPages(u64 address);
