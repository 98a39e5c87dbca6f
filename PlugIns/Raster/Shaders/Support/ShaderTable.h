#pragma once

#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"
#include "PlugIns/Raster/Tables/Table.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "PlugIns/Raster/Tables/TableOpen.h"

// Procedures name their tables. What the render's cache lacks is read from a file along the search path, or derived
// from an image, and is left in the cache for as long as some procedure uses it.

struct NiTableRequest {
    const char* name;
    const char* subName = nullptr;
    NiDataType dataType = NiDataType::RGBA8; // either kind of image serves for the other, once it is cached
    NiSampleType sampleType = NiSampleType::Automatic;
    bool bumpFromImage = false;                  // the file holds an image, not slopes
    const char* properties = nullptr;            // options for reading it
    NiResidency residency = NiResidency::Memory; // the only one that can be sampled
};

// A procedure's hold on a table, which outlasts the cache if need be.
struct NiShaderTable {
    NiShaderTable() = default;
    NiShaderTable(const NiShaderTable&) = delete;
    ~NiShaderTable() { Release(); }

    NiStatus Release();

    explicit operator bool() const { return table != nullptr; }
    NiTable* operator->() const { return table; }

    NiRef<NiTable> table;
    NiRef<NiTableCache> cache;
    NiText usedName; // the key in the cache
    NiText subName;
};

// Releases what `held` had before. After a failure it holds nothing.
NiStatus NiShaderTableGet(NiShaderTable& held, const NiShadeEnv& environment, const NiTableRequest& request);

// One user fewer for the entry of that name, else for its bump form, else for its MIP form. FAILURE for none.
NiStatus NiShaderTableRelease(const char* name, const char* subName, NiTableCache* cache);

struct NiTableTraits {
    bool opaque = false;
    bool mipMapped = false;
    bool holdsSlopes = false;
};

// Looks at the cached table, or else at the file's header.
NiStatus NiShaderTableTraits(const NiShadeEnv& environment, const NiTableRequest& request, NiTableTraits& traits);
