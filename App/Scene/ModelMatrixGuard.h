#pragma once

#include "App/Geometry/View/Camera.h"

// A camera's model matrix is shared by all who look through it: this sets it, and puts it back on every way out.
class ModelMatrixGuard {
public:
    ModelMatrixGuard(Camera& camera, const Matrix4& model) : camera(camera), before(camera.GetModelMatrix())
    {
        camera.SetModelMatrix(model);
    }
    ~ModelMatrixGuard() { camera.SetModelMatrix(before); }
    ModelMatrixGuard(const ModelMatrixGuard&) = delete;
    ModelMatrixGuard& operator=(const ModelMatrixGuard&) = delete;

private:
    Camera& camera;
    const Matrix4 before;
};
