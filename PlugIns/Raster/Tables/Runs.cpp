/*
 * Converts between plain pixels and runs of equal pixels, and measures runs.
 */
#include "PlugIns/Raster/Tables/Runs.h"

#include <algorithm>

size_t NiLengthOfRun(std::span<const NiRGBA8> pixels, size_t limit)
{
    size_t length = 0;
    while (length < std::min(pixels.size(), limit) && pixels[length] == pixels[0])
        ++length;
    return length;
}

int32_t NiRGBA8ToRuns(std::span<const NiRGBA8> pixels, NiRGBA8Run* runs)
{
    int32_t runCount = 0;
    do {
        // The count is 16 bits wide, so 40,000 equal pixels become runs of 32,767 and 7,233.
        const size_t length = NiLengthOfRun(pixels, INT16_MAX);
        runs[runCount++] = {int16_t(length), length > 0 ? pixels[0] : NiRGBA8{}};
        pixels = pixels.subspan(length);
    } while (!pixels.empty());
    return runCount;
}

void NiRunsToRGBA8(std::span<const NiRGBA8Run> runs, NiRGBA8* pixels)
{
    for (const NiRGBA8Run& run : runs)
        pixels = std::fill_n(pixels, run.count, run.color);
}

int64_t NiPixelsInRuns(std::span<const NiRGBA8Run> runs)
{
    // Summed in 64 bits, since 70,000 runs of 32,767 pixels already exceed an int32_t.
    int64_t pixels = 0;
    for (const NiRGBA8Run& run : runs) {
        if (run.count < 0)
            return -1;
        pixels += run.count;
    }
    return pixels;
}
