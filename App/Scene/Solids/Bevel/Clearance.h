#pragma once

#include "App/Scene/Solids/Bevel/AnchorFrames.h"

class Path3D;
class Region3D;

// Whether a bevel would run into itself. All of these run inside a FailureTrap.

// Whether every anchor of the first contour, whose frames these are, can move inward by that depth without
// meeting the wall across, which comes towards it. The wall may belong to any of the contours.
bool CheckOffsetClearance(const std::vector<const Path2D*>& contours, const std::vector<AnchorFrame>& frames,
                          float depth);

// These answer true for a crossing in x and y: of two paths, of one with itself, or of an outline with a hole.
bool CheckPathsCross(const Path3D& a, const Path3D& b);
bool CheckFaceHoles(const Region3D& face);
