#include "App/Geometry/Contour/PathCrossing.h"

#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/RectTree.h"

namespace {

constexpr int kChords = 8;

bool ChordsCross(const Path2D& a, const Path2D& b, float& parameterA, float& parameterB)
{
    for (int32_t i = 0; i < a.segments.Count(); i++)
        for (int32_t j = 0; j < b.segments.Count(); j++)
            if (a.segments[i]->Intersect(a.GetAnchor(i), b.GetAnchor(j), *b.segments[j], parameterA, parameterB))
                return true;
    return false;
}

} // namespace

Rect2D GetSegmentBounds(const Segment2D& segment, const Point2D& start)
{
    Rect2D bounds(start);
    bounds.Extend(segment.GetMaxCorner());
    bounds.Extend(segment.GetMinCorner());
    return bounds;
}

bool SegmentsCross(const Segment2D& a, const Segment2D& b, const Point2D& startA, const Point2D& startB,
                   float& parameterA, float& parameterB)
{
    if (!a.IsCurve() && !b.IsCurve())
        return a.Intersect(startA, startB, b, parameterA, parameterB);
    Path2D chordsA(startA);
    Path2D chordsB(startB);
    if (a.FlattenInto(chordsA, kChords) || b.FlattenInto(chordsB, kChords))
        return false;
    return ChordsCross(chordsA, chordsB, parameterA, parameterB);
}

bool PathsCross(const Path2D& a, const Path2D& b)
{
    const RectTree boundsOfB(b.segments.Count(),
                             [&](int32_t j) { return GetSegmentBounds(*b.segments[j], b.GetAnchor(j)); });
    for (int32_t i = 0; i < a.segments.Count(); i++) {
        const Segment2D& segment = *a.segments[i];
        const Rect2D bounds = GetSegmentBounds(segment, a.GetAnchor(i));
        const auto isNear = [&](const Rect2D& rect) { return bounds.Intersects(rect); };
        const auto crosses = [&](int32_t j) {
            float parameterA, parameterB;
            return (&a != &b || j > i) &&
                   SegmentsCross(segment, *b.segments[j], a.GetAnchor(i), b.GetAnchor(j), parameterA, parameterB);
        };
        if (boundsOfB.Find(isNear, crosses))
            return true;
    }
    return false;
}

bool CrossesItself(const Path2D& contour)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        if (contour.segments[i]->IsCurve() && contour.segments[i]->Curve(contour.GetAnchor(i)).CrossesItself())
            return true;
    return PathsCross(contour, contour);
}
