#pragma once

class FaceRecordList;
class Path2D;
class Point2D;

// The faces that masks have left visible, while art is cut into faces. No faces show everything.

// Takes an outline just made, which may be null for want of memory.
void AppendClipFace(FaceRecordList& clipFaces, Path2D* outline);

// Leaves only what another mask shows of them, whose faces it takes over. Where that is nothing, an outline
// at the place that has no inside goes on hiding everything.
void NarrowClipFaces(FaceRecordList& clipFaces, FaceRecordList& visible, const Point2D& place);
