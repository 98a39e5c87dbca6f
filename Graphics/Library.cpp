/*
 * Starts and stops the parts that the drawing library shares, counting starts so that several
 * users can come and go. A start at count 0 runs the steps of a table in order, and the stop that
 * brings the count back to 0 runs them backwards.
 */
#include "Graphics/Devices/DeviceColorTables.h"
#include "Graphics/Devices/GlobalScreenDevices.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"
#include "Graphics/Raster/Strokes/Stroker.h"

#include <iterator>

GlobalScreenDevices* gScreenDevices = nullptr;

namespace {

constexpr uint32_t kLibraryVersion = 0x00020001;

uint32_t startCount = 0;

void StopScreenDevices()
{
    if (gScreenDevices)
        gScreenDevices->~GlobalScreenDevices();
    LibFree(gScreenDevices);
    gScreenDevices = nullptr;
}

bool StartScreenDevices()
{
    void* block = LibAlloc(sizeof(GlobalScreenDevices));
    if (!block)
        return false;
    gScreenDevices = new (block) GlobalScreenDevices;
    if (gScreenDevices->IsValid())
        return true;
    StopScreenDevices();
    return false;
}

// What the library is made of, in the order of its start. A step that fails leaves nothing behind.
constexpr struct {
    bool (*start)();
    void (*stop)();
} kSteps[] = {
    {PVXInitPathStroker, PVXCleanupPathStroker},
    {InitDeviceTables, FreeDeviceTables},
    {InitMaskTables, FreeMaskTables},
    {InitColorDefaults, FreeColorDefaults},
    {StartScreenDevices, StopScreenDevices},
};

void StopSteps(size_t count)
{
    while (count > 0)
        kSteps[--count].stop();
}

} // namespace

bool PVXInit()
{
    if (startCount == 0) {
        InitIdentityMatrix();
        for (size_t i = 0; i < std::size(kSteps); ++i) {
            if (!kSteps[i].start()) {
                // Step i has cleaned up after itself, so only those before it are stopped: with i
                // at 2, steps 1 and 0. The count stays 0, so a later call begins again.
                StopSteps(i);
                return false;
            }
        }
    }
    ++startCount;
    return true;
}

void PVXCleanup()
{
    // A stop without a start is ignored, so the count cannot wrap.
    if (startCount > 0 && --startCount == 0)
        StopSteps(std::size(kSteps));
}

uint32_t PVXVersion()
{
    return kLibraryVersion;
}
