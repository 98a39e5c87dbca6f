#pragma once

#include "Graphics/Devices/PVXRasterDevice.h"

// The raster devices of the screen, shared by every screen port. There is one holder from the library's start to
// its end. Without a screen to look at, the device paints into an image of the library's own.
class GlobalScreenDevices {
public:
    GlobalScreenDevices();
    ~GlobalScreenDevices();
    GlobalScreenDevices(const GlobalScreenDevices&) = delete;
    GlobalScreenDevices& operator=(const GlobalScreenDevices&) = delete;

    bool IsValid() const { return valid; }
    int32_t Count() const { return valid ? 1 : 0; }
    PVXRasterDevice* Device(int32_t index) { return &devices[index]; }
    // True: the library's own image keeps its format.
    bool Revalidate();

private:
    bool valid = false;
    PVXImageRecord image = {};
    PVXRasterDevice devices[1] = {};
};

// The library's holder; null while it is stopped.
extern GlobalScreenDevices* gScreenDevices;
