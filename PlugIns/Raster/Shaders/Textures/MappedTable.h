#pragma once

#include "PlugIns/Raster/Shaders/Support/ParamTable.h"
#include "PlugIns/Raster/Shaders/Support/ShaderTable.h"
#include "PlugIns/Raster/Shaders/Support/TableSampling.h"
#include "PlugIns/Raster/Shaders/Textures/Tiling.h"

// A table that is laid onto a surface by the surface's coordinates: the parameters for it, and its texels.
struct NiMappedTable {
    static constexpr uint8_t kNotGiven = 255;
    static constexpr NiMatrix3 kIdentity = {1, 0, 0, 0, 1, 0, 0, 0, 1};

    NiMappingMode Mode() const;
    NiSampleType SampleType() const { return NiSampleType(sampleType); }
    NiTableRequest Request(NiDataType dataType) const;

    NiStatus Prepare(const NiShadeEnv& environment, const NiTableRequest& request);
    // Whether the table is already sampled as this wants it.
    bool IsReentrant() const;
    // Writes `floatsPerTexel` floats for each sample.
    NiStatus Sample(const NiShadeContext& context, float* out, int floatsPerTexel, int count) const;

    std::array<char, 66> name = {};
    NiName properties = {}; // options for reading it, and its sub-name in the cache
    NiTiling tiling;
    NiMatrix3 matrix = kIdentity; // counts only where the tiling is plain
    uint8_t repeat = kNotGiven;   // counts only without a mapping mode
    uint8_t mappingMode = kNotGiven;
    uint8_t autocache = 0; // accepted, without effect: every table is cached
    int32_t sampleType = int32_t(NiSampleType::Automatic);

    bool needsExtent = false;
    NiShaderTable table;
};
