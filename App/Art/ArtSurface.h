#pragma once

#include "App/Geometry/Point2D.h"

class Art;
class Camera;
class GfxPort;
class PaintAttributeTable;
class Path2D;
class Scene3D;
class ShadeContext;

// A surface in space, as the art that is mapped onto it sees it.
class ArtSurface {
public:
    virtual ~ArtSurface() = default;

    virtual bool IsPatchMesh() const = 0;
    virtual Scene3D* GetScene() const = 0; // null while its object belongs to none

    // The artwork point p lies at (p + offset) * scale of the surface's own coordinates.
    virtual Point2D GetMapOffset() const = 0;
    virtual Point2D GetMapScale() const = 0;

    // The contour as the camera shows it on the surface, in new art of the kind that holds the contour; or
    // null. Curves are followed in that many steps.
    virtual Art* ProjectMappedPath(const Camera& camera, bool keepSmooth, int steps, const Path2D& contour) = 0;
    // The same, cut at the camera's near plane, as lines that are added to the port's path. Answers 1 without memory.
    virtual int ProjectMappedPathClipped(GfxPort& port, const Camera& camera, bool keepSmooth, int steps,
                                         const Path2D& contour) = 0;
    // Gives art that was mapped the colours that it has in the light. Anything but 0 is a failure.
    virtual int ShadeMappedArt(Art& art, ShadeContext& shading, PaintAttributeTable* attributes) = 0;
};
