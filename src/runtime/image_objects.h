// Image objects as the library uses them, through the image services. A function of those that is needed and missing
// is GRABIX_ERROR_INSTALLATION_CORRUPT. Whatever takes a status does nothing after an error.
#pragma once

#include <memory>
#include <vector>

#include "grabix/graphical.h"
#include "imageservices/image.h"
#include "runtime/status.h"

struct ImageShape {
    u32 width, height;
    u32 type; // an ImageType
    u32 bitDepth;
};

// An image, locked as long as this lives. What can't be locked as one leaves it empty.
class LockedImage {
public:
    explicit LockedImage(void* address);
    ~LockedImage();
    LockedImage(const LockedImage&) = delete;

    explicit operator bool() const { return image_ != nullptr; }

    // Makes room for the pixels, and gives the first's address: 0 where the shape has none.
    u64 prepare(const ImageShape& shape, Status& status);
    u32 lineWidth() const { return image_->lineWidth; }

private:
    OptraImage* image_ = nullptr;
};

// The object behind a value of the graphical environment.
OptraImage* convertTslImage(const TslImage& value, Status& status);

// An image whose pixels are marked as the driver's: they stay where they are as long as this lives, even when the
// image is disposed of.
struct MarkedImage {
    MarkedImage() = default;
    MarkedImage(const MarkedImage&) = delete;
    ~MarkedImage();

    // One that was disposed of may have a successor at its address, but none with its pixels.
    bool isOf(const OptraImage* live) const { return live == image && live->pixels == record.pixels; }
    u64 bytes() const { return u64{record.lineWidth} * record.height * pixelSizeOf(record.type); }

    OptraImage* image = nullptr;
    OptraImage record{};   // as it was at first; it stands in for an image that is gone
    std::vector<u32> name; // a TslString
    u64 pixels = 0;
    u64 mark = 0;
};
using ImageRef = std::shared_ptr<const MarkedImage>;

ImageRef createImageRef(const TslImage& value, Status& status);
void imageRefToTslImage(const ImageRef& image, TslImage& value, Status& status); // nothing for an empty one

// Gives the image the shape first. The flags are of ExternalMemory.
ImageRef reconstructTslImage(const TslImage& value, const ImageShape& shape, u32 flags, Status& status);

// The same for a bare image, which keeps the mark. Without flags it is no error if the services can't do it.
void reconstructBareImage(OptraImage& image, const ImageShape& shape, u32 flags, void*& pixels, u32& lineWidth,
                          Status& status);

void forwardSetTslRTModule(void* module);
void forwardSetTslRTTLSIndex(u32 index);
