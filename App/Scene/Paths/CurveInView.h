#pragma once

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/Bezier3D.h"

#include <span>

class Camera;
class CameraMapping;

// Points, lines and curves of the scene, as a view shows them.

Vector3 Seen(const Camera& camera, const Vector3& point); // on the page, with its depth
Point2D OnPage(const Camera& camera, const Vector3& point);
Bezier2D OnPage(const Camera& camera, const Bezier3D& curve); // the curve of the projected control points

// Whether the picture of the curve passes close to the page point; `hitPoint` is that place, with its depth.
bool HitTestCurve(const CameraMapping& mapping, const Bezier3D& curve, const Point2D& pagePoint, Vector3& hitPoint);
// The same of the line between two points that were seen already.
bool HitTestLine(const CameraMapping& mapping, const Vector3& from, const Vector3& to, const Point2D& pagePoint,
                 Vector3& hitPoint);

// The mark of a selected anchor; none nearer than the camera's near distance.
void DrawPointMark(CameraMapping& mapping, const Vector3& point, bool locked);

// --- Closed outlines of straight edges

void DrawOutline(CameraMapping& mapping, std::span<const Vector3> corners); // cut at the near plane
bool HitTestOutline(const CameraMapping& mapping, std::span<const Vector3> corners, const Point2D& pagePoint,
                    Vector3& hitPoint);
// Whether a corner or an edge meets the rectangle. The edge back to the first corner does not count.
bool EdgesMeetRect(const Camera& camera, std::span<const Vector3> corners, const Rect2D& pageRect);
