#pragma once

#include "PlugIns/Raster/Library/Core/Matrix.h"

enum class NiProjection : uint16_t { Parallel = 1, Perspective = 2 };

enum NiCameraFlag : uint16_t {
    CAMERA_HAS_DIRECTION = 0x1,  // `aim` is a direction, not a point
    CAMERA_HAS_MATRIX = 0x800,   // `matrix` is the view matrix
    CAMERA_EXTRA_MATRIX = 0x1000 // `matrix` is applied before the view from the eye
};

struct NiCamera {
    bool IsPerspective() const { return projection == NiProjection::Perspective; }
    NiVector Direction() const { return flags & CAMERA_HAS_DIRECTION ? aim : aim - eye; }

    NiProjection projection = NiProjection::Perspective;
    uint16_t flags = CAMERA_HAS_DIRECTION;
    NiVector eye = {0, 0, -16384};
    NiVector aim = {0, 0, 1};
    NiVector up = {0, 1, 0};
    float viewAngle = 53.13f; // degrees, in perspective
    float viewSize = 0;       // of a parallel view
    float hither = 384;
    float yon = 48384;
    NiMatrix matrix;
};

// From the world to the camera's space; fails as NiMatLookAt does.
NiStatus NiCameraViewMatrix(const NiCamera& camera, NiMatrix& out);
