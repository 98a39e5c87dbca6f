/*
 * Moves the selected anchors onto their average in two passes over the same contours. The first
 * only adds up, so the target stays fixed while the second moves the points. The geometry is saved
 * before either, and Undo puts it back.
 */
#include "App/Commands/Paths/ApplyPathModeCommand.h"

#include "App/Art/Artwork.h"
#include "App/Art/FreeObjects.h"
#include "App/Commands/Paths/Anchors.h"

namespace {

template<class Visitor>
void ForEachSelectedContour(Artwork& artwork, Visitor visit)
{
    artwork.ForEachOfType(
        [&](Art& art) {
            if (art.GetType() == kTypeArtPath && IsTaken(art) && !art.IsInText())
                visit(static_cast<ArtPath&>(art).path);
            return 0;
        },
        kTypeArtPath);
}

Point2D AverageOfSelectedAnchors(Artwork& artwork)
{
    double x = 0;
    double y = 0;
    int32_t count = 0;
    ForEachSelectedContour(artwork, [&](const Path2D& contour) {
        // A closed contour of four segments counts anchors 1 to 4, so the shared point weighs only
        // once.
        const int32_t first = contour.IsClosed() && !contour.segments.IsEmpty(); // its start is its last anchor too
        for (int32_t i = first; i <= contour.segments.Count(); i++) {
            if (contour.IsAnchorSelected(i)) {
                x += contour.GetAnchor(i).x;
                y += contour.GetAnchor(i).y;
                count++;
            }
        }
    });
    return count ? Point2D(static_cast<float>(x / count), static_cast<float>(y / count)) : Point2D();
}

// Anchor 0 is the start.
void MoveAnchor(Path2D& contour, int32_t index, const Point2D& target)
{
    // This is a reference into the contour. It is written last, because the handles are carried by
    // their distance from the old place: with the anchor at 3 and its handle at 5, a target of 10
    // takes the handle to 12.
    Point2D& anchor = index > 0 ? contour.segments[index - 1]->GetEndPoint() : contour.start;
    // A handle that lies on the anchor stays on it, whatever the rounding.
    const auto carry = [&](Point2D& handle) { handle = target + (handle - anchor); };
    if (index > 0 && contour.segments[index - 1]->IsCurve())
        carry(contour.segments[index - 1]->GetPoint(1));
    if (index < contour.segments.Count() && contour.segments[index]->IsCurve())
        carry(contour.segments[index]->GetPoint(0));
    anchor = target;
}

} // namespace

int ApplyPathModeCommand::Do()
{
    if (saved.Save(artwork))
        return 1;
    const Point2D average = AverageOfSelectedAnchors(artwork);
    bool hasMoved = false;
    ForEachSelectedContour(artwork, [&](Path2D& contour) {
        // Index 0 is not left out here for closed contours: the start and the end of the last
        // segment are stored apart.
        for (int32_t i = 0; i <= contour.segments.Count(); i++) {
            const Point2D anchor = contour.GetAnchor(i);
            // For anchors (0, 0) and (4, 2), kSameY gives (0, 1) and (4, 1), kSameX gives (2, 0)
            // and (2, 2), and kSamePlace puts both on (2, 1).
            const Point2D target(choice == kSameY ? anchor.x : average.x, choice == kSameX ? anchor.y : average.y);
            if (!contour.IsAnchorSelected(i) || target == anchor)
                continue;
            MoveAnchor(contour, i, target);
            hasMoved = true;
        }
        Reshaped(contour);
    });
    // This also covers an empty selection, where the average is a mere default that no anchor
    // takes.
    return hasMoved ? 0 : kCommandRefused;
}

int ApplyPathModeCommand::Undo()
{
    saved.Restore(artwork);
    return 0;
}
