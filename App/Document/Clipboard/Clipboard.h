#pragma once

#include "App/Document/Clipboard/GlobalBlocks.h"
#include "App/Document/Clipboard/StoreTypes.h"
#include "Platform/Shell/Exchange/Ole.h"

#include <map>

class RasterArt;
class Scene3D;

// The program's own clipboard: at most one entry of each store type. Copy and paste use nothing else. It is exchanged
// with the system's when the user leaves the program and comes back. What another program has copied is only fetched,
// which may take long, once it is asked for.
//
// It takes over what it is given, and keeps what it hands out.
class Clipboard {
public:
    explicit Clipboard(WindowHandle owner);
    ~Clipboard();
    Clipboard(const Clipboard&) = delete;
    Clipboard& operator=(const Clipboard&) = delete;

    bool HasData(FourCharCode type) const;
    void FreeData(FourCharCode type);
    void FreeAll();

    // --- Artwork, text and 3DMF are blocks
    GlobalHandle GetData(FourCharCode type) const; // null when there is none
    void SetData(FourCharCode type, GlobalHandle block);

    // --- One picture serves kStorePicture and kStoreBitmap
    const RasterArt* GetPicture(FourCharCode type); // another program's is converted now; null when that fails
    void SetPicture(std::unique_ptr<RasterArt> art);

    // --- Whoever needs the scene for longer takes a reference
    Scene3D* GetScene() const { return scene; }
    void SetScene(std::unique_ptr<Scene3D> copy);

    // --- The system's clipboard (ClipboardSystem.cpp)
    bool IsChanged() const { return isChanged; } // since the last exchange
    bool IsSystemTagGone() const;                // somebody else has put something there since then
    bool IsAwaited() const;                      // what that is has not been said yet
    bool FetchForPaste() const;                  // what is on offer there; false when there is nothing to paste then
    void ImportSystem();
    void ExportSystem();

private:
    void ExportEntries();
    FourCharCode FirstTypeOnOffer() const;
    bool IsOnOffer(FourCharCode type) const;
    bool IsEmpty() const; // but for what is on offer
    void Fetch() const;
    void ImportFirstFormat() const;

    mutable std::map<FourCharCode, OwnedBlock> blocks; // that of kStoreBitmap is another program's packed DIB
    mutable StorageMedium systemPicture;               // and this its metafile picture
    mutable FourCharCode onOffer = 0;                  // what the system's has, until it is fetched
    std::unique_ptr<RasterArt> picture;
    Scene3D* scene = nullptr;

    const WindowHandle owner;
    const uint32_t tagFormat;
    const uint32_t artworkFormat;
    bool isChanged = false;
    uint32_t systemNumber = 0; // of what the system's held at the last exchange
};
