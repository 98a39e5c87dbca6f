#include "App/Commands/Structure/TreeEdit.h"

#include "App/Art/Groups/ArtComplex.h"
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

void LockOrHideEmpty(ArtComplex& container, uint32_t flags)
{
    for (const uint32_t bit : {kArtLocked, kArtHidden}) {
        if ((container.flags ^ flags) & bit) {
            container.flags ^= bit;
            container.SyncParentFlags(bit);
        }
    }
}

void LockOrHideEmpty(GGroup& group, uint32_t flags)
{
    for (const uint32_t bit : {kObjectLocked, kObjectHidden}) {
        if ((group.flags ^ flags) & bit) {
            group.flags ^= bit;
            group.Object3D::UpdateParentFlags(bit);
        }
    }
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
