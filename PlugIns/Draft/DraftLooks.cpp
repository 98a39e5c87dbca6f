#include "PlugIns/Draft/DraftLooks.h"

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"

#include <algorithm>
#include <new>
#include <string_view>

namespace {

std::unique_ptr<KitTexture> DraftFillTexture(const ArtPicture& picture)
{
    if (picture.pixels.empty())
        throw std::bad_alloc();
    auto texture = std::make_unique<KitTexture>();
    std::vector<ArtPicture::Pixel> sheet(texture->texels.size());
    DrawSheet(picture, sheet.data());
    std::ranges::transform(sheet, texture->texels.begin(), [](const ArtPicture::Pixel& pixel) {
        return pixel[0] ? uint16_t{0} : KitTexture::TexelOf(pixel[1], pixel[2], pixel[3]);
    });
    return texture;
}

std::unique_ptr<KitTexture> DraftMakeSurfaceTexture(ZVObject* surface)
{
    ZVBox2D area;
    return Objects().surface->SurfaceGetArtBounds(surface, &area)
               ? DraftFillTexture(ArtPicture::OfSurface(surface, KitTexture::kSide, KitTexture::kSide))
               : nullptr;
}

std::unique_ptr<KitTexture> DraftMakeArtTexture(ZVObject* object)
{
    ZVBox2D box;
    Objects().artObject->ArtObjectGetBounds(object, &box);
    const bool isEmpty = Objects().artObject->ArtObjectForEach(
        object, [](ZVObject*, void*) { return 0; }, nullptr);
    if (isEmpty || box.x0 == box.x1 || box.y0 == box.y1)
        return nullptr;
    return DraftFillTexture(ArtPicture::OfFlatArt(object, KitTexture::kSide, KitTexture::kSide));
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
