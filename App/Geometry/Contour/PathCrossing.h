#pragma once

#include "App/Geometry/Rect2D.h"

class Path2D;
class Segment2D;

// Of the start and all points of the segment.
Rect2D GetSegmentBounds(const Segment2D& segment, const Point2D& start);

// Whether two segments cross. Curves are compared as eight chords each; the parameters are those of
// the chords that cross.
bool SegmentsCross(const Segment2D& a, const Segment2D& b, const Point2D& startA, const Point2D& startB,
                   float& parameterA, float& parameterB);

// Whether two contours cross, or one crosses itself. Segments that share an end do not cross there.
// Without memory the answer is false.
bool PathsCross(const Path2D& a, const Path2D& b);
// The same of one contour, whose curves may also make loops.
bool CrossesItself(const Path2D& contour);
