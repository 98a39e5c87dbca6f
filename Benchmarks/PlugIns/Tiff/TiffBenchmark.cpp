/*
 * Compares the plug-in's reading of a large LZW file with tiffcp's unpacking of a file made the
 * same way. The file is written before the timed loop starts.
 */
#include "PlugIns/Tiff/TiffPlugIn.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"
#include "Tests/PlugIns/Tiff/WitnessFile.h"

#include <benchmark/benchmark.h>

namespace {

// 10,000 by 10,000 RGB pixels in LZW; the argument is the predictor.
struct LargeFile : FormatBench {
    explicit LargeFile(const benchmark::State& state) : FormatBench(kTiffPlugIn)
    {
        // Makes 625 strips of 16 rows. Predictor 1 stores the samples as they are, 2 the
        // differences between neighbours in a row.
        const WitnessFile file = {.compression = COMPRESSION_LZW,
                                  .predictor = static_cast<uint16_t>(state.range(0)),
                                  .width = 10000,
                                  .height = 10000,
                                  .rowsPerStrip = 16};
        file.Write(folder.Real("a.tif"), MixedBytes(file.Size()));
        keepsPixels = false;
    }
};

void ReadLzw(benchmark::State& state)
{
    LargeFile bench(state);
    for (auto _ : state) {
        if (bench.ImportFile("a.tif"))
            state.SkipWithError("not read");
    }
}
BENCHMARK(ReadLzw)->Arg(1)->Arg(2)->Iterations(2)->Unit(benchmark::kMillisecond);

void UnpackLzwWithTiffcp(benchmark::State& state)
{
    const LargeFile bench(state);
    // Lifts tiffcp's memory limit with -m 0 and writes b.tif uncompressed, so its time includes
    // starting a process and writing the pixels out.
    const std::string command = "cd '" + bench.folder.Real("") + "' && tiffcp -m 0 -c none a.tif b.tif";
    for (auto _ : state) {
        if (std::system(command.c_str()))
            state.SkipWithError("not unpacked");
    }
}
BENCHMARK(UnpackLzwWithTiffcp)->Arg(1)->Arg(2)->Iterations(2)->Unit(benchmark::kMillisecond);

} // namespace
