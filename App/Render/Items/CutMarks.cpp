/*
 * Finds for each segment of a piece the segment of the whole face that it runs along, and copies
 * that one's marks. A segment without such an origin is a cut, and loses its stroke if cuts are
 * hidden.
 */
#include "App/Render/Items/CutMarks.h"

#include "App/PlanarMap/FaceRecord.h"
#include "App/Render/Items/Outlines.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"

namespace {

void MarkContour(Path2D& contour, const Outlines& whole, Cuts cuts)
{
    const int32_t count = contour.segments.Count();
    // The middle is looked up because an end may touch the outline though the segment is a cut.
    // All origins are found first, since the corner test below needs the next one's too.
    std::vector<const Segment2D*> origins;
    for (int32_t i = 0; i < count; i++)
        origins.push_back(whole.SegmentAt(contour.segments[i]->PointAt(contour.GetAnchor(i), 0.5f)));

    for (int32_t i = 0; i < count; i++) {
        Segment2D& segment = *contour.segments[i];
        if (origins[i])
            segment.flags |= origins[i]->flags & kSegOnCollapsedEdge;
        if (origins[i] ? origins[i]->flags & kSegNoStroke : cuts == Cuts::kHidden) {
            segment.flags |= kSegNoStroke;
            contour.flags |= kPathHasNoStroke;
        }
        if (!origins[i] != !origins[(i + 1) % count])
            segment.flags |= kSegCorner;
    }
}

} // namespace

void MarkCuts(FaceRecord& piece, const FaceRecord& whole, Cuts cuts)
{
    constexpr double kOnOutline = 0.0005; // of the size of the face
    const Rect2D bounds = whole.GetBounds();
    // A face that measures 200 across its diagonal gives a tolerance of 0.1.
    Outlines outlines(static_cast<float>(kOnOutline * (bounds.MaxCorner() - bounds.MinCorner()).Length()));
    outlines.Add(*whole.outline);
    for (const Path2D* hole : whole.holes)
        outlines.Add(*hole);
    MarkContour(*piece.outline, outlines, cuts);
    for (Path2D* hole : piece.holes)
        MarkContour(*hole, outlines, cuts);
}
