/*
 * Shows text by collecting the glyph maps of its records, merging them into one mask in maskRoom
 * and painting that, either as runs or, when edges are smooth, as a soft clip over a plain
 * rectangle. Show decides the order: fill first, then stroke, then the clip. Text that is too
 * large for maps goes to the outlines as a whole. InShow takes the same way up to the mask, but
 * tests it against a rectangle. Since maskRoom is shared, a mask holds only until the next merge.
 */
#include "Graphics/Images/ImageServer.h"
#include "Graphics/Ports/RasterPort/GlyphMaps.h"
#include "Graphics/Ports/RasterPort/MaskBuffer.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"
#include "Graphics/Ports/TextOutlines.h"

#include <algorithm>

// Text. The font servers draw the glyphs; all maps of a text become one mask, which is painted once. Glyphs that are
// too large for maps are painted as paths.

namespace {

// The first pixel of a mask that falls together with a word of the device, so that both are read by whole bytes.
int32_t WordPhase(int32_t fromOrigin, int32_t bitsPerPixel)
{
    // The mask is the pixels of a group less one. At 8 bits per pixel a distance of 13 gives 13 &
    // 7 = 5, so the mask begins 5 pixels further left, at 8. A distance of -3 also gives 5, and
    // leads to -8.
    const int32_t mask = bitsPerPixel == 1    ? 31
                         : bitsPerPixel == 2  ? 15
                         : bitsPerPixel <= 8  ? 7
                         : bitsPerPixel == 16 ? 1
                                              : 0;
    return fromOrigin & mask;
}

} // namespace

GlyphRequest PVXRasterPort::RequestGlyphs(uint32_t flags) const
{
    const Reached reached = LookAtDevices();
    return {.matrix = State()->path.Matrix(),
            .clip = ClipRectangle(),
            .smooth = reached.smoothEdges,
            .needsEnd = (flags & kPVXShowKeepEnd) != 0,
            .level = SmoothingLevel(),
            .ditherOrigin = reached.ditherOrigin};
}

// One mask of all maps, as far as it can be seen; null when there is no memory. It stays until the room is used
// again.
PVXRunArray* PVXRasterPort::MergeInRoom(const GlyphMaps& maps, uint32_t flags)
{
    PVXRect16 bounds;
    const Reached reached = LookAtDevices();
    // Only a hard mask that is to be filled is aligned. The edge moves left, so nothing visible is
    // lost.
    if (IntersectRects(maps.Bounds(), ClipRectangle(), bounds) && !maps.AreSmooth() && reached.first &&
        (flags & kPVXShowFill)) {
        const int32_t phase = WordPhase(bounds.x0 - reached.ditherOrigin.x, reached.first->image->bitsPerPixel);
        bounds.x0 = int16_t(std::max(bounds.x0 - phase, -kDeviceLimit));
    }
    const int64_t size = SizeOfMask(bounds, maps.AreSmooth());
    if (size < 0)
        return nullptr;
    // The room is kept from text to text and replaced only when too small. Its old content is not
    // needed, so it is released before the new block is asked for.
    if (PVXPtrSize(maskRoom) < size_t(size)) {
        ReleaseRoom(maskRoom, 0);
        maskRoom = PVXNewPtr(Memory(), size_t(size));
        if (!maskRoom)
            return nullptr;
    }
    auto* const mask = static_cast<PVXRunArray*>(maskRoom);
    BeginMask(*mask, bounds, maps.AreSmooth(), int32_t(size));
    maps.MergeInto(*mask);
    return mask;
}

// Also makes the clip that the text will be, if it is to be one. False when there is no memory.
bool PVXRasterPort::PaintGlyphs(Drawing& drawing, const GlyphMaps& maps, uint32_t flags, PVXRunSet& textClip)
{
    const PVXRunArray* const mask = MergeInRoom(maps, flags);
    if (!mask || ((flags & kPVXShowClip) && !textClip.Set(*mask)))
        return false;
    if (!(flags & kPVXShowFill) || mask->IsEmpty())
        return true;
    if (devices.usesScreen)
        drawing.HideCursor(mask->bounds);
    if (!maps.AreSmooth()) {
        PaintRuns(*mask);
        return true;
    }
    // Partial coverage cannot be told by runs, so the mask becomes a soft clip and its bounds are
    // painted through it. The room must not be used again before the pop.
    if (!PushSoftClip(MakeMaskAlphaServer(Memory(), *mask, false)))
        return false;
    PVXRunArray area;
    area.SetRectangle(mask->bounds);
    PaintRuns(area);
    State()->PopClipAlphaServer();
    return true;
}

void PVXRasterPort::BreakText(uint32_t flags)
{
    SetError();
    // The clip that was asked for is unknown now. Marked as broken, it makes ClipToRuns return at
    // once.
    if (flags & kPVXShowClip)
        State()->clipOk = false;
}

void PVXRasterPort::Show(const PVXShowRecord* records, uint32_t flags)
{
    PVXPoint position;
    if (!State() || !records || !StartOfTextOnDevice(*State(), *records, position))
        return;
    // Lives outside the block below, because the clip is set only after the fill and the stroke.
    PVXRunSet textClip(Memory());
    auto outcome = GlyphMaps::Outcome::done;
    if (flags & (kPVXShowFill | kPVXShowClip)) {
        Drawing drawing(*this);
        if (!MayPaint()) {
            State()->NewPath();
            return;
        }
        GlyphMaps maps(Memory());
        outcome = maps.Collect(records, RequestGlyphs(flags), position);
        if (outcome == GlyphMaps::Outcome::done && !PaintGlyphs(drawing, maps, flags, textClip))
            outcome = GlyphMaps::Outcome::failed;
    }
    switch (outcome) {
    case GlyphMaps::Outcome::failed:
        BreakText(flags);
        return;
    // The outlines get all flags, stroke and clip included, so the steps after the switch must not
    // run as well.
    case GlyphMaps::Outcome::tooLarge:
        ShowOutlines(records, flags);
        return;
    case GlyphMaps::Outcome::done:
        break;
    }
    if (flags == kFillAndKeepEnd)
        State()->DeviceMoveTo(position);
    // Fill and clip came from the maps, so only the stroke is passed on. It comes before the clip,
    // which would cut off what lies outside the glyphs.
    if (flags & kPVXShowStroke)
        ShowOutlines(records, kPVXShowStroke);
    if (flags & kPVXShowClip) {
        State()->NewPath();
        ClipToRuns(&textClip.Runs());
    }
}

bool PVXRasterPort::InShow(const PVXRect16* rectangle, const PVXShowRecord* records, uint32_t flags)
{
    PVXPoint position;
    if (!State() || !records || !StartOfTextOnDevice(*State(), *records, position))
        return false;
    bool needsOutlines = flags & kPVXShowStroke;
    if (flags & kPVXShowFill) {
        const Drawing drawing(*this);
        if (!MayPaint())
            return false;
        GlyphMaps maps(Memory());
        GlyphRequest request = RequestGlyphs(flags);
        // A hard mask is tested by its runs alone, without a soft clip.
        request.smooth = false;
        const GlyphMaps::Outcome outcome = maps.Collect(records, request, position);
        const PVXRunArray* const mask = outcome == GlyphMaps::Outcome::done ? MergeInRoom(maps, kPVXShowFill) : nullptr;
        if (mask && ClippedMaskMeets(*mask, *rectangle))
            return true;
        // Text that is too large has no mask either, but that is no error, so this is asked first.
        if (outcome == GlyphMaps::Outcome::tooLarge)
            needsOutlines = true;
        else if (!mask)
            SetError();
    }
    if (!needsOutlines || !TextToPath(*this, records, position))
        return false;
    // The text has become the current path; the answer is kept while that path is dropped.
    const bool isHit = InStroke(rectangle);
    State()->NewPath();
    return isHit;
}

void PVXRasterPort::ShowOutlines(const PVXShowRecord* records, uint32_t flags)
{
    ShowAsOutlines(*this, records, flags);
}
