/*
 * Hides, locks or makes guides of the selected or the other objects, or undoes that, in a scene or
 * an artwork. Do first plans the whole tree without changing a flag, then Judge decides whether to
 * go on, and only then are the flags flipped. Undo flips the same list back. GuidesCommand does
 * its own planning, but shares the rest.
 */
#include "App/Commands/State/FlagCommands.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Structure/WholeObjects.h"
#include "App/Scene/Objects/Members.h"
#include "App/Scene/Objects/Scene3D.h"

namespace {

// A compound is one of the others as a whole, or not at all.
bool IsOther(const Art& art)
{
    const bool isContour = art.parent && art.parent->GetType() == kTypeArtCompound;
    return !(isContour ? art.parent->IsSelected() : art.IsSelected());
}

bool IsOther(const Object3D& object)
{
    return !object.IsSelected();
}

// These two let SelectFlagged, which sets the members directly, bring the container's own count up
// to date for either kind of tree.
void CountSelected(Art& container)
{
    static_cast<ArtComplex&>(container).children.ChildSelectionChanged(0, nullptr);
}

void CountSelected(Object3D& group)
{
    static_cast<GGroup&>(group).Recount();
}

} // namespace

FlagCommand::FlagCommand(CommandName name, uint32_t flags, CommandTarget target, Action action, uint32_t artFlag,
                         uint32_t objectFlag)
    : NamedCommand(name, flags),
      target(target),
      action(action),
      change(artFlag, objectFlag)
{
}

// Answers whether the object will have the flag.
template<class Node>
bool FlagCommand::Plan(Node& node)
{
    bool willHave = change.Has(node);
    if (const auto* const members = MembersOf(node); members && !members->IsEmpty()) {
        // A group changes only if something inside it does, and then has the flag only if all its
        // members will. Hiding the last visible one of three hides the group too; showing one of
        // them shows the group.
        const int32_t planned = change.Count();
        bool allWillHave = true;
        // Written with &= so that the remaining members are still planned after one has answered
        // false.
        for (Node* member : *members)
            allWillHave &= Plan(*member);
        if (change.Count() != planned)
            willHave = allWillHave;
    } else if (action == kClearOnAll || (action == kSetOnOthers ? node.parent && IsOther(node) : node.IsSelected())) {
        // Reached by leaves and empty groups. A root has no parent and so is never one of the
        // others.
        willHave = action == kSetOnSelected || action == kSetOnOthers;
    }
    // After the members, whose number of changes decides about the group.
    change.Plan(node, willHave);
    return willHave;
}

template<class Node>
void FlagCommand::SelectFlagged(Node& node)
{
    const auto* const members = MembersOf(node);
    if (!members) {
        // Deselects whatever lacks the flag, so that just the flagged objects end up selected.
        node.Select(change.Has(node), 0);
        return;
    }
    for (Node* member : *members)
        SelectFlagged(*member);
    CountSelected(node);
}

int FlagCommand::Do()
{
    const auto perform = [this](auto& root) {
        Plan(root);
        if (const int failure = Judge())
            return failure;
        // Must precede Redo, which clears the very flags that this reads.
        if (action == kClearOnAll)
            SelectFlagged(root);
        return Redo();
    };
    return target.scene ? perform(static_cast<Object3D&>(*target.scene)) : perform(static_cast<Art&>(*target.artwork));
}

int FlagCommand::Judge() const
{
    // Memory that ran out while listing gives 1, and a list with nothing to change a refusal.
    // Nothing has been flipped in either case.
    return !change.IsComplete() ? 1 : change.Count() == 0 ? kCommandRefused : 0;
}

int FlagCommand::Undo()
{
    change.Flip();
    return 0;
}

// --- The commands

HideObjectsCommand::HideObjectsCommand(CommandTarget target, Mode mode)
    : FlagCommand(static_cast<CommandName>(mode), kCmdEdits | (mode == kHideOthers ? kCmdRedrawView : 0u), target,
                  mode == kHideSelection   ? kSetOnSelected
                  : mode == kHideOthers    ? kSetOnOthers
                  : mode == kShowSelection ? kClearOnSelected
                                           : kClearOnAll,
                  kArtHidden, kObjectHidden)
{
}

// What gets hidden is no longer selected: whatever comes next would happen to it unseen.
int HideObjectsCommand::Do()
{
    const int failure = FlagCommand::Do();
    // With the others hidden instead, the selection stays in view and is kept.
    if (!failure && action == kSetOnSelected)
        target.DeselectHidden();
    return failure;
}

LockCommand::LockCommand(CommandTarget target, Mode mode)
    : FlagCommand(kUndoLock, kCmdUndoable | kCmdSelectionTouched, target,
                  mode == kOthers ? kSetOnOthers : kSetOnSelected, kArtLocked, kObjectLocked)
{
}

UnlockCommand::UnlockCommand(CommandTarget target, Mode mode)
    : FlagCommand(kUndoUnlock, kCmdUndoable | kCmdSelectionTouched, target,
                  mode == kAll ? kClearOnAll : kClearOnSelected, kArtLocked, kObjectLocked)
{
}

// The mode doubles as the command's name, so its values must be those of CommandName. There is no
// object flag, as guides exist only in artwork.
GuidesCommand::GuidesCommand(Artwork& artwork, Mode mode)
    : FlagCommand(static_cast<CommandName>(mode), kCmdEdits, artwork, mode == kMake ? kSetOnSelected : kClearOnSelected,
                  kArtGuide, 0)
{
}

int GuidesCommand::Do()
{
    // Narrows the selection before planning, so that only what IsFree accepts is changed.
    KeepSelectedIf(*target.artwork, IsFree);
    const ArtVisitor plan = [this](Art& art) {
        // Text itself never gets the flag.
        const bool isText = art.GetType() == kTypeArtText;
        if (!isText)
            change.Plan(art, action == kSetOnSelected);
        return isText;
    };
    for (Art* art : target.artwork->children) {
        if (art->IsSelected()) {
            // Selects the child as a whole, since the flag is planned throughout it even if only a
            // part was selected.
            art->Select(1, 0);
            art->ForEachOfType(plan, 0);
        }
    }
    // The loop has changed the selection of the children directly, so the artwork has to count
    // again.
    CountSelected(*target.artwork);
    const int failure = Judge();
    return failure ? failure : Redo();
}
