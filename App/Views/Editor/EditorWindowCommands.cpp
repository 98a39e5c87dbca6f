/*
 * Builds the commands that menus and keys ask for, without doing them: each goes to the caller,
 * who does it. They take the command target as it is at the moment of the call, so one made before
 * the selection changes may act on the old one. Clear, deselect and duplicate answer null without
 * a selection; the others don't look.
 */
#include "App/Views/Editor/EditorWindow.h"

#include "App/Commands/DeselectAllCommand.h"
#include "App/Commands/SelectAllCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"

constexpr Vector3 kDuplicateOffset = {50, -50, 0};

Command* EditorWindow::NewClearCommand()
{
    return HasSelection() ? NewCommand<ClearCommand>(GetCommandTarget()) : nullptr;
}

Command* EditorWindow::NewSelectAllCommand()
{
    return NewCommand<SelectAllCommand>(GetCommandTarget());
}

Command* EditorWindow::NewDeselectCommand()
{
    // Starts at the root of the target, so the deselecting isn't confined to the part that
    // commands act on.
    return HasSelection() ? NewCommand<DeselectAllCommand>(GetCommandTarget().Root()) : nullptr;
}

Command* EditorWindow::NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate)
{
    std::unique_ptr<TransformCommand> command(
        NewCommand<TransformCommand>(GetCommandTarget(), matrix, copies, isDuplicate));
    // The pointer owns the command until PostDuplicate has succeeded. If that fails, the command
    // is deleted here and the caller gets null, as it does without memory.
    return command && command->PostDuplicate() ? command.release() : nullptr;
}

Command* EditorWindow::NewDuplicateCommand()
{
    // Duplicating is a transform that copies, moved by the fixed offset. It goes through the
    // virtual method, so a window that overrides NewTransformCommand changes duplicating too.
    return HasSelection() ? NewTransformCommand(Translation(kDuplicateOffset), true, true) : nullptr;
}

Command* EditorWindow::NewGroupCommand()
{
    return NewCommand<GroupCommand>(GetCommandTarget());
}

Command* EditorWindow::NewUngroupCommand()
{
    return NewCommand<UngroupCommand>(GetCommandTarget());
}

Command* EditorWindow::NewLockCommand()
{
    return NewCommand<LockCommand>(GetCommandTarget(), LockCommand::kSelection);
}

Command* EditorWindow::NewLockOthersCommand()
{
    // The same command class as for locking the selection; the mode alone turns it to the rest.
    return NewCommand<LockCommand>(GetCommandTarget(), LockCommand::kOthers);
}

Command* EditorWindow::NewUnlockCommand()
{
    return NewCommand<UnlockCommand>(GetCommandTarget(), UnlockCommand::kSelection);
}

Command* EditorWindow::NewUnlockAllCommand()
{
    return NewCommand<UnlockCommand>(GetCommandTarget(), UnlockCommand::kAll);
}

Command* EditorWindow::NewAlignCommand()
{
    return NewCommand<AlignCommand>(GetCommandTarget());
}

Command* EditorWindow::NewAlignAlongAxis1Command()
{
    return NewCommand<AlignAlongAxisCommand1>(GetCommandTarget());
}

Command* EditorWindow::NewAlignAlongAxis2Command()
{
    return NewCommand<AlignAlongAxisCommand2>(GetCommandTarget());
}

Command* EditorWindow::NewAlignAlongAxis3Command()
{
    return NewCommand<AlignAlongAxisCommand3>(GetCommandTarget());
}
