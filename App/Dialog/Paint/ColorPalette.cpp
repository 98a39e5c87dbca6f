/*
 * Keeps the colour palette in step with the current window and carries its edits back to the
 * document. LoadSelection copies the paint of the selection into edit, the pages change that copy,
 * and Apply turns it into a command for the window. loadedWindow records which window the copy
 * came from; null means that it must be loaded again. Loading throws away edits that were not
 * applied, so the notices from outside are filtered before they lead to it.
 */
#include "App/Dialog/Paint/ColorPalette.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Paint/DeleteCustomColorsCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/Objects/Members.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <set>

// --- The one palette

ColorPalette::ColorPalette(Application* owner) : FloatingPalette(owner, kTemplateColor, kIndex, kMenuColorPalette)
{
}

void ColorPalette::Show(Application* owner)
{
    Toggle<ColorPalette>(owner);
}

void ColorPalette::Open()
{
    LoadSelection();
    // The class name is needed, since the static Show of this class hides the inherited one.
    FloatingPalette::Show();
    FocusCurrentField();
}

void ColorPalette::Refresh()
{
    // Find also gives a hidden palette, which SelectionChanged then marks as out of date.
    // FindShown would leave it with old values.
    if (ColorPalette* const palette = Find<ColorPalette>())
        palette->SelectionChanged(nullptr);
}

void ColorPalette::RefreshCustomColors()
{
    ColorPalette* const palette = FindShown<ColorPalette>();
    if (!palette)
        return Refresh(); // which notes that it is behind
    // Only the list of colours is loaded, so an edit that was not yet applied survives.
    palette->LoadCustomColors();
    palette->UpdateControls();
}

PaintAttribute* ColorPalette::GetMaterial()
{
    ColorPalette* const palette = FindShown<ColorPalette>();
    // This points into the palette's own copy, whose contents the next LoadSelection overwrites.
    return palette ? &palette->edit.material : nullptr;
}

void ColorPalette::MaterialChanged()
{
    if (ColorPalette* const palette = FindShown<ColorPalette>()) {
        palette->LoadShadingValues();
        palette->UpdateControls();
    }
}

bool ColorPalette::OnCreate()
{
    SetUpPictures();
    SetUpColorPage();
    SetUpShadingPage();
    return true;
}

// --- Following the current window

// Both kinds of window paint with the attributes of the document.
static PaintAttributeTable* AttributesOf(ViewWindow* window)
{
    const DocumentWindow* const document = window ? window->GetDocument() : nullptr;
    return document && document->scene ? document->scene->attributeTable.get() : nullptr;
}

ViewWindow* ColorPalette::Target() const
{
    ViewWindow* const window = AsViewWindow(owner->currentWindow);
    // A window without attributes is no target, so whoever gets one from here may use AttributesOf
    // on it without a further test.
    return AttributesOf(window) ? window : nullptr;
}

void ColorPalette::DocumentChanged()
{
    // A change in the window already loaded is passed over, which keeps edits in progress. The
    // pointer is only compared, so it does no harm if that window has closed.
    if (!loadedWindow || loadedWindow != owner->currentWindow)
        SelectionChanged(nullptr);
}

void ColorPalette::SelectionChanged(Window*)
{
    if (IsVisible())
        LoadSelection();
    else
        loadedWindow = nullptr;
}

// Also of what is locked, which shows its paint though it keeps it.
static void CollectAllSelectedPaint(const CommandTarget& target, IntList& indexes)
{
    if (target.artwork) {
        const auto collect = [&indexes](Art& art) {
            // Groups are left out, as their members are met on their own and carry the paint.
            return MembersOf(art) || !art.IsSelected() ? 0 : indexes.Append(art.GetAttrIndex());
        };
        target.artwork->ForEachOfType(collect, 0);
        return;
    }
    PtrList<Object3D> solids;
    PtrList<Surface3D> surfaces;
    target.scene->CollectSelectedSurfaces(solids, surfaces);
    for (const Surface3D* const surface : surfaces)
        surface->CollectAttrIndex(indexes, true);
    const auto collectPlaced = [&indexes](Object3D& object) {
        if (object.GetType() == kTypeArtGObject)
            object.CollectAttrIndexes(indexes, false);
        // Given for placed art and other objects alike, so that the visit goes on into their
        // parts.
        return kVisitParts;
    };
    target.scene->Visit(collectPlaced, {.onlySelected = true, .skipHidden = true});
}

static MaterialEdit MaterialOfSelection(ViewWindow& window)
{
    const CommandTarget target = window.GetCommandTarget();
    IntList indexes;
    if (target.scene)
        target.scene->CollectAttrIndexes(indexes, true);
    else
        target.artwork->CollectAttrIndexes(indexes, true);
    // Paint that may be changed comes first. Only when there is none is the rest gathered for
    // show, and MaterialEdit is told that it cannot be painted.
    const bool canBePainted = !indexes.IsEmpty();
    if (!canBePainted)
        CollectAllSelectedPaint(target, indexes);
    return {*AttributesOf(&window), indexes, canBePainted};
}

void ColorPalette::LoadSelection()
{
    ViewWindow* const target = Target();
    loadedWindow = target;
    edit = target ? MaterialOfSelection(*target) : MaterialEdit();
    artMode = target && target->GetResourceId() == kObjectWindowId;
    if (artMode) {
        showsShading = false;
        // Flat art has no shade colour, so an edit of that slot moves to the fill. The other slots
        // stay as they are, and the fill remains chosen on return to a scene.
        slot = slot == kShadeSlot ? kFillSlot : slot;
    }
    ClearChanged();
    LoadCustomColors();
    LoadShadingValues();
    UpdateControls();
}

// The list stays as it is scrolled while the colours are the same.
void ColorPalette::LoadCustomColors()
{
    const PaintAttributeTable* const attributes = AttributesOf(Target());
    // Stands in for a missing document or dictionary, so that the comparison and the copy need no
    // case of their own.
    const CCDict none;
    const CCDict& colors = attributes && attributes->dictionary ? *attributes->dictionary : none;
    if (HaveSameColors(colors, customColors))
        return;
    customColors.DeleteAll();
    // The entries are swapped and not copied a second time; the clone goes away with the emptied
    // list. If cloning fails, the list of colours is left empty.
    if (const std::unique_ptr<CCDict> copy{colors.Clone()})
        customColors.entries.Swap(copy->entries);
    colorList->Refill();
}

// --- Editing

void ColorPalette::SetChanged()
{
    Dialog::SetChanged();
    EnableItem(kPaintRevert, true);
    // Revert is open after any change, but Apply only when the selection can take the paint.
    EnableItem(kPaintApply, edit.CanBeApplied());
}

void ColorPalette::ClearChanged()
{
    Dialog::ClearChanged();
    EnableItem(kPaintRevert, false);
    EnableItem(kPaintApply, false);
}

bool ColorPalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item == kPaintApply) {
        Apply();
    } else if (item == kPaintRevert && changed) {
        LoadSelection();
        FocusCurrentField();
    } else if (!HitPageButton(item)) {
        // The buttons that change pages are tried first; what they do not claim goes to the page
        // on show.
        showsShading ? HitShadingPage(item) : HitColorPage(item);
    }
    return false;
}

bool ColorPalette::ValidateFocusedField()
{
    // A blank field passes before the general check can object to it, so leaving it blank is no
    // error.
    if (inkRows.IsFocusedAndBlank() || IsShadingFieldBlank() || (IsFocusedField(kPaintWidth) && IsStrokeWidthBlank()))
        return true;
    if (!Dialog::ValidateFocusedField()) {
        if (const NumericEditControl* const field = FocusedEditField())
            ItemHit(GetDlgCtrlID(field->window), 0, 0, 0); // the number that has come back counts again
        return false;
    }
    // The checks stop at the first that fails, so the user is told of one thing at a time.
    return CheckStrokeWidth() && CheckShadingField() && inkRows.CheckPercentField();
}

void ColorPalette::Apply()
{
    if (!ValidateFocusedField())
        return;
    if (ViewWindow* const target = Target(); target && changed && edit.CanBeApplied()) {
        Command* const command = edit.NewCommand(target->GetCommandTarget(), *AttributesOf(target));
        // Leaves without loading anew, so the edits are still there for another attempt.
        if (!command)
            return owner->NoMemoryAlert();
        if (!artMode)
            WarnOfWhatIsNotShown(*target->GetDocument());
        target->DoCommand(command);
    }
    // Done even when there was nothing to apply. It fetches what the document now holds and clears
    // the changed state, which closes Apply and Revert.
    LoadSelection();
    ReleaseToApplication();
}

// Each warning comes once in a run.
void ColorPalette::WarnOfWhatIsNotShown(const DocumentWindow& document) const
{
    static std::set<int> given;
    const auto warn = [](bool isDue, int error) {
        // Whether it is due is tested first, so a warning that does not apply is not used up. A
        // coloured stroke applied twice brings its alert the first time only.
        if (isDue && given.insert(error).second)
            ErrorAlert(error);
    };

    // These views leave before any warning is recorded, so it can still come after a later Apply
    // in another view.
    if (document.IsViewType(kViewNameWireframe) || document.IsViewType(kViewNameVector))
        return;
    const PaintAttribute& material = edit.material;
    const bool getsHighlight = edit.IsChanged(kMaterialShader) && material.GetShader() == kShadePhong && material.Sp;
    warn(edit.IsChanged(kMaterialStroke) && material.strokeColor.kind != kColorNone, kErrorStrokeNotShown);
    warn(edit.IsChanged(kMaterialShade) && !material.shadeColor.IsBlack(), kErrorShadeColorNotShown);
    warn(getsHighlight && !document.IsViewType(kViewNameRaster), kErrorHighlightNotShown);
}
