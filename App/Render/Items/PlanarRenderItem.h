#pragma once

#include "App/Geometry/Plane.h"
#include "App/Render/Items/RenderItem.h"

#include <vector>

class PlanarRenderItem;
class Polygon3D;

using PlanarItem = std::unique_ptr<PlanarRenderItem>;

struct ItemHalves {
    PlanarItem first;
    PlanarItem second;
};

// A flat face.
class PlanarRenderItem final : public Pooled<PlanarRenderItem, 50, 500, RenderItem> {
public:
    explicit PlanarRenderItem(const Plane& plane) : plane(plane) {}

    ItemKind Kind() const override { return kItemPlanar; }
    PlanarRenderItem* Clone() const override;

    Vector3 GetAnchor() override; // found once
    float PlaneDepthAt(const Point2D& point) const { return static_cast<float>(plane.SolveZ(point.x, point.y)); }
    std::optional<float> DepthAt(const Camera&, const Point2D& point) const override { return PlaneDepthAt(point); }

    // In view space: the pieces on both sides of a surface that passes through the face. They have a plane and an
    // outline of straight edges, and nothing else. (FaceSplitting.cpp)
    std::optional<ItemHalves> SplitByPolygon(const Camera& camera, const Polygon3D& polygon) const;
    std::optional<ItemHalves> SplitByRegion(const Camera& camera, const Region3D& region) const;

    Plane plane; // on the page, even before the outlines are

private:
    bool anchorValid = false;
};

// The corners of an outline, and points along its curves; and whether such lie on both sides of a plane.
std::vector<Vector3> PointsAround(const Path3D& outline);
bool ReachThrough(const std::vector<Vector3>& points, const Plane& plane);

// The face, lying in the plane z = 0, moved by the matrix. The caller sets the item's plane.
PlanarItem PlanarRenderItemFromFace(const FaceRecord& face, const Matrix4& matrix);
