#pragma once

#include "App/Dialog/FloatingPalette.h"

// A palette that is of use to some windows only. While the current window is none of them, it steps aside.
class SelectivePalette : public FloatingPalette {
public:
    bool WasOpen() const override { return IsVisible() || isAside; }
    bool IsLeaving() const override { return owner->currentWindow && !IsOfUse(); }
    void DocumentChanged() override; // steps aside, or comes back

protected:
    using FloatingPalette::FloatingPalette;

    virtual bool IsOfUse() const = 0; // to the current window
    void Open() override;             // at once, or with the next window that it is of use to
    void Appear();

private:
    bool isAside = false;
};
