#pragma once

#include "App/Dialog/Items/SmoothPicture.h"
#include "App/Geometry/IntPoint.h"
#include "App/Geometry/Matrix4.h"
#include "App/Scene/Light.h"
#include "App/System/PtrList.h"

// A white sphere under the lights of a scene, as the camera sees them, with a marker where each light is.
//
// A view vector has length 1, x to the right, y up, and negative z towards the viewer. Points are pixels of the
// picture.
class LightSphere {
public:
    explicit LightSphere(int32_t side);

    Vector3 LightToView(const Light& light) const;
    void ViewToLight(const Vector3& view, Light& light) const; // sets its direction
    static bool IsBehind(const Vector3& view);
    static bool IsOnSilhouette(const Vector3& view);

    IntPoint MapToPreview(const Vector3& view) const;                           // where its marker is
    int32_t LightAt(const PtrList<Light>& lights, const IntPoint& point) const; // the first near it; -1 without one
    Vector3 DraggedTo(const IntPoint& point, const Vector3& from) const;        // it stays on its side

    // Shades the sphere, and puts the markers on it. Without lights the picture is white.
    void RenderPreview(const PtrList<Light>& lights);
    // These add to what was rendered, without shading it again.
    const SmoothPicture& Picture() const { return shadedBitmap; }
    SmoothPicture WithSelection(const Light& light) const;
    SmoothPicture WithDraggedMarker(const Vector3& view) const;

    Matrix4 paletteMatrix; // from the scene to the view

private:
    int32_t Middle() const { return shadedBitmap.Side() / 2; }
    float Radius() const;
    void BuildNormalGrid();

    SmoothPicture shadedBitmap;
    std::vector<Vector3> normalGrid; // one for each pixel
};
