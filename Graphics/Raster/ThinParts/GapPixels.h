#pragma once

#include "Graphics/Raster/ClientArray.h"
#include "Graphics/Raster/ThinParts/PixelSet.h"
#include "Graphics/Raster/ThinParts/Slices.h"

// A single gap where a part ends: of a dot, a short bar, or what is left behind the tip of a wide part. A cell lies
// between the middles of four pixels, and is called by the last of these.
struct EndGap {
    PVXPoint16 pixel;
    PVXPoint16 cells[2]; // where the part comes from
};

// What rows and columns find.
struct ThinPixels {
    explicit ThinPixels(const PVXMemRecord* memory) : memory(memory), pixels(memory), tipCells(memory), endGaps(memory)
    {
    }

    // Adds the pixels of those that lie behind no tip. False when there is no memory.
    bool AddEndGaps();

    const PVXMemRecord* const memory;
    PixelSet pixels;
    PixelSet tipCells; // where wide parts end; what is in them is not painted
    ClientArray<EndGap> endGaps;
};

// Finds the gaps that a fill leaves where the shape passes between two pixel middles, and a pixel for each: the one
// before the gap or the one behind it. That is enough to keep the shape in one piece.
class GapPixels {
public:
    enum Lines { kRows, kColumns };

    // Those that matter to pixels in the window.
    GapPixels(const PVXMemRecord* memory, const Slices& slices, Lines lines, const PVXRect16& window)
        : slices(slices),
          lines(lines),
          firstPixel((lines == kRows ? window.x0 : window.y0) - kReach),
          lastPixel((lines == kRows ? window.x1 : window.y1) + kReach),
          gaps(memory),
          thinEnds(memory),
          ends(memory),
          beginnings(memory)
    {
    }

    // Adds to what the other lines have found, if they came first. False when there is no memory.
    bool AddTo(ThinPixels& found);

private:
    static constexpr int32_t kNone = INT32_MIN;
    static constexpr int32_t kReach = 4; // gaps farther away along their lines don't matter to a pixel

    // What the shape has near a gap on the line above it, or below.
    struct View {
        bool isEmpty = true;
        bool isWide = false;
        bool before = false; // it is on the side of the pixel before the gap, of the one behind it, or both
        bool behind = false;
    };
    struct Gap {
        int32_t line;
        int32_t pixel; // the one behind it
        int32_t middle;
        int32_t step; // of the middle, to the next line
        View above, below;
        bool isInside;                   // between two other parts
        bool closesBefore, closesBehind; // and that pixel is all the space to the part there
        bool isBehind;                   // which pixel it gets

        bool GoesOnIn(const Gap& next) const { return next.pixel == pixel && next.line == line + 1; }
        int32_t Pixel() const { return isBehind ? pixel : pixel - 1; }
    };

    bool FindEnds();
    bool MayBeGap(const Slice& slice) const
    {
        return slice.IsBetweenMiddles() && slice.FirstPixel() >= firstPixel && slice.FirstPixel() <= lastPixel;
    }
    void FindOn(int32_t line, ThinPixels& found);
    EndGap AsEnd(const Gap& gap) const;
    View Look(const Slice& gap, int32_t line, int side) const;

    bool Prepare(ThinPixels& found);
    void ChooseForRun(std::span<Gap> run) const;
    void LeaveSpaceBefore(std::span<Gap> run);
    bool IsMiddleBehind(const Gap& gap) const;
    static void FlattenBumps(std::span<Gap> run);
    void PutRun(std::span<const Gap> run, PixelSet& pixels) const;
    void CloseCorner(const Gap& gap, int side, PixelSet& pixels) const;

    bool Has(const PixelSet& pixels, int32_t line, int32_t pixel) const
    {
        const PVXPoint16 at = At(line, pixel);
        return pixels.Has(at.x, at.y);
    }
    PVXPoint16 At(int32_t line, int32_t pixel) const
    {
        return lines == kRows ? PVXPoint16{int16_t(pixel), int16_t(line)} : PVXPoint16{int16_t(line), int16_t(pixel)};
    }
    void Put(PixelSet& pixels, int32_t line, int32_t pixel) const
    {
        const PVXPoint16 at = At(line, pixel);
        pixels.Add(at.x, at.y);
    }

    const Slices& slices;
    const Lines lines;
    const int32_t firstPixel, lastPixel;
    ClientArray<Gap> gaps;
    ClientArray<int32_t> thinEnds; // for each line the pixel behind the last that a gap chose by itself, or kNone
    PixelSet ends, beginnings;     // of thin parts: x is the pixel behind them, y the first line behind such a place
};
