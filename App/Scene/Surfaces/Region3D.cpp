/*
 * Builds, copies and moves a face made of an outline and a list of holes. The frame is stored
 * beside them and counts only while its flag is set, so moving the face moves a valid frame along,
 * and projecting it drops the flag. Clones and reversed copies both go through CopyContours, which
 * differs only in how it copies a single path.
 */
#include "App/Scene/Surfaces/Region3D.h"

#include "App/Art/ObjectNames.h"

#include <memory>

// Gives the region the outline and the holes of the source, each as `copy` makes it. False without memory.
static bool CopyContours(const Region3D& source, Region3D& region, Path3D* (Path3D::*copy)() const)
{
    const std::unique_ptr<Path3D> outline((source.outline.*copy)());
    // Room for the holes is made up front, as the answer of AddHole isn't looked at in the loop.
    if (!outline || region.holes.Reserve(source.holes.Count()))
        return false;
    region.outline.TakeKnots(*outline);
    for (const Path3D* hole : source.holes) {
        Path3D* const copied = (hole->*copy)();
        if (!copied)
            return false;
        region.AddHole(copied);
    }
    // Copied whether valid or not; the caller copies the flag that decides it.
    region.frame = source.frame;
    return true;
}

void Region3D::SetDefaultName(int number)
{
    SetName(DefaultObjectName(kNameOfRegion, number).c_str());
}

Region3D* Region3D::CloneGeometry() const
{
    std::unique_ptr<Region3D> copy(new Region3D);
    if (!copy || !CopyContours(*this, *copy, &Path3D::Clone))
        return nullptr;
    CopySettingsTo(*copy);
    return copy.release();
}

Region3D* Region3D::Reversed() const
{
    if (outline.knots.IsEmpty())
        return new Region3D(outline.start);
    std::unique_ptr<Region3D> copy(new Region3D);
    if (!copy || !CopyContours(*this, *copy, &Path3D::Reversed) || copy->CopyArtFrom(*this))
        return nullptr;
    // Brings kSurfaceFrameValid along, without which the copied frame would be computed anew.
    copy->flags = flags;
    copy->attrIndex = attrIndex;
    return copy.release();
}

// --- Building

int Region3D::TakeContours(Path3D* path)
{
    // Owned from the first line, so that the path is deleted on each way out.
    const std::unique_ptr<Path3D> taken(path);
    outline.start = taken->start;
    // The start was written directly, so bounds worked out earlier may no longer fit.
    outline.InvalidateBounds();
    if (outline.knots.IsEmpty()) {
        outline.TakeKnots(*taken);
        return 0;
    }
    // Elements move one at a time from the front, which keeps their order. After a failure those
    // already moved stay in the outline.
    while (!taken->knots.IsEmpty())
        if (outline.AppendNew(taken->knots.PopFront()))
            return 1;
    return 0;
}

int Region3D::SetFromPath2D(const Path2D& path)
{
    const Rect2D& box = path.GetBounds();
    // Bounds from (10, 5) to (30, 15) put map point (0, 0) at (10, 5) and (1, 1) at (30, 15).
    SetFrame({box.x0, box.y0, 0}, {box.x0, box.y1, 0}, {box.x1, box.y0, 0});
    return outline.FromPath2D(path);
}

// --- Geometry

void Region3D::TransformPoints(const Matrix4& matrix)
{
    outline.TransformBy(matrix);
    for (Path3D* hole : holes)
        hole->TransformBy(matrix);
    // An invalid frame is left alone, since GetFrame computes it from the moved outline.
    if (flags & kSurfaceFrameValid)
        frame = frame.Transformed(matrix);
}

void Region3D::TranslatePoints(const Vector3& vector)
{
    outline.Translate(vector);
    for (Path3D* hole : holes)
        hole->Translate(vector);
    if (flags & kSurfaceFrameValid)
        frame = {frame.origin + vector, frame.up + vector, frame.across + vector};
}

BBox3D Region3D::GetBounds() const
{
    BBox3D box;
    outline.GetBounds(box);
    return box;
}

int Region3D::ReverseOrientation()
{
    // Reversing a copy first leaves the outline whole when memory runs out. The frame stays put
    // while the normal turns over, so the two may need TurnFrameOutward afterwards.
    const std::unique_ptr<Path3D> reversed(outline.Reversed());
    if (!reversed)
        return 1;
    outline.TakeKnots(*reversed);
    return 0;
}

Vector3 Region3D::GetNormal() const
{
    return outline.ComputeNormal();
}

int Region3D::ToViewSpace(const Camera& camera)
{
    if (outline.Project(camera) || FirstAnswer(holes, [&](Path3D& hole) { return hole.Project(camera); }))
        return 1;
    // The outline now holds projected points, which the frame from before doesn't match.
    flags &= ~kSurfaceFrameValid;
    return 0;
}
