/*
 * Decides which menu items can be chosen for a document window. One walk over the top level of the
 * scene gathers counts in a Census, and the helpers combine these with the state of the document,
 * so that they agree on what is selected. The flag called edits tells them whether the window is
 * in its normal draw mode.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Art/FreeObjects.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Document/Window/Lenses.h"
#include "App/Framework/Services/Menu.h"
#include "App/Scene/Objects/EditableDrawing.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "Resources/MenuCommandId.h"

namespace {

// All that the menus ask of a scene, from one walk over its top level.
struct Census {
    explicit Census(const Scene3D& scene)
    {
        for (const Object3D* const object : scene.children) {
            hidden.Count(object->IsSelected(), object->IsHidden());
            locked.Count(object->IsSelected(), object->IsLocked());
            hidden.CountMembers(object->TestFlagsIfSelected(kObjectHidden), object->TestFlags(kObjectHidden));
            locked.CountMembers(object->TestFlagsIfSelected(kObjectLocked), object->TestFlags(kObjectLocked));
            // An object selected in part adds to partly alone. With two whole objects, of which
            // one passes IsFree, and a third selected in part, whole is 2, free 1 and partly 1:
            // centres can be aligned, but nothing can be grouped.
            if (object->IsFullySelected()) {
                ++whole;
                free += IsFree(*object);
                canUngroup = canUngroup || (IsFree(*object) && CanBeTakenApart(*object));
            } else if (object->IsSelected()) {
                ++partly;
            }
        }
        // Without such a leaf, surfaces stays 0 and isFreeSolid false, which keeps surface
        // stepping and artwork mapping disabled. The cast relies on the type that was asked for.
        if (const Object3D* const solid = scene.FindSelectedLeaf(kTypeGObject)) {
            surfaces = static_cast<const GObject*>(solid)->surfaces.Count();
            isFreeSolid = IsFree(*solid);
        }
        const Object3D* const placed = scene.FindSelectedLeaf(kTypeArtGObject);
        canEditArtwork = placed && MayEditDrawing(*placed, DrawingAccess::kMenuCommand);
    }

    FlagCensus hidden, locked;
    int32_t whole = 0, partly = 0; // selected
    int32_t free = 0;              // of the whole ones
    bool canUngroup = false;
    int32_t surfaces = 0; // of the one selected solid
    bool isFreeSolid = false, canEditArtwork = false;
};

void EnableFileItems(Menu& menu, DocumentWindow& document, bool edits)
{
    menu.EnableItem(kMenuSave, document.IsDirty()); // a sequence tells why it has to wait
    // Reverting needs a file to go back to, so a changed document without a valid fileSpec can't
    // do it.
    menu.EnableItem(kMenuRevert, edits && document.IsDirty() && document.fileSpec.isValid);
    Enable(menu, {kMenuExport, kMenuPrint, kMenuExportPostScriptView}, edits && document.CanSelectAll());
}

void EnableEditItems(Menu& menu, DocumentWindow& document, const Census& census, bool edits)
{
    const FlagCensus& hidden = census.hidden;
    Enable(menu, {kMenuCut, kMenuClear, kMenuDuplicate}, edits && document.CanTakeSelection());
    menu.EnableItem(kMenuCopy, edits && hidden.selectedWithout); // which changes nothing that is locked
    // There is nothing left to select when all is hidden or already selected.
    menu.EnableItem(kMenuSelectAll, !hidden.All() && !document.scene->IsFullySelected());
    menu.EnableItem(kMenuDeselectAll, document.HasSelection());
    menu.EnableItem(kMenuInvertSelection, !hidden.All() && document.HasSelection());
    Enable(menu, {kMenuPreviousSurface, kMenuNextSurface}, edits && census.surfaces > 1);
    EnableHidingItems(menu, hidden, edits);
}

void EnableObjectItems(Menu& menu, DocumentWindow& document, const Census& census, bool edits)
{
    // ClearUndo resets worldMatrixSet, and the item then stays disabled until the flag is set
    // again.
    menu.EnableItem(kMenuTransformAgain, document.CanTakeSelection() && document.scene->worldMatrixSet);
    menu.EnableItem(kMenuGroup, edits && census.free > 1);
    menu.EnableItem(kMenuAlignCenters, edits && census.whole > 1 && census.free > 0); // locked ones tell where
    menu.EnableItem(kMenuUngroup, edits && census.canUngroup);
    EnableLockingItems(menu, census.locked, edits);
    Enable(menu, {kMenuBringToFront, kMenuSendToBack}, census.free > 0 && !document.scene->IsFullySelected());
    // Whole objects don't count here: two of them leave these disabled, two objects selected in
    // part enable them.
    Enable(menu, {kMenuAlignOnAxis, kMenuAlignDirections, kMenuAlignInPlane}, edits && census.partly > 1);
    // A sequence can't begin while the selection holds something hidden.
    const bool canBegin = !census.hidden.selectedWith && document.HasSelection();
    menu.EnableItem(kMenuSequence, !edits || canBegin); // one that has begun can always be ended

    Withdraw(menu, kMenuTextPalette, kMenuReleaseClipGroup); // these are for the windows of objects
    Enable(menu, {kMenuNewArtwork, kMenuCamera}, edits);
    Enable(menu, {kMenuCreateBox, kMenuCreateCone, kMenuCreateCylinder, kMenuCreateSphere}, true);
    menu.EnableItem(kMenuEditArtwork, edits && census.canEditArtwork);
    menu.EnableItem(kMenuMapArtwork, edits && census.isFreeSolid && census.surfaces > 0);
}

void EnableViewPresets(Menu& menu, const ViewAngles& angles)
{
    OfferChoice(menu, kMenuFirstStandardView, kStandardViewCount, Camera::FindStandardView(angles));
    menu.EnableItem(kMenuCustomView, true);
}

void EnableLensItems(Menu& menu, float lens)
{
    // DoMenuCommand takes a lens from the same table by the same index, so the order of table and
    // menu must agree. A lens of 18 gives index 2; one that isn't in the table gives 4, the custom
    // item.
    OfferChoice(menu, kMenuFirstLens, std::size(kMenuLenses), MenuIndexOfLens(lens));
}

} // namespace

void DocumentWindow::EnableMenuCommands(Menu& menu)
{
    const bool edits = drawMode == kNormalDrawMode;
    const Census census(*scene);
    // The base class goes first, so that the helpers have the last word on an item that both of
    // them set.
    EditorWindow::EnableMenuCommands(menu);
    EnableFileItems(menu, *this, edits);
    EnableEditItems(menu, *this, census, edits);
    EnableObjectItems(menu, *this, census, edits);
    EnableViewPresets(menu, viewAngles);
    EnableLensItems(menu, lens);
}
