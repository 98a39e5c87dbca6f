#pragma once

#include "PlugIns/Raster/Plugin/Descriptors.h"

struct NiTableCache;

// Has the host paint artwork into square pictures, and makes each a table with a pair of descriptors. Whatever is
// asked for gets its pair, also when the host paints nothing.
class Textures {
public:
    Textures(NiContext& context, NiTableCache& cache, AttributeDescriptors& attributes)
        : context(context),
          cache(cache),
          attributes(attributes)
    {
    }

    NiStatus PrepareSurfaceTexture(ZVObject* surface, int32_t side);
    NiStatus PrepareArtTexture(ZVObject* flatArt, int32_t side);

private:
    NiStatus MakeTexture(ZVObject* preview, ZVAttrDictEntry* entry); // takes the preview
    NiStatus FileTable(const char* name, ZVObject* preview, ZVAttrDictEntry* entry);

    NiContext& context;
    NiTableCache& cache;
    AttributeDescriptors& attributes;
    int textureIndex = 0;
};
