// How the intensities of an image are spread.
#pragma once

#include <span>
#include <vector>

#include "runtime/status.h"

// Where in a pixel its intensity is.
enum class Intensity {
    everySample, // monochrome
    firstSample,
    luminance, // of blue, green and red, in that order
    none,
};

struct SampleFormat {
    u32 bits; // a sample of up to 8 takes one byte, else two
    u32 samplesPerPixel;
    Intensity intensity;
};

class Histogram {
public:
    // Samples of more than 16 bits are GRABIX_ERROR_BAD_BITS_PER_COMPONENT, and a pixel that can't hold its intensity
    // is GRABIX_ERROR_CANNOT_PERFORM. After an error it is of no use.
    Histogram(const SampleFormat& format, Status& status);

    // A value that has too many bits counts as the highest.
    void add(std::span<const u8> pixels);

    // The intensity that such a share of the pixels lies below, as a share of the whole range.
    double levelBelow(double share) const;

private:
    const SampleFormat format_;
    std::vector<u64> counters_;
    u64 total_ = 0;
};
