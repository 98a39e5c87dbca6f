#include "App/Commands/Structure/TreeEditCommand.h"

#include "App/Commands/Workspace.h"

int TreeEditCommand::Undo()
{
    if (!target.scene)
        return artEdit.Revert();
    const int failure = sceneEdit.Revert();
    if (!failure)
        FollowWithWindows(sceneEdit.Added(), sceneEdit.Deleted(), true);
    return failure;
}

int TreeEditCommand::Redo()
{
    if (target.scene ? sceneEdit.IsEmpty() : artEdit.IsEmpty())
        return kCommandRefused;
    if (!target.scene)
        return artEdit.Apply();
    const int failure = sceneEdit.Apply();
    if (!failure)
        FollowWithWindows(sceneEdit.Deleted(), sceneEdit.Added(), false);
    return failure;
}

void TreeEditCommand::FollowWithWindows(const PtrList<Object3D>& gone, const PtrList<Object3D>& back, bool isUndone)
{
    for (Object3D* object : back)
        workspace->ReturnToObjectWindows(*object);
    HandOverWindows(isUndone);
    for (Object3D* object : gone)
        workspace->CloseObjectWindows(*object);
}
