/*
 * Makes, without running them, the commands that repeat the last transform or restack the
 * selection along the current view axis; worldValue decides which of two kinds of command does the
 * repeating.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/TransformCommands.h"

Command* DocumentWindow::NewTransformAgainCommand()
{
    if (scene->worldValue != 0)
        return NewTransformCommand(scene->worldMatrix, true, false);
    return NewCommand<TransformCommand>(*scene, scene->worldMatrix, false, false, scene->worldTurn);
}

Command* DocumentWindow::NewArrangeCommand26()
{
    return NewCommand<BringToFrontCommand>(*scene, GetCamera().GetViewAxisCode());
}

Command* DocumentWindow::NewArrangeCommand27()
{
    return NewCommand<SendToBackCommand>(*scene, GetCamera().GetViewAxisCode());
}
