#pragma once

#include "App/PlanarMap/Engine/Arrangement.h"
#include "App/PlanarMap/FaceRecord.h"
#include "App/PlanarMap/PlanarMapArt.h"

// Tell the engine the inputs of a run, each as one of its paths, at the current PlanarMapScale.

// One path of all contours.
void FeedPathList(PathOperatorTable* in, const PtrList<Path2D>& paths);
// One path each.
void FeedTwoFaces(PathOperatorTable* in, const FaceRecord& a, const FaceRecord& b);
// The face, then one path of everything on the list.
void FeedFaceAndPaths(PathOperatorTable* in, const FaceRecord& face, const PtrList<Path2D>& paths);
void FeedFaceAndFaces(PathOperatorTable* in, const FaceRecord& face, const PtrList<FaceRecord>& faces);
// A path for each face, then one of all contours.
void FeedFacesAndPaths(PathOperatorTable* in, const PtrList<FaceRecord>& faces, const PtrList<Path2D>& paths);
// One path for each list.
void FeedTwoFaceLists(PathOperatorTable* in, const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b);
// A path for each face, then one of the art's contours; none for art that has no contours of its own.
void FeedFacesAndArt(PathOperatorTable* in, const PtrList<FaceRecord>& faces, const PlanarMapArt& art);
