#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"

class Point2D;

constexpr int32_t kFaceFlatness = 50; // of the planar maps that cut art into faces

// Whether a contour is closed and never crosses itself, so that it is the outline of what it paints.
bool IsPaintedOutline(const Path2D& contour);
// What contours enclose when they are painted together: all that they go around, whichever way, without what they go
// around as often one way as the other. Runs inside a FailureTrap.
PlanarMapFaces FindPaintedFaces(const PtrList<Path2D>& contours);

// Leaves only what another mask shows of the faces that masks have left visible; it takes over the faces of
// that. No faces show everything: where nothing is left, an outline at the place that has no inside goes on
// hiding everything. Runs inside a FailureTrap.
void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place);
