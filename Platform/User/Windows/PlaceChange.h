#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Put around every change of where a window lies, of what lies above it and of whether it shows. Contexts follow, what
// is new is painted, and so is what lay below.
class PlaceChange {
public:
    explicit PlaceChange(WindowRecord& window);
    void Finish();

private:
    void FinishTopLevel();
    void FinishChild();

    WindowRecord& window;
    PixelRegion before; // surface pixels; for top-level windows those of the screen
    PixelRect frame;
};
