/*
 * Lends out the pixels of a device context or window as a raster device, for one drawing at a
 * time. Open borrows the context, locks its pixels and fits the device to them; Close unlocks them
 * with the rectangle that AddPainted has gathered and gives the context back. Nothing opens before
 * PVXSetPixelAccess has supplied the procs. The device itself outlives Close, so that the next
 * Open can point it at new pixels of the same depth.
 */
#include "Graphics/Devices/ContextDevice.h"

#include <algorithm>

namespace {

const PixelAccessProcs* pixelAccess = nullptr;

} // namespace

void PVXSetPixelAccess(const PixelAccessProcs* procs)
{
    // Keeps the pointer, not a copy, so the record has to stay alive.
    pixelAccess = procs;
}

ContextDevice::ContextDevice(const PVXMemRecord* memory, void* context, void* window)
    : memory(*memory),
      ownContext(context),
      window(window)
{
}

ContextDevice::~ContextDevice()
{
    Close();
    if (device.work)
        PVXCleanupRasterDev(&device);
}

void ContextDevice::SetProc(PVXWinDCProc newProc, void* newClientData)
{
    proc = newProc;
    clientData = newClientData;
}

void* ContextDevice::GetContext() const
{
    if (!window)
        return ownContext;
    if (!proc)
        return pixelAccess->getWindowContext(window);
    void* answer = nullptr;
    proc(0, clientData, &answer);
    return answer;
}

void ContextDevice::ReleaseContext(void* held) const
{
    // The port's own context is not handed back; only one that was fetched for a window is.
    if (!window)
        return;
    if (proc)
        proc(1, clientData, &held);
    else
        pixelAccess->releaseWindowContext(window, held);
}

// A device keeps its tables as long as the depth stays.
bool ContextDevice::SetUpDevice()
{
    // image.bitsPerPixel still tells the depth of the last install.
    if (device.work && pixels.depth == image.bitsPerPixel)
        return PVXResetRasterDevLite(&device, &pixels.bounds, pixels.base, pixels.rowBytes);
    if (device.work)
        PVXCleanupRasterDev(&device);
    image.bounds = pixels.bounds;
    image.base = pixels.base;
    image.rowBytes = pixels.rowBytes;
    image.colorSpace = pixels.depth == 1 ? uint16_t(kPVXGray) : uint16_t(kPVXRGB | kPVXLittleEndian);
    image.bitsPerPixel = int16_t(pixels.depth);
    return PVXInstallRasterDev(&device, "ZENTU_LowResMemDevice", &memory, &image, nullptr);
}

bool ContextDevice::Open()
{
    if (isOpen || !pixelAccess)
        return isOpen;
    context = GetContext();
    if (!context)
        return false;
    painted = kNoPixels;
    if (!pixelAccess->lock(context, &pixels)) {
        ReleaseContext(context);
        return false;
    }
    // Set before SetUpDevice, so that Close, which does nothing unless open, can undo the lock and
    // release the context.
    isOpen = true;
    if (!pixels.clip) {
        everything.SetRectangle(pixels.bounds);
        pixels.clip = &everything;
    }
    if (!SetUpDevice())
        Close();
    return isOpen;
}

void ContextDevice::Close()
{
    if (!isOpen)
        return;
    isOpen = false;
    pixelAccess->unlock(context, &painted);
    ReleaseContext(context);
}

void ContextDevice::AddPainted(const PVXRect16& area)
{
    PVXRect16 part;
    if (!IntersectRects(area, pixels.bounds, part))
        return;
    // The first part is taken as it is; a union with the empty rectangle would also stretch over
    // that one's coordinates.
    if (painted.IsEmpty())
        painted = part;
    else
        painted = {std::min(painted.x0, part.x0), std::min(painted.y0, part.y0), std::max(painted.x1, part.x1),
                   std::max(painted.y1, part.y1)};
}
