/*
 * Gives a context its own writable copies of the built-in classes and looks classes up by id. The
 * copies are needed because the context, the renderer and the application's free callback are
 * written into the class records, while the originals are constant. Built-in classes sit in an
 * array indexed by id; user classes hang in a linked list and have the ids after them.
 */
#include "PlugIns/Raster/Library/Geometry/Containers.h"
#include "PlugIns/Raster/Library/Geometry/OldInterface.h"
#include "PlugIns/Raster/Library/Geometry/Sphere.h"
#include "PlugIns/Raster/Library/Geometry/TriangleMesh.h"
#include "PlugIns/Raster/Library/Rays/BoxNode.h"
#include "PlugIns/Raster/Library/Rays/Grid.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

// NiCopyBuiltinClasses places each record by its own id, not by its position here. The ids 0 to 8
// must each occur once, or a slot would stay raw memory.
constexpr const NiPrimClass* kBuiltinClasses[kNiBuiltinClassCount] = {
    &kNiPolygonClass, &kNiSphereClass,       &kNiLazyClass,   &kNiTriangleMeshClass, &kNiGridClass,
    &kNiBoxNodeClass, &kNiOldInterfaceClass, &kNiMarkerClass, &kNiListClass,
};

template<class Visit>
void ForEachClass(NiContext& context, Visit visit)
{
    std::for_each_n(context.builtinPrimClasses, int(kNiBuiltinClassCount), visit);
    for (NiPrimClass* each = context.userPrimClasses; each; each = each->next)
        visit(*each);
}

} // namespace

NiStatus NiCopyBuiltinClasses(NiContext& context)
{
    context.builtinPrimClasses = static_cast<NiPrimClass*>(NiAllocBytes(sizeof(NiPrimClass[kNiBuiltinClassCount])));
    if (!context.builtinPrimClasses)
        return NO_MEMORY;
    for (const NiPrimClass* each : kBuiltinClasses)
        new (context.builtinPrimClasses + each->id) NiPrimClass(*each);
    return NI_OK;
}

void NiFreeBuiltinClasses(NiContext& context)
{
    NiFreeBytes(std::exchange(context.builtinPrimClasses, nullptr));
}

void NiFreeUserClasses(NiContext& context)
{
    // The head moves on to the next record before the old one is freed, so no freed record is
    // read.
    while (context.userPrimClasses)
        NiDelete(std::exchange(context.userPrimClasses, context.userPrimClasses->next));
    context.userPrimClassCount = 0;
}

NiPrimClass* NiFindPrimClass(NiContext& context, int32_t classId)
{
    // With two user classes the ids 9 and 10 pass and 11 is refused.
    if (classId < 0 || classId >= kNiBuiltinClassCount + context.userPrimClassCount)
        return nullptr;
    if (classId < kNiBuiltinClassCount)
        return &context.builtinPrimClasses[classId];
    NiPrimClass* found = context.userPrimClasses;
    while (found && found->id != classId)
        found = found->next;
    return found;
}

void NiSetClassRenderer(NiContext& context, NiRenderer* renderer)
{
    ForEachClass(context, [&](NiPrimClass& each) { each.renderer = renderer; });
}

NiStatus NfPrimitiveSetCallbacks(NiRenderer& renderer, NiSupplyProc supply, NiPrimitiveFreeProc free)
{
    if (supply)
        renderer.supplyPrimitives = supply;
    // Reaches the classes that the context has at this moment. A null argument leaves the earlier
    // callback in place.
    if (free)
        ForEachClass(*renderer.environment.context, [&](NiPrimClass& each) { each.FreeAppPrimitive = free; });
    return NI_OK;
}
