#pragma once

#include "PlugIns/Interface/ZVTypes.h"

struct SceneHit {
    ZVObject* object = nullptr; // a surface or flat art
    float depth = 0;            // as the camera projects it, whatever the zoom
};

// What lies nearest under the click, by the scene and not by its picture; of two at one depth, the later, which
// shows. The click is in the view's pixels from the pasteboard's lower left corner.
SceneHit HitScene(ZVObject* scene, const ZVCamera* camera, const ZVPoint2D& click, float pixelsPerPoint);
