// Image objects: pixels in rows, with a type and a lock.
#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <new>
#include <set>

#include "grabix/status.h"
#include "imageservices/services.h"

namespace {

// The images that exist, so that any pointer can be asked about.
struct LiveImages {
    std::mutex mutex;
    std::set<const void*> images;
};

LiveImages& liveImages()
{
    static LiveImages& live = *new LiveImages;
    return live;
}

struct Image : OptraImage {
    std::mutex lock;
};

u32 pixelSize(u32 type)
{
    switch (type) {
    case unsigned8Bit: return 1;
    case signed16Bit:
    case unsigned16Bit: return 2;
    case color64Bit: return 8;
    default: return 4;
    }
}

constexpr u32 rowAlignment = 64;

} // namespace

SERVICE OptraImage* CreateImage()
{
    Image* image = new (std::nothrow) Image();
    if (!image) return nullptr;
    LiveImages& live = liveImages();
    const std::lock_guard lock(live.mutex);
    live.images.insert(image);
    return image;
}

SERVICE void DisposeImage(OptraImage* image)
{
    LiveImages& live = liveImages();
    const std::lock_guard lock(live.mutex);
    if (live.images.erase(image) == 0) return;
    std::free(image->pixels);
    delete static_cast<Image*>(image);
}

SERVICE i32 IsImage(const void* image)
{
    LiveImages& live = liveImages();
    const std::lock_guard lock(live.mutex);
    return live.images.count(image) > 0;
}

SERVICE i32 LockImage(OptraImage* const* images, const i32* locks, i32 count)
{
    for (i32 i = 0; i < count; ++i)
        if (!IsImage(images[i])) return GRABIX_ERROR_NULL_POINTER;
    for (i32 i = 0; i < count; ++i)
        if (locks[i]) static_cast<Image*>(images[i])->lock.lock();
    return 0;
}

SERVICE i32 UnlockImage(OptraImage* const* images, const i32* locks, i32 count)
{
    for (i32 i = 0; i < count; ++i)
        if (locks[i]) static_cast<Image*>(images[i])->lock.unlock();
    return 0;
}

SERVICE i32 ResizeAndCastImage(OptraImage* image, u32 width, u32 height, u32 type)
{
    const u64 rowBytes = (u64{width} * pixelSize(type) + rowAlignment - 1) / rowAlignment * rowAlignment;
    void* pixels = std::aligned_alloc(rowAlignment, std::max<u64>(rowBytes * height, rowAlignment));
    if (!pixels) return GRABIX_ERROR_OUT_OF_MEMORY;
    std::free(image->pixels);
    image->pixels = pixels;
    image->width = width;
    image->height = height;
    image->type = type;
    image->lineWidth = static_cast<u32>(rowBytes / pixelSize(type));
    return 0;
}

SERVICE i32 SetBitDepth(OptraImage* image, u32 bits)
{
    image->bitDepth = bits;
    return 0;
}

SERVICE i32 GetImagePixel(OptraImage* image, u32 x, u32 y, void** pixel)
{
    if (x >= image->width || y >= image->height) return GRABIX_ERROR_OUT_OF_RANGE;
    *pixel = static_cast<u8*>(image->pixels) + (u64{y} * image->lineWidth + x) * pixelSize(image->type);
    return 0;
}
