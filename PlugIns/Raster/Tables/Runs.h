#pragma once

#include "PlugIns/Raster/Tables/Elements.h"

#include <span>

// Answers how many runs it made: at most one a pixel, and one empty run of no pixels at all.
int32_t NiRGBA8ToRuns(std::span<const NiRGBA8> pixels, NiRGBA8Run* runs);

void NiRunsToRGBA8(std::span<const NiRGBA8Run> runs, NiRGBA8* pixels);

// -1 when a run's count is negative.
int64_t NiPixelsInRuns(std::span<const NiRGBA8Run> runs);

// How many pixels at the front are like the first, but no more than `limit`.
size_t NiLengthOfRun(std::span<const NiRGBA8> pixels, size_t limit);
