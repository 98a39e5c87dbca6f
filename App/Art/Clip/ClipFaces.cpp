/*
 * Holds what the masks and the clipping of paths share about painted contours and the faces they
 * enclose. A failed planar map raises a failure here instead of returning null.
 */
#include "App/Art/Clip/ClipFaces.h"

#include "App/Geometry/Contour/PathCrossing.h"
#include "App/System/Failure.h"

bool IsPaintedOutline(const Path2D& contour)
{
    return contour.EndsAtStart() && !CrossesItself(contour);
}

PlanarMapFaces FindPaintedFaces(const PtrList<Path2D>& contours)
{
    PlanarMapFaces faces = PlanarMapRunPathList(contours, kPlanarUnion, 0, kFaceFlatness);
    if (!faces)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return faces;
}

void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place)
{
    // Callers have already cut `visible` by the old faces, so these can go.
    clipFaces.DeleteAll();
    clipFaces.TakeOver(visible);
    visible.Detach();
    if (clipFaces.IsEmpty())
        clipFaces.Append(new FaceRecord(new Path2D(place)));
}
