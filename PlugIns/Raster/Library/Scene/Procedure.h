#pragma once

#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Library/Core/Matrix.h"
#include "PlugIns/Raster/Library/Core/Object.h"
#include "PlugIns/Raster/Library/Scene/Needs.h"

#include <string_view>

// Every colour comes from a procedure: a surface, a light, or a texture that is linked to a parameter of one.

struct NiCamera;
struct NiLightRecord;
struct NiProcInstance;
struct NiShadeContext;
struct NiShadeEnv;
struct NiOccluderEntry;
struct RasterOutputDesc;

enum NiParamKind : uint16_t {
    PARAM_VALUE = 1,     // a link to it is kept but never run
    PARAM_BEFORE = 4,    // the linked procedure fills it before its owner shades
    PARAM_ON_DEMAND = 5, // when the owner asks
    PARAM_AFTER = 6,
};

struct NiValueCell {
    void* storage = nullptr;
    NiValueCell* next = nullptr; // below this one on the parameter's stack
};

// A table of them ends with a record without a name.
struct NiParamRecord {
    void* Storage() const { return cell ? cell->storage : nullptr; }

    const char* name = nullptr;
    NiProcInstance* link = nullptr; // counted
    uint32_t capacity = kNiBatch;   // bytes of a string's storage
    NiValueCell* cell = nullptr;
    NiParamType type = PT_NONE;
    NiParamKind kind = PARAM_VALUE;
};

// What a light answers to GetLightFlags.
enum NiLightFlag : uint32_t {
    LIGHT_SHADOW_VOLUME = 0x1,
    LIGHT_SHADOW_MAP = 0x2,
    LIGHT_GLOBAL = 0x4,       // lights the whole scene, wherever it is declared
    LIGHT_MAP_IN_CACHE = 0x8, // its maps go to the table cache, not to files
    LIGHT_RAY_SHADOW = 0x20,
};

enum class NiSurfaceColor { Shadow = 1, Line = 2, Intrinsic = 3 };

// Answers of the operations on shadow views, besides 0 and a failure.
constexpr NiStatus kNiNoShadowView = 1;
constexpr NiStatus kNiStopShadowViews = NiStatus(-1);

constexpr size_t kNiShadowMapNameSize = 256; // with the terminator

// A class names those that it implements. Prepare and Shade may also be null.
struct NiProcSlots {
    // Makes `params` and `priv` with their defaults. Dispose follows also when it fails.
    NiStatus (*Create)(NiProcInstance&) = NiAnswer<NI_OK>;
    // After the descriptor's values are stored: adds to `needs`, and says what Shade writes.
    NiStatus (*GetInfo)(NiProcInstance&, NiNeeds& needs, NiParamType& resultType) = NiAnswer<NI_OK>;
    NiStatus (*Prepare)(NiProcInstance&, NiNeeds offered) = NiAnswer<NI_OK>;
    NiStatus (*Dispose)(NiProcInstance&) = NiAnswer<NI_OK>;
    // Writes `count` values of the result type; a light writes NiColor.
    NiStatus (*Shade)(NiProcInstance&, NiShadeContext&, void* out, int count) = NiAnswer<NI_OK>;
    NiStatus (*LightDirection)(NiProcInstance&, NiShadeContext&, NiVector* out, int count) = NiAnswer<NI_OK>;
    NiStatus (*AfterIlluminate)(NiProcInstance&, NiShadeContext&, NiLightRecord&, int count) = NiAnswer<NI_OK>;
    NiStatus (*Transform)(NiProcInstance&, const NiMatrix& transform, const NiMatrix& normalMatrix) = NiAnswer<NI_OK>;
    NiStatus (*ResetLight)(NiProcInstance&) = NiAnswer<NI_OK>;
    NiStatus (*Attenuate)(NiProcInstance&, const NiOccluderEntry&) = NiAnswer<NI_OK>;
    NiStatus (*GetLightFlags)(NiProcInstance&, uint32_t& flags) = NiAnswer<NI_OK>;
    NiStatus (*GetColor)(NiProcInstance&, NiColorSample& out, NiSurfaceColor which) = NiAnswer<NI_OK>;
    // Whether several threads may call Shade at once, with a context each. Asked once it is prepared; null is no.
    bool (*IsReentrant)(const NiProcInstance&) = nullptr;
    NiStatus (*BeginShadowViews)(NiProcInstance&) = NiAnswer<NI_OK>;
    // `name` has kNiShadowMapNameSize bytes.
    NiStatus (*NextShadowView)(NiProcInstance&, NiCamera& camera, RasterOutputDesc& output, char* name,
                               const NiCamera& currentCamera,
                               const RasterOutputDesc* currentOutput) = NiAnswer<kNiNoShadowView>;
    NiStatus (*Reserved16)(NiProcInstance&) = NiAnswer<NI_OK>; // after a light's last shadow view
    NiStatus (*Reserved17)(NiProcInstance&) = NiAnswer<NI_OK>;
};

struct NiProcClass {
    const char* name;
    NiProcSlots slots;
};

// Defined with the classes.
std::span<const NiProcClass* const> NiBuiltinProcClasses();

enum NiLinkBit : uint16_t { LINKS_BEFORE = 0x1, LINKS_AFTER = 0x2, NO_SECONDARY_RAYS = 0x4 };

enum NiProcState : uint32_t {
    PROC_PREPARED = 0x1,
    PROC_FAILED = 0x4,
    PROC_IS_ERROR_SHADER = 0x8,
    PROC_REENTRANT = 0x10,
};

struct NiProcInstance : NiObject {
    bool IsPrepared() const { return state & PROC_PREPARED; }
    bool HasFailed() const { return state & PROC_FAILED; }

    uint16_t linkBits = 0;
    NiParamRecord* params = nullptr; // the class's to make and free,
    void* priv = nullptr;            // as is this
    NiShadeEnv* trace = nullptr;
    NiProcSlots slots;
    uint32_t state = 0;
    NiNeeds needs = 0;                // with those of everything linked
    NiProcInstance** owner = nullptr; // the word of the list entry that keeps it
    NiParamType resultType = PT_NONE;
    float leastOpacity = 0;      // that a see-through surface has everywhere
    std::string_view descriptor; // only while Create and GetInfo run
};

// Without a class yet; null without memory.
NiProcInstance* NiProcNew(NiShadeEnv& environment);
NiStatus NiProcDestroy(NiObject& instance);

// Gives the instance the class of that name and runs its Create. STUBBED_OUT when there is none.
NiStatus NiProcLookup(std::string_view name, NiProcInstance& instance);

// One with its class's defaults, outside any list.
NiStatus NiProcOfClass(NiShadeEnv& environment, std::string_view name, NiRef<NiProcInstance>& instance);

// Once, with all that is linked. A failure marks the instance and goes to the application, whose 0 is answered.
NiStatus NiProcPrepare(NiProcInstance& instance, NiNeeds offered);
NiStatus NiPrepareLinks(const NiParamRecord* params, NiNeeds offered);

// Runs the procedures linked to the parameters of that kind, each into its parameter.
NiStatus NiExecLinkedProcs(const NiParamRecord* params, NiShadeContext& context, NiParamKind kind, int count);

// Shade, between the links that run before and after it.
NiStatus NiProcShade(NiProcInstance& instance, NiShadeContext& context, void* out, int count);
