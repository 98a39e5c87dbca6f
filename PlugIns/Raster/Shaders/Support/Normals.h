#pragma once

#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

// Tilts `count` normals, from the sample `first` on, by slopes along u and v; R and NdotV follow.
void NiBumpPerturb(NiShadeContext& context, const NiVector2* slopes, float factor, int first, int count);

// Brings R and NdotV up to date with the normals, each where `needs` names it.
void NiUserRecomputeView(NiShadeContext& context, NiNeeds needs, int first, int count);

// Lets several procedures in turn bend the normals that a batch came with.
class NiKeptNormals {
public:
    // `needs` are those of the procedures: only one that reads the tangents bends anything.
    NiKeptNormals(NiShadeContext& context, NiNeeds needs, int count);
    NiKeptNormals(const NiKeptNormals&) = delete;
    ~NiKeptNormals() { PutBack(); }

    void PutBack() const;

private:
    NiShadeContext& context;
    const int count;
    NiVector N[kNiBatch], R[kNiBatch];
    float NdotV[kNiBatch];
};
