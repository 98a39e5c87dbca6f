#include "PlugIns/Raster/Plugin/Textures.h"

#include "PlugIns/Common/Facets/MapSpace.h"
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

const uint8_t* PixelsOf(ZVObject* preview)
{
    uint8_t* pixels = nullptr;
    Objects().raster->RasterGetPixels(preview, &pixels);
    return pixels;
}

// The first byte of a preview's pixel is 0 where something was painted. What is known to be opaque takes far less time.
void FillTable(NiTable& table, ZVObject* preview, NiPixel background)
{
    int32_t rowBytes = 0;
    Objects().raster->RasterGetRowBytes(preview, &rowBytes);
    const uint8_t* const pixels = PixelsOf(preview);
    auto* texel = reinterpret_cast<NiPixel*>(table.data);
    for (int32_t row = 0; row < table.size[1]; ++row) {
        const uint8_t* pixel = pixels + row * rowBytes;
        for (int32_t column = 0; column < table.size[0]; ++column, pixel += sizeof(NiPixel))
            *texel++ = pixel[0] == 0 ? NiPixel{pixel[1], pixel[2], pixel[3], kFull} : background;
    }
    const std::span texels(reinterpret_cast<const NiPixel*>(table.data), size_t(table.size[0]) * table.size[1]);
    table.Set(NiTable::opaque, std::ranges::all_of(texels, [](NiPixel each) { return each.a == kFull; }));
}

} // namespace

NiStatus Textures::PrepareSurfaceTexture(ZVObject* surface, int32_t side)
{
    const ZVBox2D domain = MapSpace(surface).area;
    ZVAttrDictEntry* entry = nullptr;
    Objects().surface->SurfaceGetAttributes(surface, &entry);
    return MakeTexture(Objects().surface->SurfaceRenderArtPreview(surface, &domain, side, side), entry);
}

NiStatus Textures::PrepareArtTexture(ZVObject* flatArt, int32_t side)
{
    constexpr ZVBox2D kAll = {0, 0, 1, 1};
    return MakeTexture(Objects().artObject->ArtObjectRenderPreview(flatArt, &kAll, side, side), nullptr);
}

NiStatus Textures::MakeTexture(ZVObject* preview, ZVAttrDictEntry* entry)
{
    const std::unique_ptr<ZVObject, void (*)(ZVObject*)> ownedPreview(preview, Objects().raster->RasterDispose);
    if (!PixelsOf(preview))
        return attributes.AddFiller(entry);

    char name[sizeof "texture-2147483648"];
    std::snprintf(name, sizeof name, "texture%04d", textureIndex++);
    if (const NiStatus status = FileTable(name, preview, entry)) {
        LogStatus(status);
        return status;
    }
    return attributes.AddTexturedAttribute(entry, name);
}

NiStatus Textures::FileTable(const char* name, ZVObject* preview, ZVAttrDictEntry* entry)
{
    const std::optional<NiPixel> background = BackgroundOf(entry);
    if (!background)
        return NO_MEMORY;
    ZVBox2D bounds;
    Objects().raster->RasterGetBounds(preview, &bounds);
    const int32_t sizes[] = {int32_t(bounds.x1 - bounds.x0), int32_t(bounds.y1 - bounds.y0)};
    NiTableRef table;
    NiStatus status = NfTableNew(table, &context, NiResidency::Memory);
    if (status || (status = NfTableInit(table.get(), NiDataType::RGBA8, sizes, NiOrganisation::Array2D, name)))
        return status;
    FillTable(*table, preview, *background);
    // As its only surface will sample it: then several threads can.
    table->Set(NiTable::clamp);
    if ((status = NfTableSetSample(table.get(), NiSampleType::Table)))
        return status;
    return NfTableCacheAdd(&cache, name, "", table.get());
}
