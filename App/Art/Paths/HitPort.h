#pragma once

#include "App/Geometry/View/GfxPort.h"

class Art;
class BaseObject;
class Point2D;

// A port that paints nothing and answers whether what is drawn covers the place that it tests.
class HitPort : public GfxPort {
public:
    explicit HitPort(PaintAttributeTable& attributes) : attributes(attributes) {}

    void SetReach(float distance); // of the place around its point, on the page

    // Whether the art covers the place. The second asks only art that is painted under the point, or is too thin to be
    // met there; with `takesNeighbours`, what lies beside it as well.
    bool IsHitBy(Art& art);
    bool IsHitBy(Art& art, const Point2D& point);
    bool MayReach(const Art& art, const Point2D& point) const; // saves drawing art that is far from the point
    // Answers what a hit on art that is hit as one stands for.
    bool FindTarget(Art& art, const Point2D& point, BaseObject** hit);

    PaintAttributeTable& attributes; // for the art drawn into it
    bool takesNeighbours = false;

private:
    float reach = 0;
    float margin = 0; // the reach and half of the widest stroke
};
