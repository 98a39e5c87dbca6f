#pragma once

#include "PlugIns/Raster/Library/Rays/Ray.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "PlugIns/Raster/Shaders/Rays/ViewState.h"

// The place where a ray has met a surface, for shading it there.
class NiHitContext : public NiRayContext {
public:
    NiHitContext(NiShadeEnv& environment, const NiRay& ray, const NiHitRecord& hit);

    // Fills the context and prepares the surface, which may fail and be done without: ask CanShade.
    NiStatus Open();
    bool CanShade() const;
    NiProcInstance& Surface() const;

private:
    NiRay ray;
    NiHitRecord hit;
    NiViewState interrupted;
};
