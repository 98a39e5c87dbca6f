/*
 * Decides which menu items are offered for the present selection. EnableMenuCommands takes a
 * Survey of the artwork's top level, lets the base class set its items, and then sets those for
 * files, editing, objects and drawing from the counts. The window's settings follow those of the
 * base class so that they have the last word on an item both set. Items that serve document
 * windows are withdrawn at the end.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Text/ArtText.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/MenuCommandId.h"

namespace {

bool Carries(const Art& item, uint32_t flag) // or a part of it
{
    return item.TestFlagsDeep(flag) != kFlagsNowhere;
}

// Keeps two tallies: the first goes by the item's own flag, the second by the flag anywhere inside
// it. A visible group with one hidden child is without the flag for the first and carries it for
// the second.
void Count(FlagCensus& census, const Art& item, uint32_t flag)
{
    const bool isCarried = Carries(item, flag);
    census.Count(item.IsSelected(), item.flags & flag);
    census.CountMembers(item.IsSelected() && isCarried, isCarried);
}

// The first child of a group that has the flag; null for any other art.
const Art* FirstOfGroupWith(const Art& item, uint32_t flag)
{
    // The group itself must have the flag; what the child has is left to the caller to test. The
    // type test also has to come before the cast below.
    if (item.GetType() != kTypeArtGroup || !(item.flags & flag))
        return nullptr;
    const ArtList& children = AsInnerContainer(&item)->children;
    return children.IsEmpty() ? nullptr : children[0];
}

// All that the menus ask of an artwork, from one walk over its top level.
struct Survey {
    explicit Survey(const Artwork& artwork)
    {
        // Hidden and locked items are tallied for the items that show or unlock them, so they must
        // not be skipped here; only the counts behind IsTaken leave them out.
        for (const Art* const item : artwork.children) {
            Count(hidden, *item, kArtHidden);
            Count(locked, *item, kArtLocked);
            whole += item->IsSelected() && item->IsFullySelected();
            if (IsTaken(*item))
                CountTaken(*item);
            // An item selected only in part counts as taken but not as whole: a path with one
            // selected point and a wholly selected text give taken 2 and takenWhole 1.
            if (IsTaken(*item) && item->IsFullySelected())
                CountWhole(*item);
        }
    }

    void CountTaken(const Art& item)
    {
        const int type = item.GetType();
        ++taken;
        texts += type == kTypeArtText;
        pictures += type == kTypeRasterArt;
        guides += (item.flags & kArtGuide) != 0;
        // Unlike the count above, this also finds a guide deep inside a group that is no guide
        // itself.
        hasGuide |= Carries(item, kArtGuide);
        // Overwritten at each item that is no guide, so the last of them decides: a picture
        // followed by a guide still leaves it true.
        if (!(item.flags & kArtGuide))
            isLastPicture = type == kTypeRasterArt;
    }

    void CountWhole(const Art& item)
    {
        const Art* const mask = FirstOfGroupWith(item, kArtMask);
        const Art* const wrapped = FirstOfGroupWith(item, kArtMadeCompound);
        ++takenWhole;
        drawn += !(item.flags & kArtGuide);
        hasGroup |= item.GetType() == kTypeArtGroup;
        // Both the group and its first child must be flagged as mask; a group whose first child
        // has lost the flag does not count.
        hasMaskGroup |= mask && (mask->flags & kArtMask);
        // A compound may stand by itself or as the first child of a group flagged as made for it;
        // either form can be released.
        hasCompound |= (wrapped ? *wrapped : item).GetType() == kTypeArtCompound;
    }

    FlagCensus hidden, locked;
    int32_t whole = 0; // selected, also what is hidden or locked

    // --- Of what is neither
    int32_t taken = 0, takenWhole = 0;
    int32_t texts = 0, pictures = 0, guides = 0;
    int32_t drawn = 0; // the whole ones but for guides
    bool isLastPicture = false, hasGuide = false;
    bool hasGroup = false, hasMaskGroup = false, hasCompound = false; // among the whole ones
};

void EnableFileItems(Menu& menu, ObjectWindow& window)
{
    DocumentWindow& document = window.documentWindow;
    menu.EnableItem(kMenuSave, document.IsDirty());
    menu.EnableItem(kMenuRevert, document.IsDirty() && document.fileSpec.isValid);
    // An emptied artwork can still be exported while the window has changes that were not applied,
    // but there is nothing to print.
    menu.EnableItem(kMenuExport, window.CanSelectAll() || window.IsDirty());
    menu.EnableItem(kMenuPrint, window.CanSelectAll());
}

void EnableEditItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    const FlagCensus& hidden = survey.hidden;
    const bool types = window.IsEditingText(), hasSelection = window.HasSelection();
    // For an open text hasSelection speaks of characters, so a bare caret already rules out
    // cutting and clearing.
    const bool canRemove = hasSelection && HasRemovableSelection(*window.artwork);
    const bool showsAnything = window.CanSelectAll() && !window.artwork->IsHidden(); // also in part of a group
    const bool hasAll = types ? window.textEdit->textArt->buffer.IsAllSelected() : window.artwork->IsFullySelected();
    Enable(menu, {kMenuCut, kMenuClear}, canRemove);
    menu.EnableItem(kMenuCopy, hasSelection && hidden.selectedWithout); // which changes nothing that is locked
    menu.EnableItem(kMenuPaste, window.CanPaste());
    menu.EnableItem(kMenuDuplicate, canRemove && !types);
    menu.EnableItem(kMenuSelectAll, showsAnything && !hasAll);
    menu.EnableItem(kMenuDeselectAll, hasSelection);
    menu.EnableItem(kMenuInvertSelection, showsAnything && hasSelection);
    EnableHidingItems(menu, hidden, !types);
}

void EnableObjectItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    menu.EnableItem(kMenuTransformAgain, window.CanTakeSelection() && window.artwork->transformPresent);
    menu.EnableItem(kMenuGroup, survey.takenWhole > 1);
    // One locked and one free item, both wholly selected, give whole 2 and takenWhole 1, which is
    // enough; two locked ones give takenWhole 0, and nothing could move.
    menu.EnableItem(kMenuAlignCenters, survey.whole > 1 && survey.takenWhole > 0); // locked ones tell where
    menu.EnableItem(kMenuUngroup, survey.hasGroup);
    EnableLockingItems(menu, survey.locked, true);
    // With everything selected there is nothing left to pass in front of or behind.
    Enable(menu, {kMenuBringToFront, kMenuSendToBack}, survey.takenWhole > 0 && !window.artwork->IsFullySelected());
    Enable(menu, {kMenuAlignOnAxis, kMenuAlignDirections, kMenuAlignInPlane},
           window.artwork->SelectedCount() - survey.whole > 1);
}

void EnableDrawItems(Menu& menu, ObjectWindow& window, const Survey& survey)
{
    // Needs one taken item that is no text. With nothing taken, 0 < 0 is false, so the items that
    // depend on it are off for an empty selection too.
    const bool hasShapes = !window.IsEditingText() && survey.texts < survey.taken;
    menu.EnableItem(kMenuCreateOutlines, survey.texts > 0);
    menu.EnableItem(kMenuJoinPaths, hasShapes && JoinPathsCommand::CanJoin(*window.artwork));
    menu.EnableItem(kMenuAveragePoints, hasShapes && survey.pictures < survey.taken);
    menu.EnableItem(kMenuMakeCompound, hasShapes && survey.takenWhole > 1 && survey.pictures == 0);
    menu.EnableItem(kMenuReleaseCompound, hasShapes && survey.hasCompound);
    menu.EnableItem(kMenuMakeClipGroup, hasShapes && survey.drawn > 1 && !survey.isLastPicture);
    menu.EnableItem(kMenuReleaseClipGroup, hasShapes && survey.hasMaskGroup);
    // One text or picture among the taken items rules this out, and so does having only guides:
    // three guides of three taken fail 3 < 3.
    menu.EnableItem(kMenuMakeGuides, hasShapes && survey.takenWhole > 0 && survey.texts + survey.pictures == 0 &&
                                         survey.guides < survey.taken);
    menu.EnableItem(kMenuReleaseGuides, hasShapes && survey.hasGuide);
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

void ObjectWindow::EnableMenuCommands(Menu& menu)
{
    // The artwork is dereferenced, so the window must have been created. The survey is a snapshot
    // and holds for this one pass only.
    const Survey survey(*artwork);
    EditorWindow::EnableMenuCommands(menu);
    EnableFileItems(menu, *this);
    EnableEditItems(menu, *this, survey);
    EnableObjectItems(menu, *this, survey);
    EnableDrawItems(menu, *this, survey);
    WithdrawItemsOfDocuments(menu);
}
