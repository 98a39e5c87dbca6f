#pragma once

#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

// Puts the graphics state of the port back on every way out.
class SavedGState {
public:
    explicit SavedGState(GfxPort& port) : port(port.port) { PVXGSave(this->port); }
    ~SavedGState() { PVXGRestore(port); }
    SavedGState(const SavedGState&) = delete;
    SavedGState& operator=(const SavedGState&) = delete;

private:
    PVXPort* port;
};
