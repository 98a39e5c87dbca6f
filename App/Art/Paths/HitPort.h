#pragma once

#include "App/Geometry/View/GfxPort.h"

class Art;
class BaseObject;
class Point2D;

// A port that paints nothing and answers whether what is drawn covers the place that it tests.
class HitPort : public GfxPort {
public:
    explicit HitPort(PaintAttributeTable& attributes) : attributes(attributes) {}

    // Whether the art covers the place. The point, which lies there, saves drawing art that is far from it.
    bool IsHitBy(Art& art);
    bool IsHitBy(Art& art, const Point2D& point);
    // Answers what a hit on art that is hit as one stands for.
    bool FindTarget(Art& art, const Point2D& point, BaseObject** hit);

    PaintAttributeTable& attributes; // for the art drawn into it
};
