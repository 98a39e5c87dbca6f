#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Curves/PathElem3D.h"
#include "App/System/OwningList.h"
#include "App/System/Pooled.h"

class Bezier3D;
class Camera;
class CameraMapping;
class NativeReader;
class OStrm3D;

// An outline in space: a start point and the knots behind it, which it owns. Each knot is the segment
// that ends at its point. The flags are those of a Path2D.
//
// Anchor 0 is `start`, anchor i the end of knot i - 1. Whoever changes points directly calls
// InvalidateBounds. Operations that build answer null, or 1, when there is no memory. None of them moves
// the cursor of `knots`.
class Path3D : public Pooled<Path3D, 25, 250> {
public:
    Path3D() = default;
    explicit Path3D(const Vector3& start) : start(start) {}

    // --- Building (Path3D.cpp)

    // Deletes the knots; the start and the handles become 0.
    void Clear();
    Path3D* Clone() const;    // without the flags
    Path3D* Reversed() const; // the same, run backwards

    // Takes the knot over. One that ends where the path ends is deleted; when the answer is 1 it stays
    // the caller's.
    int AppendKnot(PathElem3D* knot);
    // The same for a knot just made, which may be null for want of memory. It is never given back.
    int AppendNew(PathElem3D* knot);
    int AppendLine(const Vector3& end, uint32_t marks = 0);
    int AppendCurve(const Vector3& handle1, const Vector3& handle2, const Vector3& end, uint32_t marks = 0);
    // Appends copies, behind a straight joint when the other path starts elsewhere.
    int AppendPath(const Path3D& other);
    // Takes the start, the handles and the knots of the other path, which is left empty. Needs no memory.
    void TakeKnots(Path3D& other);

    int FromPath2D(const Path2D& contour); // fills an empty path, in the plane z = 0
    int ToPath2D(Path2D& contour) const;   // fills an empty contour with the x and y of the path

    // --- Measures (Path3DMeasures.cpp)

    const Vector3& GetAnchor(int32_t index) const; // where knot `index` starts
    const Vector3& GetEndPoint() const { return GetAnchor(knots.Count()); }
    bool IsClosed() const { return !knots.IsEmpty() && GetEndPoint() == start; }
    Bezier3D GetCurve(int32_t index) const; // the handles of a straight knot lie on its end

    Vector3 StartInHandle() const; // the control point before the first anchor
    Vector3 EndOutHandle() const;  // and the one behind the last
    Vector3 StartTangent() const;  // these two are 0 without a knot
    Vector3 EndTangent() const;

    // The outline turns counter-clockwise around it. Of length 1, unless the outline has hardly any area.
    Vector3 ComputeNormal() const;
    void GetBounds(BBox3D& box) const; // of anchors and control points
    void InvalidateBounds() { flags &= ~kPathAnyBoundsValid; }
    bool ContainsPoint2D(const Point2D& point) const; // by the even-odd rule; z plays no part

    // --- Moving (Path3DTransform.cpp)

    void Translate(const Vector3& vector);
    void TransformBy(const Matrix4& matrix);
    // From view space onto the page, with the depth as z. In perspective a curve becomes four. Without
    // memory the path stays as it is.
    int Project(const Camera& camera);

    // --- In a view (Path3DView.cpp)

    void DrawThroughMapping(CameraMapping& mapping) const; // leaves out the knots with kSegNoStroke
    void DrawMarksThroughCamera(CameraMapping& mapping, bool locked) const;
    // `hitPoint` lies on the page and has a depth. `hitKnot` may be null.
    bool HitTestThroughCamera(const CameraMapping& mapping, const Point2D& pagePoint, Vector3& hitPoint,
                              PathElem3D** hitKnot) const;
    bool RectTestThroughCamera(const CameraMapping& mapping, const Rect2D& pageRect) const;

    // --- In documents (App/IO)

    void ReadNative(NativeReader& reader);
    void WriteNative(OStrm3D& stream) const;

    OwningList<PathElem3D> knots;
    Vector3 start;
    Vector3 startHandle; // relative to the first anchor; these two count while the path is open
    Vector3 endHandle;   // relative to the last anchor
    mutable uint32_t flags = 0;
    mutable BBox3D bounds; // valid with kPathBoundsValid
};

using Path3DList = OwningList<Path3D>;
