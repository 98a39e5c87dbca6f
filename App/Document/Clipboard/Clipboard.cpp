/*
 * Keeps the program's own copied entries: blocks by type, one picture and one counted scene.
 * Reading may first bring over what the system's clipboard has on offer, and a foreign picture is
 * converted when GetPicture first needs it. The setters free the entry they replace and mark the
 * store as changed, which an exchange with the system clears.
 */
#include "App/Document/Clipboard/Clipboard.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <utility>

Clipboard::Clipboard(WindowHandle owner)
    : owner(owner),
      tagFormat(RegisterClipboardFormatA(kTagFormatName)),
      artworkFormat(RegisterClipboardFormatA(kArtworkFormatName))
{
    RegisterClipboardFormatA(k3DMFFormatName);
}

Clipboard::~Clipboard()
{
    FreeAll();
}

bool Clipboard::HasData(FourCharCode type) const
{
    if (IsOnOffer(type))
        return true;
    if (type == kStoreScene)
        return scene;
    if (type == kStorePicture)
        return picture || systemPicture.handle;
    return blocks.contains(type) || (type == kStoreBitmap && picture);
}

void Clipboard::FreeData(FourCharCode type)
{
    blocks.erase(type);
    if (type == kStoreScene && scene)
        std::exchange(scene, nullptr)->Release();
    // For a metafile picture this deletes the metafile as well as the block that holds its handle.
    if (type == kStorePicture)
        ReleaseStgMedium(&systemPicture);
    if (type == kStorePicture || type == kStoreBitmap)
        picture.reset();
}

void Clipboard::FreeAll()
{
    onOffer = 0;
    for (const FourCharCode type : {kStoreArtwork, kStorePicture, kStoreBitmap, kStoreScene, kStore3DMF, kStoreText})
        FreeData(type);
}

GlobalHandle Clipboard::GetData(FourCharCode type) const
{
    if (IsOnOffer(type))
        Fetch();
    const auto found = blocks.find(type);
    return found == blocks.end() ? nullptr : found->second.get();
}

void Clipboard::SetData(FourCharCode type, GlobalHandle block)
{
    OwnedBlock owned(block);
    blocks[type] = std::move(owned);
    isChanged = true;
}

const RasterArt* Clipboard::GetPicture(FourCharCode type)
{
    // The call matters for kStorePicture too, although the block is not used then: it may fetch
    // and so fill systemPicture.
    const GlobalHandle block = GetData(type);
    if (!picture && type == kStorePicture)
        picture = MetafileToRasterArt(static_cast<GlobalHandle>(systemPicture.handle));
    else if (!picture)
        picture = GlobalDibToRasterArt(block);
    return picture.get();
}

void Clipboard::SetPicture(std::unique_ptr<RasterArt> art)
{
    // One picture serves both types, so a metafile or packed DIB fetched earlier has to go as
    // well.
    FreeData(kStorePicture);
    FreeData(kStoreBitmap);
    picture = std::move(art);
    isChanged = true;
}

void Clipboard::SetScene(std::unique_ptr<Scene3D> copy)
{
    FreeData(kStoreScene);
    scene = copy.release();
    isChanged = true;
}
