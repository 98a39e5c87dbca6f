#pragma once

#include "App/Geometry/Matrix4.h"

#include <memory>

class Scene3D;

// The way of the selection from where it was before a transform to where it is, in equal steps of its angles, its
// scale and the place of its centre. The scene itself is never moved.
class SequenceMotion {
public:
    // False without memory.
    bool Prepare(const Scene3D& scene, const Matrix4& transform, int32_t frameCount);

    // A copy of the scene, with its lights, as it is in the frame; null without memory.
    std::unique_ptr<Scene3D> SceneOfFrame(int32_t frame) const;

private:
    std::unique_ptr<Scene3D> MovedCopy(const Matrix4& matrix) const;

    const Scene3D* scene = nullptr;
    Matrix4 inverse;
    Vector3 firstCentre;
    Vector3 translationStep, scaleStep, angleStep;
};
