#pragma once

#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Paths/CurveInView.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

// A view along +z that writes down what is drawn in it. At the origin a unit of the scene is about a pixel.
class FrontView : public RecordingPort {
public:
    explicit FrontView(bool perspective = false)
    {
        mapping.camera.SetPerspective(perspective);
        mapping.camera.SetEye({0, 0, -500});
        mapping.camera.SetViewSize(512);
        mapping.camera.SetNearDistance(100);
    }

    Point2D Sees(const Vector3& point) const { return OnPage(mapping.camera, point); }
    Rect2D Around(const Vector3& point) const { return {Sees(point) - Point2D(2, 2), Sees(point) + Point2D(2, 2)}; }

    CameraMapping mapping{this, Camera()};
};
