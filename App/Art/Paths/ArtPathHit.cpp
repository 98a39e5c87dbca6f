/*
 * Answers clicks and selection rectangles in three ways: by the path's geometry on the page, by
 * its geometry through a camera, and by drawing it into a HitPort. The geometric tests compare
 * bounds first and look at segments only when those match. In SelectInRect and
 * SelectInRectWithPort, mode 0 merely asks, while other modes change the selection.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Paths/HitPort.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/CameraMapping.h"

// What a hit has found: the segment, or the object itself.
static void ReportHit(BaseObject** hit, Segment2D* segment, BaseObject& object)
{
    if (hit)
        *hit = segment ? static_cast<BaseObject*>(segment) : &object;
}

int ArtPath::HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit)
{
    // Cleared before the first return, so that a miss leaves null and not an old result.
    if (hit)
        *hit = nullptr;
    if ((flags & kArtHidden) || !GetDeviceBounds(mapping, false, nullptr).Contains(mapping.PageToDevice(point)))
        return kHitNothing;
    Segment2D* segment = nullptr;
    const PathHit found = path.HitTestPoint(mapping, point, &segment);
    if (found != kHitNothing)
        ReportHit(hit, flags & kArtRaster ? nullptr : segment, *this); // pictures are hit as a whole
    return found;
}

int ArtPath::HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    if (hit)
        *hit = nullptr;
    if (!mapping.BoxToDeviceRect(BBox3D(path.GetBounds())).Contains(mapping.PageToDevice(point)))
        return kHitNothing;
    Segment2D* segment = nullptr;
    const PathHit found = path.HitTestThroughCamera(mapping, point, &segment, hitPoint);
    if (found != kHitNothing)
        ReportHit(hit, segment, *this);
    return found;
}

bool ArtPath::SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int)
{
    return mapping.BoxToPageRect(BBox3D(path.GetBounds())).Intersects(rect) &&
           path.SelectInRectThroughCamera(mapping, rect);
}

static bool IsOutlineInRect(const Path2D& contour, const Rect2D& rect)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        if (contour.segments[i]->HitsRect(contour.GetAnchor(i), rect))
            return true;
    // Lets a path without segments be met too, by its start alone.
    return rect.Contains(contour.start);
}

bool ArtPath::SelectInRect(const Rect2D& rect, int mode)
{
    if ((flags & kArtHidden) || !path.GetExactBounds().Intersects(rect))
        return false;
    if (mode == 0)
        return IsOutlineInRect(path, rect);
    // Read before SelectPointsInRect, which may change the selection that it asks about.
    const bool wasFullySelected = IsFullySelected();
    if (!path.SelectPointsInRect(rect, mode))
        return false;
    const bool selectsPoints = (mode == 2 || mode == 6) && !(flags & kArtRaster);
    if (!selectsPoints) {
        // In a toggle mode, a path that was fully selected before is deselected as a whole. One
        // that was selected in part or not at all is selected whole.
        Select(!(IsToggleMode(mode) && wasFullySelected), 0);
        ChildSelectionChanged(0, nullptr);
    }
    return true;
}

// --- Through a port, which finds what is painted

bool ArtPath::HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit)
{
    return port.FindTarget(*this, point, hit);
}

// Reports the path itself, where HitTestWithPort reports the target that stands for it.
bool ArtPath::HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit)
{
    const bool isHit = port.IsHitBy(*this, point);
    if (hit)
        *hit = isHit ? this : nullptr;
    return isHit;
}

bool ArtPath::SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode)
{
    if ((flags & kArtHidden) || !path.GetExactBounds().Intersects(rect))
        return false;
    // Where its paint does not cover the place, the path can still be met by its outline or its
    // points.
    if (!port.IsHitBy(*this))
        return SelectInRect(rect, mode);
    if (mode != 0) {
        Select(kSelectAll, IsToggleMode(mode));
        ChildSelectionChanged(0, nullptr);
    }
    return true;
}
