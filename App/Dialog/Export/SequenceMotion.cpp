#include "App/Dialog/Export/SequenceMotion.h"

#include "App/Scene/Light.h"
#include "App/Scene/Objects/Scene3D.h"

#include <algorithm>
#include <cmath>

static Vector3 CentreOfSelection(const Scene3D& scene)
{
    BBox3D bounds;
    scene.GetBounds(bounds, true);
    return bounds.GetCenter();
}

// Two sets of angles lead to every attitude. A decomposition answers the one with at most a quarter turn about y, so
// that a greater turn about y comes as half turns about x and z: on that way the objects would tumble.
static Vector3 ShorterWay(const Vector3& angles)
{
    const auto halfTurned = [](float angle) { return std::remainder(angle + 180.0f, 360.0f); };
    const Vector3 other(halfTurned(angles.x), -halfTurned(angles.y), halfTurned(angles.z));
    return other.Length() < angles.Length() ? other : angles;
}

std::unique_ptr<Scene3D> SequenceMotion::MovedCopy(const Matrix4& matrix) const
{
    std::unique_ptr<Scene3D> copy(scene->Clone());
    if (copy)
        copy->TransformAndRedraw(nullptr, matrix, true);
    return copy;
}

bool SequenceMotion::Prepare(const Scene3D& moved, const Matrix4& transform, int32_t frameCount)
{
    scene = &moved;
    inverse = transform;
    inverse.Invert();
    const std::unique_ptr<Scene3D> before = MovedCopy(inverse);
    if (!before)
        return false;
    firstCentre = CentreOfSelection(*before);

    Vector3 unused, angles, scale(1, 1, 1);
    transform.Decompose(unused, angles, scale);
    const double share = 1.0 / std::max(frameCount - 1, 1);
    translationStep = (CentreOfSelection(moved) - firstCentre) * share;
    scaleStep = (scale - Vector3(1, 1, 1)) * share;
    angleStep = ShorterWay(angles) * share;
    return true;
}

std::unique_ptr<Scene3D> SequenceMotion::SceneOfFrame(int32_t frame) const
{
    const Vector3 angles = angleStep * frame;
    Matrix4 matrix = inverse;
    matrix.TranslateByVector(-firstCentre);
    matrix.Scale(Vector3(1, 1, 1) + scaleStep * frame);
    matrix.RotateX(angles.x);
    matrix.RotateY(angles.y);
    matrix.RotateZ(angles.z);
    matrix.TranslateByVector(firstCentre + translationStep * frame);

    std::unique_ptr<Scene3D> copy = MovedCopy(matrix);
    if (copy)
        copy->lights.reset(new OwningList<Light>);
    if (!copy || !copy->lights || copy->lights->Reserve(scene->lights->Count()) != 0)
        return nullptr;
    for (const Light* const light : *scene->lights) {
        Light* const own = light->Clone();
        if (!own)
            return nullptr;
        copy->lights->Append(own);
    }
    return copy;
}
