/*
 * Cuts a flat item into pieces along straight lines. The constructor finds the matrix that lays
 * the item into the plane z = 0; AddLine collects lines there, and Pieces runs the planar map on a
 * flattened copy and brings the faces back into the item's space. PartsInFrontOf uses this to cut
 * an item where a plane crosses it and keep what lies in front.
 */
#include "App/Render/Flat/FlatCuts.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Geometry/Contour/LineSegment2D.h"

namespace {

Matrix4 Flattening(const Path3D& outline)
{
    Matrix4 matrix;
    matrix.RotateBetween({0, 0, 1}, outline.ComputeNormal());
    // The rotation only makes the outline level; if its start then lies at z = 7, this moves it by
    // -7.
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

// Most of the piece lies there.
bool IsBehind(const PlanarRenderItem& piece, const Plane& plane)
{
    double lowest = 0, highest = 0;
    for (const Vector3& point : PointsAround(*piece.outline)) {
        lowest = std::min(lowest, plane.SignedDistance(point));
        highest = std::max(highest, plane.SignedDistance(point));
    }
    // Distances from -3 to 1 count as behind, from -1 to 3 as in front; a tie is kept.
    return -lowest > highest;
}

} // namespace

FlatCuts::FlatCuts(const PlanarRenderItem& item)
    : item(item),
      matrix(Flattening(*item.outline)),
      bounds(BoundsAfter(*item.outline, matrix))
{
}

// Compares boxes only, so a path may pass this test and still miss the item.
bool FlatCuts::Reaches(const Path3D& path) const
{
    return BoundsAfter(path, matrix).Overlaps(bounds);
}

Point2D FlatCuts::Flat(const Vector3& point) const
{
    return Point2DFromPoint3D(TransformPoint3(point, matrix));
}

void FlatCuts::AddLine(const Vector3& p, const Vector3& q)
{
    constexpr double kDiagonals = 1.1;
    const Point2D from = Flat(p), to = Flat(q);
    Point2D direction = to - from;
    Normalize2(direction);
    // Extends the line by 1.1 diagonals at both ends, so that it leaves the face instead of ending
    // inside it.
    const Point2D reach = direction * (kDiagonals * (bounds.max - bounds.min).Length());
    Path2D* const line = new Path2D(from - reach);
    line->AppendNew(new LineSegment2D(to + reach));
    lines.Append(line);
}

std::vector<PlanarItem> FlatCuts::Pieces(PlanarMapOperation operation, Cuts cuts) const
{
    const PlanarItem flat(item.Clone());
    flat->TransformOutlines(matrix);
    const std::unique_ptr<FaceRecord> whole(flat->MakeFaceRecord());
    constexpr int32_t kOnlyInsideTheFace = 1;
    const PlanarMapFaces faces = PlanarMapRunSurface(*whole, lines, operation, kOnlyInsideTheFace, kFaceFlatness);
    if (!faces)
        return {};

    Matrix4 back = matrix;
    back.Invert();
    std::vector<PlanarItem> pieces;
    for (FaceRecord* face : *faces) {
        MarkCuts(*face, *whole, cuts);
        pieces.push_back(PlanarRenderItemFromFace(*face, back));
        // Taken from the item, so the way there and back cannot alter it.
        pieces.back()->plane = item.plane;
    }
    return pieces;
}

std::vector<PlanarItem> PartsInFrontOf(const PlanarRenderItem& item, const Plane& plane)
{
    // The climb is the part of the plane's normal that lies in the item. It must not be zero, so
    // the two may not be parallel.
    const Vector3 normal = item.outline->ComputeNormal(), climb = plane.normal - normal * Dot(normal, plane.normal);
    const Vector3& start = item.outline->start;
    // With a climb of (0.6, 0, 0), a normal of (0.6, 0, 0.8) and a distance of 1.8, the factor is
    // 1.8 / 0.36 = 5: moving by -3 in x brings the distance to 0.
    const Vector3 onBoth = start - climb * (plane.SignedDistance(start) / Dot(climb, plane.normal));
    FlatCuts cuts(item);
    cuts.AddLine(onBoth, onBoth + Normalized(Cross(normal, climb)) * (item.bounds.max - item.bounds.min).Length());
    std::vector<PlanarItem> parts = cuts.Pieces(kPlanarFaces, Cuts::kShown);
    std::erase_if(parts, [&plane](const PlanarItem& part) { return IsBehind(*part, plane); });
    return parts;
}
