#pragma once

class Path2D;

// Positive when the contour runs counter-clockwise, with y up. Path2D::SignedArea measures the polygon of anchors,
// which may have no area, or run the other way around: that of a sliver, or of a crescent between one long curve and
// many short ones.
double SignedAreaWithinCurves(const Path2D& contour);
