#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Camera.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"
#include "PlugIns/Raster/Shaders/Shadows/ShadowMap.h"

// The views from which lights have their depth maps rendered.

// Where a light looks, with an up vector across that. Both are of unit length.
struct NiLightFrame {
    // INVALID_VECTOR for no direction.
    NiStatus LookAlong(const NiVector& way);
    NiLightFrame Turned(const NiMatrix& normalMatrix) const;

    NiVector direction = {};
    NiVector up = {};
};

NiVector NiPerpendicularUnit(const NiVector& unit);

// What NextShadowView is handed.
struct NiShadowViewSlots {
    // All but the camera's projection and its extent: the picture, its name, and a look from `eye`.
    void Fill(const NiShadowMapParams& params, const NiShadowMap& map, const NiVector& eye,
              const NiLightFrame& frame) const;

    NiCamera& camera;
    RasterOutputDesc& output;
    char* name;
    const NiCamera& currentCamera;
    const RasterOutputDesc* currentOutput;
};

// The camera's view matrix without its extra matrix, which has moved the lights along with the scene.
NiStatus NiEyeMatrix(const NiCamera& camera, NiMatrix& out);

// In the camera's space: lower left, upper left, lower right and upper right on the near plane, then on the far one.
using NiCorners = std::array<NiVector, 8>;
NiCorners NiCameraFrustumCorners(const NiCamera& camera, const RasterOutputDesc* output);

// Those of the box around the whole scene, in the lights' space. ROOT_EXTENT_REQUIRED where it has none.
NiStatus NiSceneCorners(const NiRenderer& renderer, const NiCamera& camera, NiCorners& corners);

NiBox NiBoxAround(const NiCorners& corners, const NiMatrix& matrix = {});

// A parallel view of all that can throw a shadow into the camera's view.
struct NiFittedView {
    NiVector center = {};
    float halfDepth = 0; // along the light's direction
    float size = 0;
};

// The frame looks towards the light. FAILURE for a camera whose matrix has no inverse.
NiStatus NiFitShadowView(const NiShadowViewSlots& slots, const NiCorners& scene, const NiLightFrame& frame,
                         NiFittedView& view);

struct NiDepthRange {
    // Gives the camera's distances that are still to be fitted.
    void FillIn(float& hither, float& yon) const;

    float near, far;
};

// For the six views around a point, and for one view along a cone's axis.
NiDepthRange NiLocalShadowRange(const NiBox& scene, const NiVector& position);
NiStatus NiSpotShadowView(const NiShadowViewSlots& slots, const NiCorners& scene, NiDepthRange& range);
