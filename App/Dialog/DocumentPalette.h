#pragma once

#include "App/Dialog/FloatingPalette.h"

class DocumentWindow;

// A palette that is of use to documents only. It stays out of sight while the window of an object is the current one.
class DocumentPalette : public FloatingPalette {
public:
    void DocumentChanged() override; // steps aside, or comes back

protected:
    using FloatingPalette::FloatingPalette;

    void Open() override;
    virtual void Retarget() = 0; // takes what it shows from the current window

    DocumentWindow* Target() const; // the current window, if that is a document
    bool IsOpen() const { return IsVisible() || hiddenNoDocument; }

private:
    bool hiddenNoDocument = false;
};
