/*
 * Transforms, measures and compares bounding boxes, and finds which part of the screen a bound or
 * an outline covers. NiBoundClassify feeds an NiExtentBuilder the eight corners of a box in the
 * camera's space, then its edges if the near plane cuts it, and Extent compares the result with
 * the window. NiGenericClassify first gets the bound from the primitive's class. NiXformBounds,
 * NiBoundExtent and NiBoundClassify let an infinite bound pass before they demand a box, since
 * RefuseUnlessBox would refuse it.
 */
#include "PlugIns/Raster/Library/Geometry/Bounds.h"

#include "PlugIns/Raster/Library/Geometry/ViewBox.h"

namespace {

constexpr int kAxes = 3;

NiStatus RefuseUnlessBox(const NiBound& bound)
{
    if (bound.kind == NiBoundKind::Box)
        return NI_OK;
    return bound.kind == NiBoundKind::Sphere ? NOT_SUPPORTED : UNKNOWN_BOUND_TYPE;
}

// What has no bound answers FAILURE, or nothing at all.
NiStatus BoxOrInfinite(NiPrimitive& primitive, NiBound& bound)
{
    // FAILURE is forgiven only while `bound` is still infinite, so callers must pass one that
    // starts that way.
    const NiStatus status = primitive.primClass->GetBounds(primitive, NiBoundKind::Box, bound);
    return status == FAILURE && bound.kind == NiBoundKind::Infinite ? NI_OK : status;
}

} // namespace

NiBox NiXformBox(const NiMatrix& matrix, const NiBox& box)
{
    // All eight corners are needed, since after a rotation any of them may be the extreme one on
    // some axis.
    return NiBoxAround(kNiBoxCorners, [&](size_t i) { return NiXformPoint(matrix, NiBoxCorner(box, int(i))); });
}

float NiBoxExtent(const NiBox& box)
{
    const NiVector sides = box.max - box.min;
    return std::max({sides.x, sides.y, sides.z});
}

bool NiBoxContains(const NiBox& box, const NiVector& point)
{
    // The point becomes a box of no size, so a point on a face counts as inside.
    return NiBoxesOverlap(box, {point, point});
}

NiStatus NiXformBounds(const NiMatrix& matrix, NiBound& bound)
{
    if (bound.kind == NiBoundKind::Infinite)
        return NI_OK;
    if (NiStatus status = RefuseUnlessBox(bound))
        return status;
    bound.box = NiXformBox(matrix, bound.box);
    return NI_OK;
}

NiStatus NiBoundExtent(const NiBound& bound, float& extent)
{
    const bool infinite = bound.kind == NiBoundKind::Infinite;
    // Written before the kind is checked, so `extent` means something only together with NI_OK.
    extent = infinite ? 1 : NiBoxExtent(bound.box);
    return infinite ? NI_OK : RefuseUnlessBox(bound);
}

NiStatus NiBoundToBox(const NiBound& bound, NiBox& box)
{
    NiBound converted;
    const NiStatus status = NiBoundConvert(bound, converted, NiBoundKind::Box);
    box = converted.box;
    return status;
}

bool NiBoundContains(const NiBound& outer, const NiBound& inner)
{
    NiBox box;
    // Two opposite corners suffice, because both boxes lie along the axes. An infinite inner bound
    // fails to convert and so is in no finite box. An outer sphere answers false, whatever the
    // inner bound is.
    return outer.kind == NiBoundKind::Infinite ||
           (outer.kind == NiBoundKind::Box && !NiBoundToBox(inner, box) && NiBoxContains(outer.box, box.min) &&
            NiBoxContains(outer.box, box.max));
}

NiStatus NiAnswerBox(const NiBox& box, NiBoundKind wanted, NiBound& bound)
{
    if (wanted != NiBoundKind::Box && wanted != NiBoundKind::Own)
        return wanted == NiBoundKind::Sphere ? NOT_SUPPORTED : UNKNOWN_BOUND_TYPE;
    bound = NiBound::OfBox(box);
    return NI_OK;
}

void NiExtentBuilder::AddCorner(const NiVector& corner)
{
    // Depth counts for corners before the near plane too, since CrossesNearPlane compares the two
    // extremes. Those corners are not projected; AddEdge supplies the points where their edges
    // meet the plane.
    nearest = std::min(nearest, corner.z);
    farthest = std::max(farthest, corner.z);
    if (corner.z >= window.min.z)
        AddProjected(corner);
}

void NiExtentBuilder::AddEdge(const NiVector& from, const NiVector& to)
{
    const float plane = window.min.z;
    // Ends of equal depth also leave here, so the division below is never by zero. With the plane
    // at 1 and depths 0 and 5, the crossing lies at (1 - 0) / (5 - 0) = 0.2 of the edge.
    if ((from.z < plane) == (to.z < plane))
        return;
    NiVector crossing = from + (to - from) * ((plane - from.z) / (to.z - from.z));
    crossing.z = plane;
    AddProjected(crossing);
}

void NiExtentBuilder::AddProjected(const NiVector& point)
{
    const NiVector projected = viewBox.Project(point);
    screen = NiBoxUnion(screen, {projected, projected});
}

NiScreenExtent NiExtentBuilder::Extent() const
{
    // If nothing was projected, `screen` is still inside out, from infinity to minus infinity. It
    // then overlaps no finite window, and the answer is Outside.
    const NiBox covered = {{screen.min.x, screen.min.y, nearest}, {screen.max.x, screen.max.y, farthest}};
    NiVisibility visibility = NiVisibility::Partly;
    if (!NiBoxesOverlap(window, covered))
        visibility = NiVisibility::Outside;
    else if (NiBoxContains(window, covered.min) && NiBoxContains(window, covered.max))
        visibility = NiVisibility::Inside;
    return {visibility, screen.max.y, screen.min.y};
}

NiStatus NiBoundYRange(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound, NiScreenExtent& extent)
{
    const NiStatus status = NiBoundClassify(viewBox, matrix, bound, extent);
    extent.visibility = NiVisibility::Inside;
    return status;
}

NiStatus NiBoundClassify(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound, NiScreenExtent& extent)
{
    // Set before the checks, so that a refused bound also leaves a defined extent.
    extent = {NiVisibility::Partly, viewBox.range.max.y};
    if (bound.kind == NiBoundKind::Infinite)
        return NI_OK;
    if (NiStatus status = RefuseUnlessBox(bound))
        return status;

    NiExtentBuilder builder(viewBox, viewBox.crop);
    NiVector corners[kNiBoxCorners];
    for (int i = 0; i < kNiBoxCorners; ++i)
        builder.AddCorner(corners[i] = NiXformPoint(matrix, NiBoxCorner(bound.box, i)));
    // Setting a bit of i leads to the neighbour along that axis. Where the bit is set already, the
    // edge runs from the corner to itself and AddEdge ignores it: corner 5 gives only the edge to
    // corner 7.
    if (builder.CrossesNearPlane())
        for (int i = 0; i < kNiBoxCorners; ++i)
            for (int axis = 0; axis < kAxes; ++axis)
                builder.AddEdge(corners[i], corners[i | 1 << axis]);
    extent = builder.Extent();
    return NI_OK;
}

NiStatus NiGenericClassify(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices,
                           NiScreenExtent& extent)
{
    NiBound bound;
    if (NiStatus status = BoxOrInfinite(primitive, bound))
        return status;
    return NiBoundClassify(viewBox, matrices.transform, bound, extent);
}

NiStatus NiGenericGetYMax(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices, float& yMax)
{
    NiScreenExtent extent;
    const NiStatus status = primitive.primClass->Classify(primitive, viewBox, matrices, extent);
    yMax = extent.yMax;
    return status;
}
