/*
 * Holds the devices from BeginDrawing to EndDrawing and keeps effectiveClip, through which the
 * screen is painted, in step with the state's clip. A Drawing makes that pair of calls for one
 * operation, while a device iterator or a modal update leaves it open across calls of the client.
 * Where a visible region is kept, the effective clip is that region cut by the state's clip;
 * elsewhere it is a copy of the state's clip. When it cannot be worked out visibleOk turns false,
 * which stops painting at MayPaint.
 */
#include "Graphics/Devices/ContextDevice.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <algorithm>
#include <new>
#include <utility>

// Drawings of a raster port, alone and in modal updates, and the clip that the screen is painted with.

namespace {

// Blocks from this size on do not stay for the next drawing.
constexpr size_t kLargeMask = 32768;
constexpr size_t kManyEdges = 1 << 20;

// Gray counts from 2 bits a pixel, other models from 5: 1-bit gray or 4-bit colour has none.
bool HasShades(const PVXImageRecord& image)
{
    return image.bitsPerPixel >= ((image.colorSpace & kPVXModelMask) == kPVXGray ? 2 : 5);
}

} // namespace

PVXRasterPort::Drawing::Drawing(PVXRasterPort& port) : port(port)
{
    port.BeginDrawing();
}

PVXRasterPort::Drawing::~Drawing()
{
    port.EndDrawing();
    if (hidesCursor)
        port.cursorProc(1, &cursorArea, port.callbackData);
}

void PVXRasterPort::Drawing::HideCursor(const PVXRect16& area)
{
    // Only the first call in a drawing hides the cursor, so its area has to cover what is painted
    // later; the destructor answers with one show of the same rectangle.
    if (!port.cursorProc || hidesCursor)
        return;
    hidesCursor = true;
    cursorArea = port.devices.OnScreen(area);
    port.cursorProc(0, &cursorArea, port.callbackData);
}

void PVXRasterPort::BeginDrawing()
{
    if (devices.Begin())
        TakeContextClip();
}

void PVXRasterPort::EndDrawing()
{
    if (!devices.End())
        return;
    ReleaseRoom(maskRoom, kLargeMask);
    ReleaseRoom(edgeRoom, kManyEdges);
}

void PVXRasterPort::ReleaseRoom(void*& room, size_t atLeast)
{
    // With atLeast 0 a block of whatever size goes; with kLargeMask one of 32768 is freed and one
    // of 32767 stays.
    if (room && PVXPtrSize(room) >= atLeast)
        PVXDeletePtr(Memory(), std::exchange(room, nullptr));
}

// ---- Devices

PVXRasterPort::Reached PVXRasterPort::LookAtDevices() const
{
    Reached reached;
    bool haveShades = false, canBlend = true;
    PortDevices::Walk walk(devices, kWholePlane);
    while (PVXRasterDevice* device = walk.Next()) {
        if (!reached.first)
            reached.first = device;
        haveShades = haveShades || HasShades(*device->image);
        canBlend = canBlend && (device->flags & kPVXDeviceCanBlend);
    }
    // One device that cannot blend turns smoothing off for the others too, and without devices
    // haveShades stays false.
    reached.smoothEdges = antiAliasPolicy == 1 && haveShades && canBlend;
    if (reached.first)
        reached.ditherOrigin = {reached.first->image->bounds.x0, reached.first->image->bounds.y0};
    return reached;
}

// The devices stay as they are during a modal update.

bool PVXRasterPort::AppendRasterDevice(PVXRasterDevice* device)
{
    return modalDepth == 0 && devices.Attach(device);
}

bool PVXRasterPort::RemoveRasterDevice(PVXRasterDevice* device)
{
    return modalDepth == 0 && devices.Detach(device);
}

void PVXRasterPort::EnableGlobalDevices()
{
    if (modalDepth == 0)
        devices.usesScreen = true;
}

void PVXRasterPort::DisableGlobalDevices()
{
    if (modalDepth == 0)
        devices.usesScreen = false;
}

bool PVXRasterPort::NewRasDevIter(const PVXRect16* rectangle, PVXRasDevIter** iterator, const PVXRunSet** effective,
                                  const PVXRunSet** clip)
{
    void* const block = LibAlloc(sizeof(PVXRasDevIter));
    if (!block)
        return false;
    // The block is allocated before this, so its failure leaves no drawing to end. On success the
    // drawing stays open until DeleteRasDevIter.
    BeginDrawing();
    if (!State() || !visibleOk) {
        EndDrawing();
        LibFree(block);
        return false;
    }
    const PVXRect16& area = rectangle ? *rectangle : kWholePlane;
    *iterator = new (block) PVXRasDevIter{*this, {devices, area}};
    *effective = &effectiveClip;
    *clip = &State()->clip;
    devices.AddPainted(area);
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

PVXRect16 PVXRasterPort::PaintLimit() const
{
    PVXRect16 shown = kNoPixels;
    PortDevices::Walk walk(devices, ClipRectangle());
    while (const PVXRasterDevice* device = walk.Next()) {
        const PVXRect16& bounds = device->image->bounds;
        // The result is a box, gaps included: devices spanning 0 to 100 and 200 to 300 give 0 to
        // 300, which a clip from 50 to 250 cuts to 50 to 250.
        shown = shown.IsEmpty() ? bounds
                                : PVXRect16{std::min(shown.x0, bounds.x0), std::min(shown.y0, bounds.y0),
                                            std::max(shown.x1, bounds.x1), std::max(shown.y1, bounds.y1)};
    }
    IntersectRects(shown, ClipRectangle(), shown);
    return shown;
}

// What a device context lets the port paint, in the port's own coordinates.
void PVXRasterPort::TakeContextClip()
{
    if (!devices.context || !devices.context->Device())
        return;
    const PVXPoint16& offset = devices.Offset();
    // With an offset of 10, 20 the context's pixel 15, 25 is the port's 5, 5.
    visibleRegion.SetMoved(devices.context->Clip(), -offset.x, -offset.y);
    MakeEffectiveClip();
}

void PVXRasterPort::MakeEffectiveClip()
{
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

// Outside a modal update a smaller clip can be cut from the present effective clip without a
// rebuild. If that one is unusable it stays so until MakeEffectiveClip starts again from the
// visible region.
void PVXRasterPort::ClipHasShrunk()
{
    if (!KeepsVisibleRegion())
        CopyEffectiveClip();
    else if (modalDepth > 0)
        MakeEffectiveClip();
    else if (devices.usesScreen && visibleOk)
        visibleOk = State()->clipOk && effectiveClip.Intersect(State()->clip);
}

void PVXRasterPort::ClipWasRestored(bool changed)
{
    if (!KeepsVisibleRegion())
        CopyEffectiveClip();
    else if (modalDepth > 0)
        MakeEffectiveClip();
    else if (devices.usesScreen && changed)
        MakeEffectiveClip();
}

void PVXRasterPort::ClipWasReset()
{
    if (!KeepsVisibleRegion())
        CopyEffectiveClip();
    else if (devices.usesScreen)
        MakeEffectiveClip();
}

// ---- Modal updates

void PVXRasterPort::BeginModalUpdate()
{
    if (modalDepth++ > 0)
        return;
    BeginDrawing();
    modalState = visibleOk ? State() : nullptr;
    if (!modalState)
        return;
    savedClip = State()->clip;
    savedEffectiveClip = effectiveClip;
    // With attached devices ClipRectangle reads the state's clip and not the effective one, so the
    // state takes over the effective clip for the update. Its own has been saved above.
    modalState->SetClip(effectiveClip);
}

void PVXRasterPort::ModalUpdateNotify()
{
    devices.Notify();
}

bool PVXRasterPort::ModalUpdateRevalidate()
{
    if (devices.Revalidate())
        return true;
    devices.Notify();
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
    // The state gets its clip back even if another one is current by now, so that a later restore
    // finds it.
    if (modalState)
        modalState->SetClip(savedClip);
    if (modalState && modalState == State()) {
        effectiveClip = savedEffectiveClip;
        visibleOk = true;
    } else {
        ClipWasReset();
    }
    modalState = nullptr;
    savedClip.SetRectangle(kNoPixels);
    savedEffectiveClip.SetRectangle(kNoPixels);
}
