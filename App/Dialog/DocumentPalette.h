#pragma once

#include "App/Framework/Dialogs/Dialog.h"

class DocumentWindow;

// A palette that is of use to documents only. It stays out of sight while the window of an object is the current one.
class DocumentPalette : public Dialog {
public:
    void DocumentChanged() override; // steps aside, or comes back

protected:
    explicit DocumentPalette(Application* owner) : Dialog(owner, true) {}

    DocumentWindow* Target() const; // the current window, if that is a document
    bool IsOpen() const { return IsVisible() || hiddenNoDocument; }

    bool hiddenNoDocument = false;
};
