#pragma once

#include "App/Dialog/SelectivePalette.h"

class DocumentWindow;

// A palette that is of use to documents only.
class DocumentPalette : public SelectivePalette {
protected:
    using SelectivePalette::SelectivePalette;

    void Open() override; // also without a window
    bool IsOfUse() const override { return Target(); }
    virtual void Retarget() = 0; // takes what it shows from the current window

    DocumentWindow* Target() const; // the current window, if that is a document
};
