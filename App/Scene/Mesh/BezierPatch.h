#pragma once

#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Scene/Mesh/PatchEdge.h"
#include "App/System/Allocation.h"

class BBox3D;
class BezierPatch;
class Camera;
class CameraMapping;
class FlatSurface;
class PathElem3D;
class Rect2D;

// The flags that belong to an edge are numbered like the edges: see PatchEdgeFlag.
enum PatchFlag : uint32_t {
    kPatchCoeffsValid = 0x1,
    kPatchStraightV = 0x2,      // curves of constant u are straight lines
    kPatchEdgeCollapsed0 = 0x4, // the whole edge is one point; found together with the coefficients
    kPatchEdgeCollapsed1 = 0x8,
    kPatchEdgeCollapsed2 = 0x10,
    kPatchEdgeCollapsed3 = 0x20,
    kPatchEdgeSmooth0 = 0x40, // the next surface goes on there without a crease
    kPatchEdgeSmooth1 = 0x80,
    kPatchEdgeSmooth2 = 0x100,
    kPatchEdgeSmooth3 = 0x200,
    kPatchEdgeOnSilhouette0 = 0x400,
    kPatchEdgeOnSilhouette1 = 0x800,
    kPatchEdgeOnSilhouette2 = 0x1000,
    kPatchEdgeOnSilhouette3 = 0x2000,
    kPatchStraightVSeen = 0x4000, // kPatchStraightV when the silhouettes were computed
    kPatchCreaseEdges = 0x8000,   // edges 1 and 3 bound regions even where the mesh goes on
    kPatchStraightU = 0x10000,    // curves of constant v are straight lines
};

// What the flag of edge 0 says, said of that edge.
constexpr uint32_t PatchEdgeFlag(PatchFlag flagOfEdge0, int edge)
{
    return static_cast<uint32_t>(flagOfEdge0) << edge;
}

// What begins at an edge: a patch of another surface, whose own edge may run the other way, or a flat face.
struct EdgeBeyond {
    const BezierPatch* patch = nullptr;
    PatchEdge edge = kEdgeU0;
    bool runsBack = false;
    const FlatSurface* face = nullptr;
};

// One cell of a patch mesh: a bicubic surface over the square of side 1 at `paramOrigin`.
//
// (u, v) are the parameters of the mesh, (s, t) = (u, v) - paramOrigin those of the patch. Rows of control
// points go with s and columns with t: row 0 is the curve s = 0. The normal is dP/dt x dP/ds. Whoever
// changes control points directly clears kPatchCoeffsValid.
class BezierPatch : public Allocated {
public:
    static constexpr int kOrder = 4; // control points in a row or a column

    // --- The record (BezierPatch.cpp)

    // Both answer null without memory. A clone has the same neighbours.
    static BezierPatch* New() { return new BezierPatch; }
    BezierPatch* Clone() const;
    // The neighbours become those of the patches that have their ids.
    void RelinkNeighbours(int32_t count, BezierPatch* const* patches);

    Vector3& ControlPoint(int row, int column) { return controlPoints[kOrder * row + column]; }
    const Vector3& ControlPoint(int row, int column) const { return controlPoints[kOrder * row + column]; }
    Bezier3D Row(int row) const;         // runs with t
    Bezier3D Column(int column) const;   // runs with s
    Bezier3D Edge(PatchEdge edge) const; // its row or column

    void Flip(); // s runs the other way, and the normal turns round
    void TransformPoints(const Matrix4& matrix);
    void TranslatePoints(const Vector3& vector);
    void GetBounds(BBox3D& box) const;     // of the control points
    void AddParamCell(Rect2D& rect) const; // extends it
    void UpdateEdgeFlags() const;          // which edges are collapsed

    // --- Curves of constant u or v (BezierPatchCurves.cpp). The matrix may be null.

    Bezier3D IsoCurveU(float u, const Matrix4* matrix) const; // runs with t
    Bezier3D IsoCurveV(float v, const Matrix4* matrix) const; // runs with s
    double IsoLengthU(float u, const Matrix4* matrix) const;
    double IsoLengthV(float v, const Matrix4* matrix) const;
    // The curve at w from the mesh parameter `from` to `to`, as a new knot; null without memory.
    PathElem3D* SubCurve(IsoDirection direction, float w, float from, float to) const;

    // --- Points and normals (BezierPatchEvaluation.cpp). These compute the coefficients when they are stale.

    void UpdateCoefficients() const;
    Vector3 Evaluate(double u, double v) const;
    Vector3 PointAt(const Point2D& uv) const { return Evaluate(uv.x, uv.y); }
    Vector3 NormalAt(double s, double t) const; // of any length; on a collapsed edge, that just beside it
    float NormalZAt(double s, double t) const;  // from -32000 to 32000

    // --- Polynomials along s = w (U), in t, and along t = w (V), in s (BezierPatchEvaluation.cpp)

    // Zero on the silhouette of a patch in view space, negative where it faces the eye.
    Polynomial IsoPolynomial(IsoDirection direction, const Camera& camera, double w) const;
    Polynomial IsoPolynomialU(const Camera& camera, double w) const { return IsoPolynomial(kConstantU, camera, w); }
    Polynomial IsoPolynomialV(const Camera& camera, double w) const { return IsoPolynomial(kConstantV, camera, w); }
    Polynomial IsoPoly(IsoDirection direction, int coordinate, double w) const; // 0, 1, 2 for x, y, z
    void IsoCrossPolys(IsoDirection direction, double w, Polynomial (&normal)[3]) const;
    Polynomial NormalZPoly(IsoDirection direction, double w) const;

    // --- In a view (BezierPatchView.cpp): the borders and, if the user wants them, two curves each way.
    // Edges 1 and 2 are left to the neighbours there.

    void DrawWireframe(CameraMapping& mapping, bool skipShared) const;
    int DrawMarks(CameraMapping& mapping, bool locked) const; // answers what the busy ticker does
    // `hitPoint` lies on the page and has a depth.
    bool HitTest(const CameraMapping& mapping, const Point2D& pagePoint, Vector3& hitPoint) const;
    bool IntersectsRect(const CameraMapping& mapping, const Rect2D& pageRect) const;

    int32_t id = 0; // its slot in the mesh
    Vector3 controlPoints[kOrder * kOrder];
    Point2D paramOrigin;
    BezierPatch* neighbours[kPatchEdgeCount] = {}; // by PatchEdge; across a seam on the far side of the mesh
    EdgeBeyond beyond[kPatchEdgeCount]; // by PatchEdge; known while a solid is rendered (see LinkSmoothEdges)
    mutable uint32_t flags = 0;

    // x(s, t) is the sum of coeffX(i, j) t^(3 - i) s^(3 - j). Valid with kPatchCoeffsValid.
    mutable Matrix4 coeffX;
    mutable Matrix4 coeffY;
    mutable Matrix4 coeffZ;

private:
    void EnsureCoefficients() const;
};
