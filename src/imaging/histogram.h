// Counts how often each intensity occurs in an image.
#pragma once

#include <span>
#include <vector>

#include "runtime/status.h"

// Which samples of a pixel contain its intensity.
enum class Intensity {
    everySample, // each sample is a pixel
    firstSample,
    luminance, // calculated from the first three samples: blue, green and red
    none,
};

struct SampleFormat {
    u32 bits; // bits in a sample; a sample takes one byte for up to 8 bits, and otherwise two
    u32 samplesPerPixel;
    Intensity intensity;
};

class Histogram {
public:
    // Fails with GRABIX_ERROR_BAD_BITS_PER_COMPONENT if a sample has more than 16 bits, and with
    // GRABIX_ERROR_CANNOT_PERFORM if the pixels don't contain the intensity. Don't use the histogram after an error.
    Histogram(const SampleFormat& format, Status& status);

    // Counts the pixels. A sample with a value above the highest intensity counts as the highest intensity.
    void add(std::span<const u8> pixels);

    // Returns the intensity below which this share of the pixels lies. Both are numbers from 0 to 1: a share of 0.5 is
    // half of the pixels, and an intensity of 0.5 is the middle of the range.
    double getQuantile(double share) const;

private:
    const SampleFormat format_;
    std::vector<u64> counters_;
    u64 total_ = 0;
};
