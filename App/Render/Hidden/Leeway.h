#pragma once

class Camera;
class RenderItem;

// What is allowed to be inexact where two faces on the page are compared. It follows the size of the smaller one.
class Leeway {
public:
    Leeway(const Camera& camera, const RenderItem& a, const RenderItem& b);

    // By how much two depths on the page may differ around that one and still seem to be one. Between large faces that
    // is a fiftieth of a point in space; far from the eye, as through a narrow lens, it is less on the page.
    double LevelGapAt(double depth) const;
    double ErrorOfFacets() const; // in the depth of a mesh
    double SliverRadius() const;  // a part narrower than this, on the page, lies along an edge that the two share

private:
    const Camera& camera;
    double share; // of what large faces are allowed
};
