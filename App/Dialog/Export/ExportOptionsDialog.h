#pragma once

#include "App/Framework/Dialogs/Dialog.h"
#include "App/IO/Export/PsOutput.h"

// Asks for the level of an artwork file, and for the preview of one that can have any.
class ExportOptionsDialog : public Dialog {
public:
    static bool Run(WriteMode& mode, PreviewKind& preview); // false unless the user has confirmed

    uint16_t GetResourceId() const override;
    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool Help() override;

private:
    ExportOptionsDialog(WriteMode& mode, PreviewKind& preview, bool& isConfirmed);

    void ShowChoices();

    WriteMode& mode;
    PreviewKind& preview;
    bool& isConfirmed;
};
