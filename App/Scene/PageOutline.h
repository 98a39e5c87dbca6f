#pragma once

#include "App/Geometry/Vector3.h"

#include <span>

class CameraMapping;
class Rect2D;

// Closed outlines of straight edges in the scene, as a view shows them.

void DrawOutline(CameraMapping& view, std::span<const Vector3> corners); // cut at the near plane

// Marks the corner as selected, if it lies beyond the near plane.
void MarkCorner(CameraMapping& view, const Vector3& corner, bool locked);

// `hitPoint` lies on the page and has a depth.
bool HitOutline(const CameraMapping& view, std::span<const Vector3> corners, const Point2D& point, Vector3& hitPoint);

// Whether a corner or an edge meets the rectangle. The edge back to the first corner does not count.
bool EdgesMeetRect(const CameraMapping& view, std::span<const Vector3> corners, const Rect2D& rect);
