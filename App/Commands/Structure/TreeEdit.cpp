#include "App/Commands/Structure/TreeEdit.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/GGroup.h"

void FollowChildren(ArtComplex& container)
{
    container.SyncFlags();
    container.DropBounds();
    container.ChildSelectionChanged(0, &container); // with any child named, it counts them all
}

void FollowChildren(GGroup& group)
{
    group.FollowChildren();
    group.ChildSelectionChanged(0, nullptr);
}

void DissolveContainers(ArtEdit& edit, ArtComplex& root, int type)
{
    for (Art* art : root.children)
        if (art->IsSelected() && art->GetType() == type)
            edit.Delete(*art);
    for (Art* container : edit.Deleted())
        for (Art* child : AsInnerContainer(container)->children)
            edit.TakeOut(*child);
}

static int CloseWindowsUnless(int failure, const PtrList<Object3D>& objects)
{
    if (!failure)
        for (Object3D* object : objects)
            workspace->CloseObjectWindows(*object);
    return failure;
}

int ApplyAndCloseWindows(SceneEdit& edit)
{
    return CloseWindowsUnless(edit.Apply(), edit.Deleted());
}

int RevertAndCloseWindows(SceneEdit& edit)
{
    return CloseWindowsUnless(edit.Revert(), edit.Added());
}
