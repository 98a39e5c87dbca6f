#pragma once

#include "App/Geometry/Point2D.h"

class Bezier2D;
class Matrix4;

// Bounds of 2D art: smallest x and y, largest x and y. Nothing here puts the fields in order except
// where it says so.
class Rect2D {
public:
    constexpr Rect2D() = default;
    constexpr Rect2D(float x0, float y0, float x1, float y1) : x0(x0), y0(y0), x1(x1), y1(y1) {}
    constexpr explicit Rect2D(const Point2D& p) : Rect2D(p, p) {}
    constexpr Rect2D(const Point2D& p, const Point2D& q) : x0(p.x), y0(p.y), x1(q.x), y1(q.y) {} // in this order

    Point2D MinCorner() const { return {x0, y0}; }
    Point2D MaxCorner() const { return {x1, y1}; }
    Point2D GetCenter() const;
    // Corner i lies at x0 when bit 0 of i is set, else at x1; at y0 when bit 1 is set, else at y1.
    void GetCorners(Point2D (&corners)[4]) const;

    void SetPoint(const Point2D& p) { *this = Rect2D(p); }
    void SetFromCorners(const Point2D (&corners)[4]); // the bounds of any four points
    void Extend(const Point2D& p);
    void Union(const Rect2D& other);
    void Offset(const Point2D& vector);
    void Inset(float dx, float dy);
    void InflateByFraction(const Point2D& fraction); // of the width and height, on each side
    void Transform(const Matrix4& matrix);           // to the bounds of the transformed corners
    // Axis 0 is x, 1 is y.
    void Split(int axis, float value, Rect2D& below, Rect2D& above) const;

    bool Contains(const Point2D& p) const;      // the border counts
    bool Intersects(const Rect2D& other) const; // touching counts
    bool Overlaps(const Rect2D& other) const;   // by more than 0.001 on both axes

    // Where the point lies, greater y being above:
    //     0 1 2
    //     3 4 5   4 is inside, border included
    //     6 7 8
    int OutCode(const Point2D& p) const;
    bool SegmentHits(const Point2D& p, const Point2D& q) const;
    // Where the infinite line through p and q crosses the border, the edges tried in the order bottom,
    // right, top, left. False with fewer than two crossings; a corner may count twice.
    bool ClipSegment(const Point2D& p, const Point2D& q, Point2D& out1, Point2D& out2) const;
    bool BezierHits(const Bezier2D& curve) const;

    bool operator==(const Rect2D&) const = default;

    float x0 = 0;
    float y0 = 0;
    float x1 = 0;
    float y1 = 0;
};
