#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/DeselectAllCommand.h"
#include "App/Commands/SelectAllCommand.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/TransformCommands.h"

Command* DocumentWindow::NewClearCommand()
{
    return HasSelection() ? NewCommand<ClearCommand>(*scene) : nullptr;
}

Command* DocumentWindow::NewSelectAllCommand()
{
    return NewCommand<SelectAllCommand>(*scene);
}

Command* DocumentWindow::NewDeselectCommand()
{
    return HasSelection() ? NewCommand<DeselectAllCommand>(*scene) : nullptr;
}

Command* DocumentWindow::NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate)
{
    std::unique_ptr<TransformCommand> command(NewCommand<TransformCommand>(*scene, matrix, copies, isDuplicate));
    if (command && !command->PostDuplicate(*this)) {
        userInterface->NoMemoryAlert();
        return nullptr;
    }
    return command.release();
}

Command* DocumentWindow::NewDuplicateCommand()
{
    constexpr Vector3 kBesideTheOriginal = {50, -50, 0};
    Matrix4 aside;
    aside.TranslateByVector(kBesideTheOriginal);
    return HasSelection() ? NewTransformCommand(aside, true, true) : nullptr;
}

Command* DocumentWindow::NewTransformAgainCommand()
{
    return NewTransformCommand(scene->worldMatrix, scene->worldValue != 0, false);
}

Command* DocumentWindow::NewGroupCommand()
{
    return NewCommand<GroupCommand>(*scene);
}

Command* DocumentWindow::NewUngroupCommand()
{
    return NewCommand<UngroupCommand>(*scene);
}

Command* DocumentWindow::NewArrangeCommand26()
{
    return NewCommand<BringToFrontCommand>(*scene, GetCamera().GetViewAxisCode());
}

Command* DocumentWindow::NewArrangeCommand27()
{
    return NewCommand<SendToBackCommand>(*scene, GetCamera().GetViewAxisCode());
}
