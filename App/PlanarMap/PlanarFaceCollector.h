#pragma once

#include "App/PlanarMap/Engine/Arrangement.h"
#include "App/PlanarMap/FaceRecordList.h"

#include <memory>

// The client of the engine in a run: makes a face record of every face that the engine tells, at the current
// PlanarMapScale, and appends it to the list. Without memory it raises a failure of the engine.
//
// Under the geometry rules faces that none of the inputs covers are left out, and so are edges.
class PlanarFaceCollector : private PathOperatorTable {
public:
    // An id limit above 0 drops the ids from there on.
    PlanarFaceCollector(FaceRecordList& faces, int32_t rule, int32_t idLimit);

    PathOperatorTable* Table() { return this; }

private:
    void BeginFace();
    void MoveTo(int32_t x, int32_t y);
    void LineTo(int32_t x, int32_t y);
    void CurveTo(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3);
    void ClosePath();
    void OpenPath();
    void EndFace();
    void Extension(int32_t group, const char* kind);

    bool IsWanted() const;
    void TakeOutline();

    FaceRecordList& faces;
    const bool needsIds;
    const int32_t idLimit;
    std::unique_ptr<FaceRecord> face; // the one being built
    std::unique_ptr<Path2D> path;     // its contour being built
};
