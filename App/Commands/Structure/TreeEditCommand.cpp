/*
 * Applies and reverts the planned edit of a scene or an artwork, whichever the target holds. With
 * a scene, the windows of objects follow; with an artwork, the planned flag changes go along with
 * the edit.
 */
#include "App/Commands/Structure/TreeEditCommand.h"

#include "App/Commands/Workspace.h"

int TreeEditCommand::Undo()
{
    if (!target.scene)
        return role.FlipUnless(artEdit.Revert());
    const int failure = sceneEdit.Revert();
    // Undo swaps the lists: what was added has gone, and what was deleted is back.
    if (!failure)
        FollowWithWindows(sceneEdit.Added(), sceneEdit.Deleted(), true);
    return failure;
}

int TreeEditCommand::Redo()
{
    if (target.scene ? sceneEdit.IsEmpty() : artEdit.IsEmpty())
        return kCommandRefused;
    if (!target.scene)
        return role.IsComplete() ? role.FlipUnless(artEdit.Apply()) : 1;
    const int failure = sceneEdit.Apply();
    if (!failure)
        FollowWithWindows(sceneEdit.Deleted(), sceneEdit.Added(), false);
    return failure;
}

void TreeEditCommand::Unmask(Art& art)
{
    const auto plan = [this](Art& part) {
        role.Plan(part, false);
        return 0;
    };
    if (IsMaskOutline(art))
        art.ForEachOfType(plan, 0);
}

void TreeEditCommand::FollowWithWindows(const PtrList<Object3D>& gone, const PtrList<Object3D>& back, bool isUndone)
{
    for (Object3D* object : back)
        workspace->ReturnToObjectWindows(*object);
    // Windows are closed last, so that HandOverWindows comes while those of the departed objects
    // are still open.
    HandOverWindows(isUndone);
    for (Object3D* object : gone)
        workspace->CloseObjectWindows(*object);
}
