/*
 * Changes a container's list of children and keeps in step what depends on it: parent pointers,
 * bounds, the locked and hidden bits, and the selection counts above. Methods such as AppendChild,
 * MoveAllFrom and RemoveChild create a ChildChange before they touch the list, and its destructor
 * reports a changed selection state upwards as they return. A single new child goes through Adopt,
 * which compares flags first, while removals and bulk changes call SyncFlags.
 */
#include "App/Art/Groups/ArtComplex.h"

#include <memory>

// While it exists, children come or go. Then the containers above know how much of theirs is selected.
class ArtComplex::ChildChange {
public:
    explicit ChildChange(ArtComplex& container)
        : container(container),
          wasSelected(container.IsSelected()),
          wasFullySelected(container.IsFullySelected())
    {
        if (container.parent)
            container.parent->children.Counts(); // as it is before the change
    }
    ~ChildChange()
    {
        // Each difference of two bools is -1, 0 or 1: a container that was unselected and now is
        // selected adds 1 to its parent's count.
        const int selected = container.IsSelected() - wasSelected;
        const int fullySelected = container.IsFullySelected() - wasFullySelected;
        if (!container.parent || (selected == 0 && fullySelected == 0))
            return;
        // Must exist before Recount, to record the parent's state as it was. It is destroyed after
        // Recount and so carries the change on to the grandparent, until a level stays the same or
        // has no parent.
        const ChildChange above(*container.parent);
        container.parent->children.Recount(selected, fullySelected);
    }
    ChildChange(const ChildChange&) = delete;
    ChildChange& operator=(const ChildChange&) = delete;

private:
    ArtComplex& container;
    const bool wasSelected;
    const bool wasFullySelected;
};

int ArtComplex::PrependChild(Art* child)
{
    const ChildChange change(*this);
    if (children.Prepend(child))
        return 1;
    Adopt(*child);
    return 0;
}

int ArtComplex::AppendChild(Art* child)
{
    // Declared first and so destroyed last, when the child has been adopted.
    const ChildChange change(*this);
    if (children.Append(child))
        return 1;
    Adopt(*child);
    return 0;
}

int ArtComplex::InsertChildAfterCursor(Art* child)
{
    const ChildChange change(*this);
    if (children.InsertAfterCursor(child))
        return 1;
    Adopt(*child);
    return 0;
}

void ArtComplex::Adopt(Art& child)
{
    // A locked child in an unlocked container differs in that bit and may be the only child, so
    // the list is looked at; if both are locked, nothing can change.
    child.parent = this;
    DropBounds();
    // All other children having a bit is what the container's own bit says, so only a difference asks for
    // a look at them.
    for (const uint32_t bit : {kArtLocked, kArtHidden})
        if ((flags ^ child.flags) & bit)
            children.SyncOwnerFlag(*this, bit);
}

int ArtComplex::MoveAllFrom(ArtList& art)
{
    const ChildChange change(*this);
    const int32_t former = children.Count();
    if (children.MoveAllFrom(art))
        return 1;
    // The arrivals lie behind the former children: with 3 there and 2 moved in, indices 3 and 4
    // get the new parent.
    for (int32_t i = former; i < children.Count(); i++)
        children[i]->parent = this;
    DropBounds();
    SyncFlags();
    return 0;
}

int ArtComplex::AppendNew(Art* child)
{
    // Takes ownership of the child even on failure. Null counts as a failure, so the result of
    // Clone() can be passed on unchecked.
    if (!child)
        return 1;
    const int failure = AppendChild(child);
    if (failure)
        delete child;
    return failure;
}

int ArtComplex::AppendClonesOf(const ArtList& list)
{
    const std::unique_ptr<ArtList> clones(list.Clone());
    // All that can fail comes before the first append. The loop ignores the answers of AppendChild
    // and relies on this room.
    if (!clones || children.Reserve(clones->Count()))
        return 1;
    while (Art* clone = clones->PopFront())
        AppendChild(clone);
    Changed(kBoundsChangedBack);
    return 0;
}

int ArtComplex::ReplaceChildren(const ArtList* list)
{
    const ChildChange change(*this);
    const int32_t former = children.Count();
    if (list && AppendClonesOf(*list))
        return 1;
    // The clones stand behind the old children, so a failure above has cost none of these. With 3
    // old ones and 2 clones, three are popped and the clones remain; without a list the container
    // ends up empty.
    for (int32_t i = 0; i < former; i++)
        delete children.PopFront();
    SyncFlags();
    Changed(kBoundsChangedBack);
    return 0;
}

int32_t ArtComplex::RemoveChild(ViewMapping* mapping, Art* child)
{
    const ChildChange change(*this);
    const int32_t index = children.RemoveItem(mapping, child);
    // A negative index means that nothing was removed, so bounds and flags still hold.
    if (index >= 0) {
        DropBounds();
        SyncFlags();
    }
    return index;
}

Art* ArtComplex::PopChildAtCursor()
{
    const ChildChange change(*this);
    // The caller owns what is taken out.
    Art* const child = children.RemoveAtCursor();
    if (child) {
        DropBounds();
        SyncFlags();
    }
    return child;
}

void ArtComplex::RemoveCurrentChild(ViewMapping* mapping)
{
    const ChildChange change(*this);
    children.DeleteAtCursor(mapping);
    DropBounds();
    SyncFlags();
}

int ArtComplex::RegroupChildren(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB, int type,
                                bool onlyFree)
{
    const int failure = children.SplitChildren(destination, recordsA, recordsB, type, onlyFree);
    if (!failure)
        SyncFlags();
    return failure;
}

int ArtComplex::RestoreChildrenOf(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB)
{
    const int failure = children.RestoreChildren(*this, extracted, pathPieces, recordsA, recordsB);
    if (!failure)
        SyncFlags();
    return failure;
}

int ArtComplex::UndoRestoreChildrenOf(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA,
                                      RecordList* recordsB)
{
    const int failure = children.UndoRestoreChildren(*this, extracted, pathPieces, recordsA, recordsB);
    if (!failure)
        SyncFlags();
    return failure;
}

void ArtComplex::SyncFlags()
{
    // Taking a child away can set a bit as well as clear it: when the only unlocked child leaves,
    // all that remain are locked.
    children.SyncOwnerFlag(*this, kArtLocked);
    children.SyncOwnerFlag(*this, kArtHidden);
}

void ForEachLockable(Art& art, const std::function<void(Art&)>& action)
{
    const ArtVisitor visitor = [&action](Art& part) {
        action(part);
        return part.GetType() == kTypeArtText;
    };
    art.ForEachOfType(visitor, 0);
}

Art* LockOrHideLike(const Art& source, Art* made)
{
    // Bits are only added to what was made, never cleared, and null is passed through.
    for (const uint32_t bit : {kArtLocked, kArtHidden})
        if (made && (source.flags & bit))
            ForEachLockable(*made, [bit](Art& part) { part.SetFlags(bit); });
    return made;
}

Art* UnwrapSingleChild(ArtComplex* group)
{
    const int32_t count = group->children.Count();
    if (count > 1)
        return group;
    // Taken out before the group is deleted, which would otherwise delete it too. The child gets
    // the group's parent, but entering it in that parent's list is left to the caller. An empty
    // group gives null.
    Art* const child = count == 1 ? group->children.PopFront() : nullptr;
    if (child)
        child->parent = group->parent;
    delete group;
    return child;
}
