// Tests that the library can be loaded without any memory, and works as soon as there is some.
#include <cstdio>
#include <cstdlib>
#include <new>

#include "grabix/grabix.h"

static bool hasMemory = false;

void* operator new(std::size_t size)
{
    if (void* memory = hasMemory ? std::malloc(size) : nullptr) return memory;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    return hasMemory ? std::malloc(size) : nullptr;
}
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

int main()
{
    hasMemory = true;
    uint32_t board;
    void* image = nullptr;
    int32_t status = imgInterfaceOpen("boardIndex:0", &board);
    if (status == 0)
        status = imgSetAttribute2(board, IMG_ATTR_FRAMEWAIT_MSEC, 20'000u); // images can be late on a busy computer
    if (status == 0) status = imgSnap(board, &image);
    if (status != 0) std::fprintf(stderr, "status 0x%08X\n", static_cast<unsigned>(status));
    return status != 0;
}
