#pragma once

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/Bezier3D.h"

class Camera;
class CameraMapping;

// Points and curves of the scene, as a view shows them.

Point2D OnPage(const Camera& camera, const Vector3& point);
Bezier2D OnPage(const Camera& camera, const Bezier3D& curve); // the curve of the projected control points

// Whether the picture of the curve passes close to the page point; `hitPoint` is that place, with its depth.
bool HitTestCurve(const CameraMapping& mapping, const Bezier3D& curve, const Point2D& pagePoint, Vector3& hitPoint);

// The mark of a selected anchor; none nearer than the camera's near distance.
void DrawPointMark(CameraMapping& mapping, const Vector3& point, bool locked);
