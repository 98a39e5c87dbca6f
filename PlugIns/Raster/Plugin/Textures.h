#pragma once

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Raster/Plugin/Descriptors.h"
#include "PlugIns/Raster/Plugin/ObjectMeasure.h"
#include "PlugIns/Raster/Tables/Table.h"

struct NiTableCache;

// Has artwork painted into pictures, and makes each a pair of descriptors and a table, which equal pictures share.
// Whatever is asked for gets its pair, also when the host paints nothing.
class Textures {
public:
    // The sampler is one for sheets. `earlier` has the tables of the last picture, or is null.
    Textures(NiContext& context, NiTableCache& cache, const NiTableCache* earlier, NiSampler sampler,
             AttributeDescriptors& attributes)
        : context(context),
          cache(cache),
          earlier(earlier),
          sampler(sampler),
          attributes(attributes)
    {
    }

    NiStatus PrepareSurfaceTexture(ZVObject* surface, TextureSize size);
    NiStatus PrepareArtTexture(ZVObject* flatArt, TextureSize size);

private:
    using TableName = char[sizeof "texture18446744073709551615"];

    NiStatus MakeTexture(ArtPicture picture, ZVAttrDictEntry* entry);
    NiStatus FileTable(TableName& name, ArtPicture& picture, ZVAttrDictEntry* entry);
    NiStatus AddTable(const TableName& name, const ArtPicture& picture);

    NiContext& context;
    NiTableCache& cache;
    const NiTableCache* const earlier;
    const NiSampler sampler;
    AttributeDescriptors& attributes;
};
