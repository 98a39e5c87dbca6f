#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"

#include <functional>

// The planar map cuts along closed contours only. These close the curves on a mesh of that size without cutting it
// anywhere else. They run inside a FailureTrap.

// A curve from border to border goes home along the border, around the part of the mesh that is not spared.
// False when it has an end elsewhere.
bool CloseAlongBorder(Path2D& curve, const Point2D& meshSize, const std::function<bool(const Point2D&)>& isSpared);

// Where one surface of a solid ends and the next begins, their curves meet only roughly, and a gap would leave the mesh
// in one piece. Appends slits that tie each end inside the mesh to the curves that pass close by, and closes curves
// whose own ends nearly meet. An end with no curve near it, as at the rim of an open or a culled cap, is tied to the
// border.
void BridgeGaps(PtrListOfPath2D& curves, const Point2D& meshSize);

// Any curve that is not closed yet. Ends near the border move onto it; a curve that ends inside the mesh becomes
// a slit, which runs back along itself.
void CloseIntersectionCurve(Path2D& curve, const Point2D& meshSize);
