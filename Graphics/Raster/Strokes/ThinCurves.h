#pragma once

#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Strokes/ThinSpans.h"

#include <optional>

// Draws curves that go on in each other, each as thin as it can be: where it is flat it has a pixel in every column
// whose middle it crosses, and where it is steep in every row. So it has none in those that it only touches.
class ThinCurves {
public:
    explicit ThinCurves(ThinSpans& spans) : spans(spans) {}

    // In pixels. False, as all here, when memory is exhausted.
    bool Add(const PVXExactPoint curve[4]);

    // Every line of curves ends in one of these ways. If it had no pixel yet, it gets the one where it ended.
    bool End(Pixel end);
    bool EndAtLine(Pixel start); // which has that pixel
    bool Close(Pixel start);     // it came back to where it began

    // The next curves begin where a line ended.
    void BeginAtLine(Pixel end);

private:
    enum Course { kMixed, kRight, kLeft, kDown, kUp };

    bool AddPiece(const PVXExactPoint& from, const PVXExactPoint& to);
    bool AddMixed(const PVXExactPoint& from, const PVXExactPoint& to);
    bool AddWay(const PVXExactPoint& from, const PVXExactPoint& to, Course heading);
    bool Skip(const PVXExactPoint& to);
    bool AddChecked(Pixel pixel, const PVXExactPoint& place);
    bool ReachTo(Pixel pixel);
    bool AddNext(Pixel pixel);
    void DropCorner(Pixel next);
    bool GoesAroundMiddle(Pixel next) const;

    ThinSpans& spans;
    PixelRange columns = {0, 0}; // of this curve
    PixelRange rows = {0, 0};
    double clearly = 0;     // flat or steep: the shorter side of a piece is less than this part of the longer
    Course course = kMixed; // of the last piece
    int32_t pixelCount = 0; // up to two they are all known, and then the first and the last two
    Pixel first = {0, 0};   // not in the spans before the end
    Pixel second = {0, 0};
    Pixel beforeLast = {0, 0};
    Pixel last = {0, 0};
    Pixel dropped = {0, 0};                  // a corner
    PVXExactPoint lastPlace = {0, 0};        // where it crosses the middle of the last pixel's column or row first
    std::optional<PVXExactPoint> wayThrough; // that pixel, from its middle, when it crosses both
    int32_t sinceDropped = 0;
};
