#include "PlugIns/Raster/Plugin/Textures.h"

#include "PlugIns/Common/Facets/TextureSheet.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"
#include "PlugIns/Raster/Tables/TableCache.h"

// What shows where the artwork has painted nothing. It is black where it is clear, as the samplers want it.
static std::optional<ArtPicture::Pixel> BackgroundOf(ZVAttrDictEntry* entry)
{
    constexpr uint8_t kFull = 255;
    if (!entry || !Host<ZVAttrDictEntrySuite>().IsFilled(entry))
        return ArtPicture::Pixel{kFull};
    const std::optional<FillColor> fill = FillColorOf(entry);
    if (!fill)
        return std::nullopt;
    const auto byte = [](float level) { return NiTruncate<uint8_t>(level * kFull); };
    return ArtPicture::Pixel{0, byte(fill->red), byte(fill->green), byte(fill->blue)};
}

NiStatus Textures::PrepareSurfaceTexture(ZVObject* surface, TextureSize size)
{
    return MakeTexture(ArtPicture::OfSurface(surface, size.width, size.height), MaterialOf(surface));
}

NiStatus Textures::PrepareArtTexture(ZVObject* flatArt, TextureSize size)
{
    return MakeTexture(ArtPicture::OfFlatArt(flatArt, FrameOfFlatArt(flatArt), size.width, size.height), nullptr);
}

NiStatus Textures::MakeTexture(ArtPicture picture, ZVAttrDictEntry* entry)
{
    if (picture.pixels.empty())
        return attributes.AddFiller(entry);

    TableName name;
    if (const NiStatus status = FileTable(name, picture, entry)) {
        LogStatus(status);
        return status;
    }
    return attributes.AddTexturedAttribute(entry, name);
}

// Tables are numbered by what their pictures look like, so that the same one is found again.
NiStatus Textures::FileTable(TableName& name, ArtPicture& picture, ZVAttrDictEntry* entry)
{
    const std::optional<ArtPicture::Pixel> background = BackgroundOf(entry);
    if (!background)
        return NO_MEMORY;
    std::ranges::replace_if(
        picture.pixels, [](const auto& pixel) { return pixel[0] != 0; }, *background);
    std::snprintf(name, sizeof name, "texture%04zu", picture.Hash());
    if (NfTableCacheFind(&cache, name, ""))
        return NI_OK;
    NiTable* const made = NfTableCacheFind(earlier, name, "");
    return made ? NfTableCacheAdd(&cache, name, "", made) : AddTable(name, picture);
}

NiStatus Textures::AddTable(const TableName& name, const ArtPicture& picture)
{
    const int32_t sizes[] = {SheetAxis(picture.width).Length(), SheetAxis(picture.height).Length()};
    NiTableRef table;
    NiStatus status = NfTableNew(table, &context, NiResidency::Memory);
    if (status || (status = NfTableInit(table.get(), NiDataType::RGBA8, sizes, NiOrganisation::Array2D, name)))
        return status;
    DrawSheet(picture, reinterpret_cast<ArtPicture::Pixel*>(table->data));
    // What is known to be opaque takes far less time.
    table->Set(NiTable::opaque, std::ranges::all_of(picture.pixels, [](const auto& pixel) { return pixel[0] == 0; }));
    // As all its surfaces will sample it: then several threads can.
    table->Set(NiTable::clamp);
    if ((status = NfTableSetSample(table.get(), NiSampleType::User, 0, sampler)))
        return status;
    return NfTableCacheAdd(&cache, name, "", table.get());
}
