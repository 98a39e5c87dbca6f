#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Transform/ArrangeCommand.h"

Command* DocumentWindow::NewTransformAgainCommand()
{
    return NewTransformCommand(scene->worldMatrix, scene->worldValue != 0, false);
}

Command* DocumentWindow::NewArrangeCommand26()
{
    return NewCommand<BringToFrontCommand>(*scene, GetCamera().GetViewAxisCode());
}

Command* DocumentWindow::NewArrangeCommand27()
{
    return NewCommand<SendToBackCommand>(*scene, GetCamera().GetViewAxisCode());
}
