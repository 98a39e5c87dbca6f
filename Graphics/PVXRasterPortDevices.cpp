/*
 * Brackets drawing on a raster port: the outermost BeginDrawing brings the screen's clip and
 * devices up to date, tells the client of the devices and shifts the screen devices into the
 * port's coordinates, and EndDrawing undoes this in reverse order. In between, PVXRasDevIter hands
 * out the screen devices first and then the attached ones of the current group depth. What may be
 * painted on the screen is effectiveClip, the visible region cut by the state's clip, and it
 * counts only while visibleOk holds. A modal update keeps one drawing open and writes the
 * effective clip into the state until it closes.
 */
#include "Graphics/ContextDevice.h"
#include "Graphics/GlobalScreenDevices.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVXRasterPort.h"

#include <algorithm>
#include <new>
#include <utility>

// What a raster port draws on: its devices, for the time of a drawing or of a modal update, and the part of the screen
// that it may paint.

namespace {

// Blocks from this size on do not stay for the next drawing.
constexpr size_t kLargeMask = 32768;
// Compared with the block's size as PVXPtrSize reports it, like kLargeMask, and not with a count
// of edges: 1 << 20 is 1,048,576.
constexpr size_t kManyEdges = 1 << 20;

// Clamps: a corner at 32000 moved by 1000 gives 32767, where a plain cast would wrap to a negative
// number.
int16_t Within16Bits(int32_t value)
{
    return int16_t(std::clamp<int32_t>(value, INT16_MIN, INT16_MAX));
}

PVXRect16 Moved(const PVXRect16& area, const PVXPoint16& offset)
{
    return {Within16Bits(area.x0 + offset.x), Within16Bits(area.y0 + offset.y), Within16Bits(area.x1 + offset.x),
            Within16Bits(area.y1 + offset.y)};
}

// Gray needs 2 bits a pixel and other models 5, so 1-bit gray and 4-bit colour fail while 8-bit
// colour passes.
bool HasShades(const PVXImageRecord& image)
{
    return image.bitsPerPixel >= ((image.colorSpace & kPVXModelMask) == kPVXGray ? 2 : 5);
}

} // namespace

// ---- One drawing

PVXRasterPort::Drawing::Drawing(PVXRasterPort& port) : port(port)
{
    port.BeginDrawing();
}

PVXRasterPort::Drawing::~Drawing()
{
    // The devices are given back before the cursor reappears, and the callback gets the same area
    // that it was hidden with.
    port.EndDrawing();
    if (hidesCursor)
        port.cursorProc(1, &cursorArea, port.callbackData);
}

void PVXRasterPort::Drawing::HideCursor(const PVXRect16& area)
{
    // The first area of a drawing stands; later calls are ignored.
    if (!port.cursorProc || hidesCursor)
        return;
    hidesCursor = true;
    cursorArea = Moved(area, port.screenOffset);
    port.cursorProc(0, &cursorArea, port.callbackData);
}

void PVXRasterPort::BeginDrawing()
{
    if (drawings++ > 0)
        return;
    // Both answers are kept, since the group depth or the use of the screen may change before
    // EndDrawing has to give back what was taken here.
    holdsScreen = DrawsToScreen();
    holdsAttached = groupDepth == 0;
    if (holdsScreen) {
        if (context && context->Open())
            TakeContextClip();
        else if (!context && gScreenDevices)
            gScreenDevices->Revalidate();
        if (verifyVisible)
            verifyVisible(callbackData);
        // Told before the move, as EndDrawing tells after moving back: for both codes the client
        // sees the bounds in screen coordinates.
        TellScreenDevices(kPVXAcquire);
        MoveScreenDevices(-1);
    }
    if (holdsAttached)
        TellAttachedDevices(kPVXAcquire);
}

void PVXRasterPort::EndDrawing()
{
    if (--drawings > 0)
        return;
    if (holdsScreen) {
        MoveScreenDevices(1);
        TellScreenDevices(kPVXRelease);
        if (context)
            context->Close();
    }
    if (holdsAttached)
        TellAttachedDevices(kPVXRelease);
    ReleaseRoom(maskRoom, kLargeMask);
    ReleaseRoom(edgeRoom, kManyEdges);
}

// A modal update that began inside a transparency group holds only the group's device; after the group it needs those
// that the group is painted on.
void PVXRasterPort::HoldOuterDevices()
{
    if (drawings == 0 || holdsAttached || groupDepth > 0)
        return;
    // A count of 1 makes EndDrawing release for real and BeginDrawing choose the devices anew.
    // With 3 open drawings the count goes 1, 0, 1 and back to 3, so that their own ends still
    // match.
    const int32_t open = std::exchange(drawings, 1);
    EndDrawing();
    BeginDrawing();
    drawings = open;
}

// An atLeast of 0 frees a block of whatever size. The pointer becomes null, so the room has to be
// made anew before its next use.
void PVXRasterPort::ReleaseRoom(void*& room, size_t atLeast)
{
    if (room && PVXPtrSize(room) >= atLeast)
        PVXDeletePtr(Memory(), std::exchange(room, nullptr));
}

// ---- Devices

int32_t PVXRasterPort::ScreenDeviceCount() const
{
    if (context)
        return context->Device() ? 1 : 0;
    return gScreenDevices ? gScreenDevices->Count() : 0;
}

// Needs an index below ScreenDeviceCount, which is 0 when there is no device; gScreenDevices is
// not checked here again.
PVXRasterDevice* PVXRasterPort::ScreenDevice(int32_t index) const
{
    return context ? context->Device() : gScreenDevices->Device(index);
}

// A sign of -1 takes the devices from screen to port coordinates and 1 takes them back: with an
// offset of 30, an edge at 100 becomes 70 and then 100 again. The devices' own bounds are changed,
// so a move has to be undone under the same offset. Clamping as in Within16Bits would lose the way
// back.
void PVXRasterPort::MoveScreenDevices(int32_t sign)
{
    for (int32_t i = 0; i < ScreenDeviceCount(); ++i) {
        PVXRect16& bounds = ScreenDevice(i)->image->bounds;
        bounds = {int16_t(bounds.x0 + sign * screenOffset.x), int16_t(bounds.y0 + sign * screenOffset.y),
                  int16_t(bounds.x1 + sign * screenOffset.x), int16_t(bounds.y1 + sign * screenOffset.y)};
    }
}

void PVXRasterPort::TellScreenDevices(PVXDeviceResource code)
{
    if (!deviceResource)
        return;
    for (int32_t i = 0; i < ScreenDeviceCount(); ++i)
        deviceResource(code, ScreenDevice(i), callbackData);
}

void PVXRasterPort::TellAttachedDevices(PVXDeviceResource code)
{
    if (!deviceResource)
        return;
    for (int32_t i = 0; i < deviceCount; ++i)
        if (devices[i].groupDepth == groupDepth)
            deviceResource(code, devices[i].device, callbackData);
}

// What text and masks need to know of the devices that a drawing reaches.
PVXRasterPort::Reached PVXRasterPort::LookAtDevices()
{
    Reached reached;
    bool haveShades = false, canBlend = true;
    PVXRasDevIter iterator(*this, kWholePlane);
    bool isGlobal;
    while (PVXRasterDevice* device = iterator.Next(isGlobal)) {
        if (!reached.first)
            reached.first = device;
        // One device with shades is enough, but a single one that cannot blend turns smoothing
        // off. Without a device haveShades stays false, and so does smoothEdges.
        haveShades = haveShades || HasShades(*device->image);
        canBlend = canBlend && (device->flags & kPVXDeviceCanBlend);
    }
    reached.smoothEdges = antiAliasPolicy == 1 && haveShades && canBlend;
    if (reached.first)
        reached.ditherOrigin = {reached.first->image->bounds.x0, reached.first->image->bounds.y0};
    return reached;
}

bool PVXRasterPort::AppendRasterDevice(PVXRasterDevice* device)
{
    // The list is fixed during a modal update; false then means the same to the caller as a lack
    // of memory.
    return modalDepth == 0 && AddDevice(device, groupDepth);
}

bool PVXRasterPort::RemoveRasterDevice(PVXRasterDevice* device)
{
    return modalDepth == 0 && TakeDeviceOut(device);
}

bool PVXRasterPort::AddDevice(PVXRasterDevice* device, int32_t depth)
{
    // The list grows by kInlineDevices at a time. The old one is freed after the copy, and when no
    // block is to be had it stays as it was.
    if (deviceCount == deviceCapacity) {
        void* const block = PVXNewPtr(Memory(), size_t(deviceCapacity + kInlineDevices) * sizeof(AttachedDevice));
        if (!block)
            return false;
        auto* const larger = static_cast<AttachedDevice*>(block);
        std::copy_n(devices, deviceCount, larger);
        FreeDeviceList();
        devices = larger;
        deviceCapacity += kInlineDevices;
    }
    devices[deviceCount++] = {device, depth};
    return true;
}

bool PVXRasterPort::TakeDeviceOut(PVXRasterDevice* device)
{
    AttachedDevice* const end = devices + deviceCount;
    AttachedDevice* const found =
        std::find_if(devices, end, [device](const AttachedDevice& attached) { return attached.device == device; });
    if (found == end)
        return false;
    // Closes the gap in order: A, B, C without B leaves A, C. Order counts, as LookAtDevices takes
    // the dither origin from the first device reached.
    std::copy(found + 1, end, found);
    --deviceCount;
    return true;
}

void PVXRasterPort::FreeDeviceList()
{
    if (devices != inlineDevices)
        PVXDeletePtr(Memory(), devices);
}

void PVXRasterPort::EnableGlobalDevices()
{
    if (modalDepth == 0)
        usesScreen = true;
}

void PVXRasterPort::DisableGlobalDevices()
{
    if (modalDepth == 0)
        usesScreen = false;
}

void PVXRasterPort::SetGlobalDeviceOffset(const PVXPoint16* offset)
{
    // Devices that are held have been moved by the old one.
    if (drawings > 0 && holdsScreen)
        MoveScreenDevices(1);
    // Has to stand between the two moves, back by the old offset and out by the new one. An edge
    // at 100, held at 70 under an offset of 30, goes over 100 to 50 when the new offset is 50.
    screenOffset = *offset;
    if (drawings > 0 && holdsScreen)
        MoveScreenDevices(-1);
}

// Both indexes outlast the call, so the next one goes on behind the device returned last. At the
// end the result is null and isGlobal false.
PVXRasterDevice* PVXRasDevIter::Next(bool& isGlobal)
{
    const auto isReached = [this](const PVXRasterDevice* device) {
        PVXRect16 part;
        return IntersectRects(rectangle, device->image->bounds, part);
    };
    isGlobal = true;
    while (port.DrawsToScreen() && nextScreen < port.ScreenDeviceCount()) {
        PVXRasterDevice* const device = port.ScreenDevice(nextScreen++);
        if (isReached(device))
            return device;
    }
    isGlobal = false;
    while (nextAttached < port.deviceCount) {
        const auto& [device, depth] = port.devices[nextAttached++];
        if (depth == port.groupDepth && isReached(device))
            return device;
    }
    return nullptr;
}

bool PVXRasterPort::NewRasDevIter(const PVXRect16* rectangle, PVXRasDevIter** iterator, const PVXRunSet** effective,
                                  const PVXRunSet** clip)
{
    // Allocated before the drawing begins, so that a failure here leaves nothing to undo. On
    // success the drawing stays open until DeleteRasDevIter, and the two run sets handed out still
    // belong to the port and its state.
    void* const block = LibAlloc(sizeof(PVXRasDevIter));
    if (!block)
        return false;
    BeginDrawing();
    // Tested after BeginDrawing, which may just have made the clip anew from the context.
    if (!State() || !visibleOk) {
        EndDrawing();
        LibFree(block);
        return false;
    }
    *iterator = new (block) PVXRasDevIter(*this, rectangle ? *rectangle : kWholePlane);
    *effective = &effectiveClip;
    *clip = &State()->clip;
    if (context)
        context->AddPainted((*iterator)->rectangle);
    return true;
}

void PVXRasterPort::DeleteRasDevIter(PVXRasDevIter* iterator)
{
    EndDrawing();
    LibFree(iterator);
}

// ---- The clip for the screen

void PVXRasterPort::SetPortVisRun(const PVXRunArray* visible)
{
    visibleRegion.Set(*visible);
    MakeEffectiveClip();
}

PVXRect16 PVXRasterPort::PaintLimit()
{
    // Becomes the box around the reached devices, gaps included: 0 to 100 and 200 to 300 give 0 to
    // 300. The bounds of screen devices fit the clip's coordinates only while a drawing holds
    // them.
    PVXRect16 shown = kNoPixels;
    PVXRasDevIter iterator(*this, ClipRectangle());
    bool isGlobal;
    while (const PVXRasterDevice* device = iterator.Next(isGlobal)) {
        const PVXRect16& bounds = device->image->bounds;
        shown = shown.IsEmpty() ? bounds
                                : PVXRect16{std::min(shown.x0, bounds.x0), std::min(shown.y0, bounds.y0),
                                            std::max(shown.x1, bounds.x1), std::max(shown.y1, bounds.y1)};
    }
    IntersectRects(shown, ClipRectangle(), shown);
    return shown;
}

// What the context lets the port paint, in the port's own coordinates.
void PVXRasterPort::TakeContextClip()
{
    // Moved the same way as the screen devices, so that clip and bounds agree.
    visibleRegion.SetMoved(context->Clip(), -screenOffset.x, -screenOffset.y);
    MakeEffectiveClip();
}

void PVXRasterPort::MakeEffectiveClip()
{
    // Starts again from the whole visible region, because Intersect can only take away and the
    // state's clip may have grown.
    effectiveClip = visibleRegion;
    visibleOk = effectiveClip.IsValid() && (!State() || effectiveClip.Intersect(State()->clip));
}

void PVXRasterPort::CopyEffectiveClip()
{
    if (!State())
        return;
    effectiveClip = State()->clip;
    visibleOk = effectiveClip.IsValid();
}

void PVXRasterPort::ClipHasShrunk()
{
    // In a modal update the state's clip is already cut to the visible region, by
    // BeginModalUpdate, so a copy will do. Otherwise the present result is just cut once more,
    // which is enough for a clip that became smaller.
    if (!KeepsVisibleRegion() || modalDepth > 0)
        CopyEffectiveClip();
    else if (usesScreen && visibleOk)
        visibleOk = State()->clipOk && effectiveClip.Intersect(State()->clip);
}

void PVXRasterPort::ClipWasRestored(bool changed)
{
    // A restored clip may be larger than the last one, so the result is rebuilt and not cut.
    if (!KeepsVisibleRegion() || modalDepth > 0)
        CopyEffectiveClip();
    else if (usesScreen && changed)
        MakeEffectiveClip();
}

void PVXRasterPort::ClipWasReset()
{
    if (!KeepsVisibleRegion())
        CopyEffectiveClip();
    else if (usesScreen)
        MakeEffectiveClip();
}

// ---- Modal updates

void PVXRasterPort::BeginModalUpdate()
{
    if (modalDepth++ > 0)
        return;
    // Stays open until CloseModalUpdate. It comes first because it may renew effectiveClip and
    // visibleOk, which are read next.
    BeginDrawing();
    // Null marks an update that saved no clip, and CloseModalUpdate then puts none back.
    modalState = visibleOk ? State() : nullptr;
    modalLevel = states.Level();
    if (!modalState)
        return;
    savedClip = State()->clip;
    savedEffectiveClip = effectiveClip;
    modalState->SetClip(effectiveClip);
}

void PVXRasterPort::ModalUpdateNotify()
{
    if (DrawsToScreen())
        TellScreenDevices(kPVXNotify);
    TellAttachedDevices(kPVXNotify);
}

bool PVXRasterPort::ModalUpdateRevalidate()
{
    if (usesScreen) {
        const bool areMoved = drawings > 0 && holdsScreen;
        // Revalidate finds the devices at their places on the screen; the move after it goes
        // through the list as it is by then.
        if (areMoved)
            MoveScreenDevices(1);
        if (gScreenDevices && !context)
            gScreenDevices->Revalidate();
        if (areMoved)
            MoveScreenDevices(-1);
        TellScreenDevices(kPVXRevalidate);
    }
    TellAttachedDevices(kPVXRevalidate);
    if (!usesScreen || !verifyVisible || verifyVisible(callbackData))
        return true;
    ModalUpdateNotify();
    return false;
}

void PVXRasterPort::EndModalUpdate()
{
    if (modalDepth > 0 && --modalDepth == 0)
        CloseModalUpdate();
}

void PVXRasterPort::CloseModalUpdate()
{
    modalDepth = 0;
    ReleaseRoom(maskRoom, 0);
    EndDrawing();
    if (!modalState)
        return;
    if (states.Level() >= modalLevel) // else it has been restored away
        modalState->SetClip(savedClip);
    // At the same level the state of the beginning is current again, and the saved result fits it.
    // Otherwise another state is current and the clip is worked out from that one. For an update
    // begun at level 2: level 2 takes the saved clip, level 3 mends the state below and
    // recomputes, level 1 just recomputes.
    if (states.Level() == modalLevel) {
        effectiveClip = savedEffectiveClip;
        visibleOk = true;
    } else {
        ClipWasReset();
    }
    savedClip.SetRectangle(kNoPixels);
    savedEffectiveClip.SetRectangle(kNoPixels);
}
