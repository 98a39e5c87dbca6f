#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/Flat/FlatFace.h"
#include "App/Render/Items/CutMarks.h"
#include "App/Render/Objects/TwistedCaps.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <iterator>

namespace {

// Takes the plane of the outline to z = 0.
Matrix4 Flattening(const Path3D& outline)
{
    Matrix4 matrix;
    matrix.RotateBetween({0, 0, 1}, outline.ComputeNormal());
    matrix.Translate(0, 0, -TransformPoint3(outline.start, matrix).z);
    return matrix;
}

BBox3D BoundsAfter(const Path3D& outline, const Matrix4& matrix)
{
    BBox3D box(TransformPoint3(outline.start, matrix));
    for (const PathElem3D* knot : outline.knots)
        for (int point = 0; point < 3; point++)
            box.Extend(TransformPoint3(knot->GetPoint(point), matrix));
    return box;
}

// The line through two points of a box, long enough to leave it on both sides.
Path2D* NewLineAcross(const BBox3D& box, const Point2D& p, const Point2D& q)
{
    constexpr double kDiagonals = 1.1;
    Point2D direction = q - p;
    Normalize2(direction);
    const Point2D reach = direction * (kDiagonals * (box.max - box.min).Length());
    Path2D* const line = new Path2D(p - reach);
    line->AppendNew(new LineSegment2D(q + reach));
    return line;
}

// Appends the lines, in the flattened plane, along which regions pass through the item.
void FindCutLines(const RenderItem& item, const Matrix4& flattening, const Region3D& own, const RenderJob& job,
                  PtrListOfPath2D& lines)
{
    const BBox3D flatBounds = BoundsAfter(*item.outline, flattening);
    const auto flattened = [&](const Vector3& point) { return Point2DFromPoint3D(TransformPoint3(point, flattening)); };
    for (const Cutter& cutter : job.cutters.waitingRegions) {
        const auto& region = static_cast<const Region3D&>(*cutter.surface);
        if (!cutter.bounds.Overlaps(item.bounds) || !BoundsAfter(region.outline, flattening).Overlaps(flatBounds) ||
            !MustBeCut(own, region, job.shading))
            continue;
        if (const std::optional<LineSegment3D> crossing = item.RegionIntersectionSegment(region))
            lines.Append(NewLineAcross(flatBounds, flattened(crossing->from), flattened(crossing->to)));
    }
}

// What the operation makes of the item and the lines, which lie in the flattened plane.
std::vector<PlanarItem> Split(const PlanarRenderItem& item, Matrix4 matrix, const PtrListOfPath2D& lines,
                              PlanarMapOperation operation, Cuts cuts = Cuts::kHidden)
{
    const PlanarItem flat(item.Clone());
    flat->TransformOutlines(matrix);
    const std::unique_ptr<FaceRecord> whole(flat->MakeFaceRecord());
    constexpr int32_t kOnlyInsideTheFace = 1;
    const PlanarMapFaces faces = PlanarMapRunSurface(*whole, lines, operation, kOnlyInsideTheFace, kFaceFlatness);
    if (!faces)
        return {};

    matrix.Invert();
    std::vector<PlanarItem> pieces;
    for (FaceRecord* face : *faces) {
        MarkCuts(*face, *whole, cuts);
        pieces.push_back(PlanarRenderItemFromFace(*face, matrix));
        pieces.back()->plane = item.plane;
    }
    return pieces;
}

// The pieces into which the regions cut the item; none when it stays whole.
std::vector<PlanarItem> PiecesOf(const PlanarRenderItem& item, const Region3D& own, const RenderJob& job)
{
    const Matrix4 matrix = Flattening(*item.outline);
    PtrListOfPath2D lines;
    FindCutLines(item, matrix, own, job, lines);
    std::vector<PlanarItem> pieces;
    if (!lines.IsEmpty())
        pieces = Split(item, matrix, lines, kPlanarFaces);
    return pieces.empty() && IsTwistedCap(own) ? Split(item, matrix, {}, kPlanarOddUnion) : std::move(pieces);
}

// The farthest of its corners and the middles of its sides.
Vector3 FarthestPointOf(const Path3D& outline)
{
    Vector3 farthest = outline.start;
    for (int32_t i = 0; i < outline.knots.Count(); i++)
        for (const double t : {0.5, 1.0})
            farthest = std::ranges::max(farthest, outline.knots[i]->Lerp(outline.GetAnchor(i), t), {}, &Vector3::z);
    return farthest;
}

// What of the item, with that point beyond the near plane, lies there.
std::vector<PlanarItem> CutAtNearPlane(const PlanarRenderItem& item, const Vector3& beyond, float near)
{
    const Matrix4 matrix = Flattening(*item.outline);
    const Vector3 normal = item.outline->ComputeNormal(), away = Vector3(0, 0, 1) - normal * normal.z;
    const Vector3 onNear = beyond + away * ((near - beyond.z) / away.z), along = Normalized(Cross(normal, away));
    const auto flattened = [&matrix](const Vector3& point) {
        return Point2DFromPoint3D(TransformPoint3(point, matrix));
    };
    const BBox3D flatBounds = BoundsAfter(*item.outline, matrix);
    PtrListOfPath2D lines;
    lines.Append(NewLineAcross(flatBounds, flattened(onNear),
                               flattened(onNear + along * (flatBounds.max - flatBounds.min).Length())));
    std::vector<PlanarItem> pieces = Split(item, matrix, lines, kPlanarFaces, Cuts::kShown);
    std::erase_if(pieces,
                  [near](const PlanarItem& piece) { return near - piece->bounds.min.z > piece->bounds.max.z - near; });
    return pieces;
}

std::vector<PlanarItem> PiecesBeyondNear(const PlanarRenderItem& item, const Vector3& beyond, const Region3D& own,
                                         const RenderJob& job)
{
    std::vector<PlanarItem> pieces;
    for (PlanarItem& part : CutAtNearPlane(item, beyond, job.camera.GetNear())) {
        std::vector<PlanarItem> parts = PiecesOf(*part, own, job);
        if (parts.empty())
            parts.push_back(std::move(part));
        std::ranges::move(parts, std::back_inserter(pieces));
    }
    return pieces;
}

} // namespace

void Region3D::RenderToFaces(const RenderJob& job, int32_t index)
{
    if (outline.knots.IsEmpty())
        return;
    const bool isCutByNear = GetBounds().ClassifyCameraDepth(job.camera) != kDepthVisible;
    const Vector3 point = isCutByNear ? FarthestPointOf(outline) : outline.start;
    if (isCutByNear && !(point.z > job.camera.GetNear()))
        return;
    const FlatFace face(*this, job, point);
    if (face.IsPassedOver())
        return;

    viewNormal = face.LitNormal();
    PlanarItem item = face.NewItem(std::unique_ptr<Path3D>(outline.Clone()), SourceOf(*this, index));
    for (const Path3D* hole : holes)
        item->AddHole(hole->Clone());
    if (std::unique_ptr<ArtGroup> art = face.WarpMappedArt(*item)) {
        if (GetArtB(0)->TestFlagsAll(kArtHasWidth) == kFlagsEverywhere)
            item->flags |= kItemKeepsMask;
        item->AddMappedArt(art.release());
    }

    std::vector<PlanarItem> pieces;
    if (!item->IsUnpainted(job.attributes)) {
        StopWaiting(job.cutters.waitingRegions, owner);
        pieces = isCutByNear ? PiecesBeyondNear(*item, point, *this, job) : PiecesOf(*item, *this, job);
        if (isCutByNear && pieces.empty())
            return;
    }
    face.HandOver(std::move(item), std::move(pieces));
}

int Region3D::ShadeMappedArt(Art& art, ShadeContext& shading, PaintAttributeTable* attributes)
{
    ShadeArtOnFlatFace(art, attrIndex, viewNormal, shading, *attributes);
    return 0;
}
