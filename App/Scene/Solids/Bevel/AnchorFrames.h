#pragma once

#include "App/Geometry/Curves/Bezier2D.h"

#include <vector>

class Path2D;

// How an anchor moves when its contour is moved to the right by 1, which is into a clockwise contour.
struct AnchorFrame {
    Point2D direction; // of length 1
    float miter;       // how far
};

// One for each anchor. Those at both ends of a closed contour are exactly the same.
std::vector<AnchorFrame> BuildAnchorTables(const Path2D& contour);

// For the angle between two segments, in radians; 1 where they go straight on, and never above 20.
float MiterFactor(double angle);

// Of length 1, also where handles lie on their anchors, or as good as on them.
Point2D StartDirection(const Bezier2D& curve);
Point2D EndDirection(const Bezier2D& curve);

inline Point2D RightOf(const Point2D& direction)
{
    return {direction.y, -direction.x};
}
