/*
 * Copies a window's selected artwork, with its patterns expanded, and writes the copy as a text
 * block, as a raster picture, or as both into the application's clipboard. The functions for the
 * selection start from CopySelectedArt, and an empty result passes through them as null or false.
 * StoreArt does the storing and also serves art that a caller has already copied.
 */
#include "App/Document/Clipboard/ArtCopy.h"

#include "App/Art/Artwork.h"
#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/System/Failure.h"

// The tiles bring paint of their own, which is not to stay in the document: the copy has its own table.
static WindowArt CopySelectedArt(ViewWindow& window, LockedItems locked = LockedItems::kCome)
{
    std::unique_ptr<ArtList> art;
    std::unique_ptr<PaintAttributeTable> paint;
    const int failure = FailureTrap::Run([&] {
        auto copies = std::make_unique<ArtList>();
        std::unique_ptr<PaintAttributeTable> table(window.GetArtworkAttributes()->Clone());
        window.GetArtwork()->CopySelectedInto(*copies, locked == LockedItems::kStay);
        ExpandPatterns(*copies, *table);
        art = std::move(copies);
        paint = std::move(table);
    });
    if (failure)
        userInterface->NoMemoryAlert();
    else if (art->IsEmpty()) // all of it is locked
        art.reset();
    return {std::move(art), std::move(paint)};
}

OwnedBlock WriteSelectedArt(ViewWindow& window)
{
    const WindowArt art = CopySelectedArt(window);
    return OwnedBlock(art ? WriteCopiedArt(window, art) : nullptr);
}

std::unique_ptr<RasterArt> RasterizeSelectedArt(ViewWindow& window)
{
    const WindowArt art = CopySelectedArt(window);
    return art ? RasterizeCopiedArt(art) : nullptr;
}

bool StoreSelectedArt(ViewWindow& window, LockedItems locked)
{
    return StoreArt(window, CopySelectedArt(window, locked));
}

bool StoreArt(ViewWindow& window, const WindowArt& art)
{
    OwnedBlock text(art ? WriteCopiedArt(window, art) : nullptr);
    std::unique_ptr<RasterArt> picture = text ? RasterizeCopiedArt(art) : nullptr;
    if (!picture)
        return false;
    // Both forms exist by now, so no failure can cost the user the old entries. FreeAll also
    // forgets what the system's clipboard had on offer, and SetPicture clears only picture
    // entries, so the text stored before it stays.
    application->clipboard->FreeAll();
    application->clipboard->SetData(kStoreArtwork, text.release());
    application->clipboard->SetPicture(std::move(picture));
    return true;
}
