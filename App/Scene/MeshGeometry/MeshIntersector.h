#pragma once

#include "App/Geometry/Plane.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PatchCell.h"

#include <functional>
#include <vector>

class Camera;
class FlatSurface;
class Polygon3D;
class Region3D;

// Finds where other surfaces pass through a mesh, and appends those curves to a list, as polylines in the
// mesh's parameters. What merely runs along the mesh's border is left out. The cells that one search has split
// serve the next. Runs inside a FailureTrap.
class MeshIntersector {
public:
    MeshIntersector(const PatMesh& mesh, PtrListOfPath2D& curves);

    // --- Flat things (MeshIntersectorPlanes.cpp). A face that meets the mesh cuts it along its whole plane. Whatever
    // comes later in the same plane adds no curve, unless it needs a finer one.
    void IntersectPlane(const Plane& plane);
    void IntersectPolygon(const Polygon3D& polygon);
    void IntersectRegion(const Region3D& region);

    // --- Another mesh (MeshIntersectorMeshes.cpp); both lie in view space. Where the curve passes from one region
    // of the other mesh into the next, this mesh is also cut by a plane, so that its faces can be put in order
    // with those regions. With `cullsBack`, regions that face away don't count.
    void IntersectPatMesh(PatMesh& other, const Camera& camera, bool cullsBack);

private:
    class Knife;
    using CellTest = std::function<bool(PatchCell&)>;
    using TriangleTest = std::function<bool(const Triangle3D&, TriangleCut&)>;

    void IntersectFace(const FlatSurface& face, const Plane& plane, const TriangleTest& crosses);
    void CutAtDepthOf(const Knife& knife, const CellTest& isNear, const CellTest& isCrossed);
    void UniformSegmentsAtLevel(PatchCell& cell, const Knife& knife, int32_t depth, ParamSegments& segments) const;
    Point2D CrossingBetween(const Point2D& from, double height, const Point2D& to, double otherHeight,
                            const Knife& knife) const;
    void AddCellSegments(const PatchCell& cell, const Knife& knife, ParamSegments& segments) const;

    struct Cut {
        Plane plane;
        int32_t depth;
    };

    const PatMesh& mesh;
    PtrListOfPath2D& curves;
    PatchCellList cells;
    std::vector<Cut> cuts; // along whole planes
};
