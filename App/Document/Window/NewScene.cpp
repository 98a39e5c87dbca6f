/*
 * Makes a scene and puts one infinite light into it.
 */
#include "App/Document/Window/NewScene.h"

#include "App/Scene/Light.h"

bool AddInfiniteLight(Scene3D& scene, const Vector3& direction)
{
    std::unique_ptr<Light> light(Light::New());
    if (!light || scene.lights->Append(light.get()) != 0)
        return false;
    // The list holds the light once Append has answered 0; until then the unique_ptr frees it on
    // failure.
    light.release()->direction = Normalized(direction);
    return true;
}

std::unique_ptr<Scene3D> NewLitScene(const Vector3& lightDirection)
{
    std::unique_ptr<Scene3D> scene(new Scene3D);
    return scene && scene->InitAttributes() && AddInfiniteLight(*scene, lightDirection) ? std::move(scene) : nullptr;
}
