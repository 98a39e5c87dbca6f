/*
 * Moves the selected part of a scene or an artwork into lists of the command, and back again on
 * Undo. Do fills the records in places and rests, which Undo and Redo read to find where things
 * belong, so it has to run first. isRestored tells which side holds the removed things at the
 * moment.
 */
#include "App/Commands/Structure/ClearCommand.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

// At most so many pieces stay of the paths that are partly selected.
static int32_t MostPieces(Artwork& artwork)
{
    int32_t count = 0;
    const auto add = [&count](Art& path) {
        // A partly selected path with 3 segments counts as 4 pieces; the other paths need no room.
        if (path.IsSelected() && !path.IsFullySelected())
            count += static_cast<ArtPath&>(path).path.segments.Count() + 1;
        return 0;
    };
    artwork.ForEachOfType(add, kTypeArtPath);
    return count;
}

ClearCommand::~ClearCommand()
{
    if (!isRestored)
        return;
    // After an undo the lists still name what the document holds again, so they must let go of it
    // before they are destroyed.
    if (target.scene)
        removedObjects.ForgetRestored(places);
    else
        removedArt.children.ForgetRestored(places, &rests);
}

int ClearCommand::Do()
{
    if (target.artwork && pathPieces.Reserve(MostPieces(*target.artwork))) // so that it can be undone at once
        return 1;
    if (target.scene ? target.scene->SplitChildrenCommand(nullptr, removedObjects, places, rests)
                     : target.artwork->SplitSelectedInto(nullptr, removedArt, places, rests))
        return 1;
    if (removedObjects.children.IsEmpty() && removedArt.children.IsEmpty())
        return kCommandRefused;
    CloseWindows();
    return 0;
}

int ClearCommand::Undo()
{
    if (target.scene ? target.scene->RestoreChildren(removedObjects, places, rests)
                     : target.artwork->RestoreChildren(removedArt, pathPieces, places, &rests))
        return 1;
    isRestored = true;
    for (Object3D* object : removedObjects.children)
        workspace->ReturnToObjectWindows(*object);
    return 0;
}

int ClearCommand::Redo()
{
    if (target.scene ? target.scene->UndoRestoreChildren(removedObjects, places)
                     : target.artwork->UndoRestoreChildren(removedArt.children, pathPieces, places, &rests))
        return 1;
    isRestored = false;
    CloseWindows();
    return 0;
}

void ClearCommand::CloseWindows()
{
    for (Object3D* object : removedObjects.children)
        workspace->CloseObjectWindows(*object);
}
