/*
 * Turns the glyphs of one character code into a compound of closed paths. GlyphToOutline finds the
 * glyphs for the font's mode, has the library step through their segments at the font's size, and
 * lets GlyphOutline gather them. That class holds one open contour at a time and hands it to the
 * compound once it is closed. CanRead stops earlier: it only asks whether the library makes an
 * iterator at all.
 */
#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Text/TextFont.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"

#include <memory>

namespace {

Point2D ToFloat(const PVXPoint& p)
{
    return {static_cast<float>(FixedToDouble(p.x)), static_cast<float>(FixedToDouble(p.y))};
}

// Turns the segments of a glyph's outline into a compound. What can fail answers false.
class GlyphOutline {
public:
    explicit GlyphOutline(uint32_t flags) : flags(flags), outline(new ArtCompound) {}

    bool Read(SBOutlineIter* segments);
    ArtCompound* Release() { return outline.release(); }

private:
    bool Begin(const Point2D& start);
    bool Append(Segment2D* segment);
    bool Close();

    uint32_t flags;
    std::unique_ptr<ArtCompound> outline;
    std::unique_ptr<ArtPath> contour; // still open
};

bool GlyphOutline::Read(SBOutlineIter* segments)
{
    PVXPoint p[3];
    for (bool isSound = outline != nullptr; isSound;) {
        switch (SBNextOutlineSegment(segments, p)) {
        case kSBMoveTo:
            isSound = Begin(ToFloat(p[0]));
            break;
        case kSBLineTo:
            isSound = Append(new LineSegment2D(ToFloat(p[0])));
            break;
        case kSBCurveTo:
            isSound = Append(new BezierSegment2D(ToFloat(p[0]), ToFloat(p[1]), ToFloat(p[2])));
            break;
        case kSBClosePath:
            isSound = Close();
            break;
        // An outline may end without closing its last contour, so that one is closed here. After a
        // close segment nothing is open, and this does nothing.
        case kSBEnd:
            return Close();
        default:
            return false;
        }
    }
    return false;
}

bool GlyphOutline::Begin(const Point2D& start)
{
    if (!Close())
        return false;
    contour.reset(new ArtPath(start));
    return contour != nullptr;
}

bool GlyphOutline::Append(Segment2D* segment)
{
    // Owned before the test, so that a segment that comes without an open contour is deleted.
    std::unique_ptr<Segment2D> made(segment);
    return contour && contour->path.AppendNew(made.release()) == 0;
}

bool GlyphOutline::Close()
{
    if (!contour || contour->path.segments.IsEmpty()) // which encloses nothing
        return true;
    Path2D& path = contour->path;
    // A contour that stops short gets a straight last side: from (0,0) over (4,0) to (4,4), a line
    // back to (0,0) is added.
    if (!path.EndsAtStart() && path.AppendNew(new LineSegment2D(path.start)))
        return false;
    path.flags |= kPathClosed;
    path.UpdateCornerFlags(0);
    contour->SetFlags(flags);
    return outline->AppendNew(contour.release()) == 0;
}

} // namespace

bool TextFont::CanRead(uint16_t code) const
{
    constexpr Fixed kTrialMatrix[] = {kFixedOne, 0, 0, -kFixedOne};
    GlyphRun run;
    return FindGlyphs(code, run) && std::unique_ptr<SBOutlineIter, Deleter>(SBCreateOutlineIter(
                                        font, kTrialMatrix, DesignVector(), run.glyphs, run.count, 0));
}

ArtCompound* TextFont::GlyphToOutline(const PaintAttribute& paint, uint16_t code, bool& failed)
{
    const Fixed scale = size * kFixedOne;
    // The negative last entry turns the y axis over. At 12 points, (0.5, 0.75) in the glyph
    // becomes (6, -9).
    const Fixed toPage[] = {scale, 0, 0, -scale};
    GlyphRun run;
    if (!FindGlyphs(code, run) || SBGetGlyphLocations(font, run.glyphs, run.count, toPage, DesignVector()) != 0)
        return nullptr;
    const std::unique_ptr<SBOutlineIter, Deleter> segments(
        SBCreateOutlineIter(font, toPage, DesignVector(), run.glyphs, run.count, 0));
    // As with a missing glyph, `failed` stays untouched, so the caller can skip the character and
    // go on. Only an outline that breaks off while being read sets it.
    if (!segments)
        return nullptr;
    GlyphOutline outline(PaintFlagsOf(paint));
    if (outline.Read(segments.get()))
        return outline.Release();
    failed = true;
    return nullptr;
}
