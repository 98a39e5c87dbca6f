#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

#include <span>
#include <vector>

// A short piece of an intersection curve, in the parameters of a mesh.
struct ParamSegment {
    Point2D ClosestTo(const Point2D& point) const;

    Point2D start;
    Point2D end;
};

using ParamSegments = std::vector<ParamSegment>;

// Of the short chords that stand for the segment, the one that comes closest to the point.
ParamSegment ClosestChord(const Point2D& from, const Segment2D& segment, const Point2D& point);
// Of those between the points.
ParamSegment ClosestChord(std::span<const Point2D> points, const Point2D& point);

// Whether both ends lie on the same border of a mesh of that many columns and rows.
bool SegmentOnMeshBorder(const Point2D& meshSize, const ParamSegment& segment);

// Appends the polylines that the segments form where their ends meet, whichever way they run. Runs inside a
// FailureTrap.
void JoinSegmentsIntoPaths(const ParamSegments& segments, PtrListOfPath2D& paths);

// Where b crosses a; their ends count.
bool IntersectSegments2D(const ParamSegment& a, const ParamSegment& b, Point2D& crossing);

constexpr float kEndpointTolerance = kSamePoint; // per coordinate, between the ends of a closed curve
