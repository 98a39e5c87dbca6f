/*
 * Times the export and import of one very large picture through the RN3 plug-in. Both benchmarks
 * use the same source picture, and reading first writes the file that it then imports.
 */
#include "PlugIns/RN3/RN3PlugIn.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"

#include <benchmark/benchmark.h>

namespace {

struct WidePicture : FormatBench {
    WidePicture() : FormatBench(kRN3PlugIn)
    {
        // Three bytes a pixel make 180 million bytes, which still fits in 32 bits.
        constexpr int32_t kWidth = 30000, kHeight = 2000;
        SetSource(kWidth, kHeight, MixedBytes(kWidth * kHeight * 3));
        keepsPixels = false;
    }
};

void WriteRN3(benchmark::State& state)
{
    WidePicture bench;
    for (auto _ : state) {
        if (bench.Export("a.rnd"))
            state.SkipWithError("not written");
    }
}
BENCHMARK(WriteRN3)->Iterations(2)->Unit(benchmark::kMillisecond);

void ReadRN3(benchmark::State& state)
{
    WidePicture bench;
    // Written once outside the loop, so only the import is timed.
    bench.Export("a.rnd");
    for (auto _ : state) {
        if (bench.ImportFile("a.rnd"))
            state.SkipWithError("not read");
    }
}
BENCHMARK(ReadRN3)->Iterations(2)->Unit(benchmark::kMillisecond);

} // namespace
