#pragma once

#include "App/Art/ArtPath.h"
#include "App/Geometry/Matrix4.h"

struct RasterData;

// A placed picture: its outline, the matrix that takes the unit square to the page, and pixels that it
// shares with its copies.
class RasterArt : public Pooled<RasterArt, 40, 40, ArtPath> {
public:
    RasterArt() : RasterArt(Point2D()) {}
    explicit RasterArt(const Point2D& start);
    ~RasterArt() override;

    int GetType() const override { return kTypeRasterArt; }
    ArtPath* NewInstance() const override;
    ArtPath* NewInstanceAt(const Point2D& start) const override;

    // Takes a reference to the pixels. What gets pixels while an operation runs that can fail as a whole is
    // deleted when it fails.
    void RegisterRaster(RasterData* data);

    Art* Clone() const override;
    Art* Duplicate() const override;
    int CopySelectedInto(ArtList& destination, bool skipLocked) const override;
    int CopyUnselectedInto(ArtList& destination, bool skipLocked) const override;
    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(PointMapping& mapping) override;
    void SetMapBounds(const Rect2D& bounds) override;
    void SetMapOutline(const Path2D& outline) override;
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;

    RasterData* raster = nullptr;
    Point2D placement[2];         // for plug-ins
    Path2D* mapOutline = nullptr; // owned
    Matrix4 imageMatrix;
    int32_t imageKind = 0;
    int32_t resolution = 72; // pixels per inch
};
