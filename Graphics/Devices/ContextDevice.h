#pragma once

#include "Graphics/PVX.h"
#include "Graphics/Raster/PixelAccess.h"

// The raster device of a port that paints into a device context, or into a window through its context. The pixels are
// held for one drawing at a time, and may lie elsewhere in the next.
class ContextDevice {
public:
    // Of the two, the one that is null is not there.
    ContextDevice(const PVXMemRecord* memory, void* context, void* window);
    ContextDevice(const ContextDevice&) = delete;
    ~ContextDevice();

    // The window's context comes from this proc.
    void SetProc(PVXWinDCProc newProc, void* newClientData);

    // Takes the pixels; false when there are none, or no device for them.
    bool Open();
    void Close();
    void AddPainted(const PVXRect16& area);

    PVXRasterDevice* Device() { return isOpen ? &device : nullptr; }
    // What may be painted, while it is open.
    const PVXRunArray& Clip() const { return *pixels.clip; }

private:
    void* GetContext() const;
    void ReleaseContext(void* held) const;
    bool SetUpDevice();

    PVXMemRecord memory;
    void* const ownContext;
    void* const window;
    PVXWinDCProc proc = nullptr;
    void* clientData = nullptr;

    bool isOpen = false;
    void* context = nullptr; // while open
    PixelAccess pixels;
    PVXRunArray everything; // the clip of a context without one
    PVXRect16 painted;
    PVXImageRecord image = {};
    PVXRasterDevice device = {};
};
