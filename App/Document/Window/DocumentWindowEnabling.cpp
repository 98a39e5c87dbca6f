#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/CommandNames.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Document/Window/Lenses.h"
#include "App/Document/Window/MenuEnabling.h"
#include "App/Framework/Services/Menu.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

namespace {

bool CanBeTakenApart(const Object3D& object)
{
    if (object.GetType() != kTypeArtGObject)
        return object.GetType() == kTypeGGroup;
    const ArtList* const art = static_cast<const ArtGObject&>(object).GetArt();
    return art && (art->Count() > 1 || (art->Count() == 1 && (*art)[0]->GetType() == kTypeArtGroup));
}

// All that the menus ask of a scene, from one walk over its top level.
struct Census {
    explicit Census(const Scene3D& scene)
    {
        for (const Object3D* const object : scene.children) {
            hidden.Count(object->IsSelected(), object->IsHidden());
            locked.Count(object->IsSelected(), object->IsLocked());
            if (object->IsFullySelected()) {
                ++whole;
                canUngroup = canUngroup || CanBeTakenApart(*object);
            } else if (object->IsSelected()) {
                ++partly;
            }
        }
        if (const Object3D* const solid = scene.FindSelectedLeaf(kTypeGObject))
            surfaces = static_cast<const GObject*>(solid)->surfaces.Count();
        isArtwork = scene.FindSelectedLeaf(kTypeArtGObject) != nullptr;
    }

    FlagCensus hidden, locked;
    int32_t whole = 0, partly = 0; // selected
    bool canUngroup = false;
    int32_t surfaces = 0;   // of the one selected solid
    bool isArtwork = false; // the one selected object is
};

void EnableFileItems(Menu& menu, DocumentWindow& document, bool edits)
{
    menu.EnableItem(kMenuClose, document.CanClose());
    menu.EnableItem(kMenuSave, edits && document.IsDirty());
    menu.EnableItem(kMenuRevert, edits && document.IsDirty() && document.fileSpec.isValid);
    Enable(menu, {kMenuSaveAs, kMenuPageSetup, kMenuImport, kMenuImportColors}, edits);
    Enable(menu, {kMenuExport, kMenuPrint, kMenuExportPostScriptView}, edits && document.CanSelectAll());
}

void EnableEditItems(Menu& menu, DocumentWindow& document, const Census& census, bool edits)
{
    const CommandProcessor& history = *document.commandProcessor;
    NameHistoryItem(menu, kMenuUndo, kUndoItemFormat, edits && document.CanUndo() ? history.UndoCommand() : nullptr);
    NameHistoryItem(menu, kMenuRedo, kRedoItemFormat, edits && document.CanRedo() ? history.RedoCommand() : nullptr);

    const FlagCensus& hidden = census.hidden;
    Enable(menu, {kMenuCut, kMenuCopy, kMenuClear, kMenuDuplicate},
           edits && hidden.selectedWithout && census.locked.selectedWithout);
    menu.EnableItem(kMenuSelectAll, !hidden.All() && !document.scene->IsFullySelected());
    menu.EnableItem(kMenuDeselectAll, document.HasSelection());
    menu.EnableItem(kMenuInvertSelection, !hidden.All() && document.HasSelection());
    Enable(menu, {kMenuPreviousSurface, kMenuNextSurface}, edits && census.surfaces > 1);
    menu.EnableItem(kMenuHideSelection, edits && hidden.selectedWithout);
    menu.EnableItem(kMenuHideOthers, edits && hidden.selectedWithout && hidden.otherWithout);
    menu.EnableItem(kMenuShowSelection, edits && hidden.selectedWith);
    menu.EnableItem(kMenuShowAll, edits && hidden.Any());
}

void EnableObjectItems(Menu& menu, DocumentWindow& document, const Census& census, bool edits)
{
    const FlagCensus& locked = census.locked;
    menu.EnableItem(kMenuTransformAgain, document.HasSelection() && document.scene->worldMatrixSet);
    Enable(menu, {kMenuGroup, kMenuAlignCenters}, edits && census.whole > 1);
    menu.EnableItem(kMenuUngroup, edits && census.canUngroup);
    menu.EnableItem(kMenuLockSelection, edits && locked.selectedWithout);
    menu.EnableItem(kMenuLockOthers, edits && locked.selectedWithout && locked.otherWithout);
    menu.EnableItem(kMenuUnlockSelection, edits && locked.selectedWith);
    menu.EnableItem(kMenuUnlockAll, edits && locked.Any());
    Enable(menu, {kMenuBringToFront, kMenuSendToBack},
           !census.hidden.selectedWith && census.whole > 0 && !document.scene->IsFullySelected());
    Enable(menu, {kMenuAlignOnAxis, kMenuAlignDirections, kMenuAlignInPlane}, edits && census.partly > 1);
    menu.EnableItem(kMenuSequence, !census.hidden.selectedWith && document.HasSelection());
    menu.SetItemTextFromString(kMenuSequence, edits ? kItemBeginSequence : kItemEndSequence);

    for (uint16_t forObjectWindows = kMenuTextPalette; forObjectWindows <= kMenuReleaseClipGroup; ++forObjectWindows)
        menu.EnableItem(forObjectWindows, false);
    Enable(menu, {kMenuNewArtwork, kMenuCustomColors, kMenuCamera}, edits);
    menu.EnableItem(kMenuEditArtwork, edits && census.isArtwork);
    menu.EnableItem(kMenuMapArtwork, edits && census.surfaces > 0);
}

void EnableViewItems(Menu& menu, DocumentWindow& document)
{
    const DocumentViewHandlers& types = *document.viewHandlers;
    OfferChoice(menu, kMenuFirstViewType, types.Count(), types.ActiveIndex());
    for (int index = 0; index < types.Count(); ++index)
        menu.SetItemText(static_cast<uint16_t>(kMenuFirstViewType + index), LiteralMenuText(types.NameOf(index)));
    OfferChoice(menu, kMenuFirstStandardView, kStandardViewCount, Camera::FindStandardView(document.viewAngles));
    OfferChoice(menu, kMenuFirstLens, std::size(kMenuLenses), MenuIndexOfLens(document.lens));

    menu.EnableItem(kMenuZoomIn, document.zoomIndex < ViewWindow::kLargestZoom);
    menu.EnableItem(kMenuZoomOut, document.zoomIndex > ViewWindow::kSmallestZoom);
    Enable(menu,
           {kMenuZoomActual, kMenuZoomToFit, kMenuSpareViewA, kMenuSpareViewB, kMenuCustomView, kMenuObjectsPalette},
           true);
}

} // namespace

void DocumentWindow::EnableMenuCommands(Menu& menu)
{
    const bool edits = drawMode == kNormalDrawMode;
    const Census census(*scene);
    EnableFileItems(menu, *this, edits);
    EnableEditItems(menu, *this, census, edits);
    EnableObjectItems(menu, *this, census, edits);
    EnableViewItems(menu, *this);
}
