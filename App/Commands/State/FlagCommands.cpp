#include "App/Commands/State/FlagCommands.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Structure/WholeObjects.h"
#include "App/Scene/Objects/Scene3D.h"

namespace {

// The children whose flags decide those of the object; null for a leaf.
PtrList<Art>* PartsOf(Art& art)
{
    const int type = art.GetType();
    const bool hasParts = type == kTypeArtwork || type == kTypeArtGroup || type == kTypeArtCompound;
    return hasParts ? &static_cast<ArtComplex&>(art).children : nullptr;
}

PtrList<Object3D>* PartsOf(Object3D& object)
{
    const int type = object.GetType();
    return type == kTypeScene3D || type == kTypeGGroup ? &static_cast<GGroup&>(object).children : nullptr;
}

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
    if (const auto* const parts = PartsOf(node); parts && !parts->IsEmpty()) {
        const int32_t planned = change.Count();
        bool allWillHave = true;
        for (Node* part : *parts)
            allWillHave &= Plan(*part);
        if (change.Count() != planned)
            willHave = allWillHave;
    } else if (action == kClearOnAll || (action == kSetOnOthers ? node.parent && IsOther(node) : node.IsSelected())) {
        willHave = action == kSetOnSelected || action == kSetOnOthers;
    }
    change.Plan(node, willHave);
    return willHave;
}

template<class Node>
void FlagCommand::SelectFlagged(Node& node)
{
    const auto* const parts = PartsOf(node);
    if (!parts) {
        node.Select(change.Has(node), 0);
        return;
    }
    for (Node* part : *parts)
        SelectFlagged(*part);
    CountSelected(node);
}

int FlagCommand::Do()
{
    const auto perform = [this](auto& root) {
        Plan(root);
        if (!change.IsComplete())
            return 1;
        if (action == kClearOnAll)
            SelectFlagged(root);
        return Redo();
    };
    return target.scene ? perform(static_cast<Object3D&>(*target.scene)) : perform(static_cast<Art&>(*target.artwork));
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

GuidesCommand::GuidesCommand(Artwork& artwork, Mode mode)
    : FlagCommand(static_cast<CommandName>(mode), kCmdEdits, artwork, mode == kMake ? kSetOnSelected : kClearOnSelected,
                  kArtGuide, 0)
{
}

int GuidesCommand::Do()
{
    KeepSelectedIf(*target.artwork, IsUnlocked);
    const ArtVisitor plan = [this](Art& art) {
        const bool isText = art.GetType() == kTypeArtText;
        if (!isText)
            change.Plan(art, action == kSetOnSelected);
        return isText;
    };
    for (Art* art : target.artwork->children) {
        if (art->IsSelected()) {
            art->Select(1, 0);
            art->ForEachOfType(plan, 0);
        }
    }
    CountSelected(*target.artwork);
    return change.IsComplete() ? Redo() : 1;
}
