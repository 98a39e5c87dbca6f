/*
 * Keeps the list of clip faces, in which an empty list means that nothing is masked, so that
 * hiding everything takes a face too.
 */
#include "App/Art/ClipFaces.h"

#include "App/PlanarMap/FaceRecordList.h"

void AppendClipFace(FaceRecordList& clipFaces, Path2D* outline)
{
    FaceRecord* const face = outline ? new FaceRecord(outline) : nullptr;
    // Without a face to own it, the outline is deleted here, since the caller has given it up.
    if (!face)
        delete outline;
    else if (clipFaces.Append(face))
        delete face;
}

void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place)
{
    clipFaces.DeleteAll();
    clipFaces.TakeOver(visible);
    visible.Detach();
    if (clipFaces.IsEmpty())
        AppendClipFace(clipFaces, new Path2D(place));
}
