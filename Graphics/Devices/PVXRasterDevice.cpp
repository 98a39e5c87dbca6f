/*
 * Installs raster devices by the name of their kind and passes later requests on to them.
 * Installing finds the device proc for the name, fills the record and sends the proc the set-up
 * code; reset, over-print and clean-up go to the same proc as other codes. Resets and over-print
 * call it unchecked, so they need a device whose proc was found. New and Delete wrap these steps
 * in the client's allocator.
 */
#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/PVX.h"

#include <cstring>
#include <utility>

namespace {

using DeviceProc = decltype(PVXRasterDevice::deviceProc);

// Null for a name that no kind has.
DeviceProc FindDeviceProc(const char* kindName)
{
    static constexpr struct {
        const char* name;
        DeviceProc proc;
    } kKinds[] = {
        {"ZENTU_WinDCDevice", WinDCDeviceProc},       {"ZENTU_WinHiResDCDevice", WinHiResDCDeviceProc},
        {"ZENTU_WinPrinter", WinPrinterDeviceProc},   {"ZENTU_LowResMemDevice", LowResMemDeviceProc},
        {"ZENTU_HiResMemDevice", HiResMemDeviceProc},
    };
    for (const auto& kind : kKinds) {
        // strcmp may not be given null, so a null name matches no kind and falls through to the
        // null result.
        if (kindName && std::strcmp(kind.name, kindName) == 0)
            return kind.proc;
    }
    return nullptr;
}

} // namespace

bool PVXRasterDevAvail(const char* kindName)
{
    return FindDeviceProc(kindName) != nullptr;
}

bool PVXInstallRasterDev(PVXRasterDevice* device, const char* kindName, const PVXMemRecord* memory,
                         PVXImageRecord* image, void (*cleanupProc)(PVXRasterDevice* device))
{
    *device = {};
    // Set-up gets no argument but the device, so the record has to be complete before the proc is
    // called below.
    device->deviceProc = FindDeviceProc(kindName);
    device->memory = *memory;
    device->image = image;
    device->cleanupProc = cleanupProc;
    device->installed = 1;
    // For an unknown name the call is skipped and the answer is false.
    return device->deviceProc && device->deviceProc(device, kPVXDeviceSetUp, nullptr, nullptr);
}

void PVXCleanupRasterDev(PVXRasterDevice* device)
{
    // The client's proc runs while the device has not yet been taken down.
    if (device->cleanupProc)
        device->cleanupProc(device);
    if (device->deviceProc)
        device->deviceProc(device, kPVXDeviceCleanUp, device, nullptr);
}

PVXRasterDevice* PVXNewRasterDev(const PVXMemRecord* memory, PVXImageRecord* image, bool highResolution)
{
    auto* device = static_cast<PVXRasterDevice*>(memory->alloc(sizeof(PVXRasterDevice), memory->clientData));
    if (!device)
        return nullptr;
    const char* const kind = highResolution ? "ZENTU_HiResMemDevice" : "ZENTU_LowResMemDevice";
    if (PVXInstallRasterDev(device, kind, memory, image, nullptr))
        return device;
    memory->free(device, memory->clientData);
    return nullptr;
}

void PVXDeleteRasterDev(PVXRasterDevice* device)
{
    if (!device)
        return;
    // The allocator's record lies inside the memory about to be freed, so a copy supplies free and
    // its clientData.
    const PVXMemRecord memory = device->memory;
    PVXCleanupRasterDev(device);
    memory.free(device, memory.clientData);
}

bool PVXResetRasterDev(PVXRasterDevice* device, PVXImageRecord* image)
{
    return device->deviceProc(device, kPVXDeviceReset, image, nullptr);
}

bool PVXResetRasterDevLite(PVXRasterDevice* device, const PVXRect16* bounds, void* base, uint32_t rowBytes)
{
    // This record lives on the stack, so the proc must take what it needs from it before
    // returning.
    PVXDevicePixels pixels = {bounds, static_cast<uint8_t*>(base), rowBytes};
    return device->deviceProc(device, kPVXDeviceResetLite, &pixels, nullptr);
}

bool PVXEnableOverPrint(PVXRasterDevice* device, bool enable)
{
    // The argument serves as a yes or no; the device is simply a pointer that is not null.
    return device->deviceProc(device, kPVXDeviceOverPrint, enable ? device : nullptr, nullptr);
}

PVXImageRecord* PVXGetRasDevImage(PVXRasterDevice* device)
{
    return device->image;
}

PVXSpotColorProc PVXSwapRasDevCnvrtSptClrProc(PVXRasterDevice* device, PVXSpotColorProc proc)
{
    // The caller gets the previous proc back and can restore it with a second swap.
    return std::exchange(device->spotColorProc, proc);
}

PVXGetColorConversionProc PVXSwapRasDevGetClrCnvrtProc(PVXRasterDevice* device, PVXGetColorConversionProc proc)
{
    return std::exchange(device->getColorConversionProc, proc);
}

PVXBlendRowProc PVXSwapRasDevBlendRowProc(PVXRasterDevice* device, PVXBlendRowProc proc)
{
    return std::exchange(device->blendRowProc, proc);
}

PVXBlendRowAlphaProc PVXSwapRasDevBlendRowAlphaProc(PVXRasterDevice* device, PVXBlendRowAlphaProc proc)
{
    return std::exchange(device->blendRowAlphaProc, proc);
}
