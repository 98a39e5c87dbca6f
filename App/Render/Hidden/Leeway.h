#pragma once

class Camera;
class RenderItem;

// What is allowed to be inexact where two faces on the page are compared. It follows the size of the smaller one.
class Leeway {
public:
    Leeway(const Camera& camera, const RenderItem& a, const RenderItem& b);

    // Whether two depths on the page, so far apart around that one, seem to be one. Between large faces that takes less
    // than a fiftieth of a point in space, which is less on the page the farther it lies from the eye.
    bool IsLevel(double gap, double depth) const;
    double ErrorOfFacets() const; // in the depth of a mesh
    double SliverRadius() const;  // a part narrower than this, on the page, lies along an edge that the two share

    const double share; // of what large faces are allowed

private:
    double LevelGapAt(double depth) const;

    const Camera& camera;
};
