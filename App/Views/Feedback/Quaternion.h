#pragma once

#include "App/Geometry/Matrix4.h"

// A rotation that stays one however many others are multiplied onto it. By itself it turns nothing.
struct Quaternion {
    Vector3 vector;
    float w = 1;
};

Quaternion QuaternionFromAxisAngle(const Vector3& axis, double radians);
Quaternion QuaternionMultiply(const Quaternion& first, const Quaternion& then);
Matrix4 QuaternionToMatrix(const Quaternion& q);
