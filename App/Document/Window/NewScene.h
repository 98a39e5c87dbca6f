#pragma once

#include "App/Scene/Objects/Scene3D.h"

#include <memory>

bool AddInfiniteLight(Scene3D& scene, const Vector3& direction); // false without memory

// An empty scene with its first attribute, the program's custom colours and one infinite light; null without memory.
std::unique_ptr<Scene3D> NewLitScene(const Vector3& lightDirection);
