#pragma once

#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/Pooled.h"

#include <span>

class FaceRecordList;
class Path3D;
class PtrListOfPath2D;

// A curved surface: a grid of patches over the parameter plane (u, v). The patch in column c and row r covers
// the square from (c, r) to (c + 1, r + 1). Whatever is drawn or mapped on the mesh lies in that plane.
class PatMesh final : public Pooled<PatMesh, 50, 50, Surface3D> {
public:
    ~PatMesh() override;

    int GetType() const override { return kTypePatMesh; }
    void SetDefaultName(int number) override;
    PatMesh* CloneGeometry() const override;

    // --- The grid (PatMesh.cpp)

    // Deletes all patches. The caller fills the new slots, which are null, and sets the extent. Without memory
    // the answer is 1 and the grid is empty.
    int SetGridSize(int32_t columnCount, int32_t rowCount);
    // The same with the extent, and with patches that know their places and neighbours and have these flags.
    int CreatePatches(int32_t columnCount, int32_t rowCount, bool closedInU, bool closedInV, uint32_t patchFlags);

    std::span<BezierPatch* const> Patches() const { return {patches.get(), static_cast<std::size_t>(patchCount)}; }
    BezierPatch*& PatchSlot(int32_t index) const { return patches[index]; }
    // Outside the grid these answer the closest slot. They need a patch.
    BezierPatch*& PatchSlotClamped(int32_t column, int32_t row) const;
    BezierPatch*& PatchSlotAt(double u, double v) const;
    BezierPatch*& PatchSlotAtParam(const Point2D& uv) const { return PatchSlotAt(uv.x, uv.y); }

    // The walk over the patches that plug-ins use. Nothing else disturbs it.
    void FirstPatch() { iterIndex = 0; }
    void NextPatch() { iterIndex += !IsDone(); }
    bool IsDone() const { return iterIndex >= patchCount; }
    BezierPatch* CurrentPatch() const { return IsDone() ? nullptr : patches[iterIndex]; }

    // --- Geometry (PatMeshGeometry.cpp)

    Vector3 PointAt(double u, double v) const; // outside the grid, the closest patch goes on
    Vector3 PointAtParam(const Point2D& uv) const { return PointAt(uv.x, uv.y); }
    void TransformPoints(const Matrix4& matrix) override;
    void TranslatePoints(const Vector3& vector) override;
    BBox3D GetBounds() const override; // of the control points
    int ReverseOrientation() override; // u runs the other way

    // Whether the first and the last column, or row, are neighbours.
    bool IsClosedInU() const { return HasSeamAt(kEdgeU0); }
    bool IsClosedInV() const { return HasSeamAt(kEdgeV0); }
    // Whether the other mesh has exactly the same control points, whichever way its u and v run.
    bool IsSameSurface(const PatMesh& other) const;

    // --- In views (PatMeshView.cpp). Only the wireframe can be hit.

    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;

    // --- Mapped artwork (App/Scene/MeshGeometry)

    Point2D GetMapExtent() const override { return {extentU, extentV}; }
    Point2D PointToMap(const Vector3&) const override { return {}; }
    double MapAspect(const Matrix4&) const override { return 1; }
    MapMode GetMapMode() const override;
    Rect2D GetMapFrameRect(const Matrix4& matrix, MapMode mode) const override;
    int AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode) override;
    void MapParamsToArt(ArtList& art, MapMode mode, const Matrix4* matrix) const override;
    void MapArtToParams(ArtList& art, MapMode mode, const Matrix4* matrix) const override;
    void MapShownArtToParams(ArtList& art, MapMode mode, const Matrix4* matrix) const override;
    // Whether a patch slows down so much that what lies on it would be squeezed if it were taken for even.
    bool HasPaces(const Matrix4& matrix) const;
    void MapEvenArtToParams(ArtList& art, const Matrix4& matrix) const; // of artwork that was measured so
    Art* ProjectMappedPath(const Camera& camera, bool keepSmooth, int steps, const Path2D& contour) override;
    int ProjectMappedPathClipped(GfxPort& port, const Camera& camera, bool keepSmooth, int steps,
                                 const Path2D& contour) override;
    int ProjectMappedPathClipped(CameraMapping& view, bool keepSmooth, int steps, const Path2D& contour) const;
    // Fills an empty path with the contour as it lies on the surface. Lines of constant u or v become true curves,
    // with corners between the patches unless `keepSmooth`; other lines are sampled, `steps` times for each patch.
    int ParamPathTo3D(const Path2D& source, bool keepSmooth, int steps, Path3D& target) const;
    // The same, but curves stay curves, and are the same whichever way they run: two faces that share one fit.
    int FaceOutlineTo3D(const Path2D& source, Path3D& target) const;

    // --- As a camera sees it (App/Scene/MeshGeometry)

    // The nearest point of the surface under the page point, on the page and with its depth. Without one the answer
    // is false, and `point` is the picture of what it was.
    bool PickPoint(Camera& camera, const Point2D& pagePoint, Vector3& point) const;
    // These divide a mesh in view space into what faces the eye and what doesn't (see MeshRegions.h), inside a
    // FailureTrap. The regions are made once and stay in `regionCache`. Of the contours, which have no holes, those
    // that face away come first.
    FaceRecordList& BuildSilhouetteRegions(const Camera& camera);
    void BuildSilhouetteContours(const Camera& camera, PtrListOfPath2D& contours) const;

    // --- Rendering and files

    int32_t CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading) override;
    void RenderToFaces(const RenderJob& job, int32_t index); // its place among the owner's surfaces
    int ShadeMappedArt(Art&, ShadeContext&, PaintAttributeTable*) override { return 0; } // it takes the mesh's bands
    bool ReadNative(NativeReader& reader, PaintAttributeTable& attributes);
    void WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const;

    float extentU = 0; // of the parameters; as many as there are columns and rows
    float extentV = 0;
    int32_t columns = 0; // SetGridSize changes these three
    int32_t rows = 0;
    int32_t patchCount = 0;
    FaceRecordList* regionCache = nullptr; // between the silhouettes, while the mesh is rendered; owned

private:
    void DeletePatches();
    bool HasSeamAt(PatchEdge edge) const;
    int DrawMappedArt(CameraMapping& view);

    BlockArray<BezierPatch*> patches; // row by row; owned
    int32_t iterIndex = 0;
};
