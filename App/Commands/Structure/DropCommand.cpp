#include "App/Commands/Structure/DropCommand.h"

#include "App/Commands/CommandWindow.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/PasteObjectsCommand.h"
#include "App/Commands/Workspace.h"

#include <algorithm>

namespace {

using Step = int (Command::*)();

// As a processor would: the flag tells a command what it owns. One that could not be taken back after a failure is
// where it should be already.
int Take(Command& command, Step step)
{
    const bool undoes = step == &Command::Undo;
    if (command.TestFlags(kCmdDone) != undoes)
        return 0;
    const int failure = (command.*step)();
    if (!failure && undoes)
        command.ClearFlags(kCmdDone);
    else if (!failure)
        command.SetFlags(kCmdDone);
    return failure;
}

// Both or neither.
int TakeBoth(Command& first, Command& second, Step step, Step back)
{
    if (const int failure = Take(first, step))
        return failure;
    const int failure = Take(second, step);
    if (failure)
        Take(first, back);
    return failure;
}

// Of a group that is partly selected the rest stays, if there is any: a solid goes whole when one of its faces is
// selected.
bool WouldBeCut(const BaseObject& object)
{
    const auto wouldLoseAll = [](const auto& group) {
        return std::ranges::all_of(group.children, [](const BaseObject* child) { return WouldBeCut(*child); });
    };
    const int type = object.GetType();
    if (type == kTypeArtwork || type == kTypeScene3D || !object.IsSelected())
        return false;
    if (type == kTypeGGroup)
        return wouldLoseAll(static_cast<const GGroup&>(object));
    if (type == kTypeArtGroup || type == kTypeArtCompound)
        return wouldLoseAll(static_cast<const ArtComplex&>(object));
    return true;
}

} // namespace

int DropCommand::Do()
{
    if (target && WouldBeCut(*target))
        return kCommandRefused;
    return MakeCommands() ? 1 : TakeBoth(*cut, *paste, &Command::Do, &Command::Undo);
}

int DropCommand::Undo()
{
    return TakeBoth(*paste, *cut, &Command::Undo, &Command::Redo);
}

int DropCommand::Redo()
{
    return TakeBoth(*cut, *paste, &Command::Redo, &Command::Undo);
}

int DropCommand::MakeCommands()
{
    if (Scene3D* const scene = window.GetEditedScene()) {
        Scene3D* const copies = new Scene3D;
        if (!copies)
            return 1;
        if (scene->CopySelectedInto(*copies, true) == 0)
            paste.reset(new PasteObjectsCommand(nullptr, *scene, *copies, {static_cast<Object3D*>(target), placement}));
        copies->Release();
        cut.reset(new CutCommand(*scene));
    } else if (Artwork* const artwork = window.GetEditedArtwork()) {
        ArtList copies;
        if (artwork->CopySelectedInto(copies, true) == 0)
            paste.reset(workspace->NewImportCommand(window, static_cast<Art*>(target), placement, copies));
        cut.reset(new CutCommand(*artwork));
    }
    return !cut || !paste;
}
