#pragma once

#include "App/PlanarMap/FaceRecord.h"
#include "App/PlanarMap/PlanarMapArt.h"

// How many units of the planar-map engine one unit of artwork is worth, and the inverse. Every run chooses
// them for its inputs; they stay until the next one does.
inline double PlanarMapScale = 65536;
inline float PlanarMapInverseScale = 1.0f / 65536;

// The larger the inputs are together, the coarser the scale; whatever they hold fits the engine's range. It is a whole
// number down to 1, and smaller only for what lies so far out that its own coordinates are no finer.
void ChooseScaleForPaths(const PtrList<Path2D>& paths);
void ChooseScaleForTwoFaces(const FaceRecord& a, const FaceRecord& b);
void ChooseScaleForFaceAndPaths(const FaceRecord& face, const PtrList<Path2D>& paths);
void ChooseScaleForFaceAndFaces(const FaceRecord& face, const PtrList<FaceRecord>& faces);
void ChooseScaleForTwoFaceLists(const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b);
void ChooseScaleForFacesAndArt(const PtrList<FaceRecord>& faces, const PlanarMapArt& art);
