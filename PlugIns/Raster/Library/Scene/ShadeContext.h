#pragma once

#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Library/Core/Memory.h"
#include "PlugIns/Raster/Library/Scene/Needs.h"

struct NiHitRecord;
struct NiLightRecord;
struct NiRay;
struct NiRenderer;
struct NiShadeEnv;

constexpr int kNiMaxExtras = 29;

// The samples that a procedure shades. Every pointer is to an array with sample i at index i, in the camera's space,
// and holds values where `needs` asks for them.
struct NiShadeContext {
    float& Extra(int variable, int sample) const { return extras[variable * capacity + sample]; }

    NiNeeds needs = 0;
    int capacity = 0; // samples that the arrays have room for
    int sampleCount = 0;
    NiVector* P = nullptr;
    NiVector* N = nullptr;
    NiVector* R = nullptr; // the view direction, reflected
    float* NdotV = nullptr;
    NiVector2* uv = nullptr;
    NiVector2* uvExtent = nullptr; // of the sample's footprint
    NiVector* Pobj = nullptr;
    NiVector* dPdu = nullptr;
    NiVector* dPdv = nullptr;
    NiColor* vertexColor = nullptr;
    float* extras = nullptr; // the vertices' further variables
    int extraCount = 0;
    NiColorSample* results = nullptr;
    uint8_t* inside = nullptr; // not 0 within a refracting object
    NiRay* rays = nullptr;     // the one that reached each sample
    NiHitRecord* hits = nullptr;
    std::span<NiLightRecord> lights;
    NiShadeEnv* trace = nullptr;
};

// A context with its own arrays, all zero. `rays` and `hits` are for its user to point somewhere.
template<int samples>
class NiShadeSamples : public NiShadeContext {
public:
    explicit NiShadeSamples(NiShadeEnv* environment = nullptr)
    {
        capacity = samples;
        P = own.P;
        N = own.N;
        R = own.R;
        NdotV = own.NdotV;
        uv = own.uv;
        uvExtent = own.uvExtent;
        Pobj = own.Pobj;
        dPdu = own.dPdu;
        dPdv = own.dPdv;
        vertexColor = own.vertexColor;
        extras = own.extras;
        results = own.results;
        inside = own.inside;
        trace = environment;
    }
    NiShadeSamples(const NiShadeSamples&) = delete;

private:
    struct {
        NiVector P[samples], N[samples], R[samples], Pobj[samples], dPdu[samples], dPdv[samples];
        NiVector2 uv[samples], uvExtent[samples];
        NiColor vertexColor[samples];
        NiColorSample results[samples];
        float NdotV[samples], extras[kNiMaxExtras * samples];
        uint8_t inside[samples];
    } own = {};
};

// For the batches of the scan.
using NiShdrContext = NiShadeSamples<kNiBatch>;
// For the end of one ray: small enough for the stack, at any depth of the ray tree.
using NiRayContext = NiShadeSamples<1>;
