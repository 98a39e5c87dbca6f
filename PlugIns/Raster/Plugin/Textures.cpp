#include "PlugIns/Raster/Plugin/Textures.h"

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"
#include "PlugIns/Raster/Tables/Table.h"
#include "PlugIns/Raster/Tables/TableCache.h"

namespace {

constexpr uint8_t kFull = 255;

// What shows where the artwork has painted nothing.
std::optional<NiPixel> BackgroundOf(ZVAttrDictEntry* entry)
{
    if (!entry)
        return NiPixel{};
    const std::optional<FillColor> fill = FillColorOf(entry);
    if (!fill)
        return std::nullopt;
    const auto byte = [](float level) { return NiTruncate<uint8_t>(level * kFull); };
    return NiPixel{byte(fill->red), byte(fill->green), byte(fill->blue),
                   byte(Host<ZVAttrDictEntrySuite>().IsFilled(entry) ? 1 : 0)};
}

// What is known to be opaque takes far less time.
void FillTable(NiTable& table, const ArtPicture& picture, NiPixel background)
{
    const std::span texels(reinterpret_cast<NiPixel*>(table.data), picture.pixels.size());
    std::ranges::transform(picture.pixels, texels.begin(), [background](const ArtPicture::Pixel& pixel) {
        return pixel[0] == 0 ? NiPixel{pixel[1], pixel[2], pixel[3], kFull} : background;
    });
    table.Set(NiTable::opaque, std::ranges::all_of(texels, [](NiPixel each) { return each.a == kFull; }));
}

} // namespace

NiStatus Textures::PrepareSurfaceTexture(ZVObject* surface, TextureSize size)
{
    ZVAttrDictEntry* entry = nullptr;
    Objects().surface->SurfaceGetAttributes(surface, &entry);
    return MakeTexture(ArtPicture::OfSurface(surface, size.width, size.height), entry);
}

NiStatus Textures::PrepareArtTexture(ZVObject* flatArt, TextureSize size)
{
    return MakeTexture(ArtPicture::OfFlatArt(flatArt, size.width, size.height), nullptr);
}

NiStatus Textures::MakeTexture(const ArtPicture& picture, ZVAttrDictEntry* entry)
{
    if (picture.pixels.empty())
        return attributes.AddFiller(entry);

    char name[sizeof "texture-2147483648"];
    std::snprintf(name, sizeof name, "texture%04d", textureIndex++);
    if (const NiStatus status = FileTable(name, picture, entry)) {
        LogStatus(status);
        return status;
    }
    return attributes.AddTexturedAttribute(entry, name);
}

NiStatus Textures::FileTable(const char* name, const ArtPicture& picture, ZVAttrDictEntry* entry)
{
    const std::optional<NiPixel> background = BackgroundOf(entry);
    if (!background)
        return NO_MEMORY;
    const int32_t sizes[] = {picture.width, picture.height};
    NiTableRef table;
    NiStatus status = NfTableNew(table, &context, NiResidency::Memory);
    if (status || (status = NfTableInit(table.get(), NiDataType::RGBA8, sizes, NiOrganisation::Array2D, name)))
        return status;
    FillTable(*table, picture, *background);
    // As its only surface will sample it: then several threads can.
    table->Set(NiTable::clamp);
    if ((status = NfTableSetSample(table.get(), NiSampleType::Table)))
        return status;
    return NfTableCacheAdd(&cache, name, "", table.get());
}
