// A session on a simulated board for tests that acquire images, and buffers that show which bytes were written.
#pragma once

#include <algorithm>

#include <gtest/gtest.h>

#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"

using Region = std::array<u32, 4>; // left, top, width, height
using Bytes = std::vector<u8>;
constexpr std::array regionAttributes = {IMG_ATTR_ROI_LEFT, IMG_ATTR_ROI_TOP, IMG_ATTR_ROI_WIDTH, IMG_ATTR_ROI_HEIGHT};
constexpr u8 untouched = 0xA5;

class Acquisition : public testing::Test {
protected:
    Acquisition()
    {
        simulator::reset();
        setCamera({.framesPerSecond = 0});
        open();
    }
    ~Acquisition() override { imgClose(board, 1); }

    void open()
    {
        EXPECT_EQ(imgInterfaceOpen("boardIndex:0", &board), 0);
        EXPECT_EQ(imgSessionOpen(board, &session), 0);
        image = region();
        for (std::size_t i = 0; i < whole.size(); ++i) set(regionAttributes[i], whole[i]);
        set(IMG_ATTR_FRAMEWAIT_MSEC, 20'000); // images can be late on a busy computer
    }
    static void setCamera(const simulator::CameraSettings& camera) { simulator::setCamera(camera); }

    u32 get(u32 attribute) const
    {
        u32 value = 0;
        EXPECT_EQ(imgGetAttribute(session, attribute, &value), 0) << std::hex << attribute;
        return value;
    }
    void set(u32 attribute, u32 value) const { EXPECT_EQ(imgSetAttribute2(session, attribute, value), 0); }

    u32 state() const
    {
        u32 state = 0;
        EXPECT_EQ(grabixuGetExecutionState(session, &state), 0);
        return state;
    }

    Region region() const
    {
        Region region;
        std::transform(regionAttributes.begin(), regionAttributes.end(), region.begin(),
                       [&](u32 id) { return get(id); });
        return region;
    }

    // Returns the pixels that the camera sends for a part of the region.
    Bytes picture(const Region& part, u32 frame) const
    {
        const simulator::Picture picture(image[2], image[3]);
        Bytes pixels;
        for (u32 y = 0; y < part[3]; ++y)
            for (u32 x = 0; x < part[2]; ++x)
                pixels.push_back(picture.pixel(whole[0] + part[0] + x, whole[1] + part[1] + y, frame));
        return pixels;
    }

    u32 board = 0, session = 0;
    Region image{};                                     // the camera's image
    static constexpr Region whole = {32, 64, 160, 100}; // the acquired region, as a part of the image
    static constexpr Region all = {0, 0, 160, 100};     // the acquired region in its own coordinates
};

// ---- Buffers ------------------------------------------------------------------------------------------------------

struct Layout {
    u32 xOffset, yOffset, rowPixels; // rowPixels is 0 if the rows are as wide as the region

    u32 pitch(const Region& region) const { return rowPixels ? rowPixels : region[2]; }
    u32 size(const Region& region) const { return (yOffset + region[3]) * pitch(region) + xOffset; }

    // Returns the image in a buffer, and fills its place with `untouched`, so that tests can check the rest of the
    // buffer.
    Bytes takeImage(void* buffer, const Region& region) const
    {
        Bytes image;
        for (u32 y = 0; y < region[3]; ++y) {
            u8* const row = static_cast<u8*>(buffer) + (yOffset + y) * pitch(region) + xOffset;
            image.insert(image.end(), row, row + region[2]);
            std::fill_n(row, region[2], untouched);
        }
        return image;
    }
};

// A buffer of the application, with a margin on both sides that the library mustn't write to.
class GuardedBuffer {
public:
    explicit GuardedBuffer(u32 size) : bytes_(size + 2 * guard, untouched) {}
    void* data() { return bytes_.data() + guard; }
    bool isUntouched() const
    {
        return std::all_of(bytes_.begin(), bytes_.end(), [](u8 byte) { return byte == untouched; });
    }

private:
    static constexpr u32 guard = 4096;
    Bytes bytes_;
};
