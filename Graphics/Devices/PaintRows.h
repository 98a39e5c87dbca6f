#pragma once

#include "Graphics/Devices/PVXRasterDevice.h"

// What a device paints with, once it is settled how.
struct PVXPaintPlan {
    PVXServer* colorServer; // null: the solid colour that the device was set up for
    PVXServer* alphaServer;
    const PVXClipAlphaNode* softClips;
    void* calibration; // of the colour server's samples
    const PVXMatrix* current;
    uint8_t alpha;
    bool blends;

    bool UsesRows() const { return softClips || alphaServer || colorServer; }
};

// Paints the part of the area inside the bounds row by row, from what the servers hand out. The device has been set up
// for the paint. False when something failed.
bool PaintRows(PVXRasterDevice* device, const PVXPaintPlan& plan, const PVXRunArray& area, const PVXRect16& bounds);
