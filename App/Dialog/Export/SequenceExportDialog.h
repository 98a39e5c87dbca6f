#pragma once

#include "App/Dialog/Export/SequenceExport.h"
#include "App/Dialog/ModalDialog.h"

#include <vector>

// Asks how a sequence is to be written. Numbers and name are remembered while the program runs, and the numbering goes
// on behind the frames that were written last.
class SequenceExportDialog : public ModalDialog {
public:
    static void Open(DocumentWindow& document); // and exports

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    SequenceExportDialog(bool isVectorView, bool& isConfirmed);

    void LoadItems();
    bool StoreItems();
    void ChooseFormat();
    bool Refuse(int error, int field);

    const bool isVectorView;
    bool& isConfirmed;
    std::vector<const FileFormat*> formats; // as the list has them
    std::string restoreName;                // for a name that is emptied
};
