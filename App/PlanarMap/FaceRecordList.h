#pragma once

#include "App/PlanarMap/FaceRecord.h"

// A list that owns its faces.
class FaceRecordList : public OwningList<FaceRecord> {
public:
    // A new list with copies of the contours of every face, without ids; null without memory.
    FaceRecordList* Clone() const;

    // Gives every face a copy of each smaller outline inside it as a hole, which runs against its own. For
    // each face there is a point inside its outline and a measure of its area. Answers 1 without memory; then
    // some holes are missing.
    int AddNestedHoles(const Point2D* points, const float* areas);
};
