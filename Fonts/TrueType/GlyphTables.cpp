/*
 * Turns glyph descriptions into outlines of lines and cubic curves. ReadOutline starts AddGlyph,
 * which finds the data with DataOf and either reads contours or, for a composite glyph, calls
 * itself through AddComponents for each part. All parts append to the one list of points in the
 * Assembly, so every step remembers where its own points begin. Once the list is complete, it is
 * shifted, scaled and cut into contours for AddSegments.
 */
#include "Fonts/TrueType/GlyphTables.h"

#include "Fonts/FontBytes.h"

#include <algorithm>

namespace {

enum PointFlag : uint8_t {
    kOnCurve = 0x1,
    kShortX = 0x2,
    kRepeats = 0x8,
    kSameX = 0x10
}; // those of y are the next bits

enum ComponentFlag : uint16_t {
    kWordArguments = 0x1,
    kArgumentsAreOffsets = 0x2, // else the numbers of two points that are to meet
    kHasScale = 0x8,
    kMoreComponents = 0x20,
    kHasTwoScales = 0x40,
    kHasMatrix = 0x80,
    kGivesMetrics = 0x200,
    kScaledOffset = 0x800,
};

// Bounds the nesting, so that a glyph that contains itself ends in an error instead of endless
// recursion.
constexpr int kDeepestComponent = 16;
constexpr size_t kMostPoints = 0x10000;

// With kShortX set, kSameX is the sign.
int ReadStep(FontBytes& data, uint8_t flags)
{
    // A short step is a byte without a sign: with kSameX set, 5 means +5, otherwise -5. For a step
    // that isn't short the same bit means no change, and no bytes are read.
    if (flags & kShortX)
        return flags & kSameX ? data.U8() : -data.U8();
    return flags & kSameX ? 0 : data.S16();
}

int ReadArgument(FontBytes& data, uint16_t flags)
{
    // Offsets can be negative, while point numbers can't, hence the signed and unsigned reads.
    if (flags & kArgumentsAreOffsets)
        return flags & kWordArguments ? data.S16() : data.S8();
    return flags & kWordArguments ? data.U16() : data.U8();
}

FontMatrix ReadMatrix(FontBytes& data, uint16_t flags)
{
    // The numbers have 14 bits of fraction, so 0x4000 is 1.
    const auto next = [&] { return data.S16() / 16384.0; };
    if (flags & kHasScale) {
        const double scale = next();
        return {scale, 0, 0, scale};
    }
    if (flags & kHasTwoScales)
        return {next(), 0, 0, next()};
    return flags & kHasMatrix ? FontMatrix{next(), next(), next(), next()} : FontMatrix();
}

} // namespace

GlyphTables::GlyphTables(const SfntDirectory& directory, bool hasLongOffsets, uint16_t unitsPerEm)
    : offsets(directory.Read("loca")),
      glyphs(directory.Read("glyf")),
      widths(directory.Read("hmtx")),
      hasLongOffsets(hasLongOffsets),
      unitsPerEm(unitsPerEm),
      glyphCount(FontBytes(directory.Read("maxp"), 4).U16()),
      widthCount(FontBytes(directory.Read("hhea"), 34).U16())
{
    // AddGlyph takes widthCount - 1 as the last entry with a width, which would wrap around at 0.
    if (widthCount == 0)
        RaiseFontError();
}

std::string_view GlyphTables::DataOf(uint32_t glyph) const
{
    if (glyph >= glyphCount)
        RaiseFontError();
    // Each glyph ends where the next begins, so two neighbouring entries are read. Short offsets
    // are stored halved: for glyph 3 they are at bytes 6 and 8, and the values 50 and 80 mean
    // bytes 100 to 160.
    FontBytes entry(offsets, glyph * (hasLongOffsets ? 4 : 2));
    const auto next = [&] { return hasLongOffsets ? entry.U32() : 2u * entry.U16(); };
    const uint32_t start = next(), end = next();
    return FontBytes(glyphs, start).Take(end - start);
}

void GlyphTables::AddContours(FontBytes& data, int contourCount, std::vector<Point>& points)
{
    const size_t first = points.size();
    for (int contour = 0; contour < contourCount; ++contour) {
        // The stored number is the contour's last point within this glyph, so the points of
        // earlier components have to be added.
        const size_t end = first + data.U16() + 1;
        // Each contour has to end after the one before it, which rules out empty ones, and the
        // total stays bounded.
        if (end <= points.size() || end > kMostPoints)
            RaiseFontError();
        points.resize(end);
        points.back().endsContour = true;
    }
    data.Skip(data.U16()); // the instructions

    std::vector<uint8_t> flags;
    while (first + flags.size() < points.size()) {
        const uint8_t flag = data.U8();
        // A repeated flag is followed by the number of further copies. A run may reach past the
        // last point; the surplus is never looked at.
        flags.insert(flags.end(), flag & kRepeats ? 1 + data.U8() : 1, flag);
    }
    // Coordinates are stored as steps from the point before, first all of x and then all of y.
    // Shifting a flag right by one puts the bits for y where ReadStep expects those for x.
    double x = 0, y = 0;
    for (size_t i = first; i < points.size(); ++i) {
        points[i].isOnCurve = flags[i - first] & kOnCurve;
        points[i].place.x = x += ReadStep(data, flags[i - first]);
    }
    for (size_t i = first; i < points.size(); ++i)
        points[i].place.y = y += ReadStep(data, flags[i - first] >> 1);
}

void GlyphTables::AddComponents(FontBytes& data, Assembly& assembly, int depth, Metrics& metrics) const
{
    std::vector<Point>& points = assembly.points;
    const size_t ownFirst = points.size();
    // The flag is set at the start only to enter the loop; from then on each component tells
    // whether another follows.
    for (uint16_t flags = kMoreComponents; flags & kMoreComponents;) {
        // Depth alone wouldn't stop a glyph whose parts multiply at each level, so a count shared
        // by the whole assembly limits the total as well.
        if (depth >= kDeepestComponent || assembly.componentsLeft-- == 0)
            RaiseFontError();
        flags = data.U16();
        const uint16_t glyph = data.U16();
        const int one = ReadArgument(data, flags), other = ReadArgument(data, flags);
        const FontMatrix matrix = ReadMatrix(data, flags);

        const size_t first = points.size();
        const Metrics own = AddGlyph(glyph, assembly, depth + 1);
        // Width and origin then come from this component; if several have the flag, the last one
        // wins.
        if (flags & kGivesMetrics)
            metrics = own;

        FontPoint offset = {double(one), double(other)};
        if (!(flags & kArgumentsAreOffsets)) {
            // The first number counts through the parts already placed, and the second through the
            // one just added. Both have to be within their own range before the points are read.
            if (ownFirst + one >= first || first + other >= points.size())
                RaiseFontError();
            // The new point has to be mapped before subtracting, as its whole component is mapped
            // below; the two points then coincide.
            offset = points[ownFirst + one].place - matrix.Map(points[first + other].place);
        } else if (flags & kScaledOffset) {
            // The offset goes through the matrix as well: with a scale of 2, an offset of 10 moves
            // the part by 20.
            offset = matrix.Map(offset);
        }
        // Only the points that this component added are changed, including those of its nested
        // parts.
        for (size_t i = first; i < points.size(); ++i)
            points[i].place = matrix.Map(points[i].place) + offset;
    }
}

GlyphTables::Metrics GlyphTables::AddGlyph(uint32_t glyph, Assembly& assembly, int depth) const
{
    FontBytes data(DataOf(glyph));
    // Pairs of width and left bearing; the glyphs behind them share the last width.
    Metrics metrics = {0, double(FontBytes(widths, 4 * std::min(glyph, widthCount - 1)).U16())};
    // A glyph without data, such as a space, still has its width.
    if (data.AtEnd())
        return metrics;

    // Behind the pairs come bare bearings of two bytes. With 3 widths, the bearing of glyph 5 is
    // at 4 * 3 + 2 * (5 - 3) = 16, which is 2 * (5 + 3).
    const size_t bearingAt = glyph < widthCount ? 4 * glyph + 2 : 2 * (glyph + widthCount);
    // A table that ends too early for this bearing counts as giving 0.
    const int bearing = bearingAt + 2 <= widths.size() ? FontBytes(widths, bearingAt).S16() : 0;
    const int contourCount = data.S16();
    // Subtracting this origin later puts the left edge of the glyph's box at its left bearing.
    metrics.origin = data.S16() - bearing;
    data.Skip(6); // the rest of its box
    if (contourCount > 0)
        AddContours(data, contourCount, assembly.points);
    else if (contourCount < 0)
        AddComponents(data, assembly, depth, metrics);
    return metrics;
}

// Between two points off the curve lies one on it. Each parabola is a cubic exactly.
void GlyphTables::AddSegments(const Point* contour, size_t count, Outline& outline)
{
    // The index wraps around, so the loop below can run past the end of the contour and close it.
    const auto at = [&](size_t index) -> const Point& { return contour[index % count]; };
    const auto anchorBehind = [&](size_t control) {
        const Point& next = at(control + 1);
        return next.isOnCurve ? next.place : (at(control).place + next.place) * 0.5;
    };
    // If no point is on the curve, start equals count, which wraps to point 0; the pen then begins
    // halfway between points 0 and 1, and the last curve ends there again.
    const size_t start = std::find_if(contour, contour + count, [](const Point& p) { return p.isOnCurve; }) - contour;
    FontPoint pen = start < count ? at(start).place : anchorBehind(start);
    outline.segments.push_back({kSBMoveTo, {pen}});
    for (size_t i = start + 1; i <= start + count; ++i) {
        const Point& point = at(i);
        if (!point.isOnCurve) {
            const FontPoint end = anchorBehind(i);
            // Each inner control point lies two thirds of the way from an end of the parabola to
            // its single control point.
            outline.segments.push_back(
                {kSBCurveTo, {(pen + point.place * 2) * (1 / 3.0), (end + point.place * 2) * (1 / 3.0), end}});
            pen = end;
        } else if (at(i - 1).isOnCurve) {
            // After a point off the curve, the curve has already ended here, so a line is drawn
            // only between two points that are both on it.
            outline.segments.push_back({kSBLineTo, {pen = point.place}});
        }
    }
    outline.segments.push_back({kSBClosePath});
}

Outline GlyphTables::ReadOutline(uint32_t glyph) const
{
    Assembly assembly;
    const Metrics metrics = AddGlyph(glyph, assembly, 0);
    Outline outline = {{}, metrics.advance / unitsPerEm};
    const Point* contour = assembly.points.data();
    for (Point& point : assembly.points) {
        // Every point of a contour has been converted by the time its last one is reached and
        // AddSegments runs.
        point.place = (point.place - FontPoint{metrics.origin, 0}) * (1 / unitsPerEm);
        if (!point.endsContour)
            continue;
        if (&point > contour) // a point alone is only a mark for hints
            AddSegments(contour, &point + 1 - contour, outline);
        // The next contour starts right behind this one, even when this one was skipped.
        contour = &point + 1;
    }
    return outline;
}
