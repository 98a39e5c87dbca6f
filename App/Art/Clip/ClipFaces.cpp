#include "App/Art/Clip/ClipFaces.h"

#include "App/PlanarMap/FaceRecordList.h"

void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place)
{
    clipFaces.DeleteAll();
    clipFaces.TakeOver(visible);
    visible.Detach();
    if (clipFaces.IsEmpty())
        clipFaces.Append(new FaceRecord(new Path2D(place)));
}
