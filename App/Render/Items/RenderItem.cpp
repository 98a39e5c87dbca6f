/*
 * Holds what items of different kinds share: their outline and holes, the bounds, and the face
 * records made from them. An item gets its outlines in view space; Project then moves them onto
 * the page, finds the bounds again and builds the flat contours.
 */
#include "App/Render/Items/RenderItem.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Render/RenderFlags.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"

namespace {

constexpr float kRefitTolerance = 0.05f; // on the page, where neighbours must meet

// What the contour of an outline takes over from it.
uint32_t MarksOf(const Path3D& outline)
{
    // The bits for valid bounds stay behind, as they speak of the outline's own bounds and not of
    // the contour's.
    return outline.flags & ~kPathAnyBoundsValid;
}

BBox3D BoundsOf(const Path3D& path)
{
    BBox3D box;
    path.GetBounds(box);
    return box;
}

std::unique_ptr<Path2D> ContourRunning(const Path3D& outline, bool clockwise)
{
    std::unique_ptr<Path2D> contour = ContourOf(outline);
    if (contour->IsClockwise() != clockwise)
        contour->Reverse();
    return contour;
}

} // namespace

uint32_t ItemFlagsFor(uint32_t renderFlags)
{
    // Flat and outline rendering win over shading: with both kRenderFlat and kRenderShade set, the
    // answer is kItemPainted.
    if (renderFlags & (kRenderFlat | kRenderOutline))
        return kItemPainted;
    return renderFlags & kRenderShade ? kItemStrokeOnly : 0u;
}

std::unique_ptr<Path2D> ContourOf(const Path3D& outline)
{
    std::unique_ptr<Path2D> contour(new Path2D);
    outline.ToPath2D(*contour);
    return contour;
}

// --- Making it

void RenderItem::SetOutline(Path3D* path)
{
    outline.reset(path);
    // Counts the outline alone, so holes are added after it. The item owns both from here on.
    bounds = BoundsOf(*outline);
}

void RenderItem::AddHole(Path3D* hole)
{
    holes.Append(hole);
    bounds.Union(BoundsOf(*hole));
}

void RenderItem::SetOutlineFlags(uint32_t bits)
{
    if (outline)
        outline->flags |= bits & ~kPathAnyBoundsValid;
}

void RenderItem::AddMappedArt(Art* art)
{
    // This passes on the source of the moment, so source has to be set before any art is added.
    StampWithSource(*art);
    mappedArt.AppendNew(art);
}

void RenderItem::StampWithSource(Art& art) const
{
    constexpr int kAnyType = 0;
    const auto stamp = [this](Art& part) {
        part.hitTarget = source;
        return 0;
    };
    art.ForEachOfType(stamp, kAnyType);
}

bool RenderItem::IsUnpainted(const PaintAttributeTable& attributes) const
{
    const PaintAttribute& paint = attributes[attrIndex];
    return mappedArt.IsEmpty() && paint.fillColor.kind == kColorNone && paint.strokeColor.kind == kColorNone;
}

void RenderItem::CopyShapeTo(RenderItem& copy) const
{
    copy.outline.reset(outline->Clone());
    for (const Path3D* hole : holes)
        copy.AddHole(hole->Clone());
    // Comes after the holes, because AddHole has been widening the copy's bounds from whatever
    // they were.
    copy.bounds = bounds;
    copy.anchor = anchor;
}

// --- In view space

void RenderItem::FindBounds()
{
    bounds = BoundsOf(*outline);
    for (const Path3D* hole : holes)
        bounds.Union(BoundsOf(*hole));
}

void RenderItem::TransformOutlines(const Matrix4& matrix)
{
    outline->TransformBy(matrix);
    for (Path3D* hole : holes)
        hole->TransformBy(matrix);
    FindBounds();
}

FaceRecord* RenderItem::MakeFaceRecord() const
{
    std::unique_ptr<FaceRecord> face(new FaceRecord);
    face->outline = ContourOf(*outline).release();
    // Holes run against the outline, whichever way that goes; BuildFaceRecords instead fixes both
    // directions. The caller owns the record.
    for (const Path3D* hole : holes)
        face->AddHole(ContourRunning(*hole, !face->outline->IsClockwise()).release());
    return face.release();
}

void RenderItem::Project(const Camera& camera)
{
    // Meant to run once for an item: the outlines are changed in place, and each call appends
    // another face record.
    outline->Project(camera);
    for (Path3D* hole : holes)
        hole->Project(camera);
    FindBounds();
    BuildFaceRecords();
}

double RenderItem::InnerRadius() const
{
    // Reads faces[0], so the face records have to be built first. The radius is then kept and not
    // measured again.
    if (!innerRadius)
        innerRadius = InnerCircleOf(*faces[0]).radius;
    return *innerRadius;
}

void RenderItem::BuildFaceRecords()
{
    std::unique_ptr<FaceRecord> face(new FaceRecord);
    Path2D& contour = *(face->outline = ContourOf(*outline).release());
    // Noted before the contour is turned, as afterwards it is clockwise in either case.
    isReversed = !contour.IsClockwise();
    if (isReversed) {
        // Or the corner at the start would get lost, and be smoothed over.
        if (!contour.segments.IsEmpty() && (contour.segments[contour.segments.Count() - 1]->flags & kSegCorner))
            contour.flags |= kPathStartCorner;
        contour.Reverse();
    }
    contour.flags |= MarksOf(*outline);
    // The marks are set before this, so that the fitting can heed the corner at the start. Holes
    // are not fitted.
    if (!(flags & kItemNoRefit) && !contour.segments.IsEmpty()) {
        contour.flags |= kPathWarped;
        contour.RebuildByFitting(kRefitTolerance);
    }
    for (const Path3D* hole : holes) {
        std::unique_ptr<Path2D> inner = ContourRunning(*hole, false);
        inner->flags |= MarksOf(*hole);
        face->AddHole(inner.release());
    }
    faces.Append(face.release());
}
