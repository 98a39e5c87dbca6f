#pragma once

#include "App/Commands/Paint/AppendedAttributes.h"
#include "App/Commands/Paint/MergedColors.h"
#include "App/Commands/Placement.h"
#include "App/Commands/Structure/TreeEditCommand.h"
#include "App/Document/Placing/ImportSource.h"

#include <optional>

class ViewWindow;

// Where in its window art is placed.
struct ImportPlace {
    std::optional<IntPoint> dropPoint = std::nullopt; // in content coordinates: its centre comes to lie there
    // The rest is for the windows of objects.
    bool centreInView = true; // without a drop point; otherwise it lies where it lay
    bool guideMode = false;   // guides among the art are removed, and their centre goes to the origin of the page
    Art* targetArt = nullptr; // without one, it comes to lie on top
    Placement placement = kPlaceInto;
};

// Brings art in from outside and selects it: into the artwork of an object's window, or as a new object into the scene
// of a document. Do answers an ImportResult.
class ImportCommand : public TreeEditCommand {
public:
    ImportCommand(ViewWindow& window, ImportSource source, const ImportPlace& place = {});

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    int PlaceArtInWindow(ArtList& art, const PaintAttributeTable& paint);
    int PlaceObjectInScene(std::unique_ptr<ArtList> art, PaintAttributeTable& paint);
    int TakeNewAttributes(PaintAttributeTable& paint);
    int FollowAttributes();

    ViewWindow& window;
    ImportSource source;
    const ImportPlace place;
    AppendedAttributes newAttributes;
    MergedColors colors;
    int32_t firstAttribute = 0; // where the art believes them to be
};

// These answer null when there is nothing to place, and without memory, which the user is told.
Command* NewImportCommand(ViewWindow& window, ImportSource source, const ImportPlace& place = {});
Command* AskForFileToPlace(ViewWindow& window, const ImportPlace& place = {});
// Of kStoreArtwork, kStorePicture or kStoreBitmap in the clipboard store.
Command* NewPasteArtCommand(ViewWindow& window, FourCharCode type, const ImportPlace& place = {});
