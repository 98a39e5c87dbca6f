/*
 * Makes, prepares, runs and frees procedures. A new instance takes its class's slots by name and
 * lets Create and GetInfo fill it. Preparing goes down through the links and leaves the outcome in
 * `state`, which shading consults before it runs anything. Shading tests only for failure, not for
 * preparation, so an instance has to be prepared first.
 */
#include "PlugIns/Raster/Library/Scene/Procedure.h"

#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"

// The records before the nameless one that ends the table; a null table gives an empty span.
static std::span<const NiParamRecord> RecordsOf(const NiParamRecord* params)
{
    size_t count = 0;
    while (params && params[count].name)
        ++count;
    return {params, count};
}

NiProcInstance* NiProcNew(NiShadeEnv& environment)
{
    NiProcInstance* const instance = NiNew<NiProcInstance>();
    if (instance) {
        // Set before a class is known, so that an instance whose lookup or Create fails is still
        // freed through NiProcDestroy. The default slots make Dispose callable even then.
        instance->destroy = NiProcDestroy;
        instance->trace = &environment;
    }
    return instance;
}

static void NiReleaseLinks(NiParamRecord* params)
{
    for (; params && params->name; ++params)
        NiRelease(std::exchange(params->link, nullptr));
}

NiStatus NiProcDestroy(NiObject& object)
{
    auto& instance = static_cast<NiProcInstance&>(object);
    // The list entry's word is cleared first, or the entry would go on pointing to freed memory.
    if (instance.owner)
        *instance.owner = nullptr;
    // Links go before Dispose, because Dispose frees the table that holds them.
    NiReleaseLinks(instance.params);
    instance.slots.Dispose(instance);
    NiDelete(&instance);
    return NI_OK;
}

NiStatus NiProcLookup(std::string_view name, NiProcInstance& instance)
{
    for (const NiProcClass* procClass : NiBuiltinProcClasses()) {
        if (name == procClass->name) {
            instance.slots = procClass->slots;
            return instance.slots.Create(instance);
        }
    }
    return STUBBED_OUT; // an application cannot add classes
}

NiStatus NiProcOfClass(NiShadeEnv& environment, std::string_view name, NiRef<NiProcInstance>& instance)
{
    const NiRef<NiProcInstance> made = NiProcNew(environment);
    NiStatus status = made ? NiProcLookup(name, *made) : NO_MEMORY;
    if (!status)
        status = made->slots.GetInfo(*made, made->needs, made->resultType);
    // On failure the caller gets null, and `made` lets go of the unfinished instance on return.
    instance = status ? nullptr : made;
    return status;
}

NiStatus NiProcPrepare(NiProcInstance& instance, NiNeeds offered)
{
    // An instance that failed earlier answers at once, so its error is not reported to the
    // application twice.
    if (instance.HasFailed())
        return LINK_FAILURE;
    if (instance.IsPrepared())
        return NI_OK;
    NiStatus status = instance.slots.Prepare ? instance.slots.Prepare(instance, offered) : NI_OK;
    if (!status)
        status = NiPrepareLinks(instance.params, offered);
    // Marked only after the links are done, since one failed link makes the owner fail too.
    instance.state |= status ? PROC_FAILED : PROC_PREPARED;
    if (!status && instance.slots.IsReentrant && instance.slots.IsReentrant(instance))
        instance.state |= PROC_REENTRANT;
    return status ? NiHandleError(status | ATTR_ERROR, *instance.trace->context) : NI_OK;
}

NiStatus NiPrepareLinks(const NiParamRecord* params, NiNeeds offered)
{
    NiStatus outcome = NI_OK;
    for (const NiParamRecord& param : RecordsOf(params)) {
        if (!param.link)
            continue;
        // Only a status with TERMINATE ends the walk. If a link fails and the application answers
        // 0, the walk prepares the remaining links, then HasFailed turns the outcome into
        // LINK_FAILURE for the owner.
        if (const NiStatus status = NiProcPrepare(*param.link, offered); status & TERMINATE)
            return status;
        if (param.link->HasFailed())
            outcome = LINK_FAILURE;
    }
    return outcome;
}

NiStatus NiExecLinkedProcs(const NiParamRecord* params, NiShadeContext& context, NiParamKind kind, int count)
{
    for (const NiParamRecord& param : RecordsOf(params)) {
        if (!param.link || param.kind != kind || !param.link->slots.Shade)
            continue;
        // Goes through NiProcShade, so a linked procedure first runs links of its own. It writes
        // to the top cell of the parameter's stack.
        if (const NiStatus status = NiProcShade(*param.link, context, param.Storage(), count))
            return status;
    }
    return NI_OK;
}

NiStatus NiProcShade(NiProcInstance& instance, NiShadeContext& context, void* out, int count)
{
    NiStatus status = instance.HasFailed() ? LINK_FAILURE : NI_OK;
    // The bits spare a walk over the table when no link is to run. A failure here skips the
    // owner's Shade and the links after it.
    if (!status && (instance.linkBits & LINKS_BEFORE))
        status = NiExecLinkedProcs(instance.params, context, PARAM_BEFORE, count);
    if (!status && instance.slots.Shade)
        status = instance.slots.Shade(instance, context, out, count);
    if (!status && (instance.linkBits & LINKS_AFTER))
        status = NiExecLinkedProcs(instance.params, context, PARAM_AFTER, count);
    return status;
}
