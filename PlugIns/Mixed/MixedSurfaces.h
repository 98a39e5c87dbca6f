#pragma once

#include "PlugIns/Interface/ZVObjectSuite.h"

// The host's ZVRasterMapProc: it bends the pictures that are mapped onto surfaces, for the vector result. The surface
// lies in view space. Answers 1 without memory, or when the user has cancelled.
int32_t MixedRenderProc(ZVObject* sourceArt, ZVObject* destinationArt, ZVObject* surface, const ZVCamera* camera,
                        ZVObject* scene);

// The host's ZVRasterForgetProc.
void MixedForgetProc(ZVObject* scene);
