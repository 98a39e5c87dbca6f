/*
 * Clips one path to a region and returns new art, or null or an empty container where nothing is
 * left. Flags, rectangles and bounds settle the simple cases first, since the exact way has to
 * flatten curves. For the others, a PathClip works with only the part of the region near the path:
 * it combines areas as polygons and cuts lines as polylines. The pieces are gathered in a group or
 * a compound, and a single piece is returned without it.
 */
#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Clip/ClipRegion.h"
#include "App/Art/Clip/NearbyRegion.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"

#include <algorithm>
#include <memory>

namespace {

// --- Where the bounds alone decide

bool IsWithinRegion(const Rect2D& bounds, const Path2D& region)
{
    if (region.flags & kPathRect)
        return LiesWithin(bounds, region.GetBounds());
    Point2D corners[4];
    bounds.GetCorners(corners);
    // A convex outline that holds all four corners holds the whole rectangle; a corner on the
    // outline itself counts as held. For a region that is not convex the corners prove nothing, so
    // the answer is false and the exact clipping decides.
    return (region.flags & kPathConvex) && std::all_of(std::begin(corners), std::end(corners), [&](const Point2D& p) {
               return region.Contains(p) != kPointOutside;
           });
}

// --- Art made of the pieces

// Of an only child itself; then the container is gone.
Art* WithoutNeedlessContainer(std::unique_ptr<ArtComplex> container)
{
    return container->children.Count() == 1 ? UnwrapSingleChild(container.release()) : container.release();
}

// One art object and the region near it. Lives and clips inside a FailureTrap.
class PathClip {
public:
    PathClip(const ArtPath& art, const PathSet& region) : art(art), region(region) {}

    Art* ClipArea(const Rect2D& regionBounds, int32_t& crossings) const;
    Art* ClipLine(bool asLines) const;

private:
    int32_t Combine(const Rect2D& regionBounds, PathSet& inside) const;

    const ArtPath& art;
    const PathSet& region; // empty where it covers nothing
};

// Starts at the last vertex so that the closing side is tested too: vertices A, B, C give the
// sides CA, AB and BC. The outline must have at least one vertex.
bool CrossesItself(const SweepContour& outline)
{
    Path2D contour(outline[outline.Count() - 1].ToPoint2D());
    for (const SweepVertex& vertex : outline)
        contour.AppendNew(new LineSegment2D(vertex.ToPoint2D()));
    return PathsCross(contour, contour);
}

// Appends the outlines of the area in the region and answers how often they cross it. A combination would leave out
// what the contour goes around twice, so then the faces take its place. Shading never crosses itself, and there is much
// of it.
int32_t PathClip::Combine(const Rect2D& regionBounds, PathSet& inside) const
{
    // Detours far outside the bounds of the region are dropped here, since they cannot change what
    // lies inside it.
    const auto add = [&regionBounds](PathSet& area, const Path2D& contour) {
        const std::unique_ptr<SweepContour> outline(FlattenPathToContour(contour, kVertexOfArt));
        area.Add(NewNearbyOutline(*outline, regionBounds));
    };
    PathSet whole;
    add(whole, art.path);
    // Shading is asked for first, which spares it the costly crossing test. An open path without
    // shading goes on to the faces even if it never crosses itself.
    if ((art.flags & kArtShading) || (art.path.EndsAtStart() && !CrossesItself(*whole[0])))
        return CombinePathSets(region, whole, inside);

    PtrList<Path2D> contours;
    contours.Append(const_cast<Path2D*>(&art.path));
    const PlanarMapFaces faces = FindPaintedFaces(contours);
    int32_t crossings = 0;
    // Each face is combined together with its own holes, so that they are cut out of it. The
    // results of all faces gather in the same set, and their crossings add up.
    for (const FaceRecord* face : *faces) {
        PathSet area;
        add(area, *face->outline);
        for (const Path2D* hole : face->holes)
            add(area, *hole);
        crossings += CombinePathSets(region, area, inside);
    }
    return crossings;
}

// Outlines run clockwise around what they enclose, holes the other way.
bool HasHoles(const OwningList<Path2D>& outlines)
{
    return !std::all_of(outlines.begin(), outlines.end(), [](const Path2D* outline) { return outline->IsClockwise(); });
}

Art* PathClip::ClipArea(const Rect2D& regionBounds, int32_t& crossings) const
{
    PathSet inside;
    // With an empty region the crossings keep the 0 that ClipToRegion has set, no outlines arise,
    // and the result is an empty container.
    if (!region.IsEmpty())
        crossings = Combine(regionBounds, inside);
    OwningList<Path2D> outlines;
    for (const SweepContour* contour : inside)
        outlines.Append(PathFromContour(*contour, art.flags & kArtStroked));

    // Holes are holes only together with what they lie in.
    const bool isMask = art.flags & kArtMask;
    // A mask becomes a compound even without holes. Masks that follow each other show only what
    // they have in common, so two separate pieces of one mask would hide everything between them;
    // the contours of a compound are united instead.
    std::unique_ptr<ArtComplex> container;
    if (isMask || HasHoles(outlines))
        container.reset(new ArtCompound);
    else
        container.reset(new ArtGroup);
    if (isMask)
        container->SetFlags(kArtMask);

    // A member that runs counterclockwise is a hole in its compound. The combination returns
    // outlines that run clockwise, so they are turned around, or the hole would become solid.
    const bool keepsDirection = (art.flags & kArtCompoundMember) && !art.path.IsClockwise();
    for (Path2D* outline : outlines) {
        if (keepsDirection)
            outline->Reverse();
        ArtPath* const piece = art.NewPiece();
        piece->path.start = outline->start;
        piece->path.flags = outline->flags;
        piece->path.TakeSegments(*outline);
        if (!(art.path.flags & kPathRect))
            piece->path.flags |= kPathWarped;
        piece->TakeFlags(art.flags);
        container->AppendChild(piece);
    }
    container->SetAttrIndex(nullptr, art.attrIndex, false);
    return LockOrHideLike(art, WithoutNeedlessContainer(std::move(container)));
}

// The region cuts the flattened path into runs, each of which becomes a piece of its own. Nothing
// is closed along the border of the region, so no line appears there that the path did not have.
Art* PathClip::ClipLine(bool asLines) const
{
    OwningList<Path2D> inside;
    int32_t dropped = 0;
    if (!region.IsEmpty()) {
        const std::unique_ptr<SweepContour> outline(FlattenPathToContour(art.path, kVertexOfArt));
        region.ClipPolyline(*outline, inside, dropped);
    }

    std::unique_ptr<ArtComplex> group(new ArtGroup);
    for (const Path2D* line : inside) {
        ArtPath* const piece = art.NewPiece();
        piece->SetPath(*line);
        if (asLines) {
            // Bare lines carry nothing over from the flags of the art; the other branch keeps
            // them, but without the fill, which an open run could not bound.
            piece->SetFlags(kArtStroked);
        } else {
            piece->TakeFlags((art.flags | kArtStroked) & ~kArtFilled);
            if (!(art.path.flags & kPathRect))
                piece->path.flags |= kPathWarped;
            // A closed path that the region cuts leaves open runs. With the flag still set, a run
            // would count as closed across the gap.
            if (!line->EndsAtStart())
                piece->path.flags &= ~kPathClosed;
        }
        group->AppendChild(piece);
    }
    return LockOrHideLike(art, WithoutNeedlessContainer(std::move(group)));
}

} // namespace

// Null when no piece can be made or the contour cannot be set; a piece that was begun is then
// deleted. Otherwise the caller owns the result.
ArtPath* ArtPath::NewPieceWith(const Path2D& contour, uint32_t artFlags) const
{
    std::unique_ptr<ArtPath> piece(NewPiece());
    if (!piece || piece->SetPath(contour))
        return nullptr;
    piece->TakeFlags(artFlags);
    return piece.release();
}

// Both the contour and the region are rectangles.
Art* ArtPath::ClipRectangle(const Rect2D& region) const
{
    const Rect2D& own = path.GetBounds();
    // For x from 0 to 10 and a region from 6 to 20, the common part runs from 6 to 10. If the
    // region starts at 10, x0 and x1 are both 10, and rectangles that merely touch give null.
    const Rect2D common(std::max(own.x0, region.x0), std::max(own.y0, region.y0), std::min(own.x1, region.x1),
                        std::min(own.y1, region.y1));
    if (common.x1 <= common.x0 || common.y1 <= common.y0)
        return nullptr;
    std::unique_ptr<ArtPath> piece(NewPiece());
    if (!piece || piece->SetRectangle(common.x0, common.y0, common.x1, common.y1))
        return nullptr;
    for (Segment2D* side : piece->path.segments)
        side->flags &= ~kSegCorner; // files tell marked corners from those that clipping has made
    // The bits for valid bounds describe the uncut rectangle, so they must not come along to the
    // smaller one.
    piece->path.flags = path.flags & ~kPathAnyBoundsValid;
    piece->TakeFlags(flags);
    return piece.release();
}

// The order of the tests matters: art that is exempt from clipping or takes the shape of the
// region must leave before any test of bounds could drop it. The caller owns what is returned, and
// the path itself stays, apart from the shaded mark on its flags.
Art* ArtPath::ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines)
{
    ClipProgress.PollCancel(__FILE__, __LINE__);
    ClipProgress.CountStep(1);
    userInterface->SpinBusyCursor();
    if (flags & kArtShading)
        path.flags |= kPathShaded;
    int32_t ignored = 0;
    // Callers may pass null for the count; the reference gives the code below a place to write in
    // either case.
    int32_t& crossingCount = crossings ? *crossings : ignored;
    crossingCount = 0;

    if (flags & kArtUnclipped)
        return NewPieceWith(path, (flags & (kArtPainted | kArtRaster)) | (flags & kArtShading ? kArtStroked : 0u));
    if (flags & kArtTakesRegion) {
        ArtPath* const piece = NewPieceWith(region, flags);
        if (piece)
            piece->path.flags |= kPathClosed;
        return piece;
    }
    // The combined bits are nonzero only when both the path and the region are rectangles.
    if ((path.flags & region.flags & kPathRect) && !(flags & kArtStroked))
        return ClipRectangle(region.GetBounds());
    const bool isLine = asLines && !path.EndsAtStart();
    const auto uncut = [&] {
        return isLine ? NewPieceWith(path, kArtStroked | (flags & kArtLockedOrHidden)) : Clone();
    };
    if (IsWithinRegion(path.GetBounds(), region))
        return uncut();
    if (path.segments.IsEmpty() || !path.GetBounds().Intersects(region.GetBounds()))
        return nullptr;

    // An open path that is wanted as a line is never treated as an area, even when it is filled.
    const bool isArea = (flags & (kArtFilled | kArtMask | kArtRaster)) && !isLine;
    if (!isArea && !isLine && !(flags & kArtStroked))
        return new ArtGroup;
    return MakeWhole([&]() -> Art* {
        const ClipRegion whole(region, regionSet);
        PathSet nearby;
        // When the region covers nothing here, `nearby` is empty and the clip below returns an
        // empty container rather than null.
        if (FindNearbyRegion(whole.area, path.GetBounds(), nearby) == kCoversAll)
            return uncut();
        const PathClip clip(*this, nearby);
        return isArea ? clip.ClipArea(region.GetBounds(), crossingCount) : clip.ClipLine(asLines);
    });
}

// Copies this path, not the other object, if the other one reaches into both the contour and the
// rectangle. Bounds are compared first because that is cheap. Only paths and raster art have a
// contour for the last, closer test; for anything else the bounds decide.
Art* ArtPath::CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const
{
    if (!other)
        return nullptr;
    const Rect2D bounds = other->Bounds();
    if (!bounds.Intersects(rect) || !contour.HitsRect(bounds))
        return nullptr;
    const bool isPath = other->GetType() == kTypeArtPath || other->GetType() == kTypeRasterArt;
    return !isPath || static_cast<ArtPath*>(other)->path.HitsRect(rect) ? Clone() : nullptr;
}
