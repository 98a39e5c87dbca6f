#pragma once

#include "App/Dialog/ModalDialog.h"
#include "App/IO/Export/PsOutput.h"

// Asks for the level of an artwork file, and for the preview of one that can have any.
class ExportOptionsDialog : public ModalDialog {
public:
    static bool Run(WriteMode& mode, PreviewKind& preview); // false unless the user has confirmed

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;

private:
    ExportOptionsDialog(WriteMode& mode, PreviewKind& preview, bool& isConfirmed);

    void ShowVersionButtons();
    void ShowPreviewButtons();

    WriteMode& mode;
    PreviewKind& preview;
    bool& isConfirmed;
};
