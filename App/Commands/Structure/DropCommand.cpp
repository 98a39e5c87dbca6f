/*
 * Moves the selected nodes of a scene or an artwork to one place in the same tree. Do first
 * deselects what is not free; then Plan collects the nodes that move, finds the index among those
 * that stay, and plans all nodes out and then in. Nothing moves until Redo applies the plan, so
 * the helpers still see the old order.
 */
#include "App/Commands/Structure/DropCommand.h"

#include "App/Commands/CommandWindow.h"
#include "App/Scene/Objects/Members.h"

#include <algorithm>
#include <vector>

namespace {

CommandTarget EditedIn(CommandWindow& window)
{
    if (Scene3D* const scene = window.GetEditedScene())
        return *scene;
    return *window.GetEditedArtwork();
}

// Of a group that is partly selected the rest stays, if there is any: a solid or a path goes whole when a part of it is
// selected.
template<class Node>
bool Moves(const Node& node)
{
    const PtrList<Node>* const members = MembersOf(node);
    return node.IsSelected() && (!members || node.IsFullySelected() ||
                                 !FirstAnswer(*members, [](const Node& member) { return !Moves(member); }));
}

// A node that moves is listed without its members, so no listed node lies within another. The walk
// keeps tree order, which the edit needs for children that leave one container.
template<class Node>
void CollectMoving(const PtrList<Node>& members, std::vector<Node*>& moving)
{
    for (Node* node : members) {
        if (Moves(*node))
            moving.push_back(node);
        else if (const PtrList<Node>* const inner = node->IsSelected() ? MembersOf(*node) : nullptr)
            CollectMoving(*inner, moving);
    }
}

// What is hidden or locked stays, but a group goes with all that it holds.
int DeselectUnlessFree(BaseObject& object)
{
    const int type = object.GetType();
    if (type == kTypeScene3D || type == kTypeArtwork)
        return kVisitParts;
    // A wholly selected group is not entered, so its hidden or locked members stay selected and go
    // with it.
    if (IsFree(object))
        return object.IsFullySelected() ? kVisitNext : kVisitParts;
    object.Select(0, 0);
    object.ChildSelectionChanged(kModeRecount, nullptr);
    return kVisitNext;
}

// Where others enter, once those that move are gone.
template<class Node>
int32_t IndexBeside(const Node& reference, Placement placement)
{
    // With A B C D, A moving and the target after C, this counts 1 for "after" and 1 for B: index
    // 2 in the remaining B C D.
    int32_t index = placement == kPlaceAfter;
    for (const Node* const sibling : reference.parent->children) {
        if (sibling == &reference)
            break;
        index += !Moves(*sibling);
    }
    return index;
}

template<class Node>
bool IsWithin(const std::vector<Node*>& moving, const Node* node)
{
    while (node && !std::ranges::count(moving, node))
        node = node->parent;
    return node;
}

// Answers what moves; nothing when that is refused. Null stands for a reference that takes no others into itself.
template<class Container, class Node>
std::vector<Node*> Plan(TreeEdit<Container, Node>& edit, const Container& root, Container* container, Node* reference,
                        Placement placement)
{
    std::vector<Node*> moving;
    CollectMoving(root.children, moving);
    // A reference that moves, or lies within what moves, has no place to offer once it is out.
    if (!container || IsWithin(moving, reference))
        return {};
    const bool isBeside = reference && placement != kPlaceInto;
    const int32_t index = isBeside ? IndexBeside(*reference, placement) : edit.kAtEnd;
    // All leave before any enters, because the index counts only those that stay.
    for (Node* node : moving)
        edit.TakeOut(*node);
    for (Node* node : moving)
        edit.PutIn(*container, *node, index);
    return moving;
}

} // namespace

// The bare target is the parameter; this->target is the base's member, already set when reference
// is initialised.
DropCommand::DropCommand(CommandWindow& window, BaseObject* target, Placement placement)
    : TreeEditCommand(kUndoDrop, kCmdEdits | kCmdRearranged, EditedIn(window)),
      reference(target == &this->target.Root() ? nullptr : target),
      placement(placement)
{
}

int DropCommand::Do()
{
    if (Scene3D* const scene = target.scene) {
        scene->Visit(DeselectUnlessFree, {.onlySelected = true});
        Object3D* const object = static_cast<Object3D*>(reference);
        GGroup* const container = !object ? scene : placement == kPlaceInto ? AsGroup(object) : object->parent;
        const bool isRefused = Plan(sceneEdit, static_cast<GGroup&>(*scene), container, object, placement).empty();
        return isRefused ? kCommandRefused : Redo();
    }
    target.artwork->ForEachOfType(DeselectUnlessFree, 0);
    Art* const art = static_cast<Art*>(reference);
    ArtComplex* const container = !art ? target.artwork : placement == kPlaceInto ? AsInnerContainer(art) : art->parent;
    const std::vector<Art*> moving =
        Plan(artEdit, static_cast<ArtComplex&>(*target.artwork), container, art, placement);
    // Art that goes into a container without the mask flag gives up its role as a mask; this is
    // planned before Redo, which makes both changes.
    for (Art* moved : moving)
        if (!(container->flags & kArtMask))
            Unmask(*moved);
    return moving.empty() ? kCommandRefused : Redo();
}
