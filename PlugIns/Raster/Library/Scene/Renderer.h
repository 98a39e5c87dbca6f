#pragma once

#include "PlugIns/Raster/Library/Core/Camera.h"
#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Scene/AppCallbacks.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"
#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"
#include "PlugIns/Raster/Library/Scene/State.h"

#include <span>

struct NiPolyList;

enum class NiRendererKind { Scanline = 1, Depth = 2 };

// The option "flags".
enum NiOptionFlag : uint32_t {
    OPTION_SHADOW_MAPS = 0x1,
    OPTION_SHADOW_VOLUMES = 0x2, // not available
    OPTION_IMMEDIATE = 0x4,      // objects are culled, and lights set up, as they are given
    OPTION_RAY_SHADOWS = 0x8,
    OPTION_RAY_TRACING = 0x10,
    OPTION_RAY_CONES = 0x20, // rays know how wide they have become
    OPTION_LAZY_RAY_STRUCTURE = 0x40,
    OPTION_NO_FRAME = 0x100, // these three leave out a stage
    OPTION_NO_VISIBILITY = 0x200,
    OPTION_NO_SHADING = 0x400,
    OPTION_TRACED_ENVIRONMENT = 0x4000, // what needs the reflection gets point, normal and ray too
};

// Factors on the distance within which a ray ignores a hit, by the ray's kind.
struct NiRayTolerances {
    float reflect = 1;
    float refract = 1;
    float shadow = 1;
};

using NiDescriptors = std::span<const char* const>;
using NiAddPrimitiveProc = NiStatus (*)(NiRenderer&, NiPrimitive&, const NiBox* bound);

// Made by NfRenderNew with no holder yet: keep it in a NiRef.
struct NiRenderer : NiObject {
    ~NiRenderer();

    // The tree of states (States.cpp). A new state starts with its parent's transform, attributes and lights.
    NiStatus PushState();
    NiStatus PopState();
    NiStatus SetTransform(const NiMatrix& matrix); // applied before the transform so far

    // The texts are copied. `indices` say where each attribute or light begins, if it has several texts.
    NiStatus SetAttributes(NiDescriptors texts, std::span<const uint16_t> indices = {}, uint16_t kind = 0);
    NiStatus SetLights(NiDescriptors texts, std::span<const uint16_t> indices = {}, uint16_t kind = 0);
    NiStatus SetGlobalListA(NiDescriptors texts); // runs after every surface, as fog does
    NiStatus SetGlobalListB(NiDescriptors texts); // the environment

    // Objects, which go into the current state. Bounds are in its space; null is unbounded.
    NiStatus AddCallbackObject(void* object, const NiBox* bound);
    NiStatus AddObjectRef(NiPolyList& object, const NiBox* bound);
    NiStatus AddPrimitive(NiPrimitive& primitive, const NiBox* bound) { return addPrimitive(*this, primitive, bound); }
    NiStatus AddDeferred(void* object, const NiBox* bound); // supplied when the scan reaches it

    NiStatus (*Render)(NiRenderer&) = NiAnswer<NI_OK>;
    NiAddPrimitiveProc addPrimitive = NiAnswer<STUBBED_OUT>; // another while a primitive is being expanded
    uint32_t partFlags = 0;                                  // given to every part that is added meanwhile
    uint32_t currentPrimitiveId = 0;                         // of the last primitive added that was no hole

    // The application.
    NiAppCallbacks app;
    void* appData = nullptr;
    NiSupplyProc supplyPrimitives = [](void*) { return 0; };
    RasterOutputDesc* output = nullptr;
    NiOutputProc outputBegin = nullptr;
    NiOutputRowProc outputRow = nullptr;
    NiOutputProc outputEnd = nullptr;
    NiTableCache* appTableCache = nullptr; // not owned

    NiRendererKind kind = NiRendererKind::Scanline;
    uint32_t options = 0;
    NiRayTolerances interTolerances; // against other objects
    NiRayTolerances intraTolerances; // against the one that the ray left
    float coneAngle = 0;             // per pixel
    NiCombineProc combineWeighted = NiCombineWeighted;
    NiCombineProc combine = NiCombine;

    NiCamera camera;
    NiMatrix viewMatrix;
    NiMatrix normalMatrix;

    NiShadeEnv environment; // owns its table cache
    NiRef<NiState> rootState;
    NiRef<NiState> currentState;
    NiRef<NiRTLightList> lights; // those of the whole scene
    NiRef<NiProcList> globalList;
    NiRef<NiProcInstance> globalProc;
    NiRef<NiProcInstance> errorProc; // shades what has no usable attribute
};

// `options` are words like "flags=16 rayTreeDepth=2". The cache's tables are what procedures find by name.
NiStatus NfRenderNew(NiContext& context, NiRendererKind kind, NiRef<NiRenderer>& renderer, void* appData,
                     RasterOutputDesc* output, const NiCamera* camera, NiTableCache* tables, const char* options);

// Draws what was added since the last time.
NiStatus NfRender(NiRenderer& renderer);

NiStatus NfSetProgressCallbacks(NiRenderer& renderer, NiOutputProc begin, NiOutputRowProc row, NiOutputProc end);
// A null argument leaves the earlier one.
NiStatus NfPrimitiveSetCallbacks(NiRenderer& renderer, NiSupplyProc supply, NiStatus (*free)(NiPrimitive&));

// What all kinds begin with: the root state, the default view and the error procedure. The destructor undoes it.
NiStatus NiRendererInit(NiContext& context, NiRenderer& renderer, NiTableCache* tables);

// Gives the current state the application's object, with the lights and attributes that the callbacks have for it.
NiStatus NiStateSetObject(NiRenderer& renderer, void* object, const NiBound* bound);
