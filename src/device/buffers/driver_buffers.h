// Image buffers that the library allocates for applications, each remembered with the unit that it was made for.
#pragma once

#include <memory>

#include "platform/types.h"
#include "runtime/status.h"

// The unit that a buffer is for, and what its board asks of the memory.
struct BufferOwner {
    u32 interfaceId = 0; // 0: none
    bool below4GB = false;
    bool contiguous = false;
};

// What becomes of the buffers of a unit that is closed, or of a list that is disposed of.
enum class ImageBuffers { keep, free };

// Its address, or 0 on failure.
u64 allocateBuffer(u32 size, const BufferOwner& owner, Status& status);

// False for an address that isn't such a buffer. A unit that kept it for its snaps or grabs forgets it.
bool disposeBuffer(u64 address);

// All that were made for the unit with that interface id.
void freeInterfaceBuffers(u32 interfaceId);

// The address itself. If it is such a buffer's, the memory stays as long as the result lives, whoever frees the buffer.
std::shared_ptr<void> holdBuffer(u64 address);

// Somebody names the buffer from now on, and is told when it is disposed of.
using ForgetBuffer = void (*)(u32 ownerId, u64 address);
void watchBuffer(u64 address, ForgetBuffer forget);
