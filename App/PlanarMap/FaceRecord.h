#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

// A planar face: an outer contour with its holes, and the inputs of the planar-map run that it lies in.
class FaceRecord : public Pooled<FaceRecord, 50, 500> {
public:
    FaceRecord() = default;
    explicit FaceRecord(Path2D* outline) : outline(outline) {} // takes the contour over
    FaceRecord(const FaceRecord&) = delete;
    FaceRecord& operator=(const FaceRecord&) = delete;
    ~FaceRecord() { delete outline; }

    // A new record with copies of the contours and without ids; null without memory.
    FaceRecord* CloneContours() const;

    // These answer false without memory; the record is then unchanged, and the hole stays the caller's.
    bool AddHole(Path2D* hole) { return holes.Append(hole) == 0; }
    bool AddFaceId(int32_t id) { return faceIds.Append(id) == 0; }
    bool AddEdgeId(int32_t id) { return edgeIds.Append(id) == 0; }

    // Handles included. So are the holes: where shapes of a compound overlap, one may reach beyond the outline.
    Rect2D GetBounds() const;
    // A point inside the outer contour and outside every hole, the same one every time. When there is none
    // the answer is false, and `point` may have changed.
    bool FindInteriorPoint(Point2D& point) const;

    Path2D* outline = nullptr; // owned; whoever only lends it takes it back before the record goes
    PtrListOfPath2D holes;
    IntList faceIds; // positions of the inputs in the run, from 0
    IntList edgeIds;
    FaceRecord* parent = nullptr; // the region that a patch mesh cut the face from; not owned
};
