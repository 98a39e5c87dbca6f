/*
 * Keeps one zeroed 1024 by 768 image of 32-bit RGB and one raster device that paints into it, and
 * lets go of both at the end.
 */
#include "Graphics/Devices/GlobalScreenDevices.h"

#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"

namespace {

constexpr int16_t kWidth = 1024;
constexpr int16_t kHeight = 768;
constexpr uint32_t kRowBytes = kWidth * 4;

} // namespace

GlobalScreenDevices::GlobalScreenDevices()
{
    image.bounds = {0, 0, kWidth, kHeight};
    image.rowBytes = kRowBytes;
    image.colorSpace = kPVXRGB;
    image.bitsPerPixel = 32;
    image.base = static_cast<uint8_t*>(LibAllocCleared(size_t(kRowBytes) * kHeight));
    if (!image.base)
        return;
    valid = PVXInstallRasterDev(&devices[0], "ZENTU_WinDCDevice", &kLibraryMemory, &image, nullptr);
}

GlobalScreenDevices::~GlobalScreenDevices()
{
    // The device points at the image, so it goes before the pixels are freed.
    if (valid)
        PVXCleanupRasterDev(&devices[0]);
    LibFree(image.base);
}

bool GlobalScreenDevices::Revalidate()
{
    return true; // an image of the library's own keeps its format
}
