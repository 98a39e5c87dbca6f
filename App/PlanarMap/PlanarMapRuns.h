#pragma once

#include "App/PlanarMap/FaceRecordList.h"
#include "App/PlanarMap/PlanarMapArt.h"

#include <memory>

// Region arithmetic on contours and faces, done exactly by the planar-map engine.
//
// A run cuts its inputs into the faces of their common map and answers those that the operation asks for,
// in a new list; null when the operation is unknown or the engine has failed. Where scratch mode is on, the
// list is made outside it: it outlives a failure of the running operation. Runs never overlap or nest. There
// long runs also ask whether the user has cancelled, and raise that failure.
//
// The inputs are numbered from 0, in the order of the arguments. Under kPlanarFaces every face tells in its
// face ids which of them cover it; what none covers is left out. An `idLimit` above 0 keeps only smaller
// ids. The other operations give no ids.
//
// `flatness` says how far the engine may take a curve for its chords, in its own units of which there are
// PlanarMapScale to one unit of artwork. What comes out are pieces of the curves themselves.

enum PlanarMapOperation {
    kPlanarFaces = 0,
    kPlanarUnion = 6,
    kPlanarOddUnion = 7, // of what an input encloses an odd number of times
    kPlanarIntersection = 9,
    kPlanarDifference = 11, // the first input without the others
};

inline bool (*HasUserCancelled)() = [] { return false; };

using PlanarMapFaces = std::unique_ptr<FaceRecordList>;

// 0: all contours together.
PlanarMapFaces PlanarMapRunPathList(const PtrList<Path2D>& paths, int operation, int32_t idLimit, int32_t flatness);
// 0: the first face, 1: the second.
PlanarMapFaces PlanarMapRunFaceDepth(const FaceRecord& a, const FaceRecord& b, int operation, int32_t idLimit,
                                     int32_t flatness);
// 0: the face, 1: all contours together.
PlanarMapFaces PlanarMapRunSurface(const FaceRecord& face, const PtrList<Path2D>& paths, int operation, int32_t idLimit,
                                   int32_t flatness);
// 0: the face, 1: all faces of the list together.
PlanarMapFaces PlanarMapRunFaceAndFaces(const FaceRecord& face, const PtrList<FaceRecord>& faces, int operation,
                                        int32_t idLimit, int32_t flatness);
// 0 and on: each face of the list; behind them all contours together. Works at the scale of the run before.
PlanarMapFaces PlanarMapRunPatchOutline(const PtrList<FaceRecord>& faces, const PtrList<Path2D>& paths, int operation,
                                        int32_t idLimit, int32_t flatness);
// 0: all faces of the first list together, 1: all of the second.
PlanarMapFaces PlanarMapRunTwoFaceLists(const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b, int operation,
                                        int32_t idLimit, int32_t flatness);
// 0 and on: each face of the list; behind them the art, if it is a path, a picture or a compound.
PlanarMapFaces PlanarMapRunPatchFaces(const PtrList<FaceRecord>& faces, const PlanarMapArt& art, int operation,
                                      int32_t idLimit, int32_t flatness);
