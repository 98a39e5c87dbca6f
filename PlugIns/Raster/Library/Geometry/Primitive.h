#pragma once

#include "PlugIns/Raster/Library/Core/Matrix.h"
#include "PlugIns/Raster/Library/Core/Object.h"
#include "PlugIns/Raster/Library/Rays/Ray.h"
#include "PlugIns/Raster/Library/Scene/Needs.h"

// Whatever is drawn or traced is a primitive. A renderer never looks into one: it asks the primitive's class to bound
// it, to break it into simpler ones, to turn it into edges or to meet it with a ray.

struct NiProcInstance;
struct NiProcList;
struct NiState;
struct NiViewBox;

// With the data that each one has, and the argument of its NewData.
enum NiPrimClassId : int32_t {
    CLASS_POLYGON,       // NiPolyData, NiPolyRequest
    CLASS_SPHERE,        // NiSphereData
    CLASS_LAZY,          // NiLazyData
    CLASS_TRIANGLE_MESH, // NiTriMeshData, NiTriMeshRequest
    CLASS_GRID,          // NiGrid, a NiGridKind or null
    CLASS_BOX_NODE,      // NiBoxNodeData
    CLASS_OLD_INTERFACE, // NiOldIntfData
    CLASS_MARKER,        // NiMarkerData
    CLASS_LIST,          // NiListData
    kNiBuiltinClassCount // the first id of a user class
};

enum NiPrimitiveFlag : uint32_t {
    PRIM_MADE_BY_LIBRARY = 0x1, // freed without asking the application
    PRIM_IN_OBJECT_SPACE = 0x2, // a part that the state's transform still has to move
    PRIM_ACTIVE = 0x4,
    PRIM_IN_CAMERA_SPACE = 0x8,
    PRIM_INSIDE = 0x10,  // the view volume: nothing to clip
    PRIM_OVERLAY = 0x20, // hides nothing
    PRIM_HOLE = 0x40,    // in the primitive added before it, whose id it takes
    PRIM_IS_GRID = 0x80,
    PRIM_EXPANDED = 0x100, // its parts have been handed over
    PRIM_NO_SELF_REFLECTION = 0x200,
    PRIM_NOT_IN_DEPTH_MAPS = 0x400,
    PRIM_CASTS_NO_SHADOW = 0x1000,
    PRIM_CULL_BACK = 0x10000,
    PRIM_CULL_FRONT = 0x20000,
};

// From an object's space to the camera's.
struct NiStateMatrices {
    const NiMatrix& transform;
    const NiMatrix& normalMatrix;
};

enum class NiVisibility { Outside = -1, Partly = 0, Inside = 1 };

// Where something lies in the view; y is in sample rows, and grows upward.
struct NiScreenExtent {
    NiVisibility visibility = NiVisibility::Partly;
    float yMax = 0;
    float yMin = -1;
};

using NiChildProc = NiStatus (*)(NiPrimitive& child, void* data);
using NiPrimitiveFreeProc = NiStatus (*)(NiPrimitive& primitive);

// GetYMax and Classify by way of the primitive's box.
NiStatus NiGenericGetYMax(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices, float& yMax);
NiStatus NiGenericClassify(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices,
                           NiScreenExtent& extent);

// A class names the operations that it has. Renderers choose their way by those that are null.
struct NiPrimClass {
    int32_t id = 0;
    // Leaves `hit` empty for a miss.
    NiStatus (*Intersect)(NiShadeEnv&, NiPrimitive&, const NiRayQuery&, NiHit& hit) = nullptr;
    NiStatus (*GetBounds)(NiPrimitive&, NiBoundKind wanted, NiBound&) = NiAnswer<NI_OK>;
    NiStatus (*HitInfo)(NiPrimitive&, const NiHitRecord&, const NiRay&, NiShadeContext&) = NiAnswer<NI_OK>;
    // Hands its parts to the renderer's AddPrimitive.
    NiStatus (*Traverse)(NiRenderer&, NiPrimitive&) = nullptr;
    NiStatus (*AddChild)(NiPrimitive& container, NiPrimitive& child, const NiBox* bound) = NiAnswer<NI_OK>;
    NiStatus (*ForEachChild)(NiPrimitive&, NiChildProc, void* data) = NiAnswer<NI_OK>;
    NiStatus (*NewData)(NiContext&, void*& data, const void* argument) = NiAnswer<STUBBED_OUT>;
    NiStatus (*FreeData)(NiContext&, void* data) = NiAnswer<NI_OK>;
    NiStatus (*Release)(NiPrimitive&) = NiAnswer<NI_OK>; // the world data
    // Gets what the application made when its last holder has let go.
    NiPrimitiveFreeProc FreeAppPrimitive = NiAnswer<NI_OK>;
    NiStatus (*ScanConvert)(NiRenderer&, NiPrimitive&) = nullptr;
    NiStatus (*PrepareShading)(NiRenderer&, NiPrimitive&) = NiAnswer<NI_OK>;
    NiStatus (*Print)(NiPrimitive&) = NiAnswer<NI_OK>;
    NiStatus (*Activate)(NiRenderer&, NiPrimitive&, NiStateMatrices) = NiAnswer<NI_OK>;
    NiStatus (*GetYMax)(NiPrimitive&, const NiViewBox&, NiStateMatrices, float& yMax) = NiGenericGetYMax;
    NiStatus (*Classify)(NiPrimitive&, const NiViewBox&, NiStateMatrices, NiScreenExtent&) = NiGenericClassify;
    // Null unless it consists of elements with boxes of their own. False past the last.
    bool (*NextElement)(NiPrimitive&, uint32_t index, NiBox& box) = nullptr;
    NiContext* context = nullptr;
    NiRenderer* renderer = nullptr;
    NiPrimClass* next = nullptr; // user class
    NiStatus (*Deactivate)(NiPrimitive&) = NiAnswer<NI_OK>;
    // Screen depth per sample.
    NiStatus (*GetDepthSlopes)(const NiPrimitive&, float& perColumn, float& perRow) = nullptr;
};

struct NiPrimitive : NiObject {
    bool Has(uint32_t anyOf) const { return (flags & anyOf) != 0; }
    bool HasElements() const { return primClass->NextElement != nullptr; }
    template<class Data>
    Data& DataAs() const
    {
        return *static_cast<Data*>(data);
    }
    template<class World>
    World* WorldAs() const
    {
        return static_cast<World*>(worldData);
    }

    NiPrimClass* primClass = nullptr;
    void* data = nullptr;
    void* worldData = nullptr; // what Activate has made
    uint32_t flags = 0;
    uint32_t objectId = 0; // the application's; parts inherit it
    NiRef<NiState> state;
    NiRef<NiProcInstance> surface;
    NiNeeds variableMask = 0; // what the surface and its lights need
    uint32_t id = 0;
    // Both are kept by the scene's tree of nodes, which outlives the scan.
    NiPrimitive* rayOwner = nullptr;    // stands for this one towards rays
    NiPrimitive* sourceOwner = nullptr; // a ray that leaves this one has left that one
    int32_t rayUseCount = 0;            // living edges
};

// Making and freeing (Primitive.cpp). PRIM_UNKNOWN_TYPE for an id that no class has.
NiStatus NfPrimitiveNewData(NiContext& context, int32_t classId, void*& data, const void* argument = nullptr);
NiStatus NfPrimitiveFreeData(NiContext& context, int32_t classId, void* data);
// The primitive has no holder yet. On success it owns the data.
NiStatus NfPrimitiveNew(NiContext& context, NiPrimitive*& primitive, void* data, int32_t classId);
// Both steps, for a primitive that the library frees by itself.
NiStatus NiPrimitiveMake(NiContext& context, int32_t classId, NiRef<NiPrimitive>& primitive,
                         const void* argument = nullptr);
NiStatus NiPrimitiveDestroy(NiObject& primitive);
// Frees it with its data: what an application's free callback does unless it keeps the primitive.
NiStatus NiPrimitiveRelease(NiPrimitive& primitive);

// Life in a renderer (Primitive.cpp).
NiStatus NiPrimInheritState(NiPrimitive& primitive, NiState& state); // with its children
NiStateMatrices NiPrimMatrices(const NiPrimitive& primitive);
NiStatus NiPrimActivate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices);
NiStatus NiPrimEnsureActive(NiRenderer& renderer, NiPrimitive& primitive);
NiStatus NiPrimDeactivate(NiPrimitive& primitive);
// Forgets what one view has derived, in its children too.
NiStatus NiPrimReset(NiPrimitive& primitive);

// The classes of a context (PrimitiveClasses.cpp).
NiStatus NiCopyBuiltinClasses(NiContext& context);
void NiFreeBuiltinClasses(NiContext& context);
void NiFreeUserClasses(NiContext& context); // each is from NiNew
NiPrimClass* NiFindPrimClass(NiContext& context, int32_t classId);
void NiSetClassRenderer(NiContext& context, NiRenderer* renderer);

// The NewData and FreeData of a class whose record takes care of itself.
template<class Data>
NiStatus NiNewData(NiContext&, void*& data, const void*)
{
    data = NiNew<Data>();
    return data ? NI_OK : NO_MEMORY;
}

template<class Data>
NiStatus NiFreeData(NiContext&, void* data)
{
    NiDelete(static_cast<Data*>(data));
    return NI_OK;
}

template<class World>
NiStatus NiFreeWorldData(NiPrimitive& primitive)
{
    NiDelete(static_cast<World*>(std::exchange(primitive.worldData, nullptr)));
    return NI_OK;
}
