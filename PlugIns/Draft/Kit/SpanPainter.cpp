/*
 * Paints queued runs of eight pixels and keeps a depth for each pixel of the band, where a larger
 * number is nearer. Clear has to come first, as it sets the depths that runs are compared with.
 * Flush goes over the queue in steps: it drops the runs that are wholly hidden, asks memory for
 * the texels of the rest, and paints them in the order they were added.
 */
#include "PlugIns/Draft/Kit/SpanPainter.h"

#include <algorithm>

using enum ScreenVertex::Value;

static KIT_INLINE Ints ColorsOf(const Ints& texels)
{
    // Five bits for each colour are moved to the top of a byte, and their upper three repeated
    // below, so that 31 becomes 255 rather than 248, and 16 becomes 132.
    const Ints high = (texels & 0x7C00) << 9 | (texels & 0x3E0) << 6 | (texels & 0x1F) << 3;
    return high | (high >> 5 & 0x070707);
}

// No light gives more than the full colour. Red, green and blue are each multiplied in half a lane.
static KIT_INLINE Ints Lit(const Ints& colors, const Floats& light)
{
    using HalfLanes = uint16_t __attribute__((vector_size(sizeof(Ints))));
    constexpr float kFull = 256;
    // With at most 256, full light changes nothing and 255 * 256 still fits in 16 bits. A light of
    // 0.5 gives 128, and a red of 200 becomes 200 * 128 >> 8 = 100.
    const Ints share = Limited(light * kFull + 0.5f, kFull);
    const HalfLanes redAndBlue = HalfLanes(colors & 0xFF00FF) * HalfLanes(share << 16 | share) >> 8;
    const HalfLanes green = (HalfLanes(colors) >> 8) * HalfLanes(share);
    return Ints(redAndBlue) | (Ints(green) & 0xFF00);
}

static KIT_INLINE Ints TexelsAt(const KitTexture& texture, const Ints& indexes)
{
    const auto at = [&](int lane) { return static_cast<int32_t>(texture.texels[indexes[lane]]); };
    return Ints{at(0), at(1), at(2), at(3), at(4), at(5), at(6), at(7)};
}

KIT_INLINE Floats SpanPainter::Run::ValuesOf(ScreenVertex::Value value) const
{
    const ScreenVertex& origin = planes->origin;
    const Floats across = kLaneNumbers + (static_cast<float>(x) + 0.5f - origin.x);
    const float down = static_cast<float>(y) + 0.5f - origin.y;
    return origin.values[value] + planes->perRow[value] * down + planes->perColumn[value] * across;
}

KIT_INLINE Ints SpanPainter::Run::InSpan() const
{
    return IsNegative(__builtin_convertvector(kLaneNumbers, Ints) + (x - spanEnd));
}

KIT_INLINE Ints SpanPainter::Showing(const Run& run) const
{
    Floats nearest;
    CopyLanes(&nearest, NearnessOf(run));
    return IsNegative(nearest + run.planes->slack - run.ValuesOf(kNearness)) & run.InSpan();
}

// Columns or rows of the sheet. Where texels are smaller than pixels, they come from two versions: around the middle of
// a coarser texel from that one, and so far around it that lines are just one pixel wide.
KIT_INLINE Ints SpanPainter::Run::TexelsAlong(ScreenVertex::Value timesW, const Floats& perW) const
{
    constexpr int kMiddle = kLanes / 2;
    const Floats places = ValuesOf(timesW) * perW;
    const auto growth = [&](const ScreenVertex::Values& step) {
        // How far the quotient moves in one step, by the quotient rule, taken at one lane for the
        // whole run.
        return std::fabs((step[timesW] - places[kMiddle] * step[kW]) * perW[kMiddle]);
    };
    const float perPixel = std::max(growth(planes->perColumn), growth(planes->perRow));
    const auto [finer, coarser] = KitTexture::kAxis.VersionsFor(perPixel);
    const auto size = static_cast<float>(finer.size);
    const Floats exact = places * size;
    const Ints texels = Limited(exact, size - 1);
    // Finer texels 2k and 2k + 1 make one coarser texel, whose middle is at 2k + 1, or texels | 1.
    // With 1.4 texels to a pixel, reach is 0.4: a place at 6.8 lies 0.2 from 7 and takes coarser
    // texel 3, while one at 6.3 lies 0.7 away and keeps finer texel 6.
    const Floats fromMiddle = exact - __builtin_convertvector(texels | 1, Floats);
    const float reach = perPixel * size - 1;
    const Ints isCoarser = IsNegative(Floats(Ints(fromMiddle) & INT32_MAX) - reach);
    return Choose(isCoarser, (texels >> 1) + coarser.start, texels + finer.start);
}

// Answers their indexes.
KIT_INLINE Ints SpanPainter::AskForTexels(const Run& run, const KitTexture& texture)
{
    const Floats perW = 1 / run.ValuesOf(kW);
    const Ints rows = run.TexelsAlong(kVTimesW, perW), columns = run.TexelsAlong(kUTimesW, perW);
    const Ints indexes = (rows * KitTexture::kSheetSide + columns) & run.InSpan();
#pragma GCC unroll 8
    for (int32_t lane = 0; lane < kLanes; ++lane)
        __builtin_prefetch(&texture.texels[indexes[lane]]);
    return indexes;
}

// What was queued before it may hide the run by now.
KIT_INLINE void SpanPainter::Paint(const Run& run, const Ints& texelIndexes) const
{
    const KitLook& look = *run.planes->look;
    Ints shows = Showing(run), colors = Ints{} + static_cast<int32_t>(look.color);
    if (look.texture) {
        const Ints texels = TexelsAt(*look.texture, texelIndexes);
        const Ints isPainted = IsNegative(-texels);
        // A texel of 0 is a hole, unless the look is filled; then the look's own colour shows
        // there.
        shows &= isPainted | -int32_t{look.isFilled};
        colors = Choose(isPainted, ColorsOf(texels), colors);
    }

    Floats nearest;
    CopyLanes(&nearest, NearnessOf(run));
    nearest = Choose(shows, run.ValuesOf(kNearness), nearest);
    colors = Lit(colors, run.ValuesOf(kLight));
    CopyLanes(NearnessOf(run), &nearest);

    KitColor* const pixels = PixelsOf(run);
    if (run.x + kLanes <= image.width) [[likely]] {
        Ints drawn;
        CopyLanes(&drawn, pixels);
        drawn = Choose(shows, colors, drawn);
        CopyLanes(pixels, &drawn);
    } else {
        // Past the width may lie the next row, even one of a band that another thread is drawing,
        // so nothing may be written there, not even unchanged.
        for (int32_t lane = 0; lane < image.width - run.x; ++lane)
            pixels[lane] = shows[lane] ? colors[lane] : pixels[lane];
    }
}

KIT_FOR_WIDE_VECTORS void SpanPainter::Flush()
{
    std::array<bool, kQueueLength> shows;
    // Painting only brings depths nearer, so a run that is hidden here stays hidden.
    for (size_t i = 0; i < count; ++i)
        shows[i] = IsAny(Showing(queue[i]));

    std::array<const Run*, kQueueLength> showing;
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
        // Written each time, but kept only if the run shows, which spares a branch.
        showing[kept] = &queue[i];
        kept += shows[i];
    }

    // Stays unset for runs without a texture, where Paint does not read it.
    std::array<Ints, kQueueLength> texelIndexes;
    for (size_t i = 0; i < kept; ++i) {
        __builtin_prefetch(PixelsOf(*showing[i]));
        if (const KitTexture* const texture = showing[i]->planes->look->texture.get())
            texelIndexes[i] = AskForTexels(*showing[i], *texture);
    }
    for (size_t i = 0; i < kept; ++i)
        Paint(*showing[i], texelIndexes[i]);
    count = 0;
}

KIT_FOR_WIDE_VECTORS void SpanPainter::Clear(KitColor background)
{
    const Ints colors = Ints{} + static_cast<int32_t>(background);
    const Floats farthest = Floats{} - INFINITY;
    const int32_t width = image.width;
    for (int32_t y = firstRow; y < endRow; ++y) {
        KitColor* const pixels = image.pixels + y * image.stride;
        float* const nearest = nearness + (y - firstRow) * width;
        int32_t x = 0;
        for (; x + kLanes <= width; x += kLanes)
            CopyLanes(pixels + x, &colors);
        std::fill(pixels + x, pixels + width, background);
        // This goes past the width, into the next row, which is cleared after it, or into the
        // spare lanes at the end.
        for (x = 0; x < width; x += kLanes)
            CopyLanes(nearest + x, &farthest);
    }
}
