#include "Fonts/TrueType/Scan/GlyphBitmapInfo.h"

#include "Fonts/FontTrap.h"

namespace {

constexpr int64_t kMostBytes = 64 << 20; // of the bitmap, and of the crossings of its rows or columns
constexpr int32_t kMostCrossings = 1000; // of one line: no letter has as many, and sorting more would take long

// Of two that coincide the later one stays, as a corner; those before it close up.
void MergeRepeatedPoints(const Zone& glyph, ZoneContour& contour)
{
    int32_t kept = contour.end;
    for (int32_t i = contour.end - 1; i >= contour.start; --i) {
        if (glyph.points[i].current == glyph.points[kept].current)
            glyph.points[kept].isOnCurve = true;
        else if (--kept != i)
            glyph.points[kept] = glyph.points[i];
    }
    contour.start = kept;
}

// The range of one coordinate, and how often it turns back.
class Extent {
public:
    template<int32_t ScalerVector::*axis>
    void AddContour(std::span<const ZonePoint> points)
    {
        F26Dot6 previous = points.back().current.*axis;
        int32_t count = 0;
        bool rises = true;
        for (const ZonePoint& point : points) {
            const F26Dot6 place = point.current.*axis;
            const bool nowRises = place == previous ? rises : place > previous;
            count += nowRises != rises;
            rises = nowRises;
            previous = place;
            least = std::min(least, place);
            most = std::max(most, place);
        }
        turns += count + count % 2;
    }

    bool IsEmpty() const { return least > most; }
    int32_t FirstPixel() const { return Checked((int64_t{least} + kHalfPixel - 1) >> 6); }
    int32_t EndPixel() const { return Checked((int64_t{most} + kHalfPixel) >> 6); }
    int32_t Capacity() const { return std::max(turns, 2); }

private:
    static int32_t Checked(int64_t pixel)
    {
        if (Magnitude(pixel) > kDeviceLimit)
            RaiseFontError(kBitmapTooLarge);
        return static_cast<int32_t>(pixel);
    }

    F26Dot6 least = INT32_MAX, most = INT32_MIN;
    int32_t turns = 0;
};

} // namespace

GlyphBitmapInfo MeasureGlyphBitmap(const Zone& glyph)
{
    Extent x, y;
    for (ZoneContour& contour : glyph.contours) {
        MergeRepeatedPoints(glyph, contour);
        if (contour.start < contour.end) {
            x.AddContour<&ScalerVector::x>(glyph.PointsOf(contour));
            y.AddContour<&ScalerVector::y>(glyph.PointsOf(contour));
        }
    }
    if (x.IsEmpty())
        return {};
    const GlyphBitmapInfo info = {true,         x.FirstPixel(), y.FirstPixel(), x.EndPixel(),
                                  y.EndPixel(), x.Capacity(),   y.Capacity()};
    const int64_t width = info.xMax - info.xMin, height = info.Rows().Height(), slot = sizeof(int16_t);
    if (std::max({height * info.RowBytes(), height * info.rowCapacity * slot, width * info.columnCapacity * slot}) >
            kMostBytes ||
        std::max(info.rowCapacity, info.columnCapacity) > kMostCrossings)
        RaiseFontError(kBitmapTooLarge);
    return info;
}
