#pragma once

#include "App/Geometry/Sweep/SweepContour.h"
#include "App/System/OwningList.h"

class Path2D;
class Rect2D;

// An operand of the combination of areas: outlines, which it owns, and a pattern that tells which points
// they enclose. The usual pattern 1 means inside the first outline and outside all others, so that the
// first is an outer outline and the rest are its holes.
//
// Outlines are flattened with the mark of the operand they belong to, kVertexOfRegion or kVertexOfArt.
// The first 15 contours of a combination take part in it. All that combines runs inside a FailureTrap,
// which gives back what was allocated when memory runs out.
class PathSet : public OwningList<SweepContour> {
public:
    // Takes the contour over.
    void Add(SweepContour* contour) { Append(contour); }
    // Bit i tells whether a point of the area lies inside the i-th contour.
    void SetGroup(int32_t value) { groupValue = value; }

    template<class Function, class... Arguments>
    void ForEach(Function function, Arguments&&... arguments) const
    {
        for (SweepContour* contour : *this)
            function(*contour, arguments...);
    }

    // CombinePathSets with the area of one contour, which stays the caller's.
    int32_t CombineWithContour(SweepContour& contour, PathSet& result) const;

    enum RectPlace { kRectCrosses = 0, kRectInside = 1, kRectOutside = 2 };
    // Where the rectangle lies, as far as its outline and its corners tell.
    RectPlace ClassifyRect(const Rect2D& rect) const;

    // Cuts the polyline where it meets the outlines, appends the pieces inside to `pieces` and answers
    // in `dropped` how many there were outside.
    void ClipPolyline(const SweepContour& polyline, OwningList<Path2D>& pieces, int32_t& dropped) const;

    int32_t groupValue = 1;
};

// Appends the outlines of what lies in both areas to `result`, with the area to the right of every edge
// (y up), and answers how often outlines of the two cross. With a pattern of 0 for one of two single
// contours the result is the part of the other outside it.
int32_t CombinePathSets(const PathSet& a, const PathSet& b, PathSet& result);

// The polygon of a contour, every vertex marked with `mark` (a SweepVertexFlag). A closed contour's
// last vertex repeats its first.
SweepContour* FlattenPathToContour(const Path2D& path, uint32_t mark);

// A closed contour of straight segments. With `markStroke`, those along the region's outline are left
// out when it is stroked.
Path2D* PathFromContour(const SweepContour& contour, bool markStroke);
