/*
 * Turns the host's paint into what the kit draws: textures from artwork, colours and shares of
 * light from materials, lamps with directions of length 1. For a solid, both passes count through
 * the clump's surfaces and ask the owner for the surface of the same index, so the two orders have
 * to agree. Lack of memory leaves as std::bad_alloc.
 */
#include "PlugIns/Draft/DraftLooks.h"

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Draft/DraftGeometry.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"

#include <algorithm>
#include <new>

namespace {

uint16_t TexelOf(const ArtPicture::Pixel& pixel)
{
    // A first byte other than 0 makes the texel 0, which is no paint. {0, 255, 128, 0} becomes
    // 0x8000 | 31 << 10 | 16 << 5 | 0 = 0xFE00.
    return pixel[0] ? uint16_t{0} : KitTexture::TexelOf(pixel[1], pixel[2], pixel[3]);
}

std::unique_ptr<KitTexture> DraftFillTexture(const ArtPicture& picture)
{
    auto texture = std::make_unique<KitTexture>();
    std::vector<ArtPicture::Pixel> sheet(texture->texels.size());
    DrawSheet(picture, sheet.data());
    std::ranges::transform(sheet, texture->texels.begin(), TexelOf);
    return texture;
}

SharedTextures::Texture DraftSurfaceTexture(ZVObject* surface, SharedTextures& textures)
{
    return HasMappedArt(surface) ? textures.Of(ArtPicture::OfSurface(surface, KitTexture::kSide, KitTexture::kSide))
                                 : nullptr;
}

SharedTextures::Texture DraftArtTexture(ZVObject* object, SharedTextures& textures)
{
    ZVBox2D box;
    Objects().artObject->ArtObjectGetBounds(object, &box);
    // Artwork without width or height gets no texture, and as its look is not filled either, the
    // renderer skips it.
    if (box.x0 == box.x1 || box.y0 == box.y1)
        return nullptr;
    return textures.Of(ArtPicture::OfFlatArt(object, DraftArtFrame(object), KitTexture::kSide, KitTexture::kSide));
}

void DraftReadMaterial(KitLook& look, ZVAttrDictEntry* entry)
{
    const auto& material = Host<ZVAttrDictEntrySuite>();
    float red = 0, green = 0, blue = 0;
    look.isFilled = material.IsFilled(entry);
    // A colour that can't be read matters only where it would show; unfilled, it stays black and
    // unseen.
    if (!Host<ZVLnmColorSuite>().GetRGB(material.GetFillColor(entry), &red, &green, &blue) && look.isFilled)
        throw std::bad_alloc();
    const auto byteOf = [](float level) { return static_cast<KitColor>(level > 0 ? std::min(level, 1.f) * 255 : 0); };
    look.color = byteOf(red) << 16 | byteOf(green) << 8 | byteOf(blue);

    // The shares add up to 1: with ka 0.3, a lamp of intensity 1 shining straight on adds 0.7 and
    // just reaches the full colour. A flat shader leaves kd at 0, so lamps add nothing.
    look.ka = material.GetShader(entry) == kZVFlatShader ? 1 : material.GetAmbient(entry);
    look.kd = 1 - look.ka;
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

SharedTextures::Texture SharedTextures::Of(const ArtPicture& picture)
{
    if (picture.pixels.empty())
        throw std::bad_alloc();
    const std::size_t hash = picture.Hash();
    const auto found = textures.find(hash);
    return found != textures.end() ? found->second : textures.emplace(hash, DraftFillTexture(picture)).first->second;
}

void SharedTextures::DropUnused()
{
    // A count of 1 is the map's own, so this finds something only after the clumps that bore the
    // texture are gone.
    std::erase_if(textures, [](const auto& entry) { return entry.second.use_count() == 1; });
}

void DraftTexturePass(Clump& clump, SharedTextures& textures)
{
    for (int32_t index = 0; KitSurface & surface : clump.surfaces)
        surface.look.texture =
            IsFlatArt(clump.owner)
                ? DraftArtTexture(clump.owner, textures)
                : DraftSurfaceTexture(Objects().gObject->GObjectGetSurface(clump.owner, index++), textures);
}

void DraftMaterialPass(Clump& clump)
{
    if (IsFlatArt(clump.owner)) {
        clump.surfaces.front().look.ka = 1; // whatever the light: its texture shows as it was drawn, like flat paint
        return;
    }
    for (int32_t index = 0; KitSurface & surface : clump.surfaces)
        DraftReadMaterial(surface.look, MaterialOf(Objects().gObject->GObjectGetSurface(clump.owner, index++)));
}
