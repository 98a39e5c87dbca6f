#pragma once

#include "Graphics/Raster/Fixed.h"
#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/ScratchBlock.h"

struct alignas(uint64_t) ThinSpan { // as large as what is copied at once
    int16_t row;
    int16_t x0;
    int16_t x1;
};

struct Pixel {
    int32_t x, y;
};

struct PixelRange {
    int32_t first, last; // rows or columns
};

// A row of pixels that each meet the next, one in each column or one in each row.
struct PixelWay {
    static int64_t Exactly(double value) { return int64_t(value * double(int64_t(1) << 32)); }

    Pixel At(int32_t i) const
    {
        const int32_t place = std::clamp(int32_t((across + i * slope) >> 32), range.first, range.last);
        return isFlat ? Pixel{first + i * step, place} : Pixel{place, first + i * step};
    }
    PixelWay From(int32_t i) const
    {
        return {isFlat, first + i * step, step, count - i, across + i * slope, slope, range};
    }

    bool isFlat;   // one in each column
    int32_t first; // column, or row
    int32_t step;  // to the next: 1 or -1
    int32_t count;
    int64_t across; // the row, or column, of the first, with 32 fraction bits
    int64_t slope;
    PixelRange range; // of these
};

// The spans of thin lines inside the bounds, in the order they are drawn.
class ThinSpans {
public:
    ThinSpans(ScratchBlock& scratch, const PVXRect16& bounds) : scratch(scratch), bounds(bounds) {}

    // Which pixel the line has there: the one that the end lies in. From a corner between pixels, a line at 45 degrees
    // runs through the middles of those on its way, and has the first of them.
    static Pixel PixelAtEnd(PVXPoint end, PVXPoint other);
    // Both ends included. These are false when memory is exhausted.
    bool AddLine(PVXPoint from, PVXPoint to);
    bool AddPixel(Pixel pixel);
    bool AddWay(const PixelWay& way);
    // The pixel that was added last.
    void RemovePixel(Pixel pixel);

    // Whether a way between the pixels stays so far away that it makes no difference inside the bounds.
    bool AreFarOutside(Pixel a, Pixel b) const
    {
        constexpr int32_t kFar = 4;
        return std::max(a.x, b.x) < bounds.x0 - kFar || std::min(a.x, b.x) > bounds.x1 + kFar ||
               std::max(a.y, b.y) < bounds.y0 - kFar || std::min(a.y, b.y) > bounds.y1 + kFar;
    }

    int32_t Count() const { return count; }
    int32_t Top() const { return top; }
    int32_t Bottom() const { return bottom; }
    ThinSpan* Data() const { return scratch.At<ThinSpan>(0); }

private:
    void AddFlatLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i, int32_t end);
    void AddSteepLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                      int32_t end);
    void Put(int32_t row, int32_t x0, int32_t x1)
    {
        x0 = std::max<int32_t>(x0, bounds.x0);
        x1 = std::min<int32_t>(x1, bounds.x1);
        if (x0 < x1)
            Data()[count++] = {int16_t(row), int16_t(x0), int16_t(x1)};
    }
    void Include(int32_t row)
    {
        top = std::min(top, row);
        bottom = std::max(bottom, row + 1);
    }
    bool IsInside(Pixel pixel) const
    {
        return pixel.x >= bounds.x0 && pixel.x < bounds.x1 && pixel.y >= bounds.y0 && pixel.y < bounds.y1;
    }

    ScratchBlock& scratch;
    const PVXRect16 bounds;
    int32_t count = 0;
    int32_t top = INT32_MAX;
    int32_t bottom = INT32_MIN;
};
