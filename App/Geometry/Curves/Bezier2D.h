#pragma once

#include "App/Geometry/Curves/Polynomial.h"
#include "App/Geometry/Point2D.h"

class Rect2D;
class ViewMapping;

// A cubic from p0 to p3 with the control points p1 and p2. The parameter runs from 0 to 1.
class Bezier2D {
public:
    Bezier2D() = default;
    Bezier2D(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3)
        : p0(p0),
          p1(p1),
          p2(p2),
          p3(p3)
    {
    }

    // An arc of the unit circle, angles in radians. It comes close for arcs of up to a third of a turn.
    void SetUnitArc(double startAngle, double endAngle);
    void SetEllipseArc(double startAngle, double endAngle, const Rect2D& rect); // of the ellipse inside

    Rect2D GetBounds() const; // of the four points
    void SplitHalf(Bezier2D& first, Bezier2D& second) const;
    void SplitAt(double t, Bezier2D& first, Bezier2D& second) const;

    void SplitIntoEighths(Bezier2D (&pieces)[8]) const;

    Point2D PointAt(double t) const;
    Point2D Derivative(double t) const;
    Point2D SecondDerivative(double t) const;
    Point2D Normal(double t) const;                 // the derivative turned by +90 degrees
    double Curvature(double t) const;               // without a sign; not finite where the curve stands still
    Polynomial GetPolynomial(int coordinate) const; // 0 is x, 1 is y

    // Whether the curve makes a loop. One that only ends where it starts does not.
    bool CrossesItself() const;

    // Where the curve turns in x or in y, or stands still; answers their number. `parameters` has room for 4.
    int FindExtrema(double* parameters) const;
    // Where the curve turns in y, ascending, at least 0.01 from its ends and more than 0.01 apart.
    // `parameters` has room for 3; answers their number.
    int FindYExtrema(float* parameters) const;

    // Where the curve meets the segment p1-p2, in the order of the roots. Both answer the number found;
    // each array has room for 3.
    int IntersectLine(const Point2D& p1, const Point2D& p2, Point2D* points) const;
    // The curve's parameters, and how far along the segment each lies (0 to 1). The curve's end does not
    // count: it belongs to the next piece.
    int IntersectSegment(const Point2D& p1, const Point2D& p2, float* parameters, float* fractions) const;

    void Draw(ViewMapping& mapping) const;
    // The anchor marks; the three flags choose the icon.
    void DrawStartMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const;
    void DrawEndMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const;
    // The lines from the anchors to their control points, unless both are the same.
    void DrawStartHandle(ViewMapping& mapping) const;
    void DrawEndHandle(ViewMapping& mapping) const;

    bool operator==(const Bezier2D&) const = default;

    Point2D p0;
    Point2D p1;
    Point2D p2;
    Point2D p3;
};

// For SortArray: floats in ascending order.
int CompareFloats(const void* a, const void* b);
