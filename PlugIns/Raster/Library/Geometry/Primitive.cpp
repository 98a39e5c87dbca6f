/*
 * Makes and frees primitives and carries them through the views of a renderer. Making takes two
 * steps, first the class's data and then the primitive that owns it; NiPrimitiveMake does both and
 * undoes the first when the second fails. In a view a primitive is activated once, with the
 * matrices of its state, and NiPrimReset later throws away what that view derived but leaves the
 * state. Destruction also drops the state and the flags of one render, then takes the library's
 * own release or the application's callback, depending on who made the primitive.
 */
#include "PlugIns/Raster/Library/Geometry/Primitive.h"

#include "PlugIns/Raster/Library/Scene/Procedure.h"
#include "PlugIns/Raster/Library/Scene/State.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

constexpr uint32_t kFlagsOfOneView = PRIM_ACTIVE | PRIM_INSIDE | PRIM_EXPANDED;
// Of the named flags this keeps PRIM_MADE_BY_LIBRARY, PRIM_HOLE, PRIM_IS_GRID,
// PRIM_NOT_IN_DEPTH_MAPS and PRIM_CASTS_NO_SHADOW. The cull flags lie above bit 15 and are
// dropped. PRIM_MADE_BY_LIBRARY has to stay, because NiPrimitiveDestroy reads it after the flags
// were cut.
constexpr uint32_t kFlagsThatOutliveARender = 0xFCC1;

void ForgetView(NiPrimitive& primitive)
{
    if (primitive.worldData)
        primitive.primClass->Release(primitive);
    primitive.surface = nullptr;
    primitive.variableMask = 0;
    primitive.rayOwner = primitive.sourceOwner = nullptr;
    primitive.flags &= ~kFlagsOfOneView;
}

// A child with other holders may still be waiting for its row.
NiStatus LeaveRendererUnlessShared(NiPrimitive& primitive, void* = nullptr)
{
    // This also ends the descent, so what lies below a shared primitive keeps its state too.
    if (primitive.refCount > 1)
        return NI_OK;
    ForgetView(primitive);
    primitive.state = nullptr;
    primitive.flags &= kFlagsThatOutliveARender;
    return primitive.primClass->ForEachChild(primitive, LeaveRendererUnlessShared, nullptr);
}

} // namespace

NiStatus NfPrimitiveNewData(NiContext& context, int32_t classId, void*& data, const void* argument)
{
    data = nullptr;
    const NiPrimClass* primClass = NiFindPrimClass(context, classId);
    return primClass ? primClass->NewData(context, data, argument) : PRIM_UNKNOWN_TYPE;
}

NiStatus NfPrimitiveFreeData(NiContext& context, int32_t classId, void* data)
{
    const NiPrimClass* primClass = NiFindPrimClass(context, classId);
    return primClass ? primClass->FreeData(context, data) : PRIM_UNKNOWN_TYPE;
}

NiStatus NfPrimitiveNew(NiContext& context, NiPrimitive*& primitive, void* data, int32_t classId)
{
    primitive = nullptr;
    NiPrimClass* primClass = NiFindPrimClass(context, classId);
    if (!primClass)
        return PRIM_UNKNOWN_TYPE;
    primitive = NiNew<NiPrimitive>();
    // The data still belongs to the caller after this failure, which is why NiPrimitiveMake frees
    // it.
    if (!primitive)
        return NO_MEMORY;
    // NiPrimitiveRelease is given no context and takes it from the class.
    primClass->context = &context;
    primitive->destroy = NiPrimitiveDestroy;
    primitive->primClass = primClass;
    primitive->data = data;
    primitive->id = context.nextPrimitiveId++;
    if (classId == CLASS_GRID)
        primitive->flags = PRIM_IS_GRID;
    return NI_OK;
}

NiStatus NiPrimitiveMake(NiContext& context, int32_t classId, NiRef<NiPrimitive>& primitive, const void* argument)
{
    void* data;
    if (NiStatus status = NfPrimitiveNewData(context, classId, data, argument))
        return status;
    NiPrimitive* made;
    if (NiStatus status = NfPrimitiveNew(context, made, data, classId)) {
        NfPrimitiveFreeData(context, classId, data);
        return status;
    }
    made->flags |= PRIM_MADE_BY_LIBRARY;
    primitive = made;
    return NI_OK;
}

NiStatus NiPrimitiveDestroy(NiObject& object)
{
    auto& primitive = static_cast<NiPrimitive&>(object);
    if (NiStatus status = LeaveRendererUnlessShared(primitive))
        return status;
    return primitive.Has(PRIM_MADE_BY_LIBRARY) ? NiPrimitiveRelease(primitive)
                                               : primitive.primClass->FreeAppPrimitive(primitive);
}

NiStatus NiPrimitiveRelease(NiPrimitive& primitive)
{
    // The data goes first, since both the class and the data pointer are read from the primitive.
    primitive.primClass->FreeData(*primitive.primClass->context, primitive.data);
    NiDelete(&primitive);
    return NI_OK;
}

NiStatus NiPrimInheritState(NiPrimitive& primitive, NiState& state)
{
    primitive.state = &state;
    return primitive.primClass->ForEachChild(
        primitive,
        [](NiPrimitive& child, void* data) { return NiPrimInheritState(child, *static_cast<NiState*>(data)); }, &state);
}

NiStateMatrices NiPrimMatrices(const NiPrimitive& primitive)
{
    // Static, because NiStateMatrices holds references that must outlive this call.
    static constexpr NiMatrix kIdentity;
    if (primitive.Has(PRIM_IN_CAMERA_SPACE) || !primitive.state)
        return {kIdentity, kIdentity};
    return {primitive.state->transform, primitive.state->normalMatrix};
}

NiStatus NiPrimActivate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices)
{
    if (primitive.Has(PRIM_ACTIVE))
        return PRIM_MULTIPLE_CALLS_TO_ACTIVATE;
    const NiStatus status = primitive.primClass->Activate(renderer, primitive, matrices);
    // Set on success only, so that NiPrimEnsureActive tries again after a failure.
    if (!status)
        primitive.flags |= PRIM_ACTIVE;
    return status;
}

NiStatus NiPrimEnsureActive(NiRenderer& renderer, NiPrimitive& primitive)
{
    return primitive.Has(PRIM_ACTIVE) ? NI_OK : NiPrimActivate(renderer, primitive, NiPrimMatrices(primitive));
}

NiStatus NiPrimDeactivate(NiPrimitive& primitive)
{
    if (!primitive.Has(PRIM_ACTIVE))
        return NI_OK;
    const NiStatus status = primitive.primClass->Deactivate(primitive);
    if (!status)
        primitive.flags &= ~PRIM_ACTIVE;
    return status;
}

NiStatus NiPrimReset(NiPrimitive& primitive)
{
    if (primitive.rayUseCount == 0) // else its edges are being drawn
        ForgetView(primitive);
    // The children are visited even if this one kept its view; each goes by its own rayUseCount.
    return primitive.primClass->ForEachChild(
        primitive, [](NiPrimitive& child, void*) { return NiPrimReset(child); }, nullptr);
}
