/*
 * Divides Bezier patches into ever smaller cells until they are flat enough to be replaced by two
 * triangles. A cell holds its own net of control points and the parameters of its corners, and
 * splitting halves both together, so that a point on a triangle can be traced back to the mesh.
 * Children, triangles and bounds are made when first asked for and then kept in the cell. Rays
 * take another path: they split temporary cells, skip those whose box they miss, and leave no
 * children behind. Flatness is not found by splitting: it has to be updated once a cell has its
 * points.
 */
#include "App/Scene/MeshGeometry/PatchCell.h"

#include "App/Geometry/Plane.h"
#include "App/Geometry/Ray3D.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"

#include <algorithm>

namespace {

constexpr float kFlatForRays = 0.5f;
constexpr double kFlatOfBent = 1.0 / 16; // of a patch's own bend: what is small is to be as smooth
constexpr int kLast = PatchCell::kOrder - 1;

// Halves the four curves whose points lie `along` apart in the net, and whose starts lie `across` apart.
void HalveCurves(const PatchCell& cell, int along, int across, PatchCell& low, PatchCell& high)
{
    for (int curve = 0; curve < PatchCell::kOrder; curve++) {
        // The net is one array of 16 points. Steps of 4 along and 1 across take the curves 0, 4,
        // 8, 12 and 1, 5, 9, 13 and so on; swapping the steps takes the curves of the other
        // direction.
        const auto at = [=](int point) { return curve * across + point * along; };
        const auto store = [&at](const Bezier3D& half, PatchCell& part) {
            part.points[at(0)] = half.p0;
            part.points[at(1)] = half.p1;
            part.points[at(2)] = half.p2;
            part.points[at(3)] = half.p3;
        };
        const auto& points = cell.points;
        Bezier3D first, second;
        Bezier3D(points[at(0)], points[at(1)], points[at(2)], points[at(3)]).SplitHalf(first, second);
        store(first, low);
        store(second, high);
    }
}

// Through three corners that are not the ends of a collapsed edge.
Plane PlaneOfCorners(const PatchCell& cell)
{
    const Vector3 &p00 = cell.Point(0, 0), &p03 = cell.Point(0, kLast);
    const Vector3 &p30 = cell.Point(kLast, 0), &p33 = cell.Point(kLast, kLast);
    // The order of the corners differs between the cases, and with it the side to which the normal
    // points. GetBend takes distances without sign, so it does not matter there.
    if (p03 == p00)
        return {p00, p30, p33};
    if (p30 == p00 || p03 == p30)
        return {p00, p03, p33};
    return {p00, p30, p03};
}

Triangle3D TriangleOf(const PatchCell& cell, int first, int second, int third, TriangleKind kind)
{
    Triangle3D triangle;
    triangle.p0 = cell.CornerPoint(first);
    triangle.p1 = cell.CornerPoint(second);
    triangle.p2 = cell.CornerPoint(third);
    triangle.uv0 = cell.corners[first];
    triangle.uv1 = cell.corners[second];
    triangle.uv2 = cell.corners[third];
    // The corners are relative to the patch; the offset places them in the mesh.
    triangle.uvOffset = cell.origin;
    triangle.kind = kind;
    return triangle;
}

} // namespace

double RoundingIn(const BBox3D& box)
{
    constexpr double kShareLost = 3e-7; // the plane's normal, its distance and the point are all rounded
    // The largest distance from 0 on each axis, on either side. For x from -2000 to 500 and
    // smaller y and z it is 2000, which allows for an error of 0.0006.
    const Vector3 farthest = ComponentMax(box.max, -box.min);
    return kShareLost * std::max({farthest.x, farthest.y, farthest.z});
}

// --- The record

PatchCell PatchCell::PatchCellFromPatch(const BezierPatch& patch, float tolerance)
{
    PatchCell root;
    // A patch that is straight in one direction is split only in the other, since cutting a
    // straight line makes nothing flatter. The children inherit the choice.
    root.splitKind = patch.flags & kPatchStraightU ? kSplitV : patch.flags & kPatchStraightV ? kSplitU : kSplitFour;
    root.SetFromPatch(patch);
    root.UpdateFlatness(tolerance);
    return root;
}

void PatchCell::SetFromPatch(const BezierPatch& patch)
{
    std::ranges::copy(patch.controlPoints, points.begin());
    origin = patch.paramOrigin;
    // The box is kept from earlier points, so whatever changes the points has to clear this.
    boundsValid = false;
}

void PatchCell::TransformPoints(const Matrix4& matrix)
{
    for (Vector3& point : points)
        point = TransformPoint3(point, matrix);
    boundsValid = false;
}

double PatchCell::GetBend() const
{
    const Plane plane = PlaneOfCorners(*this);
    // Corners on one line span no plane: a spindle between two poles is flat only when it is tiny.
    if (plane.normal == Vector3())
        return (GetBounds().max - GetBounds().min).Length();
    double bend = 0;
    // A Bezier surface stays within the hull of its control points, so no point of it is farther
    // from the plane than the farthest of them.
    for (const Vector3& point : points)
        bend = std::max<double>(bend, plane.AbsDot(point));
    return bend;
}

void PatchCell::UpdateFlatness(float tolerance)
{
    // Below the rounding error a bend is only noise, and splitting would go on for nothing. The
    // negation makes a bend that is not a number count as flat, and the limit on depth ends every
    // other case.
    flat = !(GetBend() > std::max<double>(tolerance, RoundingIn(GetBounds()))) || depth >= kDeepest;
}

const Vector3& PatchCell::CornerPoint(int corner) const
{
    // Corners run around the cell: 0 is Point(0, 0), 1 is Point(kLast, 0), 2 is Point(kLast,
    // kLast) and 3 is Point(0, kLast).
    return Point(corner == 1 || corner == 2 ? kLast : 0, corner >= 2 ? kLast : 0);
}

const BBox3D& PatchCell::GetBounds() const
{
    // The box of the control points also holds the surface. This const method fills the cache on
    // the first call after a change.
    if (!boundsValid) {
        Vector3 low = points[0], high = low;
        for (const Vector3& point : points) {
            low = ComponentMin(low, point);
            high = ComponentMax(high, point);
        }
        bounds.SetPoint(low);
        bounds.Extend(high);
        boundsValid = true;
    }
    return bounds;
}

BBox3D PatchCell::GetBoundsIn(const Matrix4& frame) const
{
    // Transforming the points rather than the finished box keeps the result tight when the frame
    // is rotated.
    BBox3D box(TransformPoint3(points[0], frame));
    for (const Vector3& point : points)
        box.Extend(TransformPoint3(point, frame));
    return box;
}

// --- Splitting

PatchCell PatchCell::PatchCellChild() const
{
    // Takes over what both halves share. The points and the corners along the cut are filled in by
    // the split, and flatness is left to whoever asked for it.
    PatchCell child;
    child.origin = origin;
    std::ranges::copy(corners, child.corners);
    child.depth = depth + 1;
    child.splitKind = splitKind;
    return child;
}

std::array<PatchCell, 2> PatchCell::SplitU() const
{
    std::array<PatchCell, 2> parts = {PatchCellChild(), PatchCellChild()};
    auto& [low, high] = parts;
    HalveCurves(*this, kOrder, 1, low, high);
    // Both halves get the same parameters along the cut, so they meet without a gap. If u is 0 at
    // corner 0 and 1 at corner 1, it is 0.5 here.
    low.corners[1] = high.corners[0] = Interpolate(corners[0], corners[1], 0.5);
    low.corners[2] = high.corners[3] = Interpolate(corners[3], corners[2], 0.5);
    return parts;
}

std::array<PatchCell, 2> PatchCell::SplitV() const
{
    std::array<PatchCell, 2> parts = {PatchCellChild(), PatchCellChild()};
    // Unlike in SplitU, the high half comes first; SplitFour relies on this order when it names
    // its parts.
    auto& [high, low] = parts;
    HalveCurves(*this, 1, kOrder, low, high);
    low.corners[3] = high.corners[0] = Interpolate(corners[0], corners[3], 0.5);
    low.corners[2] = high.corners[1] = Interpolate(corners[1], corners[2], 0.5);
    return parts;
}

std::array<PatchCell, 4> PatchCell::SplitFour() const
{
    auto [left, right] = SplitU();
    // SplitU has already gone one level down and SplitV does so again. Putting the depth back
    // makes quarters of a cell at depth 3 lie at depth 4, not 5.
    left.depth = right.depth = depth;
    auto [topLeft, bottomLeft] = left.SplitV();
    auto [topRight, bottomRight] = right.SplitV();
    return {std::move(bottomLeft), std::move(bottomRight), std::move(topLeft), std::move(topRight)};
}

std::span<const std::unique_ptr<PatchCell>> PatchCell::Children()
{
    const auto adopt = [this](auto parts) {
        for (std::size_t i = 0; i < parts.size(); i++)
            children[i] = std::make_unique<PatchCell>(std::move(parts[i]));
    };
    // The first child tells whether the cell has been split. After a split in two, the last two
    // places stay empty and the span leaves them out.
    if (!children[0] && splitKind == kSplitFour)
        adopt(SplitFour());
    else if (!children[0])
        adopt(splitKind == kSplitU ? SplitU() : SplitV());
    return {children, splitKind == kSplitFour ? 4u : 2u};
}

std::span<const std::unique_ptr<PatchCell>> PatchCell::Children(float tolerance)
{
    // Only newly made children are measured. Once they exist, another tolerance changes nothing.
    if (!children[0])
        for (const auto& child : Children())
            child->UpdateFlatness(tolerance);
    return Children();
}

// --- Triangles

std::array<Triangle3D, 2> PatchCell::BuildTriangles() const
{
    // Which edge has shrunk to a point decides which triangle has no area. If corners 0 and 3
    // coincide, the first triangle, 0-3-1, is degenerate and the second, 2-1-3, stands for the
    // whole cell. The first match counts, and corners must be exactly equal.
    static constexpr struct {
        int corner, sameCorner;
        TriangleKind first, second;
    } kCollapses[] = {
        {0, 3, kTriangleDegenerate, kTriangleWholeCell2},
        {0, 1, kTriangleDegenerate, kTriangleWholeCell1},
        {3, 2, kTriangleWholeCell1, kTriangleDegenerate},
        {1, 2, kTriangleWholeCell2, kTriangleDegenerate},
    };
    const auto pair = [this](TriangleKind first, TriangleKind second) {
        return std::array{TriangleOf(*this, 0, 3, 1, first), TriangleOf(*this, 2, 1, 3, second)};
    };
    for (const auto& collapse : kCollapses)
        if (CornerPoint(collapse.corner) == CornerPoint(collapse.sameCorner))
            return pair(collapse.first, collapse.second);
    return pair(kTriangleRegular, kTriangleRegular);
}

std::span<const std::unique_ptr<Triangle3D>> PatchCell::Triangles()
{
    if (!triangles[0]) {
        const auto [first, second] = BuildTriangles();
        triangles[0] = std::make_unique<Triangle3D>(first);
        triangles[1] = std::make_unique<Triangle3D>(second);
    }
    return triangles;
}

// --- Rays

bool PatchCell::Intersect(const Ray3D& ray, Vector3& hit, const Path2D* trim) const
{
    // The tolerance follows the patch: a bend of 4 gives 0.25, one of 100 is capped at 0.5. It
    // applies to the parts only; whether this cell is flat was settled by its last UpdateFlatness.
    return GetBounds().HitByRay(ray) &&
           IntersectParts(ray, hit, trim, std::min(kFlatForRays, static_cast<float>(kFlatOfBent * GetBend())));
}

bool PatchCell::IntersectParts(const Ray3D& ray, Vector3& hit, const Path2D* trim, float tolerance) const
{
    // The search ends at the first triangle hit, in the order of the parts, which need not be the
    // one nearest along the ray.
    if (flat)
        return std::ranges::any_of(BuildTriangles(),
                                   [&](const Triangle3D& triangle) { return triangle.HitByRay(ray, trim, hit); });
    for (PatchCell& part : SplitFour()) {
        if (!part.GetBounds().HitByRay(ray))
            continue;
        // New parts do not know yet whether they are flat, and the recursion ends only at flat
        // ones, so this has to come before the call below.
        part.UpdateFlatness(tolerance);
        if (part.IntersectParts(ray, hit, trim, tolerance))
            return true;
    }
    return false;
}

// --- Whole meshes

PatchCellList::PatchCellList(const PatMesh& mesh, float tolerance)
{
    Reserve(mesh.patchCount);
    for (const BezierPatch* patch : mesh.Patches())
        Append(new PatchCell(PatchCell::PatchCellFromPatch(*patch, tolerance)));
}

bool SamePatchUpToSymmetry(const PatchCell& a, const PatchCell& b)
{
    // The three bits combine to the eight ways of laying a square net onto itself. Symmetry 5,
    // rows reversed and transposed, compares a.Point(0, 1) with b.Point(1, 3). Points are compared
    // without tolerance.
    enum { kRowsReversed = 1, kColumnsReversed = 2, kTransposed = 4, kSymmetries = 8 };
    const auto agreeUnder = [&](int symmetry) {
        for (int row = 0; row <= kLast; row++) {
            for (int column = 0; column <= kLast; column++) {
                const int r = symmetry & kRowsReversed ? kLast - row : row;
                const int c = symmetry & kColumnsReversed ? kLast - column : column;
                if (a.Point(row, column) != (symmetry & kTransposed ? b.Point(c, r) : b.Point(r, c)))
                    return false;
            }
        }
        return true;
    };
    for (int symmetry = 0; symmetry < kSymmetries; symmetry++)
        if (agreeUnder(symmetry))
            return true;
    return false;
}
