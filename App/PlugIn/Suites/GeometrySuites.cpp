/*
 * Fills the tables of functions through which plug-ins work with the host's boxes, matrices and
 * Bézier patches. Most entries are a small lambda, wrapped by Slot, that forwards to a method or
 * operator of the host class and writes results through reference parameters. The geometry stays
 * in the host classes; what is added here are checks of indices and pointers, and the order of
 * arguments.
 */
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Rect2D.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/Mesh/BezierPatch.h"

// Plug-ins read and write these records directly, so host and interface must agree on their
// layout. Equal sizes do not reveal two fields that have changed places; whoever reorders a class
// must compare it with its face by hand.
static_assert(sizeof(ZVPoint2D) == sizeof(Point2D) && sizeof(ZVPoint3D) == sizeof(Vector3));
static_assert(sizeof(ZVBox2D) == sizeof(Rect2D) && sizeof(ZVMatrix) == sizeof(Matrix4));
static_assert(sizeof(ZVPoint) == sizeof(IntPoint) && sizeof(ZVRect) == sizeof(IntRect));
// The position of min is checked too, since it is reachable as a point of its own behind the
// corners.
static_assert(sizeof(ZVBox3D) == sizeof(BBox3D) && offsetof(ZVBox3D, min) == offsetof(BBox3D, min));

// Designated initialisers must follow the order of the members in the suite's declaration, here
// and in the other tables, so entries cannot be sorted freely.
const ZVBBox2DSuite kZVBBox2D = {
    .GetCenter = Slot([](const Rect2D& box, Point2D& center) { center = box.GetCenter(); }),
    .AddPoint = Slot([](Rect2D& box, const Point2D& point) { box.Extend(point); }),
    .SetToPoint = Slot([](Rect2D& box, const Point2D& point) { box.SetPoint(point); }),
    .AddBox = Slot([](Rect2D& box, const Rect2D& other) { box.Union(other); }),
    .Copy = Slot([](Rect2D& box, const Rect2D& source) { box = source; }),
    .Transform = Slot([](Rect2D& box, const Matrix4& matrix) { box.Transform(matrix); }),
    .Offset = Slot([](Rect2D& box, const Point2D& vector) { box.Offset(vector); }),
    .Expand = Slot([](Rect2D& box, const Point2D& fractions) { box.InflateByFraction(fractions); }),
    .Intersects = Slot([](const Rect2D& box, const Rect2D& other) { return box.Intersects(other); }),
    .ContainsPoint = Slot([](const Rect2D& box, const Point2D& point) { return box.Contains(point); }),
    .IntersectsSegment =
        Slot([](const Rect2D& box, const Point2D& a, const Point2D& b) { return box.SegmentHits(a, b); }),
    .IntersectsCurve = Slot([](const Rect2D& box, const Point2D* p) {
        // The curve comes as a pointer to four consecutive control points, not as a reference, and
        // so is tested here; null counts as no hit.
        return p && box.BezierHits({p[0], p[1], p[2], p[3]});
    }),
    .OverlapsInterior = Slot([](const Rect2D& box, const Rect2D& other) { return box.Overlaps(other); }),
    .ClipSegment = Slot([](const Rect2D& box, const Point2D& a, const Point2D& b, Point2D& outA, Point2D& outB) {
        return box.ClipSegment(a, b, outA, outB);
    }),
    .Split = Slot([](const Rect2D& box, int axis, float value, Rect2D& first, Rect2D& second) {
        box.Split(axis, value, first, second);
    }),
};

static constexpr uint32_t kMinimumIndex = 8; // behind the corners

// Indices 0 to 7 give the corners, 8 gives min, and 9 or more gives null. GetCorners is called
// before the pointer is taken, which is why the box cannot be const.
static Vector3* PointOfBox(BBox3D& box, uint32_t index)
{
    box.GetCorners();
    return index < kMinimumIndex ? &box.corners[index] : index == kMinimumIndex ? &box.min : nullptr;
}

// FromCorners and Copy do the same, and FromPoint2D puts the point at a height of zero.
const ZVBBox3DSuite kZVBBox3D = {
    .MakeEmpty = Slot([](BBox3D& box) { box = BBox3D(); }),
    .FromCorners = Slot([](BBox3D& box, const BBox3D& source) { box = source; }),
    .FromPoint = Slot([](BBox3D& box, const Vector3& point) { box = BBox3D(point); }),
    .FromPoint2D = Slot([](BBox3D& box, const Point2D& point) { box = BBox3D(Vector3(point.x, point.y, 0)); }),
    .FromTwoPoints = Slot([](BBox3D& box, const Vector3& a, const Vector3& b) { box = BBox3D(a, b); }),
    .GetCorner = Slot([](const BBox3D& box, uint32_t index, Vector3& point) {
        // The caller's box is const, so the lookup works on a copy.
        BBox3D copy = box;
        // With an index beyond 8 the caller's point keeps its old value, and nothing reports it.
        if (const Vector3* const own = PointOfBox(copy, index))
            point = *own;
    }),
    .SetCorner = Slot([](BBox3D& box, uint32_t index, const Vector3& point) {
        // Only this one point is written. The bounds are derived from the corners in a separate
        // step, UpdateBounds, to be called after the last corner is set.
        if (Vector3* const own = PointOfBox(box, index))
            *own = point;
    }),
    .UpdateBounds = Slot([](BBox3D& box) { box.MinMaxFromCorners(); }),
    .IsPoint = Slot([](const BBox3D& box) { return box.IsPoint(); }),
    .AddPoint = Slot([](BBox3D& box, const Vector3& point) { box.Extend(point); }),
    .SetToPoint = Slot([](BBox3D& box, const Vector3& point) { box.SetPoint(point); }),
    .AddBox = Slot([](BBox3D& box, const BBox3D& other) { box.Union(other); }),
    .Copy = Slot([](BBox3D& box, const BBox3D& source) { box = source; }),
    .Transform = Slot([](BBox3D& box, const Matrix4& matrix) { box.Transform(matrix); }),
    .TransformTransposed = Slot([](BBox3D& box, const Matrix4& matrix) { box.TransformColumn(matrix); }),
    .Offset = Slot([](BBox3D& box, const Vector3& vector) { box.Offset(vector); }),
    .OverlapsInterior = Slot([](const BBox3D& box, const BBox3D& other) { return box.Overlaps(other); }),
    .GetCenter = Slot([](const BBox3D& box, Vector3& center) { center = box.GetCenter(); }),
    .Equal = Slot([](const BBox3D& box, const BBox3D& other) { return box == other; }),
    .NearlyEqual = Slot([](const BBox3D& box, const BBox3D& other) { return box.NearlyEqual(other); }),
    .EqualWithin =
        Slot([](const BBox3D& box, const BBox3D& other, float limit) { return box.EqualWithin(other, limit); }),
};

// The order of operands matters: Multiply and MultiplyInPlace both keep the first matrix on the
// left, so the latter computes matrix * other and not the reverse. The plain point transforms pass
// the point before the matrix, the transposed one the matrix before the point.
const ZVMatrix4Suite kZVMatrix4 = {
    .Add = Slot([](Matrix4& out, const Matrix4& a, const Matrix4& b) { out = a + b; }),
    .Subtract = Slot([](Matrix4& out, const Matrix4& a, const Matrix4& b) { out = a - b; }),
    .Multiply = Slot([](Matrix4& out, const Matrix4& a, const Matrix4& b) { out = a * b; }),
    .TransformPoint = Slot([](Vector3& out, const Vector3& p, const Matrix4& m) { out = TransformPoint3(p, m); }),
    .TransformPointTransposed =
        Slot([](Vector3& out, const Vector3& p, const Matrix4& m) { out = TransformPointColumn3(m, p); }),
    .TransformPoint2D = Slot([](Point2D& out, const Point2D& p, const Matrix4& m) { out = TransformPoint2(p, m); }),
    .AddInPlace = Slot([](Matrix4& matrix, const Matrix4& other) { matrix += other; }),
    .SubtractInPlace = Slot([](Matrix4& matrix, const Matrix4& other) { matrix -= other; }),
    .MultiplyInPlace = Slot([](Matrix4& matrix, const Matrix4& other) { matrix = matrix * other; }),
    .SetIdentity = Slot([](Matrix4& matrix) { matrix.SetIdentity(); }),
    .Transpose = Slot([](Matrix4& matrix) { matrix.Transpose(); }),
    .Invert = Slot([](Matrix4& matrix) { matrix.Invert(); }),
    .Scale = Slot([](Matrix4& matrix, float x, float y, float z) { matrix.Scale(x, y, z); }),
    .Translate = Slot([](Matrix4& matrix, float x, float y, float z) { matrix.Translate(x, y, z); }),
    .RotateX = Slot([](Matrix4& matrix, float angle) { matrix.RotateX(angle); }),
    .RotateY = Slot([](Matrix4& matrix, float angle) { matrix.RotateY(angle); }),
    .RotateZ = Slot([](Matrix4& matrix, float angle) { matrix.RotateZ(angle); }),
    .GetAdjoint = Slot([](const Matrix4& matrix, Matrix4& out) { out = matrix.Adjugate(); }),
    .Determinant = Slot([](const Matrix4& matrix) { return matrix.Determinant(); }),
    .Decompose = Slot([](const Matrix4& matrix, Vector3& translation, Vector3& scale, Vector3& rotation) {
        // The suite lists scale before rotation, the host's method rotation before scale. All
        // three are Vector3, so the compiler would not notice if they were swapped.
        return matrix.Decompose(translation, rotation, scale);
    }),
};

// Makes one entry of the table for each flag, all with the same refresh in front.
template<PatchFlag flag>
static constexpr auto kPatchFlagTest = Slot([](const BezierPatch& patch) {
    // A flag read before the coefficients are valid could be stale. The patch is const to the
    // caller, but this call may still refresh what it has cached.
    if (!(patch.flags & kPatchCoeffsValid)) // the collapsed edges are found with them
        patch.UpdateCoefficients();
    return (patch.flags & flag) != 0;
});

// The numbers in the names do not follow the order of the entries: 4, 8, 10 and 20 belong to the
// collapsed edges 0, 1, 2 and 3.
const ZVPatchSuite kZVPatch = {
    .GetControlPoint = Slot([](const BezierPatch& patch, uint32_t row, uint32_t column, Vector3& point) {
        // A row or column outside the patch leaves the point as it was.
        if (row < patch.kOrder && column < patch.kOrder)
            point = patch.ControlPoint(row, column);
    }),
    .HasFlag10000 = kPatchFlagTest<kPatchStraightU>,
    .HasFlag2 = kPatchFlagTest<kPatchStraightV>,
    .GetNormal = Slot(
        [](const BezierPatch& patch, float u, float v, Vector3& normal) { normal = Normalized(patch.NormalAt(u, v)); }),
    .HasFlag4 = kPatchFlagTest<kPatchEdgeCollapsed0>,
    .HasFlag10 = kPatchFlagTest<kPatchEdgeCollapsed2>,
    .HasFlag20 = kPatchFlagTest<kPatchEdgeCollapsed3>,
    .HasFlag8 = kPatchFlagTest<kPatchEdgeCollapsed1>,
};
