/*
 * Runs a procedure supplied by the application as the shader "userDef". GetInfo looks it up by
 * name in the list that the context holds and turns its flags into needs. Prepare then runs its
 * `init`, Shade calls its `shade` sample by sample, and Dispose hands `userData` back to it.
 * Prepare and Shade use the pointer unchecked, so GetInfo must have succeeded before them.
 */
#include "PlugIns/Raster/Shaders/Surfaces/UserProc.h"

#include "PlugIns/Raster/Shaders/Support/Normals.h"
#include "PlugIns/Raster/Shaders/Support/ProcData.h"
#include "PlugIns/Raster/Tables/Context.h"

#include <cstring>

namespace {

constexpr uint32_t kMaskBits = 0xff;
constexpr uint32_t kReadOnlyFields = USER_POINT | USER_REFLECT | USER_UV | USER_OBJECT_POINT;

constexpr struct {
    NiUserField field;
    NiNeeds needs;
} kFieldNeeds[] = {
    {USER_POINT, NEED_POINT},
    {USER_NORMAL, NEED_NORMAL},
    {USER_REFLECT, NEED_REFLECT},
    {USER_UV, NEED_UV},
    {USER_OBJECT_POINT, NEED_OBJECT_POINT},
    {USER_TANGENTS, NEED_TANGENTS | NEED_NDOTV | NEED_REFLECT},
};

NiUserSample SampleOf(const NiShadeContext& context, const NiColorSample* colors, int i, uint32_t mask)
{
    // An array is touched only if its bit is set, so one that was not asked for is not read and
    // its field is zero. A mask of 0x5 fills the colour and the normal alone.
    const auto field = [&]<class Value>(NiUserField bit, const Value* values) {
        return mask & bit ? values[i] : Value{};
    };
    return {
        field(USER_COLOR, colors),          field(USER_POINT, context.P),       field(USER_NORMAL, context.N),
        field(USER_REFLECT, context.R),     field(USER_UV, context.uv),         field(USER_OBJECT_POINT, context.Pobj),
        field(USER_TANGENTS, context.dPdv), field(USER_TANGENTS, context.dPdu), mask};
}

struct NiUserDefData : NiProcData {
    using Result = NiColorSample;

    NiStatus Create() { return NiNewParamTable(*instance, {{"name", name}}); }

    NiStatus GetInfo(NiNeeds& needs)
    {
        if (!name[0])
            return INFO_MISSING;
        if (const NiStatus status = NiFindUserProc(*Environment().context, name.data(), procedure))
            return status;
        for (const auto& row : kFieldNeeds) {
            if (procedure->flags & row.field)
                needs |= row.needs | PROC_ACTIVE;
        }
        // A copy of its own, since `init` takes writable text that has to last as long as this
        // object.
        descriptor = NiCopyText(instance->descriptor);
        return descriptor ? NI_OK : NO_MEMORY;
    }

    NiStatus Prepare(NiNeeds) { return procedure->init ? procedure->init(descriptor.get(), &userData) : NI_OK; }
    // The procedure is still null if GetInfo failed before or during the search.
    NiStatus Dispose() { return procedure && procedure->dispose ? procedure->dispose(userData) : NI_OK; }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        uint32_t changed = 0;
        // Without a `shade` the loop does not run, and the colours stay as they came in.
        for (int i = 0; procedure->shade && i < count; ++i) {
            NiUserSample sample = SampleOf(context, out, i, procedure->flags & kMaskBits);
            if (const NiStatus status = procedure->shade(userData, &sample))
                return status;
            // On return the mask names what was changed. With flags 0x5, a returned 0x1 stores the
            // colour only, while 0x3 fails because 0x2 is the point.
            if (sample.mask & kReadOnlyFields)
                return USER_DEF_ERROR | READ_ONLY_FIELD;
            if (sample.mask & USER_COLOR)
                out[i] = sample.color;
            if (sample.mask & USER_NORMAL)
                context.N[i] = sample.N;
            changed |= sample.mask;
        }
        // Once for the whole batch, after the last normal is in place.
        if (changed & USER_NORMAL)
            NiUserRecomputeView(context, context.needs, 0, count);
        return NI_OK;
    }

    NiName name = {};
    const NiUserProc* procedure = nullptr;
    NiText descriptor;
    void* userData = nullptr;
};

} // namespace

constinit const NiProcClass kNiUserDefClass = NiClassOf<NiUserDefData>("userDef");

NiStatus NfSetUserProcs(NiContext* context, NiUserProc* first)
{
    // This replaces an earlier list and does not add to it.
    context->userProcs = first;
    return NI_OK;
}

NiStatus NiFindUserProc(const NiContext& context, const char* name, const NiUserProc*& found)
{
    found = context.userProcs;
    while (found && std::strncmp(found->name, name, sizeof found->name) != 0)
        found = found->next;
    return found ? NI_OK : NULL_DESCRIPTOR;
}
