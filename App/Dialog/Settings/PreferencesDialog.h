#pragma once

#include "App/Dialog/ModalDialog.h"
#include "App/Framework/Application/Preferences.h"

// Edits the program's preferences themselves. OK tells the windows and writes the file; anything else puts back what
// there was.
class PreferencesDialog : public ModalDialog {
public:
    static void Run();

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    explicit PreferencesDialog(bool& isConfirmed);

    void LoadItems();
    bool StoreNumericItems();
    void ChangeUnits(int32_t unit);
    bool CheckField(int item);
    bool CheckArrowStep();

    bool& isConfirmed;
};
