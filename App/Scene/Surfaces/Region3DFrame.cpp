/*
 * Ties the unit square of map space to the plane of a region and lays the region's contours out
 * flat as guides. A frame is either set from outside or computed at the first GetFrame, as the box
 * around the outline measured along PlaneAxes. That computation writes the frame and its flag from
 * const methods, so even a reading call can change the region. AddMapFrameArt relies on the same
 * frame to flatten the outline and the holes.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <memory>

namespace {

constexpr double kLyingFlat = 0.9999; // the y of a normal beyond which no direction in the face is up

// Two axes of length 1 in the plane with the normal: `up` is as upright as can be, and `across` runs to the right
// for whoever sees the face along z.
struct PlaneAxes {
    explicit PlaneAxes(Vector3 normal)
    {
        if (normal.Length() < 0.5) // a face without area
            normal = {0, 0, 1};
        // Front and back of a plane get the same axes: (0, 0, -1) becomes (0, 0, 1), with `across`
        // along x and `up` along y.
        if (normal.z < 0)
            normal = -normal;
        // A normal along y would make the cross product vanish, so z serves as upward there. For
        // (0, 1, 0) that gives `across` (-1, 0, 0) and `up` (0, 0, 1).
        const Vector3 upward = std::fabs(normal.y) < kLyingFlat ? Vector3(0, 1, 0) : Vector3(0, 0, 1);
        across = Normalized(Cross(upward, normal));
        // Needs no normalizing, being the product of two perpendicular vectors of length 1.
        up = Cross(normal, across);
        this->normal = normal;
    }

    Point2D Flatten(const Vector3& p) const
    {
        return {static_cast<float>(Dot(p, across)), static_cast<float>(Dot(p, up))};
    }

    Vector3 across, up, normal;
};

// Takes the frame into the plane z = 0, its edges onto the axes at their own lengths.
Matrix4 FlatteningOf(const MapFrame& frame)
{
    const MapFrame::Measures measures = frame.GetMeasures();
    // The measure gives the fraction of the edge covered, and the length turns it into a distance:
    // a quarter of the way along an edge of 40 comes out as x = 10. A slanted frame thus becomes
    // an upright rectangle.
    const Vector3 x = measures.alongAcross * frame.Across().Length();
    const Vector3 y = measures.alongUp * frame.Up().Length();
    Matrix4 flattening;
    // Clears the matrix's 3 by 3 part. The loop fills the columns for x and y, and the one for z
    // stays zero, which flattens everything to z = 0.
    flattening.Scale(0, 0, 0);
    for (int axis = 0; axis < 3; axis++) {
        flattening.m[4 * axis] = x[axis];
        flattening.m[4 * axis + 1] = y[axis];
    }
    // Has to follow the loop, because it uses the finished axes to find where the origin lands and
    // shifts that to zero.
    flattening.TranslateByVector(-TransformPoint3(frame.origin, flattening));
    return flattening;
}

std::unique_ptr<Path3D> TransformedCopy(const Path3D& contour, const Matrix4& matrix)
{
    std::unique_ptr<Path3D> copy(contour.Clone());
    if (copy)
        copy->TransformBy(matrix);
    return copy;
}

std::unique_ptr<ArtPath> FlatGuide(const Path3D& contour, const Matrix4& flattening)
{
    const std::unique_ptr<Path3D> flat = TransformedCopy(contour, flattening);
    std::unique_ptr<ArtPath> guide(new ArtPath);
    if (!flat || !guide || flat->ToPath2D(guide->path))
        return nullptr;
    guide->SetFlags(kArtOfMapFrame);
    return guide;
}

} // namespace

void Region3D::SetFrame(const Vector3& origin, const Vector3& up, const Vector3& across)
{
    frame = {origin, up, across};
    flags |= kSurfaceFrameValid;
}

MapFrame Region3D::GetFrame() const
{
    if (!(flags & kSurfaceFrameValid))
        ComputeFrame();
    return frame;
}

void Region3D::ComputeFrame() const
{
    const PlaneAxes axes(GetNormal());
    Rect2D box(axes.Flatten(outline.start));
    for (const PathElem3D* knot : outline.knots)
        for (int i = 0; i < 3; i++)
            box.Extend(axes.Flatten(knot->GetPoint(i)));
    // Flattening loses the distance along the normal, and this point of the plane restores it. For
    // an outline in z = 5 with x from 2 to 6 and y from 1 to 4 it is (0, 0, 5), and the frame gets
    // the origin (2, 1, 5), up (2, 4, 5) and across (6, 1, 5).
    const Vector3 foot = axes.normal * Dot(outline.start, axes.normal);
    const auto inPlane = [&](float x, float y) { return foot + axes.across * x + axes.up * y; };
    frame = {inPlane(box.x0, box.y0), inPlane(box.x0, box.y1), inPlane(box.x1, box.y0)};
    flags |= kSurfaceFrameValid;
}

void Region3D::TurnFrameOutward()
{
    const bool isMirrored = (flags & kSurfaceFrameValid) && Dot(Cross(frame.Across(), frame.Up()), GetNormal()) > 0;
    // The shift below divides by the scale.
    if (!isMirrored || mapScale.x == 0)
        return;
    // The origin moves to the other end of the `across` edge, so that u becomes 1 - u.
    frame = {frame.across, frame.up + frame.Across(), frame.origin};
    Matrix4 mirror;
    mirror.Scale(-1, 1, 1);
    // Makes up for the turned frame. With a scale of 0.01 and no offset the shift is 100, so x =
    // 30 goes to 70, and u from 0.3 to 0.7.
    mirror.Translate(1 / mapScale.x - 2 * mapOffset.x, 0, 0);
    for (ArtList* const art : {artB[0], artC[0]})
        if (art)
            art->TransformSelected(mirror, false);
}

Rect2D Region3D::GetMapArea() const
{
    // Begins with the unit square, so the area never gets smaller than the frame, and grows where
    // the outline reaches beyond it.
    Rect2D area({}, GetMapExtent());
    area.Extend(PointToMap(outline.start));
    for (const PathElem3D* knot : outline.knots)
        for (int i = 0; i < 3; i++)
            area.Extend(PointToMap(knot->GetPoint(i)));
    return area;
}

int Region3D::AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& rect, MapMode mode)
{
    // Measured in the region's own space, hence the unit matrix, to agree with the flattening made
    // from the untransformed frame. The matrix passed in matters only for the facing mark.
    rect = GetMapFrameRect(Matrix4(), mode);
    const Matrix4 flattening = FlatteningOf(GetFrame());
    const ModelMatrixGuard placed(camera, matrix);
    const std::unique_ptr<Path3D> seen = TransformedCopy(outline, camera.GetViewMatrix());
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    std::unique_ptr<ArtPath> outer = FlatGuide(outline, flattening);
    if (!seen || !group || !outer || group->AppendNew(NewFrameGuide(rect.MaxCorner())))
        return 1;
    outer->path.flags |= FacingMark(FacesAway(camera, seen->ComputeNormal(), seen->start));

    const auto addHole = [&](Path3D& hole) { return group->AppendNew(FlatGuide(hole, flattening).release()); };
    return group->AppendNew(outer.release()) || FirstAnswer(holes, addHole) || list.AppendNew(group.release());
}
