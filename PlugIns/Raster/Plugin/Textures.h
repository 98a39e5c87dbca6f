#pragma once

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Raster/Plugin/Descriptors.h"
#include "PlugIns/Raster/Plugin/ObjectMeasure.h"

struct NiTableCache;

// Has artwork painted into pictures, and makes each a table with a pair of descriptors. Whatever is
// asked for gets its pair, also when the host paints nothing.
class Textures {
public:
    Textures(NiContext& context, NiTableCache& cache, AttributeDescriptors& attributes)
        : context(context),
          cache(cache),
          attributes(attributes)
    {
    }

    NiStatus PrepareSurfaceTexture(ZVObject* surface, TextureSize size);
    NiStatus PrepareArtTexture(ZVObject* flatArt, TextureSize size);

private:
    NiStatus MakeTexture(ArtPicture picture, ZVAttrDictEntry* entry);
    NiStatus FileTable(const char* name, ArtPicture& picture, ZVAttrDictEntry* entry);

    NiContext& context;
    NiTableCache& cache;
    AttributeDescriptors& attributes;
    int textureIndex = 0;
};
