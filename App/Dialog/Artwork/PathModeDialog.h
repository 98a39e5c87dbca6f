#pragma once

#include "App/Commands/Paths/ApplyPathModeCommand.h"
#include "App/Dialog/ModalDialog.h"

class ViewWindow;

// Asks how the selected points are to be averaged. The choice lasts for the run, also after Cancel.
class PathModeDialog final : public ModalDialog {
public:
    // For the artwork of an object's window. The command is the caller's; null after Cancel or a failure.
    static Command* RunAndCreateCommand(ViewWindow& window);

    PathModeDialog(Application* owner, bool& isConfirmed);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;

private:
    void SetChoice(ApplyPathModeCommand::Choice choice);

    bool& isConfirmed; // outlives the dialog
};
