#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scene/Procedure.h"

struct NiRenderer;
struct NiState;

// `count` occluders of one colour between a light and what is being shaded.
struct NiOccluderEntry {
    NiColor color;
    uint16_t count;
};

struct NiShadowList : NiObject {
    NiArray<NiOccluderEntry> entries;
};

enum NiLightRecordFlag : uint8_t {
    RECORD_AMBIENT = 0x1, // its directions are not filled
    RECORD_OWN_COSINES = 0x2,
    RECORD_AFTER_ILLUMINATE = 0x4,
};

// A light as the surfaces read it: for each sample, the way towards it and what arrives from it.
struct NiLightRecord {
    uint8_t flags = 0;
    NiVector directions[kNiBatch] = {};
    NiColor colors[kNiBatch] = {};
    const float* cosines = nullptr; // with RECORD_OWN_COSINES: the light's, to be taken for those of the normals
    NiRef<NiProcInstance> instance;
    NiRef<NiShadowList> shadows;
};

struct NiRTLightList : NiObject {
    NiArray<NiLightRecord> records;
    NiNeeds needs = 0; // of all its lights
};

// All that a light may need.
constexpr NiNeeds kNiLightNeeds = PROC_AMBIENT_LIGHT | PROC_ACTIVE | NEED_POINT | NEED_NORMAL | NEED_REFLECT |
                                  NEED_NDOTV | NEED_TRACE | NEED_TRACE_POINT | NEED_AFTER_ILLUMINATE | PROC_OWN_COSINES;

NiStatus NiShadeLight(NiLightRecord& light, NiShadeContext& context, int firstSample, int count);
// The lights that are the same everywhere were evaluated when their list was made; this evaluates the others.
NiStatus NiShadeLights(NiShadeContext& context, int firstSample, int count);

// RETURN_TYPE_MISMATCH, or INFO_MISSING for needs beyond those allowed.
NiStatus NiVerifyShadeTree(const NiProcInstance& instance, NiNeeds allowed, NiParamType resultType);

// For the scanline renderer (LightLists.cpp): the lights of the whole scene, then each state's, parents first.
NiStatus NiRTLightsGlobal(NiRenderer& renderer);
NiStatus NiRTLightsForState(NiRenderer& renderer, NiState& state);

// For the depth renderer (ShadowMapLights.cpp): only lights with shadow maps, each in one list.
NiStatus NiLightsBuild(NiRenderer& renderer);
NiStatus NiLocalLightsBuild(NiRenderer& renderer, NiState& state);

NiStatus NiShadowListAdd(NiLightRecord& light, const NiColor& color, uint16_t count);
void NiShadowListsReset(NiRTLightList& lights);
bool NiShadowListsAny(const NiRTLightList& lights);
// Darkens each light by its occluders, until NiLightsReset.
void NiShadowListsFlush(NiRTLightList& lights);
void NiLightsReset(NiRTLightList& lights);
