#pragma once

#include "PlugIns/Draft/Kit/Lanes.h"
#include "PlugIns/Draft/Kit/ScreenPlanes.h"

// Paints spans in a band of rows, where they are nearer than what is there.
//
// They are cut into runs of kLanes pixels, which wait in a queue. Each step then is a short loop over many runs, with
// no branch to guess and no result to wait for, and texels come from memory while others are still being asked for.
class SpanPainter {
public:
    // `nearness` has room for the pixels of the band, and for kLanes more.
    SpanPainter(const KitImage& image, int32_t firstRow, int32_t endRow, float* nearness)
        : image(image),
          firstRow(firstRow),
          endRow(endRow),
          nearness(nearness)
    {
    }

    void Clear(KitColor background);

    // The planes must last until the next Flush. Most spans are of two runs at most, and take no branch.
    KIT_INLINE void Add(int32_t y, int32_t left, int32_t right, const ScreenPlanes& planes)
    {
        do {
            if (count + 2 > kQueueLength) [[unlikely]]
                Flush();
            queue[count] = {left, y, right, &planes};
            queue[count + 1] = {left + kLanes, y, right, &planes};
            count += (left < right) + (left + kLanes < right);
            left += 2 * kLanes;
        } while (left < right);
    }

    void Flush();

    const KitImage image;
    const int32_t firstRow, endRow;

private:
    static constexpr size_t kQueueLength = 128;

    struct Run {
        Floats ValuesOf(ScreenVertex::Value value) const;
        Ints InSpan() const;
        Ints TexelsAlong(ScreenVertex::Value timesW, const Floats& perW) const;

        int32_t x, y, spanEnd;
        const ScreenPlanes* planes;
    };

    float* NearnessOf(const Run& run) const { return nearness + (run.y - firstRow) * image.width + run.x; }
    KitColor* PixelsOf(const Run& run) const { return image.pixels + run.y * image.stride + run.x; }
    Ints Showing(const Run& run) const;
    static Ints AskForTexels(const Run& run, const KitTexture& texture);
    void Paint(const Run& run, const Ints& texelIndexes) const;

    float* const nearness;
    size_t count = 0;
    std::array<Run, kQueueLength> queue;
};
