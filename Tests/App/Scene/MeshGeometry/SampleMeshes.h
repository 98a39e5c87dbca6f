#pragma once

#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/PatMesh.h"

#include <functional>
#include <memory>

class GObject;

using MeshPointer = std::unique_ptr<PatMesh>;

// A copy of the largest mesh of the object, which is deleted, moved by the matrix.
MeshPointer MeshOf(GObject* object, const Matrix4& place = {});

// An open mesh whose control points lie at `shape` of their parameters.
MeshPointer NewSheet(int32_t columns, int32_t rows, const std::function<Vector3(float u, float v)>& shape);
// The same in the plane z = 1000, a hundred units to a patch, x going with u and y with v. It faces the eye.
MeshPointer NewFlatSheet(int32_t columns, int32_t rows);

// Turned about y and then x by so many degrees, and moved away from the eye.
Matrix4 InView(float yaw, float pitch, float distance = 1000);
Camera CameraWithLens(float lens); // 0 is parallel
