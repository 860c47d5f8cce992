// Measures how long a single thread takes to decode a Bayer mosaic of 1280 x 1024 samples. If OpenCV is installed, its
// bilinear decoding is measured in turn with ours, and "ratio" is our time divided by its time.
#include <benchmark/benchmark.h>

#include <ctime>
#include <random>
#include <vector>

#ifdef WITH_OPENCV
#include <opencv2/imgproc.hpp>
#endif

#include "grabix/images.h"
#include "platform/types.h"

namespace {

constexpr int width = 1280, height = 1024;

template <class Work>
double measureThreadTime(Work work)
{
    timespec start, end;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &start);
    work();
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &end);
    return static_cast<double>(end.tv_sec - start.tv_sec) + (end.tv_nsec - start.tv_nsec) * 1e-9;
}

template <class Sample, u32 bits>
void bayer(benchmark::State& state)
{
    std::vector<Sample> mosaic(width * height);
    std::minstd_rand noise;
    for (Sample& sample : mosaic) sample = noise() % (1 << bits);
    std::vector<u32> red(65536), green(65536), blue(65536), pixels(width * height);
    if (imgCalculateBayerColorLUT(1.4, 1, 1.7, red.data(), green.data(), blue.data(), bits) != 0) std::abort();
    const auto decode = [&] {
        if (imgBayerColorDecode(pixels.data(), mosaic.data(), height, width, width, width, red.data(), green.data(),
                                blue.data(), GRABIX_BAYER_RGGB, bits, 0) != 0)
            std::abort();
    };
#ifdef WITH_OPENCV
    cv::setNumThreads(1);
    const cv::Mat source(height, width, cv::traits::Type<Sample>::value, mosaic.data());
    cv::Mat result;
    const auto decodeWithOpenCV = [&] { cv::cvtColor(source, result, cv::COLOR_BayerBG2BGRA); };
    decodeWithOpenCV(); // the first call allocates the result
    double ours = 0, theirs = 0;
#endif

    for (auto _ : state) {
        const double seconds = measureThreadTime(decode);
        state.SetIterationTime(seconds);
#ifdef WITH_OPENCV
        ours += seconds;
        theirs += measureThreadTime(decodeWithOpenCV);
        state.counters["ratio"] = ours / theirs;
#endif
    }
}
BENCHMARK_TEMPLATE(bayer, u8, 8)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(bayer, u16, 12)->UseManualTime()->Unit(benchmark::kMicrosecond);

} // namespace
