/*
 * Flattens a tree of art into a list of paths, and cuts a path into the pieces that surfaces are
 * swept from. The lists hold pointers into the art and own nothing, so the art has to outlive
 * them. Pieces name their segments by index, which holds only while the contour keeps the same
 * segments.
 */
#include "App/Scene/Solids/ContourPieces.h"

#include "App/Art/Groups/ArtComplex.h"

namespace {

constexpr float kThird = 1.0f / 3;

void CollectPaths(Art& art, std::vector<ArtPath*>& paths)
{
    if (const ArtComplex* container = AsInnerContainer(&art)) {
        for (Art* child : container->children)
            CollectPaths(*child, paths);
    } else if (art.GetType() == kTypeArtPath || art.GetType() == kTypeRasterArt) {
        ArtPath& path = static_cast<ArtPath&>(art);
        if (!path.path.segments.IsEmpty())
            paths.push_back(&path);
    }
}

} // namespace

std::vector<ArtPath*> PathsOf(Art& art)
{
    std::vector<ArtPath*> paths;
    CollectPaths(art, paths);
    return paths;
}

std::vector<const Path2D*> ContoursOf(const std::vector<ArtPath*>& paths)
{
    std::vector<const Path2D*> contours;
    for (const ArtPath* path : paths)
        contours.push_back(&path->path);
    return contours;
}

std::vector<ContourPiece> CutIntoPieces(Path2D& contour)
{
    contour.MarkCorners();
    const CursorGuard guard(contour.segments);
    const int32_t count = contour.segments.Count();
    const bool closed = contour.EndsAtStart();

    std::vector<ContourPiece> pieces;
    int32_t first = 0;
    // A piece ends at a straight segment, at a corner or at the last segment. A line, a curve, a
    // curve with a corner and two more curves give (0, 1), (1, 2) and (3, 2) as first and count.
    for (int32_t last = 0; last < count; last++) {
        const Segment2D& segment = *contour.segments[last];
        const bool straight = !segment.IsCurve();
        if (!straight && !(segment.flags & kSegCorner) && last < count - 1)
            continue;
        contour.segments.SetCursor(last);
        // Asks about the joint before the piece: in a closed contour of 5 segments the first piece
        // looks back to segment 4, in an open one to -1.
        const int smooth = contour.IsSmoothAt(first == 0 && closed ? count - 1 : first - 1);
        pieces.push_back({.first = first,
                          .count = last + 1 - first,
                          .straight = straight,
                          .smoothStart = (smooth & kSmoothStart) != 0,
                          .smoothEnd = (smooth & kSmoothEnd) != 0,
                          .isLoop = closed && last + 1 - first == count});
        first = last + 1;
    }
    return pieces;
}

Bezier2D CubicOf(const Path2D& contour, int32_t segment)
{
    const Bezier2D curve = contour.segments[segment]->Curve(contour.GetAnchor(segment));
    if (contour.segments[segment]->IsCurve())
        return curve;
    // From x = 0 to x = 9, the inner points get 3 and 6.
    const Point2D third = (curve.p3 - curve.p0) * kThird;
    return {curve.p0, curve.p0 + third, curve.p3 - third, curve.p3};
}
