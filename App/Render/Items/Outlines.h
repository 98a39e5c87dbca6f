#pragma once

#include "App/Geometry/Contour/Path2D.h"

#include <vector>

// The segments of outlines, for asking which of them a point lies on. The contours must outlive it. Runs inside a
// FailureTrap.
class Outlines {
public:
    explicit Outlines(float tolerance) : tolerance(tolerance) {}

    void Add(const Path2D& contour, uint32_t withoutFlag = 0); // leaves out segments that have it

    const Segment2D* SegmentAt(const Point2D& point) const; // null beside them
    bool AnyRunsAlong(const Outlines& others) const;        // or along a part of one

private:
    struct Edge {
        Rect2D reach;
        Point2D from;
        const Segment2D* segment;
    };

    const float tolerance;
    std::vector<Edge> edges;
};
