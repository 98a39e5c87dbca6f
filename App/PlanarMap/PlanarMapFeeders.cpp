/*
 * Walks the inputs of a run and plays them to the engine as path operators. FeedAsPath brackets an
 * input with newpath and endpath, and the Feed overloads inside it break lists, faces and art down
 * to contours and segments. The engine numbers its inputs by these brackets, so the order of calls
 * in the public functions fixes the ids that a run answers.
 */
#include "App/PlanarMap/PlanarMapFeeders.h"

#include "App/Geometry/Contour/Knots.h"
#include "App/Geometry/Saturate.h"
#include "App/PlanarMap/PlanarMapScale.h"

namespace {

// What lies outside the engine's range stays outside, and the engine refuses it.
iplpnt Scaled(const Point2D& p)
{
    // Saturates because a plain cast of a value beyond int32_t is undefined.
    return {SaturatingInt(p.x * PlanarMapScale), SaturatingInt(p.y * PlanarMapScale)};
}

// `knot` is the end of the segment and must be at least 1. The handles are compared before
// scaling, so a segment is sent as a line only when both handles lie exactly on their anchors.
void FeedSegment(PathOperatorTable* in, const KnotReader<Path2D>& knots, int32_t knot)
{
    const Point2D from = knots.Anchor(knot - 1), to = knots.Anchor(knot);
    const Point2D handle1 = knots.OutHandle(knot - 1), handle2 = knots.InHandle(knot);
    const iplpnt p = Scaled(to);
    if (handle1 == from && handle2 == to)
        return in->lineto(in, p.x, p.y);
    const iplpnt p1 = Scaled(handle1), p2 = Scaled(handle2);
    in->curveto(in, p1.x, p1.y, p2.x, p2.y, p.x, p.y);
}

// The engine closes contours that are open.
void Feed(PathOperatorTable* in, const Path2D& contour)
{
    const iplpnt start = Scaled(contour.start);
    in->moveto(in, start.x, start.y);
    const KnotReader knots(contour);
    for (int32_t knot = 1; knot <= knots.Last(); ++knot)
        FeedSegment(in, knots, knot);
    in->closepath(in);
}

void Feed(PathOperatorTable* in, const FaceRecord& face)
{
    Feed(in, *face.outline);
    for (const Path2D* hole : face.holes)
        Feed(in, *hole);
}

template<class Item>
void Feed(PathOperatorTable* in, const PtrList<Item>& items)
{
    for (const Item* item : items)
        Feed(in, *item);
}

void Feed(PathOperatorTable* in, const PlanarMapArt& art)
{
    // Callers check HasOutlines first, since outlines may be asked for only then.
    for (int32_t i = 0; i < art.CountOutlines(); ++i)
        Feed(in, art.GetOutline(i));
}

template<class Input>
void FeedAsPath(PathOperatorTable* in, const Input& input)
{
    // An empty list still makes a path, so it takes up a number.
    in->newpath(in);
    Feed(in, input);
    in->endpath(in);
}

void FeedEachAsPath(PathOperatorTable* in, const PtrList<FaceRecord>& faces)
{
    for (const FaceRecord* face : faces)
        FeedAsPath(in, *face);
}

} // namespace

void FeedPathList(PathOperatorTable* in, const PtrList<Path2D>& paths)
{
    FeedAsPath(in, paths);
}

void FeedTwoFaces(PathOperatorTable* in, const FaceRecord& a, const FaceRecord& b)
{
    FeedAsPath(in, a);
    FeedAsPath(in, b);
}

void FeedFaceAndPaths(PathOperatorTable* in, const FaceRecord& face, const PtrList<Path2D>& paths)
{
    FeedAsPath(in, face);
    FeedAsPath(in, paths);
}

void FeedFaceAndFaces(PathOperatorTable* in, const FaceRecord& face, const PtrList<FaceRecord>& faces)
{
    FeedAsPath(in, face);
    FeedAsPath(in, faces);
}

void FeedFacesAndPaths(PathOperatorTable* in, const PtrList<FaceRecord>& faces, const PtrList<Path2D>& paths)
{
    // The faces go first, so a face's place in the list is its id; behind three faces the contours
    // get id 3.
    FeedEachAsPath(in, faces);
    FeedAsPath(in, paths);
}

void FeedTwoFaceLists(PathOperatorTable* in, const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b)
{
    FeedAsPath(in, a);
    FeedAsPath(in, b);
}

void FeedFacesAndArt(PathOperatorTable* in, const PtrList<FaceRecord>& faces, const PlanarMapArt& art)
{
    FeedEachAsPath(in, faces);
    if (art.HasOutlines())
        FeedAsPath(in, art);
}
