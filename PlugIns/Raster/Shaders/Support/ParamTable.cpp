/*
 * Builds a procedure instance's parameter table in one allocation, frees it, and runs the
 * procedure linked to a parameter.
 */
#include "PlugIns/Raster/Shaders/Support/ParamTable.h"

NiStatus NiExecParamLink(const NiLinkable& param, NiShadeContext& context, int count)
{
    return param.IsLinked() ? NiProcShade(*param.record->link, context, param.record->Storage(), count) : NI_OK;
}

static void NiDefineParam(const NiParam& param, NiParamRecord* record, NiValueCell* cell)
{
    new (record) NiParamRecord(param.record);
    record->cell = new (cell) NiValueCell{param.storage};
    // IsLinked reads through this pointer, so it must not be asked before the table exists.
    if (param.linkable)
        param.linkable->record = record;
}

// One block holds the records, the one that closes them, and the cells.
NiStatus NiNewParamTable(NiProcInstance& instance, std::initializer_list<NiParam> params)
{
    // Three parameters take four records followed by three cells; the extra record is the closing
    // one.
    const size_t count = params.size();
    auto* const records =
        static_cast<NiParamRecord*>(NiAllocBytes((count + 1) * sizeof(NiParamRecord) + count * sizeof(NiValueCell)));
    if (!records)
        return NO_MEMORY;
    auto* const cells = reinterpret_cast<NiValueCell*>(records + count + 1);
    for (size_t i = 0; i < count; ++i)
        NiDefineParam(params.begin()[i], records + i, cells + i);
    new (records + count) NiParamRecord;
    instance.params = records;
    return NI_OK;
}

void NiFreeParamTable(NiProcInstance& instance)
{
    // The cells lie in the records' block, so this one call frees both.
    NiFreeBytes(std::exchange(instance.params, nullptr));
}
