#pragma once

#include "App/Scene/Paths/Path3D.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "App/System/OwningList.h"
#include "App/System/Pooled.h"

// A flat face with any outline, and with holes: the caps and flat sides of solids.
class Region3D final : public Pooled<Region3D, 30, 30, FlatSurface> {
public:
    Region3D() = default;
    explicit Region3D(const Vector3& start) : outline(start) {}

    int GetType() const override { return kTypeRegion3D; }
    void SetDefaultName(int number) override;
    Region3D* CloneGeometry() const override;
    Region3D* Reversed() const; // with its holes reversed too, and copies of its artwork

    // --- Building
    int AddHole(Path3D* hole) { return holes.Append(hole); } // on failure it stays the caller's
    int TakeContours(Path3D* path);        // its start, and its elements behind the outline's; always deletes it
    int SetFromPath2D(const Path2D& path); // in the plane z = 0, framed by its bounds

    // --- Geometry
    void TransformPoints(const Matrix4& matrix) override;
    void TranslatePoints(const Vector3& vector) override;
    BBox3D GetBounds() const override;
    int ReverseOrientation() override; // the holes keep their direction
    Vector3 GetNormal() const override;
    int ToViewSpace(const Camera& camera); // projects it from view space onto the page

    // --- Map space (Region3DFrame.cpp)
    void SetFrame(const Vector3& origin, const Vector3& up, const Vector3& across);
    MapFrame GetFrame() const override; // computed, when none is valid
    void ComputeFrame() const;          // the rectangle around the outline, in its plane
    // Turns a mirrored frame round, so that new artwork isn't. What is there stays as it is seen.
    void TurnFrameOutward();
    Rect2D GetMapArea() const override;
    Point2D PointToMap(const Vector3& point) const override { return GetFrame().PointToMap(point); }
    int AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& rect, MapMode mode) override;

    // --- In views (Region3DView.cpp). Only the outlines can be hit.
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

    Path3D outline;
    OwningList<Path3D> holes;
    mutable MapFrame frame; // holds while kSurfaceFrameValid is set
    Vector3 viewNormal;     // as whoever renders the face has set it

private:
    int EmitOutlines(const Camera& camera, GfxPort& port) const override;
};
