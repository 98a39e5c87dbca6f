#pragma once

class Point2D;

// Where contours write themselves, piece by piece. `corner` is said of the point at which the piece ends.
class PathOutput {
public:
    virtual ~PathOutput() = default;

    virtual void MoveTo(const Point2D& point) = 0;
    virtual void LineTo(const Point2D& point, bool corner) = 0;
    virtual void CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner) = 0;
};
