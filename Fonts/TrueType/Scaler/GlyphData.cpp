/*
 * Turns the bytes of a glyph's record into points and contours at the start of room that the
 * caller owns, and raises when they don't fit. The ends of the contours are read first, since the
 * last of them gives the number of points; the instructions follow, then flags and coordinates.
 * Places stay in the font's units here.
 */
#include "Fonts/TrueType/Scaler/GlyphData.h"

#include "Fonts/TrueType/Scaler/ScalerState.h"

namespace {

enum PointFlag : uint8_t { // those of y are the next bits to those of x
    kOnCurve = 0x1,
    kShortX = 0x2,
    kRepeats = 0x8,
    kSameX = 0x10,
};

// With kShortX set, kSameX is the sign.
inline int ReadStep(FontBytes& data, uint8_t flags)
{
    // Flags 0x12 add a byte and 0x2 subtract one; without kShortX, 0x10 repeats the last
    // coordinate and reads nothing.
    if (flags & kShortX)
        return flags & kSameX ? data.U8() : -data.U8();
    return flags & kSameX ? 0 : data.S16();
}

int ReadArgument(FontBytes& data, uint16_t flags)
{
    // Offsets are signed and point numbers are not: the byte 0xFF is -1 as an offset but point
    // 255.
    if (flags & kArgumentsAreOffsets)
        return flags & kWordArguments ? data.S16() : data.S8();
    return flags & kWordArguments ? data.U16() : data.U8();
}

Zone TakeRoom(const Zone& room, size_t pointCount, size_t contourCount)
{
    if (contourCount > room.contours.size())
        RaiseFontError(kTooManyContours);
    // Counting the phantom points here lets later steps set them behind the glyph's own points
    // without another check.
    if (pointCount + kPhantomPoints > room.points.size())
        RaiseFontError(kTooManyPoints);
    return {room.points.first(pointCount + kPhantomPoints), room.contours.first(contourCount)};
}

// Answers the number of points.
int32_t ReadContours(FontBytes& data, std::span<ZoneContour> contours)
{
    int32_t next = 0;
    for (ZoneContour& contour : contours) {
        contour = {next, data.U16()};
        // After an end of 3 the next contour starts at 4, so an end of 4 is a single point and a
        // second 3 raises.
        if (contour.end < contour.start)
            RaiseFontError();
        next = contour.end + 1;
    }
    return next;
}

// Until the coordinates are read, each point holds its flags in place of its touches.
void ReadPoints(FontBytes data, std::span<ZonePoint> points)
{
    for (auto point = points.begin(); point != points.end();) {
        const uint8_t flags = data.U8();
        // A run that would go past the last point is cut short there.
        for (int count = flags & kRepeats ? 1 + data.U8() : 1; count > 0 && point != points.end(); --count)
            (point++)->touched = flags;
    }
    ScalerVector pen;
    for (ZonePoint& point : points)
        point.unscaled.x = pen.x += ReadStep(data, point.touched);
    for (ZonePoint& point : points) {
        // The shift lets ReadStep serve y too: 0x24 becomes 0x12, a positive byte.
        point.unscaled.y = pen.y += ReadStep(data, point.touched >> 1);
        point.isOnCurve = point.touched & kOnCurve;
        point.mayOverlap = false;
        point.touched = 0;
    }
}

} // namespace

std::string_view ReadInstructions(FontBytes& data)
{
    const int16_t length = data.S16();
    if (length < 0)
        RaiseFontError();
    return data.Take(length);
}

SimpleGlyph ParseSimpleGlyph(FontBytes& data, int contourCount, const MaxProfile& limits, const Zone& room)
{
    if (contourCount > limits.maxContours)
        RaiseFontError(kTooManyContours);
    // The number of points is still unknown, so room is taken for the contours alone and once more
    // below for both.
    const int32_t pointCount = ReadContours(data, TakeRoom(room, 0, contourCount).contours);
    if (pointCount > limits.maxPoints)
        RaiseFontError(kTooManyPoints);
    const SimpleGlyph glyph = {TakeRoom(room, pointCount, contourCount), ReadInstructions(data)};
    ReadPoints(data, glyph.zone.points.first(pointCount));
    return glyph;
}

SimpleGlyph MakeEmptyGlyph(const Zone& room)
{
    const Zone zone = TakeRoom(room, 1, 1);
    zone.contours[0] = {};
    zone.points[0] = {};
    zone.points[0].isOnCurve = true;
    return {zone, {}};
}

GlyphComponent::GlyphComponent(FontBytes& data)
    : flags(data.U16()),
      glyph(data.U16()),
      arguments{ReadArgument(data, flags), ReadArgument(data, flags)}
{
    const auto next = [&] { return data.S16() * (kFixedOne / kUnitLength); };
    auto& m = matrix.m;
    if (flags & kHasMatrix) {
        for (Fixed* const element : {&m[0][0], &m[0][1], &m[1][0], &m[1][1]})
            *element = next();
    } else if (IsTransformed()) {
        // A single scale serves both axes; two scales are read as x, then y.
        m[0][0] = next();
        m[1][1] = flags & kHasScale ? m[0][0] : next();
    }
}
