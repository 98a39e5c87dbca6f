#include "App/Geometry/Contour/PathCrossing.h"

#include "App/Geometry/Contour/Path2D.h"

namespace {

constexpr int kChords = 8;

// Null without memory.
BlockArray<Rect2D> BoundsOfSegments(const Path2D& contour)
{
    const int32_t count = contour.segments.Count();
    BlockArray<Rect2D> bounds = AllocateArray<Rect2D>(static_cast<std::size_t>(count));
    for (int32_t i = 0; bounds && i < count; i++)
        bounds[i] = GetSegmentBounds(*contour.segments[i], contour.GetAnchor(i));
    return bounds;
}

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
    Path2D chordsA(startA);
    Path2D chordsB(startB);
    if (a.FlattenInto(chordsA, kChords) || b.FlattenInto(chordsB, kChords))
        return false;
    return ChordsCross(chordsA, chordsB, parameterA, parameterB);
}

bool PathsCross(const Path2D& a, const Path2D& b)
{
    const bool same = &a == &b;
    const BlockArray<Rect2D> boundsOfB = BoundsOfSegments(b);
    if (!boundsOfB)
        return false;

    float parameterA, parameterB;
    for (int32_t i = 0; i < a.segments.Count(); i++) {
        const Segment2D& segment = *a.segments[i];
        const Rect2D bounds = same ? boundsOfB[i] : GetSegmentBounds(segment, a.GetAnchor(i));
        for (int32_t j = same ? i + 1 : 0; j < b.segments.Count(); j++)
            if (bounds.Intersects(boundsOfB[j]) &&
                SegmentsCross(segment, *b.segments[j], a.GetAnchor(i), b.GetAnchor(j), parameterA, parameterB))
                return true;
    }
    return false;
}
