#include "imaging/histogram.h"

#include <algorithm>

Histogram::Histogram(const SampleFormat& format, Status& status) : format_(format)
{
    if (format.bits > 16) status.fail(GRABIX_ERROR_BAD_BITS_PER_COMPONENT);
    const u32 samplesNeeded = format.intensity == Intensity::luminance ? 3 : 1;
    if (format.intensity == Intensity::none || format.bits == 0 || format.samplesPerPixel < samplesNeeded)
        status.fail(GRABIX_ERROR_CANNOT_PERFORM);
    if (status.ok()) counters_.resize(1 << format.bits);
}

void Histogram::add(std::span<const u8> pixels)
{
    const bool isWide = format_.bits > 8;
    const auto sample = [&](u64 i) -> u32 { return isWide ? pixels[2 * i] | pixels[2 * i + 1] << 8 : pixels[i]; };
    const auto luminance = [&](u64 i) {
        return static_cast<u32>(0.299 * sample(i + 2) + 0.114 * sample(i) + 0.587 * sample(i + 1) + 0.5);
    };
    const u64 samples = pixels.size() / (isWide ? 2 : 1);
    const u32 step = format_.intensity == Intensity::everySample ? 1 : format_.samplesPerPixel;
    for (u64 i = 0; i + step <= samples; i += step) {
        const u32 intensity = format_.intensity == Intensity::luminance ? luminance(i) : sample(i);
        ++counters_[std::min<u64>(intensity, counters_.size() - 1)];
        ++total_;
    }
}

// Assumes that the pixels of one intensity are distributed evenly between the intensity below and this one.
double Histogram::getQuantile(double share) const
{
    const double target = share * total_;
    u64 below = 0;
    u32 level = 0;
    while (below + counters_[level] < static_cast<u64>(target)) below += counters_[level++];
    return level == 0 ? 0 : ((target - below) / counters_[level] + (level - 1)) / counters_.size();
}
