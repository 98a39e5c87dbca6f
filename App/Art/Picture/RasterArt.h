#pragma once

#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Matrix4.h"

class Scene3D;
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
    ArtPath* NewPiece() const override; // of this picture

    // Takes a reference to the pixels, which may be null. What gets its first pixels while an operation runs
    // that can fail as a whole is deleted when it fails.
    void RegisterRaster(RasterData* data);

    Art* Clone() const override;
    Art* Duplicate() const override;
    int CopySelectedInto(ArtList& destination, bool onlyFree) const override; // whole pictures only
    int CopyUnselectedInto(ArtList& destination, bool skipLocked) const override;
    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(PointMapping& mapping) override;
    void SetMapBounds(const Rect2D& bounds) override { mapBounds = bounds; }
    void SetMapOutline(const Path2D& outline) override;
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;

    // Answers a clipping group of the outline and the picture as the surface shows it, a group of several
    // when the surface shows several parts, and null when it shows nothing. (RasterArtWarp.cpp)
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;

    RasterData* raster = nullptr; // one reference to it
    Point2D placement[2];         // for plug-ins
    Path2D* mapOutline = nullptr; // owned
    Matrix4 imageMatrix;
    int32_t imageKind = 0;   // 1 when the matrix takes the first row to its origin, not the last
    int32_t resolution = 72; // pixels per inch

private:
    Art* CopyPictureTo(Art* copy) const;
    void ReplaceRaster(RasterData* data);
    int CutToSurface(const ArtSurface& surface, ArtList& parts);
    Art* WarpWhole(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes);
    bool MakeBlankPixels();
};

// Renders the picture onto the surface, into the pixels of `warped`. A renderer plug-in sets it; without
// one such pictures stay blank.
inline void (*RasterMapProc)(RasterArt& art, RasterArt& warped, ArtSurface& surface, const Camera& camera,
                             Scene3D& scene) = nullptr;

// Called as a scene goes, for what the plug-in keeps of its pictures.
inline void (*RasterForgetProc)(const Scene3D& scene) = nullptr;
