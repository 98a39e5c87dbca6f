#pragma once

#include "App/Geometry/Point2D.h"

// Moves the points of art one by one.
class PointMapping {
public:
    virtual ~PointMapping() = default;

    virtual Point2D Map(const Point2D& point) = 0;
    virtual Point2D MapBack(const Point2D& point) = 0;
    // Whether equal distances along the axis become unequal, so that pictures must be resampled.
    virtual bool BendsAlong(int /*axis*/) const { return false; }
    // Whether texts stay in one piece, in which they are laid out again when they are read or typed in.
    virtual bool KeepsTextsWhole() const { return false; }
};
