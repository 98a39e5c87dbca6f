/*
 * Records moves of children between containers as runs, then plays the runs forward or backward.
 * Neighbouring steps with the same container and direction share a run, which keeps the index of
 * each child while it is in the list. Apply goes through the runs in order and Revert in reverse,
 * and each takes back its finished part when a run fails. Until then planning changes no list and
 * no parent pointer.
 */
#include "App/Commands/Structure/TreeEdit.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Scene/Objects/GGroup.h"

#include <algorithm>

// After children have come or gone: what the container and those above it know of them is brought up to date.
static void FollowChildren(ArtComplex& container)
{
    container.SyncFlags();
    container.DropBounds();
    container.ChildSelectionChanged(0, &container); // with any child named, it counts them all
}

static void FollowChildren(GGroup& group)
{
    group.FollowChildren();
    group.ChildSelectionChanged(0, nullptr);
}

// An empty container has no children to tell whether it is locked or hidden.
static void LockOrHideEmpty(ArtComplex& container, uint32_t flags)
{
    for (const uint32_t bit : {kArtLocked, kArtHidden}) {
        if ((container.flags ^ flags) & bit) {
            container.flags ^= bit;
            container.SyncParentFlags(bit);
        }
    }
}

static void LockOrHideEmpty(GGroup& group, uint32_t flags)
{
    for (const uint32_t bit : {kObjectLocked, kObjectHidden}) {
        if ((group.flags ^ flags) & bit) {
            group.flags ^= bit;
            group.Object3D::UpdateParentFlags(bit);
        }
    }
}

template<class Container, class Child>
TreeEdit<Container, Child>::~TreeEdit()
{
    // Once applied, the deleted children are outside the document; before that, or after Revert,
    // the added ones are.
    for (Child* child : isApplied ? deleted : added)
        delete child;
}

template<class Container, class Child>
int32_t TreeEdit<Container, Child>::IndexOf(const Child& child)
{
    if (!child.parent)
        return -1;
    const auto& list = child.parent->children;
    const auto found = std::find(list.begin(), list.end(), &child);
    return found == list.end() ? -1 : static_cast<int32_t>(found - list.begin());
}

// --- The plan

template<class Container, class Child>
void TreeEdit<Container, Child>::Delete(Child& child)
{
    isIncomplete |= deleted.Append(&child) != 0;
    TakeOut(child);
}

// Takes ownership at once: when the list cannot grow, made is deleted here.
template<class Container, class Child>
void TreeEdit<Container, Child>::Add(Container& container, Child* made, int32_t index)
{
    if (!made || added.Append(made)) {
        delete made;
        isIncomplete = true;
        return;
    }
    Plan(container, *made, kEnters, index);
}

template<class Container, class Child>
void TreeEdit<Container, Child>::Replace(Child& child, Child* made)
{
    Delete(child);
    // The child is still in its list while planning, so its index can be read after Delete. The
    // new one lands where the old one was.
    Add(*child.parent, made, IndexOf(child));
}

template<class Container, class Child>
void TreeEdit<Container, Child>::Plan(Container& container, Child& child, Direction direction, int32_t index)
{
    Run* run = runs.IsEmpty() ? nullptr : runs[runs.Count() - 1];
    if (!run || &run->container != &container || run->direction != direction) {
        std::unique_ptr<Run> next(new Run(container, direction));
        if (!next || runs.Append(next.get())) {
            isIncomplete = true;
            return;
        }
        run = next.release();
    }
    // Only the first index of a run counts: if it is 3, the next two children get 4 and 5. In a
    // leaving run these are placeholders that Leave overwrites.
    if (!run->indexes.IsEmpty())
        index = run->indexes[0] == kAtEnd ? kAtEnd : run->indexes[0] + run->indexes.Count();
    isIncomplete |= run->children.Append(&child) || run->indexes.Append(index);
}

// --- Back and forth

template<class Container, class Child>
int TreeEdit<Container, Child>::Apply()
{
    if (isIncomplete)
        return 1;
    for (int32_t i = 0; i < runs.Count(); i++) {
        if (const int failure = runs[i]->Forward()) {
            // Run i has not gone through, so only those before it go back, last one first.
            while (--i >= 0)
                runs[i]->Back();
            return failure;
        }
    }
    isApplied = true;
    return 0;
}

template<class Container, class Child>
int TreeEdit<Container, Child>::Revert()
{
    for (int32_t i = runs.Count() - 1; i >= 0; i--) {
        if (const int failure = runs[i]->Back()) {
            while (++i < runs.Count())
                runs[i]->Forward();
            return failure;
        }
    }
    isApplied = false;
    return 0;
}

template<class Container, class Child>
int TreeEdit<Container, Child>::Run::Enter()
{
    auto& list = container.children;
    // Room is made before anything changes, so that a lack of memory leaves the container as it
    // was.
    if (list.Reserve(children.Count()))
        return 1;
    if (list.IsEmpty())
        flagsWhileEmpty = container.flags;
    for (Child* child : children) {
        child->parent = &container;
        list.Append(child);
    }
    list.SpreadLast(children.Count(), [this](int32_t i) { return std::pair(indexes[i], children[i]); });
    FollowChildren(container);
    return 0;
}

template<class Container, class Child>
int TreeEdit<Container, Child>::Run::Leave()
{
    auto& list = container.children;
    int32_t found = 0;
    // One pass finds all the children, provided they are named in list order. For B and D in A B C
    // D it stores 1 and 3, the places where Enter puts them back.
    for (int32_t i = 0; i < list.Count() && found < children.Count(); i++)
        if (list[i] == children[found])
            indexes[found++] = i;
    if (found < children.Count())
        return kCommandRefused;

    list.GatherAtEnd(children.Count(), [this](int32_t i) { return std::pair(indexes[i], children[i]); });
    for (int32_t i = 0; i < children.Count(); i++) {
        list.SetCursor(list.Count() - 1);
        list.RemoveAtCursor()->parent = nullptr;
    }
    FollowChildren(container);
    // Taking an entry back can empty the container, which then gets the flags it had before.
    if (list.IsEmpty() && direction == kEnters)
        LockOrHideEmpty(container, flagsWhileEmpty);
    return 0;
}

// The member templates are defined here and not in the header, so both kinds that others use must
// be instantiated here.
template class TreeEdit<ArtComplex, Art>;
template class TreeEdit<GGroup, Object3D>;

void DissolveContainers(ArtEdit& edit, ArtComplex& root, int type)
{
    for (Art* art : root.children)
        if (art->IsSelected() && art->GetType() == type)
            edit.Delete(*art);
    // Nothing has moved yet, so the deleted containers still list their children.
    for (Art* container : edit.Deleted())
        for (Art* child : AsInnerContainer(container)->children)
            edit.TakeOut(*child);
}
