#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/MenuCommandId.h"

namespace {

// Of a selected item only the selected parts count.
bool Carries(const Art& item, uint32_t flag)
{
    return (item.IsSelected() ? item.TestFlagsOnSelected(flag) : item.TestFlagsDeep(flag)) != kFlagsNowhere;
}

// The first child of a group that has the flag; null for any other art.
const Art* FirstOfGroupWith(const Art& item, uint32_t flag)
{
    if (item.GetType() != kTypeArtGroup || !(item.flags & flag))
        return nullptr;
    const ArtList& children = AsInnerContainer(&item)->children;
    return children.IsEmpty() ? nullptr : children[0];
}

// All that the menus ask of an artwork, from one walk over its top level.
struct Survey {
    explicit Survey(const Artwork& artwork)
    {
        for (const Art* const item : artwork.children) {
            hidden.Count(item->IsSelected(), Carries(*item, kArtHidden));
            locked.Count(item->IsSelected(), Carries(*item, kArtLocked));
            if (item->IsSelected())
                CountSelected(*item);
            if (item->IsSelected() && item->IsFullySelected())
                CountWhole(*item);
        }
    }

    void CountSelected(const Art& item)
    {
        ++selected;
        texts += item.GetType() == kTypeArtText;
        isLastPicture = item.GetType() == kTypeRasterArt;
        pictures += isLastPicture;
        guides += (item.flags & kArtGuide) != 0;
    }

    void CountWhole(const Art& item)
    {
        const Art* const mask = FirstOfGroupWith(item, kArtMask);
        const Art* const wrapped = FirstOfGroupWith(item, kArtMadeCompound);
        ++whole;
        unlocked += !item.IsLocked();
        hasGroup |= item.GetType() == kTypeArtGroup;
        hasMaskGroup |= mask && (mask->flags & kArtMask);
        hasCompound |= (wrapped ? *wrapped : item).GetType() == kTypeArtCompound;
    }

    bool CanTake() const { return hidden.selectedWithout && locked.selectedWithout; }

    FlagCensus hidden, locked;
    int32_t selected = 0, whole = 0;
    int32_t unlocked = 0;                        // of the whole ones
    int32_t texts = 0, pictures = 0, guides = 0; // of the selected
    bool isLastPicture = false;
    bool hasGroup = false, hasMaskGroup = false, hasCompound = false; // among the wholly selected
};

void EnableFileItems(Menu& menu, ObjectWindow& window)
{
    DocumentWindow& document = window.documentWindow;
    menu.EnableItem(kMenuSave, document.IsDirty());
    menu.EnableItem(kMenuRevert, document.IsDirty() && document.fileSpec.isValid);
    menu.EnableItem(kMenuExport, window.CanSelectAll() || window.IsDirty());
    menu.EnableItem(kMenuPrint, window.CanSelectAll());
}

void EnableEditItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    const FlagCensus& hidden = survey.hidden;
    const bool types = window.IsEditingText(), hasSelection = window.HasSelection();
    const bool canTake = hasSelection && survey.CanTake();
    const bool showsAnything = window.CanSelectAll() && !window.artwork->IsHidden(); // also in part of a group
    const bool hasAll = types ? window.textEdit->textArt->buffer.IsAllSelected() : window.artwork->IsFullySelected();
    Enable(menu, {kMenuCut, kMenuCopy, kMenuClear}, canTake);
    menu.EnableItem(kMenuPaste, window.CanPaste());
    menu.EnableItem(kMenuDuplicate, canTake && !types);
    menu.EnableItem(kMenuSelectAll, showsAnything && !hasAll);
    menu.EnableItem(kMenuDeselectAll, hasSelection);
    menu.EnableItem(kMenuInvertSelection, showsAnything && hasSelection);
    EnableHidingItems(menu, hidden, !types);
}

void EnableObjectItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    menu.EnableItem(kMenuTransformAgain, window.HasSelection() && window.artwork->transformPresent);
    Enable(menu, {kMenuGroup, kMenuAlignCenters}, survey.whole > 1);
    menu.EnableItem(kMenuUngroup, survey.hasGroup);
    EnableLockingItems(menu, survey.locked, true);
    Enable(menu, {kMenuBringToFront, kMenuSendToBack}, survey.whole > 0 && !window.artwork->IsFullySelected());
    Enable(menu, {kMenuAlignOnAxis, kMenuAlignDirections, kMenuAlignInPlane}, survey.selected - survey.whole > 1);
}

void EnableDrawItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    const bool hasShapes = !window.IsEditingText() && survey.texts < survey.selected && survey.CanTake();
    menu.EnableItem(kMenuCreateOutlines, survey.texts > 0 && survey.CanTake());
    menu.EnableItem(kMenuJoinPaths, hasShapes && JoinPathsCommand::CanJoin(*window.artwork));
    menu.EnableItem(kMenuAveragePoints, hasShapes && survey.pictures < survey.selected);
    menu.EnableItem(kMenuMakeCompound, hasShapes && survey.unlocked > 1 && survey.pictures == 0);
    menu.EnableItem(kMenuReleaseCompound, hasShapes && survey.hasCompound);
    menu.EnableItem(kMenuMakeClipGroup, hasShapes && survey.unlocked > 1 && !survey.isLastPicture);
    menu.EnableItem(kMenuReleaseClipGroup, hasShapes && survey.hasMaskGroup);
    menu.EnableItem(kMenuMakeGuides, hasShapes && survey.unlocked > 0 && survey.texts + survey.pictures == 0 &&
                                         survey.guides < survey.selected);
    menu.EnableItem(kMenuReleaseGuides, hasShapes && Carries(*window.artwork, kArtGuide));
}

void WithdrawItemsOfDocuments(Menu& menu)
{
    Withdraw(menu, kMenuFirstStandardView, kMenuLastStandardView);
    Withdraw(menu, kMenuFirstLens, kMenuCustomLens);
    Enable(menu,
           {kMenuExportPostScriptView, kMenuPreviousSurface, kMenuNextSurface, kMenuSequence, kMenuCamera,
            kMenuMapArtwork, kMenuNewArtwork, kMenuEditArtwork, kMenuReverseSurface, kMenuCreateBox, kMenuCreateCone,
            kMenuCreateCylinder, kMenuCreateSphere},
           false);
}

} // namespace

bool ObjectWindow::CanTakeSelection() const
{
    return Survey(*artwork).CanTake();
}

void ObjectWindow::EnableMenuCommands(Menu& menu)
{
    const Survey survey(*artwork);
    EditorWindow::EnableMenuCommands(menu);
    EnableFileItems(menu, *this);
    EnableEditItems(menu, *this, survey);
    EnableObjectItems(menu, *this, survey);
    EnableDrawItems(menu, *this, survey);
    WithdrawItemsOfDocuments(menu);
}
