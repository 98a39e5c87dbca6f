/*
 * Chooses the places at which a piece is shaded and later blends the shaded samples into one for
 * each pixel. Place and NiFilterSubSamples never exchange a layout: both derive it from the mask,
 * the piece and `steps`, so they must be given the same ones and count alike.
 */
#include "PlugIns/Raster/Library/Scan/SubSamples.h"

#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Library/Scan/Pixels.h"

#include <bit>

// Whole pixels share the samples on their borders. A pixel that is covered in part has the half of a kernel that
// reaches from its centre into the piece.

namespace {

// Each kernel adds up to 1, which Blend relies on when it leaves out the first weight.
constexpr float kWholeByHalves[] = {0.25f, 0.5f, 0.25f};
constexpr float kPartByHalves[] = {2 / 3.f, 1 / 3.f};
constexpr float kWholeByQuarters[] = {0.1f, 0.2f, 0.4f, 0.2f, 0.1f};
constexpr float kPartByQuarters[] = {4 / 7.f, 2 / 7.f, 1 / 7.f};

std::span<const float> Kernel(int steps, bool whole)
{
    using Weights = std::span<const float>;
    if (steps == 2)
        return whole ? Weights(kWholeByHalves) : Weights(kPartByHalves);
    return whole ? Weights(kWholeByQuarters) : Weights(kPartByQuarters);
}

// As differences from the first, so that samples that agree, as opaque ones do in their opacity, stay exactly that.
NiColor Blend(const NiColorSample* samples, NiColor NiColorSample::*half, std::span<const float> weights)
{
    const NiColorLanes first = NiLanesOf(samples[0].*half);
    NiColorLanes sum = first;
    for (size_t i = 1; i < weights.size(); ++i)
        sum += (NiLanesOf(samples[i].*half) - first) * weights[i];
    return std::bit_cast<NiColor>(sum);
}

} // namespace

int NiSubSamples::ChunkSize() const
{
    // A run of n whole pixels takes n * steps + 1 samples, as 7 for 3 pixels by halves; the pixel
    // given up makes room for the last one.
    return steps == 1 ? kNiBatch : kNiBatch / steps - 1;
}

int NiSubSamples::Place(NiNeeds mask, NiPiece piece, NiFixed* places) const
{
    const int pixels = mask & PROC_ACTIVE ? piece.PixelCount() : 1;
    if (!AppliesTo(mask)) {
        for (int i = 0; i < pixels; ++i)
            places[i] = piece.SampleX(i);
        return pixels;
    }

    const NiFixed step = kNiFixedOne / steps;
    int count = 0;
    for (int i = 0, afterWhole = false; i < pixels; ++i) {
        const NiFixed left = piece.Border(i), right = piece.Border(i + 1);
        const bool whole = right - left == kNiFixedOne;
        // A part that starts on the pixel's border reaches to the left of its sample, any other to
        // the right. By halves, 5.0 to 5.75 is sampled at 5.5 and 5.0.
        const NiFixed first = whole ? left : piece.SampleX(i), inward = whole || left % kNiFixedOne ? step : -step;
        for (int k = whole && afterWhole; k < int(Kernel(steps, whole).size()); ++k)
            places[count++] = std::clamp(first + k * inward, left, right);
        afterWhole = whole;
    }
    return count;
}

void NiSubSamples::NiFilterSubSamples(NiNeeds mask, NiPiece piece, NiColorSample* samples) const
{
    if (!AppliesTo(mask))
        return;
    const NiColorSample* next = samples;
    for (int i = 0, afterWhole = false; i < piece.PixelCount(); ++i) {
        const bool whole = piece.Coverage(i) == kNiFixedOne;
        const std::span<const float> weights = Kernel(steps, whole);
        // Goes back to the border sample that the whole pixel before has used as its last. Results
        // may overwrite samples, as reading stays ahead of writing.
        next -= whole && afterWhole;
        samples[i] = {Blend(next, &NiColorSample::color, weights), Blend(next, &NiColorSample::filter, weights)};
        next += weights.size();
        afterWhole = whole;
    }
}
