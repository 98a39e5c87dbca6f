#pragma once

class BBox3D;
class BaseObject;
class GfxPort;
class Path2D;

// What a contour sees of the art that holds it. The art is a BaseObject as well, and the contour's owner.
class PathOwner {
public:
    virtual ~PathOwner() = default;

    virtual BaseObject& GetObject() = 0;
    virtual Path2D& GetContour() = 0;
    virtual void GetOwnerBounds(BBox3D& bounds) = 0;
    // A new, empty object of the same class with the same look; null without memory.
    virtual PathOwner* NewOwner() const = 0;
    // Adds the contour's outline to the port's path. Anything but 0 ends the work that this belongs to.
    virtual int OutlineContour(GfxPort& port) = 0;
};
