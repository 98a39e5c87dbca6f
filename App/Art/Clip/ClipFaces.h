#pragma once

#include <cstdint>

class FaceRecordList;
class Point2D;

constexpr int32_t kFaceFlatness = 50; // of the planar maps that cut art into faces

// Leaves only what another mask shows of the faces that masks have left visible; it takes over the faces of
// that. No faces show everything: where nothing is left, an outline at the place that has no inside goes on
// hiding everything. Runs inside a FailureTrap.
void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place);
