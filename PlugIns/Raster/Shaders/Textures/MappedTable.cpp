/*
 * Takes the coordinates of the surface to those of a table and reads its texels. Prepare has to
 * come before Sample, which uses the tiling and the table that it sets up.
 */
#include "PlugIns/Raster/Shaders/Textures/MappedTable.h"

#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

static NiVector2 Transformed(const NiVector2& uv, const NiMatrix3& m)
{
    // The point is a row vector: m[6] and m[7] shift it, and the third column is not used.
    return {uv.u * m[0] + uv.v * m[3] + m[6], uv.u * m[1] + uv.v * m[4] + m[7]};
}

NiMappingMode NiMappedTable::Mode() const
{
    if (mappingMode != kNotGiven)
        return NiMappingMode(mappingMode);
    // "Not given" is 255 and would pass for true, so it is ruled out first.
    return repeat != kNotGiven && repeat ? NiMappingMode::Repeat : NiMappingMode::Transparent;
}

NiTableRequest NiMappedTable::Request(NiDataType dataType) const
{
    return {.name = name.data(),
            .subName = properties.data(),
            .dataType = dataType,
            .sampleType = SampleType(),
            .properties = properties.data()};
}

NiStatus NiMappedTable::Prepare(const NiShadeEnv& environment, const NiTableRequest& request)
{
    tiling.Prepare();
    return NiShaderTableGet(table, environment, request);
}

bool NiMappedTable::IsReentrant() const
{
    return table && table->sampleType == SampleType() &&
           NiTableSampling::FlagsFor(Mode(), table->flags) == table->flags;
}

NiStatus NiMappedTable::Sample(const NiShadeContext& context, float* out, int floatsPerTexel, int count) const
{
    NiVector2 mapped[kNiBatch];
    const bool isTiled = !tiling.IsPlain();
    // With plain tiling and the identity, the coordinates of the context are used directly and
    // `mapped` stays unset.
    const bool isMapped = isTiled || matrix != kIdentity;
    for (int i = 0; isMapped && i < count; ++i)
        mapped[i] = isTiled ? tiling.Map(context.uv[i]) : Transformed(context.uv[i], matrix);

    const NiVector2* const st = isMapped ? mapped : context.uv;

    NiVector2 extents[kNiBatch];
    // An extent is a size, so it takes the scale of the tiling but not its offset.
    for (int i = 0; needsExtent && i < count; ++i)
        extents[i] = {context.uvExtent[i].u * tiling.invScale.u, context.uvExtent[i].v * tiling.invScale.v};

    NiTableSampling sampling(*table.table, Mode());
    if (const NiStatus status = sampling.Choose(SampleType()))
        return status;
    return sampling.Sample(st, needsExtent ? extents : nullptr, out, floatsPerTexel, count);
}
