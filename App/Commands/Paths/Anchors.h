#pragma once

#include "App/Art/Paths/ArtPath.h"

#include <memory>

// What the commands on paths do to anchors. An anchor is named by the index of the segment that ends at it.

constexpr int32_t kStartAnchor = -1;

// An anchor and the tips of its handles, on the page. A handle that lies on the anchor is none.
struct AnchorPoints {
    Point2D incoming;
    Point2D anchor;
    Point2D outgoing;
};

struct ArtSelection {
    // The path and the anchor that a hit belongs to (see PathHit); null when it is on no path.
    static ArtPath* FindEntry(BaseObject* hit, int hitKind, int32_t& index);
};

inline int32_t LastAnchor(const Path2D& contour)
{
    return contour.segments.Count() - 1;
}

void Reshaped(Path2D& contour); // after its points were changed directly
void SetCorner(Path2D& contour, int32_t anchor, bool isCorner);
void SelectOnlyAnchor(ArtPath& path, int32_t anchor);
void SelectOnlySegment(ArtPath& path, int32_t index); // and neither of its anchors
void DeleteSegment(Path2D& contour, int32_t index);

// The handles of a segment as offsets from their anchors; a line has none.
Point2D LeavingHandle(const Path2D& contour, int32_t index);
Point2D ArrivingHandle(const Path2D& contour, int32_t index);

// A line with a corner at its end where neither anchor has a handle, else a curve. Null without memory.
Segment2D* NewSegment(const Bezier2D& shape, bool endsInCorner);

// Both keep the name, and answer null without memory.
std::unique_ptr<ArtPath> CopyPath(const ArtPath& path);
std::unique_ptr<ArtPath> CopyPathReversed(const ArtPath& path);
