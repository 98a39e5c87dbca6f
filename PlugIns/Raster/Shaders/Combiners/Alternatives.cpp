/*
 * Runs whichever of two procedures a batch needs, one after the other, and mixes their results by
 * each sample's share.
 */
#include "PlugIns/Raster/Shaders/Combiners/Alternatives.h"

#include "PlugIns/Raster/Shaders/Support/Normals.h"

NiStatus NiMixAlternatives(const NiAlternatives& alternatives, const float* shares, NiShadeContext& context,
                           NiColorSample* out, int count)
{
    const auto& [first, second, bendsNormals] = alternatives;
    const bool needsFirst = !std::all_of(shares, shares + count, [](float share) { return share >= 1; });
    const bool needsSecond = !std::all_of(shares, shares + count, [](float share) { return share <= 0; });

    // Normals need keeping just when both run: the first may bend them, and PutBack must come
    // before the second reads them.
    const NiKeptNormals normals(context, needsFirst && needsSecond ? bendsNormals : 0, count);
    NiStatus status = needsFirst ? NiExecParamLink(first, context, count) : NI_OK;
    normals.PutBack();
    if (!status && needsSecond)
        status = NiExecParamLink(second, context, count);
    for (int i = 0; !status && i < count; ++i)
        out[i] = NiMix(first[i], second[i], shares[i]);
    return status;
}
