#pragma once

#include "App/Scene/Surfaces/FlatSurface.h"
#include "App/System/Pooled.h"

#include <span>

// A flat facet with straight edges and without holes. Edge k runs from vertex k to the next one.
//
// Its frame starts at vertex 0, goes up to vertex 1, and across to vertex 3, or to vertex 2 of a triangle.
class Polygon3D final : public Pooled<Polygon3D, 120, 120, FlatSurface> {
public:
    ~Polygon3D() override { FreeVertices(); }

    int GetType() const override { return kTypePolygon3D; }
    void SetDefaultName(int number) override;
    Polygon3D* CloneGeometry() const override;

    // Copies the points; without any the vertices are all zero. On failure the polygon has no vertices.
    int SetVertices(int32_t count, const Vector3* points);
    std::span<Vector3> Vertices() const { return {vertices, static_cast<std::size_t>(vertexCount)}; }

    // --- Geometry
    void TransformPoints(const Matrix4& matrix) override;
    void TranslatePoints(const Vector3& vector) override;
    BBox3D GetBounds() const override;
    int ReverseOrientation() override;
    Vector3 GetNormal() const override; // the vertices turn counter-clockwise around it

    // --- Map space
    MapFrame GetFrame() const override;
    Rect2D GetMapArea() const override;
    Point2D PointToMap(const Vector3& point) const override { return GetFrame().PointToMap(point); }
    int AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode) override;

    // --- In views (Polygon3DView.cpp). Only the outline can be hit.
    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;
    bool DepthUnderPoint(Camera& camera, const Point2D& point, Vector3& out) const override;

    // --- Rendering and files
    void RenderToFaces(const RenderJob& job, int32_t index); // its place among the owner's surfaces
    int ShadeMappedArt(Art& art, ShadeContext& shading, PaintAttributeTable* attributes) override;
    bool ReadNative(NativeReader& reader, PaintAttributeTable& attributes);
    void WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const;

    int32_t vertexCount = 0;
    Vector3* vertices = nullptr; // owned; SetVertices changes both
    Vector3 normal;              // as whoever renders the polygon has set it

private:
    bool HasFrame() const override { return vertexCount >= 3; }
    int EmitOutlines(const Camera& camera, GfxPort& port) const override;
    void FreeVertices();
};
