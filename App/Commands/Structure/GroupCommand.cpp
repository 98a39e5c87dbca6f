/*
 * Moves the wholly selected objects of the root into a new named group and adds that group to the
 * root, for scenes and artworks alike.
 */
#include "App/Commands/Structure/GroupCommand.h"

#include "App/Art/ObjectNames.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Structure/WholeObjects.h"

template<class Group, class Edit, class Root>
static int GroupSelected(Edit& edit, Root& root, const std::string& name)
{
    if (!KeepSelectedIf(root, IsTakenWhole))
        return kCommandRefused;
    std::unique_ptr<Group> group(new Group);
    if (!group || name.empty() || GiveName(*group, name.c_str()))
        return 1;
    for (auto* child : root.children)
        if (child->IsSelected())
            edit.TakeOut(*child);
    // Planning leaves the root's list as it is, so this second pass finds the same children in the
    // same order. With separate passes they leave in one run and enter in another.
    for (auto* child : root.children)
        if (child->IsSelected())
            edit.PutIn(*group, *child);
    edit.Add(root, group.release());
    return edit.Apply();
}

int GroupCommand::Do()
{
    if (Scene3D* const scene = target.scene)
        return GroupSelected<GGroup>(sceneEdit, *scene, scene->AssignUniqueName(nullptr, kNameOfGroup));
    return GroupSelected<ArtGroup>(artEdit, *target.artwork, target.artwork->MakeUniqueName(nullptr, kNameOfGroup));
}
