#include "PlugIns/Draft/DraftLooks.h"

#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"

#include <algorithm>
#include <new>
#include <string_view>

namespace {

constexpr int32_t kSide = KitTexture::kSide;

// Takes the picture, which is null when the host had no memory for it. Its first bytes are 0 where something was
// painted.
std::unique_ptr<KitTexture> DraftFillTexture(ZVObject* raster)
{
    const ZVRasterTable& rasters = *Objects().raster;
    const std::unique_ptr<ZVObject, void (*)(ZVObject*)> picture(raster, rasters.RasterDispose);
    uint8_t* bytes = nullptr;
    int32_t rowBytes = 0;
    rasters.RasterGetPixels(raster, &bytes);
    rasters.RasterGetRowBytes(raster, &rowBytes);
    if (!bytes)
        throw std::bad_alloc();
    auto texture = std::make_unique<KitTexture>();
    for (int32_t row = 0; row < kSide; ++row) {
        const uint8_t* pixel = bytes + (kSide - 1 - row) * rowBytes;
        for (int32_t column = 0; column < kSide; ++column, pixel += 4)
            texture->texels[row * kSide + column] = pixel[0] ? 0 : KitTexture::TexelOf(pixel[1], pixel[2], pixel[3]);
    }
    return texture;
}

std::unique_ptr<KitTexture> DraftMakeSurfaceTexture(ZVObject* surface)
{
    ZVBox2D area;
    if (!Objects().surface->SurfaceGetArtBounds(surface, &area))
        return nullptr;
    area = MapSpace(surface).area;
    return DraftFillTexture(Objects().surface->SurfaceRenderArtPreview(surface, &area, kSide, kSide));
}

std::unique_ptr<KitTexture> DraftMakeArtTexture(ZVObject* object)
{
    constexpr ZVBox2D kAll = {0, 0, 1, 1};
    ZVBox2D box;
    Objects().artObject->ArtObjectGetBounds(object, &box);
    const bool isEmpty = Objects().artObject->ArtObjectForEach(
        object, [](ZVObject*, void*) { return 0; }, nullptr);
    if (isEmpty || box.x0 == box.x1 || box.y0 == box.y1)
        return nullptr;
    return DraftFillTexture(Objects().artObject->ArtObjectRenderPreview(object, &kAll, kSide, kSide));
}

void DraftReadMaterial(KitLook& look, ZVAttrDictEntry* entry)
{
    const auto& material = Host<ZVAttrDictEntrySuite>();
    float red = 0, green = 0, blue = 0;
    look.isFilled = material.IsFilled(entry);
    if (!Host<ZVLnmColorSuite>().GetRGB(material.GetFillColor(entry), &red, &green, &blue) && look.isFilled)
        throw std::bad_alloc();
    const auto byteOf = [](float level) { return static_cast<KitColor>(level > 0 ? std::min(level, 1.f) * 255 : 0); };
    look.color = byteOf(red) << 16 | byteOf(green) << 8 | byteOf(blue);

    look.ka = material.GetShader(entry) == kZVFlatShader ? 1 : material.GetAmbient(entry);
    look.kd = 1 - look.ka;
}

bool IsOfArtwork(const Clump& clump)
{
    return Objects().any->GetType(clump.owner) == kZVArtObject;
}

} // namespace

KitLight DraftLightOf(const ZVLight* light)
{
    KitLight made;
    Host<ZVLightSuite>().GetDirection(light, &made.direction);
    Host<ZVLightSuite>().GetIntensity(light, &made.intensity);
    made.direction = Normalized(made.direction);
    return made;
}

std::size_t SharedTextures::HashOfTexels::operator()(const Texture& texture) const
{
    return std::hash<std::string_view>()(
        {reinterpret_cast<const char*>(texture->texels.data()), sizeof texture->texels});
}

SharedTextures::Texture SharedTextures::Keep(std::unique_ptr<KitTexture> made)
{
    return made ? *textures.insert(std::move(made)).first : nullptr;
}

void SharedTextures::DropUnused()
{
    std::erase_if(textures, [](const Texture& texture) { return texture.use_count() == 1; });
}

void DraftTexturePass(Clump& clump, SharedTextures& textures)
{
    for (int32_t index = 0; KitSurface & surface : clump.surfaces) {
        surface.look.texture = textures.Keep(
            IsOfArtwork(clump) ? DraftMakeArtTexture(clump.owner)
                               : DraftMakeSurfaceTexture(Objects().gObject->GObjectGetSurface(clump.owner, index++)));
    }
}

void DraftMaterialPass(Clump& clump)
{
    if (IsOfArtwork(clump)) {
        constexpr KitColor kWithoutTexture = 0xFF00FF;
        KitLook& look = clump.surfaces.front().look;
        look.color = kWithoutTexture;
        look.ka = 1; // whatever the light: it is shown as it was drawn, like flat paint
        look.isFilled = !look.texture;
        return;
    }
    for (int32_t index = 0; KitSurface & surface : clump.surfaces) {
        ZVAttrDictEntry* entry = nullptr;
        Objects().surface->SurfaceGetAttributes(Objects().gObject->GObjectGetSurface(clump.owner, index++), &entry);
        DraftReadMaterial(surface.look, entry);
    }
}
