// Writes PNG files.
#include <png.h>
#include <strings.h>

#include <cstring>
#include <string>
#include <vector>

#include "grabix/status.h"
#include "imageservices/services.h"
#include "platform/file.h"

namespace {

// Converts a row of an image to the format of PNG files. There, colors are in the order red, green, blue, and 16-bit
// numbers begin with the high byte.
class RowConverter {
public:
    RowConverter(u32 bits, bool isGrey, u32 width) : bits_(bits), isGrey_(isGrey), row_(width * pngPixelSize()) {}

    u32 pixelSize() const { return (bits_ + 7) / 8; }
    int colorType() const { return isGrey_ ? PNG_COLOR_TYPE_GRAY : PNG_COLOR_TYPE_RGB; }
    int bitDepth() const { return isGrey_ && bits_ > 8 ? 16 : 8; }

    png_bytep convert(const u8* source)
    {
        if (isGrey_ && bits_ <= 8)
            std::memcpy(row_.data(), source, row_.size());
        else if (isGrey_)
            for (std::size_t i = 0; i < row_.size(); i += 2) {
                // Shift the number to the highest bits, so that an image with a smaller bit depth isn't darker.
                const u32 value = (source[i] | source[i + 1] << 8) << (16 - bits_);
                row_[i] = static_cast<u8>(value >> 8);
                row_[i + 1] = static_cast<u8>(value);
            }
        else
            for (u8* pixel = row_.data(); pixel < row_.data() + row_.size(); pixel += 3, source += pixelSize()) {
                pixel[0] = source[2];
                pixel[1] = source[1];
                pixel[2] = source[0];
            }
        return row_.data();
    }

private:
    u32 pngPixelSize() const { return isGrey_ ? pixelSize() : 3; }

    const u32 bits_;
    const bool isGrey_;
    std::vector<u8> row_;
};

bool isSupported(u32 bits, bool isGrey)
{
    return isGrey ? bits >= 1 && bits <= 16 : bits == 24 || bits == 32;
}

[[noreturn]] void throwError(png_structp, png_const_charp message)
{
    throw message;
}
void ignoreWarning(png_structp, png_const_charp) {}

void appendBytes(png_structp png, png_bytep bytes, std::size_t count)
{
    static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<const char*>(bytes), count);
}

std::string encodePng(const u8* pixels, RowConverter& rows, u32 width, u32 height)
{
    std::string file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, throwError, ignoreWarning);
    png_infop info = png ? png_create_info_struct(png) : nullptr;
    const struct Destroyer {
        png_structp& png;
        png_infop& info;
        ~Destroyer() { png_destroy_write_struct(&png, &info); }
    } destroyer{png, info};
    if (!info) throw "no memory";
    png_set_write_fn(png, &file, appendBytes, nullptr);
    png_set_IHDR(png, info, width, height, rows.bitDepth(), rows.colorType(), PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    const std::size_t pitch = std::size_t{width} * rows.pixelSize();
    for (u32 row = 0; row < height; ++row) png_write_row(png, rows.convert(pixels + row * pitch));
    png_write_end(png, nullptr);
    return file;
}

bool hasExtension(const char* fileName, const char* extension)
{
    const char* point = std::strrchr(fileName, '.');
    return point && strcasecmp(point, extension) == 0;
}

} // namespace

SERVICE i32 Gen_SaveBuffer(const char* fileName, const void* pixels, u32 bits, u32 kind, u32 rowPixels, u32 height)
{
    if (!fileName || !pixels) return GRABIX_ERROR_NULL_POINTER;
    if (!hasExtension(fileName, ".png")) return GRABIX_ERROR_FILE_EXTENSION;
    if (!isSupported(bits, kind == grayBuffer)) return GRABIX_ERROR_FILE_PIXEL_DEPTH;
    try {
        RowConverter rows(bits, kind == grayBuffer, rowPixels);
        const std::string file = encodePng(static_cast<const u8*>(pixels), rows, rowPixels, height);
        const FileResult result = replaceOrOverwriteFile(fileName, file);
        if (result == FileResult::cannotOpen) return GRABIX_ERROR_FILE_OPEN_FOR_WRITING;
        if (result == FileResult::done) return 0;
    } catch (...) {
    }
    return GRABIX_ERROR_FILE_WRITE;
}
