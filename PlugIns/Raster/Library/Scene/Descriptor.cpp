/*
 * Turns the text of a descriptor into a procedure instance. The first word selects the procedure
 * through NiProcLookup; the rest set its parameters, by value with `=` or by a link to another
 * entry of the list with `@`. Links are made through NiGetProcInstance, which comes back here for
 * an entry not yet built, so reading is recursive. Last, the needs of the procedure and of what it
 * links to are gathered in the instance.
 */
#include "PlugIns/Raster/Library/Core/Words.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

#include <cstring>

namespace {

class DescriptorReader {
public:
    DescriptorReader(NiProcInstance& instance, const NiProcList* list, int group)
        : instance(instance),
          list(list),
          group(group)
    {
    }

    NiStatus Read(const char* descriptor)
    {
        const NiText copy = NiCopyText(descriptor);
        if (!copy)
            return NO_MEMORY;
        const NiWords words = NiSplitWords(copy.get());
        if (words.count == 0)
            return NULL_DESCRIPTOR;
        instance.descriptor = descriptor;
        NiStatus status = NiProcLookup(words.words[0], instance);
        for (int i = 1; i < words.count && !status; ++i)
            status = ReadWord(words.words[i]);
        if (!status)
            status = SumUpNeeds();
        instance.descriptor = {};
        return status;
    }

private:
    NiParamRecord* Find(std::string_view name) const
    {
        for (NiParamRecord* param = instance.params; param && param->name; ++param) {
            if (name == param->name)
                return param;
        }
        return nullptr;
    }

    NiStatus ReadWord(const char* word)
    {
        // The first of the two signs decides, so `a=b@c` is a value. A word with no sign or an
        // unknown name is passed over without an error.
        const char* const sign = std::strpbrk(word, "=@");
        NiParamRecord* const param = sign ? Find({word, sign}) : nullptr;
        if (param && *sign == '@')
            return Link(*param, NiGetInt(sign + 1));
        if (param && param->Storage())
            NiGetValue(param->type, sign + 1, param->Storage(), param->capacity);
        return NI_OK;
    }

    NiStatus Link(NiParamRecord& param, int entry)
    {
        if (param.kind == PARAM_BEFORE)
            instance.linkBits |= LINKS_BEFORE;
        if (param.kind == PARAM_AFTER)
            instance.linkBits |= LINKS_AFTER;
        if (entry < 0)
            return BAD_ATTR_OFFSET;
        NiProcInstance* linked = nullptr;
        // In a list with groups the entry counts from the start of this descriptor's own group:
        // with the group at entry 3, `@1` means entry 4.
        const NiStatus status = NiGetProcInstance(list, *instance.trace, group, entry, linked);
        // The new link is retained before the old one is released, and is stored even when the
        // linked instance failed.
        NiRelease(std::exchange(param.link, NiRetain(linked)));
        if (status)
            return status;
        linkedNeeds |= linked->needs;
        return linked->resultType == param.type ? NI_OK : RETURN_TYPE_MISMATCH;
    }

    NiStatus SumUpNeeds()
    {
        const NiStatus status = instance.slots.GetInfo(instance, instance.needs, instance.resultType);
        const NiRenderer* const renderer = instance.trace->renderer;
        if (renderer && (renderer->options & OPTION_TRACED_ENVIRONMENT) && (instance.needs & NEED_REFLECT))
            instance.needs |= NEED_POINT | NEED_NORMAL | NEED_TRACE;
        instance.needs |= linkedNeeds;
        return status;
    }

    NiProcInstance& instance;
    const NiProcList* list;
    int group;
    NiNeeds linkedNeeds = 0;
};

} // namespace

NiStatus NiDescToProc(const NiProcList* list, NiShadeEnv& environment, const char* descriptor, int ownIndex,
                      NiRef<NiProcInstance>& instance)
{
    instance = NiProcNew(environment);
    const NiStatus status = !instance     ? NO_MEMORY
                            : !descriptor ? NULL_DESCRIPTOR
                                          : DescriptorReader(*instance, list, ownIndex).Read(descriptor);
    if (!status)
        return NI_OK;
    // Nonzero ends the work and drops the instance. Otherwise a failed instance stays, so that the
    // list can remember the failure rather than read the descriptor again.
    if (const NiStatus stop = NiHandleError(status | ATTR_ERROR, *environment.context)) {
        instance = nullptr;
        return stop;
    }
    if (instance)
        instance->state |= PROC_FAILED;
    return LINK_FAILURE;
}
