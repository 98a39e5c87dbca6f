#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Triangle3D.h"
#include "App/System/OwningList.h"

#include <array>
#include <memory>
#include <span>

class BezierPatch;
class Matrix4;
class PatMesh;
class Path2D;
class Ray3D;

// A piece of a patch, as picking and intersection see it: halved until it is flat, and then two triangles.
// A cell owns its children, which stay for later walks. Whatever makes children or triangles runs inside a
// FailureTrap.
class PatchCell : public Pooled<PatchCell, 100, 500> {
public:
    enum SplitKind { kSplitFour, kSplitU, kSplitV }; // a patch is never halved along a straight direction

    static constexpr int kOrder = 4;
    static constexpr int32_t kLeastDepth = 3; // for intersections: a flat cell may still have curved edges
    static constexpr int32_t kDeepest = 8;    // of a tree: for whoever sees the whole patch, its cells are flat then

    static PatchCell PatchCellFromPatch(const BezierPatch& patch, float tolerance); // the root of a tree

    void SetFromPatch(const BezierPatch& patch); // the points and the origin
    void TransformPoints(const Matrix4& matrix);
    void UpdateFlatness(float tolerance);

    const Vector3& Point(int row, int column) const { return points[kOrder * row + column]; }
    const Vector3& CornerPoint(int corner) const; // where `corners[corner]` lies in space
    const BBox3D& GetBounds() const;
    BBox3D GetBoundsIn(const Matrix4& frame) const;

    // The parts are not known to be flat.
    std::array<PatchCell, 4> SplitFour() const; // low v before high v; within those, low u first
    std::array<PatchCell, 2> SplitU() const;    // low u first
    std::array<PatchCell, 2> SplitV() const;    // high v first

    // The children, made by the split kind if there are none yet; with a tolerance, new ones learn whether
    // they are flat.
    std::span<const std::unique_ptr<PatchCell>> Children();
    std::span<const std::unique_ptr<PatchCell>> Children(float tolerance);
    std::span<const std::unique_ptr<Triangle3D>> Triangles();

    // Where the ray meets the cell: the first hit in the order of the parts, which need not be the nearest.
    // With a trim outline, in the mesh's parameters, only hits inside it count. Needs no memory.
    bool Intersect(const Ray3D& ray, Vector3& hit, const Path2D* trim) const;

    std::array<Vector3, kOrder * kOrder> points;           // rows go with u, columns with v
    Point2D origin;                                        // of the patch, in the mesh's parameters
    Point2D corners[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}}; // relative to it
    bool flat = false;
    int32_t depth = 0;
    SplitKind splitKind = kSplitFour;

private:
    double GetBend() const; // how far its points lie beside the plane of its corners
    bool IntersectParts(const Ray3D& ray, Vector3& hit, const Path2D* trim, float tolerance) const;
    PatchCell PatchCellChild() const;
    std::array<Triangle3D, 2> BuildTriangles() const;

    std::unique_ptr<PatchCell> children[4];
    std::unique_ptr<Triangle3D> triangles[2];
    mutable BBox3D bounds;
    mutable bool boundsValid = false;
};

// By how much the distance of a point in the box from a plane may be off. Far out, floats lie wide apart, and what is
// smaller than this tells nothing.
double RoundingIn(const BBox3D& box);

// The root cells of a mesh, one for each patch. Runs inside a FailureTrap.
class PatchCellList : public OwningList<PatchCell> {
public:
    PatchCellList(const PatMesh& mesh, float tolerance);
};

// Whether the control points of the two are exactly the same, in one of the eight orders that a grid allows.
bool SamePatchUpToSymmetry(const PatchCell& a, const PatchCell& b);
