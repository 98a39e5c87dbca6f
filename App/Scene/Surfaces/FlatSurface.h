#pragma once

#include "App/Art/ArtFlags.h"
#include "App/Scene/Surfaces/Surface3D.h"

class ArtPath;

constexpr uint32_t kArtOfMapFrame = kArtStroked | kArtPathArt | kArtGuide;

// The parallelogram of a plane onto which the unit square of map space falls.
struct MapFrame {
    // A step in the plane goes as far along `across` as its product with the first, and along `up` as with the second.
    struct Measures {
        Vector3 alongAcross, alongUp;
    };

    Vector3 Across() const { return across - origin; }
    Vector3 Up() const { return up - origin; }
    Measures GetMeasures() const; // zero for a frame without area
    MapFrame Transformed(const Matrix4& matrix) const;
    Point2D PointToMap(const Vector3& point) const;

    Vector3 origin;
    Vector3 up;     // the end of the edge along v
    Vector3 across; // the end of the edge along u
};

// What polygons and regions share: they lie in a plane, and a frame in that plane carries their artwork.
class FlatSurface : public Surface3D {
public:
    virtual MapFrame GetFrame() const = 0;
    virtual Vector3 GetNormal() const = 0; // of length 1, unless the face has next to no area
    // Where the ray through the point of the page meets the plane, with its depth; false when the whole face lies
    // before the near plane.
    virtual bool DepthUnderPoint(Camera& camera, const Point2D& point, Vector3& out) const = 0;

    // The part of the artwork's plane that falls on the face.
    Rect2D GetArtWindow() const;

    Point2D GetMapExtent() const override { return {1, 1}; }
    MapMode GetMapMode() const override { return kMapArcLength; }
    double MapAspect(const Matrix4& matrix) const override;
    Rect2D GetMapFrameRect(const Matrix4& matrix, MapMode mode) const override;
    Art* ProjectMappedPath(const Camera& camera, bool keepSmooth, int steps, const Path2D& contour) override;
    int ProjectMappedPathClipped(GfxPort& port, const Camera& camera, bool keepSmooth, int steps,
                                 const Path2D& contour) override;
    int32_t CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading) override;

protected:
    virtual bool HasFrame() const { return true; }
    // Adds the outlines, which lie in view space, to the port's path as the camera shows them.
    virtual int EmitOutlines(const Camera& camera, GfxPort& port) const = 0;

    // The plane through three points of view space, under the point of the page.
    static Vector3 PointOfPlaneUnder(const Camera& camera, const Vector3 (&corners)[3], const Point2D& point);
    // A guide around the rectangle from (0, 0) to that corner; null without memory.
    static ArtPath* NewFrameGuide(const Point2D& corner);
    static uint32_t FacingMark(bool facesAway); // for the flags of a contour

    int DrawMappedArt(CameraMapping& view, uint32_t drawFlags) const; // clipped to the outlines
};

// Whether the plane with this normal and point, both in view space, shows the camera its back.
bool FacesAway(const Camera& camera, const Vector3& normal, const Vector3& point);

// Whether the bounds of the art touch the window of the artwork's plane.
bool TouchesWindow(const Art& art, const Rect2D& window);

// Adds the paths of the art that touch the window to the port's path, as they lie on the surface, which is in view
// space. Answers 0, or what ended the drawing.
int DrawArtInRect(GfxPort& port, Surface3D& surface, const Camera& camera, const Art& art, const Rect2D& window);
