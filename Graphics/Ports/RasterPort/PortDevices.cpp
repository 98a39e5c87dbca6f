/*
 * Keeps the list of devices that a port draws to and holds them from the outermost Begin to the
 * matching End. Begin acquires the screen and shifts its bounds into the port's coordinates, Walk
 * then compares areas with those bounds, and End undoes both in reverse order. What Begin took is
 * remembered in holdsScreen and holdsAttached, so that End gives back the same even if the state
 * has changed. The group depth decides which attached devices are told and painted on.
 */
#include "Graphics/Ports/RasterPort/PortDevices.h"

#include "Graphics/Devices/ContextDevice.h"
#include "Graphics/Devices/GlobalScreenDevices.h"

#include <algorithm>
#include <utility>

PortDevices::PortDevices(const PVXPort& port, PVXRasterDevice* device, ContextDevice* context)
    : usesScreen(!device),
      context(context),
      port(port)
{
    if (device)
        list[count++] = {device, 0};
}

PortDevices::~PortDevices()
{
    FreeList();
    PVXDelete(port.Memory(), context);
}

// ---- Which ones there are

bool PortDevices::Attach(PVXRasterDevice* device)
{
    if (count == capacity) {
        // The list grows from 4 to 8, then 12. Without memory it stays as it was.
        void* const block = PVXNewPtr(port.Memory(), size_t(capacity + kInline) * sizeof(Attached));
        if (!block)
            return false;
        auto* const larger = static_cast<Attached*>(block);
        std::copy_n(list, count, larger);
        // Must come before the new list is set, since it frees what the list points to.
        FreeList();
        list = larger;
        capacity += kInline;
    }
    list[count++] = {device, groupDepth};
    return true;
}

bool PortDevices::Detach(PVXRasterDevice* device)
{
    Attached* const end = list + count;
    Attached* const found =
        std::find_if(list, end, [device](const Attached& attached) { return attached.device == device; });
    if (found == end)
        return false;
    // The others keep their order. Of a device attached twice, only the first entry goes.
    std::copy(found + 1, end, found);
    --count;
    return true;
}

void PortDevices::FreeList()
{
    if (list != inlineList)
        PVXDeletePtr(port.Memory(), list);
}

PVXRasterDevice* PortDevices::OnlyOne() const
{
    if (count == 0)
        return ScreenCount() > 0 ? OnScreen(0) : nullptr;
    return count == 1 && !usesScreen ? list[0].device : nullptr;
}

bool PortDevices::OpenGroup(PVXRasterDevice* groupDevice)
{
    // Raised first, because Attach marks the device with the current depth.
    ++groupDepth;
    if (Attach(groupDevice))
        return true;
    --groupDepth;
    return false;
}

bool PortDevices::CloseGroup(PVXRasterDevice* groupDevice)
{
    Detach(groupDevice);
    --groupDepth;
    if (drawings == 0 || holdsAttached || groupDepth > 0)
        return false;
    // The drawing began inside the group and did not take the outer devices. With 3 drawings open,
    // the count is set to 1 so that End and Begin act as for an outermost one, and then put back
    // to 3.
    const int32_t open = std::exchange(drawings, 1);
    End();
    Begin();
    drawings = open;
    return true;
}

int32_t PortDevices::ScreenCount() const
{
    if (context)
        return context->Device() ? 1 : 0;
    return gScreenDevices ? gScreenDevices->Count() : 0;
}

PVXRasterDevice* PortDevices::OnScreen(int32_t index) const
{
    // The index must be below ScreenCount(), which is 0 when there are no screen devices.
    return context ? context->Device() : gScreenDevices->Device(index);
}

bool PortDevices::Walk::Reaches(const PVXRasterDevice* device) const
{
    PVXRect16 part;
    return IntersectRects(area, device->image->bounds, part);
}

PVXRasterDevice* PortDevices::Walk::Next()
{
    // The screen comes first, and nextAttached stays 0 meanwhile; IsOnScreen relies on that.
    while (devices.DrawToScreen() && nextOnScreen < devices.ScreenCount()) {
        PVXRasterDevice* const device = devices.OnScreen(nextOnScreen++);
        if (Reaches(device))
            return device;
    }
    while (nextAttached < devices.count) {
        const Attached& attached = devices.list[nextAttached++];
        if (attached.groupDepth == devices.groupDepth && Reaches(attached.device))
            return attached.device;
    }
    return nullptr;
}

// ---- Where the screen is

void PortDevices::SetOffset(const PVXPoint16& newOffset)
{
    // The bounds were shifted by the old offset and must be put back with it. Going from 10 to 25,
    // a left edge of 0 stands at -10, returns to 0 and then becomes -25.
    const bool areMoved = drawings > 0 && holdsScreen;
    if (areMoved)
        MoveScreen(1);
    offset = newOffset;
    if (areMoved)
        MoveScreen(-1);
}

PVXRect16 PortDevices::OnScreen(const PVXRect16& area) const
{
    // The sum of two 16-bit values may not fit: 32000 + 1000 becomes 32767 instead of wrapping.
    const auto within = [](int32_t value) { return int16_t(std::clamp<int32_t>(value, INT16_MIN, INT16_MAX)); };
    return {within(area.x0 + offset.x), within(area.y0 + offset.y), within(area.x1 + offset.x),
            within(area.y1 + offset.y)};
}

// For the time of a drawing the screen lies where the port's own coordinates have it.
void PortDevices::MoveScreen(int32_t sign)
{
    for (int32_t i = 0; i < ScreenCount(); ++i) {
        // Changes the device's own bounds, so each -1 needs a +1 with the same offset. An offset
        // of 100 turns 0 to 1024 into -100 to 924.
        PVXRect16& bounds = OnScreen(i)->image->bounds;
        bounds = {int16_t(bounds.x0 + sign * offset.x), int16_t(bounds.y0 + sign * offset.y),
                  int16_t(bounds.x1 + sign * offset.x), int16_t(bounds.y1 + sign * offset.y)};
    }
}

// ---- A drawing

void PortDevices::TellScreen(PVXDeviceResource code)
{
    for (int32_t i = 0; resourceProc && i < ScreenCount(); ++i)
        resourceProc(code, OnScreen(i), port.callbackData);
}

void PortDevices::TellAttached(PVXDeviceResource code)
{
    for (int32_t i = 0; resourceProc && i < count; ++i)
        if (list[i].groupDepth == groupDepth)
            resourceProc(code, list[i].device, port.callbackData);
}

bool PortDevices::Begin()
{
    if (drawings++ > 0)
        return false;
    holdsScreen = DrawToScreen();
    holdsAttached = groupDepth == 0;
    if (holdsScreen) {
        // The context or the list is brought up to date before its devices are told. The client
        // hears of them while their bounds are still unshifted, as it does again in End.
        if (context)
            context->Open();
        else if (gScreenDevices)
            gScreenDevices->Revalidate();
        if (verifyVisible)
            verifyVisible(port.callbackData);
        TellScreen(kPVXAcquire);
        MoveScreen(-1);
    }
    if (holdsAttached)
        TellAttached(kPVXAcquire);
    return true;
}

bool PortDevices::End()
{
    if (--drawings > 0)
        return false;
    if (holdsScreen) {
        MoveScreen(1);
        TellScreen(kPVXRelease);
        if (context)
            context->Close();
    }
    if (holdsAttached)
        TellAttached(kPVXRelease);
    return true;
}

void PortDevices::Notify()
{
    if (DrawToScreen())
        TellScreen(kPVXNotify);
    TellAttached(kPVXNotify);
}

bool PortDevices::Revalidate()
{
    if (usesScreen) {
        const bool areMoved = drawings > 0 && holdsScreen;
        // The screen devices are revalidated with their real bounds, then shifted again for the
        // open drawing.
        if (areMoved)
            MoveScreen(1);
        if (gScreenDevices && !context)
            gScreenDevices->Revalidate();
        if (areMoved)
            MoveScreen(-1);
        TellScreen(kPVXRevalidate);
    }
    TellAttached(kPVXRevalidate);
    return !usesScreen || !verifyVisible || verifyVisible(port.callbackData);
}

void PortDevices::AddPainted(const PVXRect16& area)
{
    // A context takes painted areas in its own coordinates; without one nothing is noted.
    if (context)
        context->AddPainted(OnScreen(area));
}
