/*
 * Hands artwork to a solid: it updates an object, makes a new one or deletes one. An update leaves
 * the tree alone and rests on ExchangeArt, which swaps the object's art and flags with the
 * command's, so the same call does and undoes it. The other two go through sceneEdit and the base
 * class.
 */
#include "App/Commands/Solids/CommitArtGObjectCommand.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

// updates tests the parameter art, so it must stay declared before the member art, whose
// initializer empties that parameter.
CommitArtGObjectCommand::CommitArtGObjectCommand(Scene3D& scene, ArtGObject* object, std::unique_ptr<ArtList> art,
                                                 const Vector3& position, std::string name)
    : TreeEditCommand(kUndoEditArtwork, FlagsToBuild(object), scene),
      object(object),
      updates(object && art),
      position(position),
      name(std::move(name)),
      art(std::move(art))
{
}

int CommitArtGObjectCommand::Do()
{
    if (object && !updates) {
        if (SceneEdit::IndexOf(*object) < 0)
            return 1;
        sceneEdit.Delete(*object);
        return Redo();
    }
    // Runs before the object is touched, so a failure here leaves the scene as it was.
    if (Prepare())
        return 1;
    if (updates) {
        Install();
        return 0;
    }

    std::unique_ptr<ArtGObject> made(new ArtGObject);
    if (!made || GiveName(*made, name.c_str()))
        return 1;
    object = made.get();
    Install();
    // The bounds depend on the art, so this follows Install. A centre at (1,2,0) and a position of
    // (5,2,0) move the object by (4,0,0).
    object->center = object->Bounds().GetCenter();
    object->Translate(position - object->center, false);
    sceneEdit.Add(*target.scene, made.release());
    return Redo();
}

int CommitArtGObjectCommand::Undo()
{
    if (!updates)
        return TreeEditCommand::Undo();
    ExchangeArt();
    workspace->AppliedArtUndone(*object);
    return 0;
}

int CommitArtGObjectCommand::Redo()
{
    if (updates)
        ExchangeArt();
    else if (const int failure = TreeEditCommand::Redo())
        return failure;
    workspace->AppliedArtRedone(*object);
    return 0;
}

void CommitArtGObjectCommand::HandOverWindows(bool isUndone)
{
    // Added is empty when the command deleted an object, and there is then nothing to report.
    if (isUndone && !sceneEdit.Added().IsEmpty())
        workspace->AppliedArtUndone(*object);
}

// The art as it was drawn is kept beside the prepared art where they differ.
int CommitArtGObjectCommand::Prepare()
{
    if (!art || art->IsEmpty())
        return 0;
    if (ShowAllHidden(*art))
        hiddenOrLocked |= kObjectHidden;
    if (art->FirstAnswer([](const Art& item) { return item.flags & kArtLocked; }))
        hiddenOrLocked |= kObjectLocked;

    PreparedArt prepared;
    // The trap turns a failure inside PrepareArt into a return value.
    if (FailureTrap::Run([&] { prepared = PrepareArt(*art, *target.scene->attributeTable); }))
        return 1;
    if (prepared.hadStrokes)
        userInterface->ErrorAlert(kErrorStrokesOutlined);
    if (prepared.hadPatterns)
        userInterface->ErrorAlert(kErrorArtExpanded);
    replacementArt = prepared.Replace(art);
    return 0;
}

void CommitArtGObjectCommand::Install()
{
    ExchangeArt();
    object->SyncHiding(); // what is locked in the drawing locks the object, but not the rest of the drawing
    object->Select(1, 0);
    object->ChildSelectionChanged(0, nullptr);
}

void CommitArtGObjectCommand::ExchangeArt()
{
    // Release and reset pass ownership both ways: the object gets the command's art, and the
    // command keeps the former.
    art.reset(object->SetArt(art.release()));
    replacementArt.reset(object->SetReplacementArt(replacementArt.release()));
    const uint32_t former = object->flags & kObjectHiddenOrLocked;
    // Swaps just the hidden and locked bits. With 01 in the object and 10 waiting, the mask is 11:
    // the object ends with 10, and 01 waits for the next exchange.
    object->flags ^= former ^ std::exchange(hiddenOrLocked, former);
    object->UpdateParentFlags(kObjectHidden);
    object->UpdateParentFlags(kObjectLocked);
    object->Changed(kBoundsChanged);
}
