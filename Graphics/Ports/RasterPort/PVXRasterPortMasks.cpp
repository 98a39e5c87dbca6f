/*
 * Turns what a client's procs render into a clip, into paint or into the answer of a hit test.
 * Mask first offers the client to draw directly; if that is declined, Render asks the procs for
 * bounds and kind, has them fill a buffer, and UseMask applies the result. InMask goes straight to
 * Render. A MaskCall needs a current state and an open drawing, as its constructor reads the clip
 * and the devices.
 */
#include "Graphics/Images/ImageServer.h"
#include "Graphics/Ports/RasterPort/MaskBuffer.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <algorithm>

// Masks that a client renders through procs of its own.

// What every proc of one call is told.
class PVXRasterPort::MaskCall {
public:
    MaskCall(PVXRasterPort& port, PVXMaskProcs* procs, void* data, uint32_t flags)
        : port(port),
          procs(procs),
          data(data),
          flags(flags | (port.State()->clip.Runs().IsRectangle() ? kPVXMaskRectangleClip : 0u)),
          clip(port.ClipRectangle()),
          level(port.SmoothingLevel()),
          reached(port.LookAtDevices())
    {
    }

    // False for a matrix that the procs cannot be given.
    bool TakeMatrix() { return PVXMatrixToFixedMatrix(port.State()->path.Matrix(), matrix); }

    // True when the client drew the mask all by itself.
    bool DrawDirectly()
    {
        // Flags added here stay when the client declines, so a following Render passes them to
        // measure; InMask never gets them.
        if (reached.smoothEdges)
            flags |= kPVXMaskAntiAlias;
        PVXRasterDevice* const device = port.devices.OnlyOne();
        if (!device || (device->image->colorSpace & kPVXModelMask) > kPVXRGB)
            return false;
        const int components = (device->image->colorSpace & kPVXModelMask) == kPVXGray ? 1 : 3;
        Fixed color[4];
        port.CurrentDstColor(device, color);
        // Dark means that each component is below 256: 0, 0, 255 is dark and 0, 0, 256 is not.
        // Gray fills just the first entry that is looked at.
        if (std::all_of(color, color + components, [](Fixed value) { return value < 256; }))
            flags |= kPVXMaskDarkPaint;
        return procs->drawDirectly(procs, data, flags, &port, &clip, &matrix, level, reached.ditherOrigin.x,
                                   reached.ditherOrigin.y);
    }

    // Null when there is no memory.
    const PVXRunArray* Render(MaskBuffer& buffer)
    {
        PVXRect16 bounds = kNoPixels;
        uint32_t kind = 0;
        procs->measure(procs, data, flags, &matrix, &clip, &bounds, &kind);
        PVXRunArray* const mask = buffer.Make(bounds, kind != 0);
        // Kind 0 is a mask of bits, any other one of alpha samples. An empty mask is returned
        // without calling render and is no failure.
        if (mask && !mask->IsEmpty())
            procs->render(procs, data, &matrix, kind, kind != 0 ? mask->Alpha() : mask->Bits(), &mask->bounds,
                          MaskRowBytes(*mask), level, reached.ditherOrigin.x, reached.ditherOrigin.y);
        return mask;
    }

private:
    PVXRasterPort& port;
    PVXMaskProcs* procs;
    void* data;
    uint32_t flags;
    PVXRect16 clip;
    PVXFixedMatrix matrix;
    int32_t level;
    Reached reached;
};

// The mask as clip, as paint or both. An alpha mask works as a soft clip on its bounds.
bool PVXRasterPort::UseMask(Drawing& drawing, const PVXRunArray& mask, uint32_t flags)
{
    const bool isAlpha = mask.kind == kAlphaRuns, clips = flags & kPVXMaskClip;
    PVXRunArray area;
    area.SetRectangle(mask.bounds);
    const PVXRunArray& runs = isAlpha || mask.IsEmpty() ? area : mask;
    if (isAlpha && !PushSoftClip(MakeMaskAlphaServer(Memory(), mask, clips)))
        return false;
    // Clipping comes before painting, so a mask that does both is painted through the new clip.
    // That can fail, which is why MayPaint is asked again below.
    if (clips)
        ClipToRuns(&runs);
    if ((flags & kPVXMaskPaint) && MayPaint()) {
        HideCursorFrom(drawing, runs.bounds);
        PaintRuns(runs);
    }
    // A mask that only paints must not leave its soft clip in the state; one that clips does.
    if (isAlpha && !clips)
        State()->PopClipAlphaServer();
    return true;
}

void PVXRasterPort::Mask(PVXMaskProcs* procs, void* data, uint32_t flags)
{
    if (!State())
        return;
    Drawing drawing(*this);
    if (!MayPaint())
        return;
    MaskCall call(*this, procs, data, flags);
    if (call.TakeMatrix()) {
        if (call.DrawDirectly())
            return;
        MaskBuffer buffer(Memory());
        const PVXRunArray* const mask = call.Render(buffer);
        if (mask && UseMask(drawing, *mask, flags))
            return;
    }
    SetError();
    // Without its mask the clip would be too wide, so it is marked unusable and MayPaint stops
    // later painting.
    if (flags & kPVXMaskClip)
        State()->clipOk = false;
}

bool PVXRasterPort::InMask(const PVXRect16* rectangle, PVXMaskProcs* procs, void* data)
{
    if (!State())
        return false;
    const Drawing drawing(*this);
    if (!MayPaint())
        return false;
    MaskCall call(*this, procs, data, 0);
    MaskBuffer buffer(Memory());
    const PVXRunArray* const mask = call.TakeMatrix() ? call.Render(buffer) : nullptr;
    if (!mask)
        SetError();
    return mask && ClippedMaskMeets(*mask, *rectangle);
}

// A rectangle around the whole mask meets it wherever the clip is.
bool PVXRasterPort::ClippedMaskMeets(const PVXRunArray& mask, const PVXRect16& rectangle)
{
    PVXRect16 part;
    if (!IntersectRects(mask.bounds, rectangle, part))
        return false;
    if (part == mask.bounds)
        return true;
    // The test starts from the shared part alone: a mask from 0 to 10 and a rectangle from 5 to 20
    // leave 5 to 10. A false Intersect means failure, not an empty result.
    PVXRunSet covered(Memory(), part);
    if (covered.Intersect(State()->clip) && covered.Intersect(mask))
        return RunsMeetRect(covered.Runs(), part);
    SetError();
    return false;
}
