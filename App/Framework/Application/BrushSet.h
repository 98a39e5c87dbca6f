#pragma once

#include "App/System/Allocation.h"
#include "Platform/Gdi/GdiObjects.h"

// The brushes of the 3D look, in the system's colours as they were when it was created.
class BrushSet : public Allocated {
public:
    BrushSet() = default;
    BrushSet(const BrushSet&) = delete;
    BrushSet& operator=(const BrushSet&) = delete;
    ~BrushSet();

    bool Create(bool newShell); // true when all exist

    BrushHandle highlight = nullptr;
    BrushHandle light = nullptr;
    BrushHandle face = nullptr; // the background of dialogs
    BrushHandle shadow = nullptr;
    BrushHandle darkShadow = nullptr;
    BrushHandle scrollBar = nullptr;
};
