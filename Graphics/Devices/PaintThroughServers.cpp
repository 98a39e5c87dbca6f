// Where every fill, image and mask of a raster port ends: decides how a device paints.
//
// A solid colour fills runs or mask rows. An image that is stored like the device's is copied. Everything else comes
// row by row from the servers, and is blended where something shines through.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PaintRows.h"
#include "Graphics/Raster/SpanWriter.h"

#include <algorithm>

namespace {

bool IsHard(const PVXServer& server)
{
    // A hard mask does not force a blend by itself: RowPainter replaces each pixel whose coverage
    // is not zero and leaves the others.
    return server.flags & kPVXServerHardAlpha;
}

bool HasSoftAlpha(const PVXServer* server)
{
    // No server counts as no soft alpha, so callers may pass the null of a solid colour.
    return server && (server->flags & kPVXServerHasAlpha) && !IsHard(*server);
}

bool AllHard(const PVXClipAlphaNode* softClips)
{
    // An empty list is all hard, so a paint without soft clips is not blended on their account.
    for (; softClips; softClips = softClips->next)
        if (!IsHard(*softClips->server))
            return false;
    return true;
}

// The colour's alpha counts only without a mask.
uint8_t AlphaOf(const PVXPaintPlan& plan, const PVXColor* color, Fixed clipAlpha)
{
    Fixed alpha = clipAlpha;
    if (!plan.alphaServer && color && color->alpha != kFixedOne)
        alpha = PVXFixMul(color->alpha, clipAlpha);
    // One is 0x10000 here, which would shift down to 256 and wrap to 0 in a byte. The clamp makes
    // it 0xFFFF and so 255; a half gives 128.
    return uint8_t(std::clamp(alpha, 0, kFixedOne - 1) >> 8);
}

void PlanAlpha(PVXPaintPlan& plan, const PVXRasterDevice& device, const PVXColor* color, Fixed clipAlpha)
{
    const bool deviceHasAlpha = device.image->colorSpace & kPVXHasAlpha;
    // Such a server takes neither the colour's alpha nor that of the clip, so the paint stays at
    // 255.
    if (plan.colorServer && (plan.colorServer->flags & kPVXServerFullStrength)) {
        plan.alpha = 255;
        plan.blends = HasSoftAlpha(plan.colorServer) || deviceHasAlpha;
        return;
    }
    plan.alpha = AlphaOf(plan, color, clipAlpha);
    // A masked solid colour has no row of colours to put, so it goes through the blend even when
    // all its masks are hard.
    const bool masksSolid = !plan.colorServer && (plan.alphaServer || plan.softClips);
    plan.blends = plan.alpha != 255 || masksSolid || (plan.alphaServer && !IsHard(*plan.alphaServer)) ||
                  !AllHard(plan.softClips) || HasSoftAlpha(plan.colorServer) || deviceHasAlpha;
}

// What lies in both the shape and the clip. It may reach further than the bounds of the paint, except a bitmap to the
// left.
class PaintArea {
public:
    explicit PaintArea(const PVXMemRecord* memory) : memory(memory) {}
    // A copy would free `built` a second time.
    PaintArea(const PaintArea&) = delete;
    ~PaintArea() { PVXDeletePtr(memory, built); }

    // Only valid after Make returned true; before that there may be no runs to refer to.
    const PVXRunArray& Runs() const { return *runs; }

    // False without memory. Where one of the two is a rectangle, the bounds say all that it does.
    bool Make(const PVXRunArray& shape, const PVXRunArray& clip, const PVXRect16& bounds)
    {
        if (clip.IsRectangle())
            runs = &shape;
        else if (shape.IsRectangle())
            runs = &clip;
        else if (!PVXIntersectRuns(shape, clip, built, memory))
            return false;
        else
            runs = built;
        // FillArea hands the first byte of a bitmap row to maskFillProc without an x, so a bitmap
        // has to begin exactly at the left of the bounds. One that starts at 0 under bounds from 5
        // is cut; span runs can be clipped later, pair by pair.
        const bool startsWithPaint = runs->kind == kBitmapRuns && runs->bounds.x0 == bounds.x0;
        return runs->kind == kSpanRuns || startsWithPaint || CutTo(bounds);
    }

private:
    bool CutTo(const PVXRect16& bounds)
    {
        PVXRunArray rectangle;
        rectangle.SetRectangle(bounds);
        PVXRunArray* cut = nullptr;
        const bool done = PVXIntersectRuns(*runs, rectangle, cut, memory);
        // `runs` may point to `built`, which is the input of the intersection, so the old one is
        // freed only after it.
        PVXDeletePtr(memory, built);
        runs = built = cut;
        return done;
    }

    const PVXMemRecord* memory;
    // Borrowed from the shape or the clip, which must then outlive this object, or the same as
    // `built`.
    const PVXRunArray* runs = nullptr;
    PVXRunArray* built = nullptr;
};

bool HasOneRunPerRow(const PVXRunArray& runs)
{
    // For span runs the extent is the largest number of pairs in a row, but for a bitmap it is the
    // bytes of a row, so the kind has to be tested first.
    return runs.IsRectangle() || (runs.kind == kSpanRuns && runs.extent <= 1);
}

// The whole pixels that a translation moves by, so that each device pixel takes the one nearest to its centre.
int32_t WholePixels(Fixed translation)
{
    // A half goes down: 2.4 and 2.5 give 2, 2.6 gives 3, and -0.5 gives -1.
    return FixedCeil(translation - kFixedHalf);
}

// True when the image went into the device all at once, or does not reach it.
bool PaintWholeImage(PVXRasterDevice* device, const PVXPaintPlan& plan, const PVXRunArray& area,
                     const PVXRect16& bounds)
{
    const PVXServer& server = *plan.colorServer;
    PVXImageRecord* image = nullptr;
    PVXMatrix *combined = nullptr, *inverse = nullptr;
    bool translationOnly = false;
    server.GetImage(server.data, &image, &combined, &inverse, &translationOnly);
    if (device->drawImageProc && translationOnly &&
        device->drawImageProc(device, image, &area, &bounds, combined, server.flags))
        return true;
    // A copy takes one rectangle and cannot blend. False is no error here: the caller then paints
    // the image row by row.
    if (!translationOnly || !area.IsRectangle() || !device->blitImageProc || plan.blends)
        return false;

    const int32_t dx = WholePixels(combined->fixed.tx), dy = WholePixels(combined->fixed.ty);
    // The part is reckoned in the image's own coordinates. Bounds from 100 to 200, a shift of 150
    // and an image from 0 to 80 give the part from 0 to 50, which lands at 150.
    const int32_t x0 = std::max<int32_t>(bounds.x0 - dx, image->bounds.x0);
    const int32_t y0 = std::max<int32_t>(bounds.y0 - dy, image->bounds.y0);
    const int32_t x1 = std::min<int32_t>(bounds.x1 - dx, image->bounds.x1);
    const int32_t y1 = std::min<int32_t>(bounds.y1 - dy, image->bounds.y1);
    if (x0 >= x1 || y0 >= y1)
        return true;
    // Fits into 16 bits because it has been cut to the bounds of the image; the differences above
    // may not, so they are kept in 32.
    const PVXRect16 part = {int16_t(x0), int16_t(y0), int16_t(x1), int16_t(y1)};
    return device->blitImageProc(device, image, &part, x0 + dx, y0 + dy, combined);
}

bool AreAlike(const int16_t* row, const int16_t* other)
{
    // The number of pairs is compared first, so rows of different length part there, before
    // `other` could be read past its end.
    for (const int16_t* const end = NextRunRow(row); row < end; ++row, ++other)
        if (*row != *other)
            return false;
    return true;
}

bool FillRectangle(PVXRasterDevice* device, const PVXRect16& rectangle)
{
    // One row of a single pair serves for the full height.
    const int16_t row[] = {1, rectangle.x0, rectangle.x1};
    return device->runFillProc(device, row, rectangle.Height());
}

// Fills the area with the solid colour that the device was set up for.
bool FillArea(PVXRasterDevice* device, const PVXRunArray& area, const PVXRect16& bounds)
{
    if (area.kind == kBitmapRuns) {
        const uint8_t* const bits = area.Bits() + int64_t(bounds.y0 - area.bounds.y0) * area.extent;
        return device->maskFillProc(device, bounds.y0, bounds.Height(), bits, area.extent);
    }
    // The bounds are enough here, as they lie within the rectangle.
    if (area.IsRectangle())
        return FillRectangle(device, bounds);
    if (FillRunRows32(device, area, bounds))
        return true;
    // runFillProc takes a row as it is, so runs that reach past the bounds at either side are cut
    // row by row instead.
    if (bounds.x0 > area.bounds.x0 || bounds.x1 < area.bounds.x1)
        return FillRunsInRect(device, area, bounds);
    bool done = true;
    const int16_t* row = FindRunRow(area, bounds.y0);
    for (int32_t y = bounds.y0; y < bounds.y1;) {
        const int16_t* const first = row;
        const int32_t top = y;
        // Rows that are alike go to the device in one call: if rows 10 to 12 match and 13 differs,
        // the first call covers 3 rows and the next starts at 13. The test of y comes first, so no
        // row below the bounds is compared.
        do
            row = NextRunRow(row);
        while (++y < bounds.y1 && AreAlike(first, row));
        done = device->runFillProc(device, first, y - top) && done;
    }
    return done;
}

bool PaintPlanned(PVXRasterDevice* device, const PVXPaintPlan& plan, const PVXRunArray& area, const PVXRect16& bounds)
{
    if (!plan.blends)
        return plan.UsesRows() ? PaintRows(device, plan, area, bounds) : FillArea(device, area, bounds);
    if (!(device->flags & kPVXDeviceCanBlend))
        return false;
    // BlendRunsFromNowOn changes how the device fills, so it stands last and is reached only for
    // solid runs without masks. When it declines, PaintRows blends them.
    const bool fillsRuns = !plan.UsesRows() && area.kind == kSpanRuns && BlendRunsFromNowOn(device, plan.alpha);
    const bool done = fillsRuns ? FillArea(device, area, bounds) : PaintRows(device, plan, area, bounds);
    device->endBlendProc(device, 1);
    return done;
}

} // namespace

bool PaintThroughServers(PVXRasterDevice* device, const PVXRunArray* shape, const PVXRunArray* clip,
                         const Fixed* clipAlpha, const PVXClipAlphaNode* softClips, PVXServer* alphaServer,
                         PVXServer* colorServer, const PVXPoint16* origin, const PVXColor* color, void* calibration,
                         uint32_t flags, const PVXMatrix* current)
{
    PVXPaintPlan plan = {colorServer, alphaServer, softClips, calibration, current, 255, false};
    PlanAlpha(plan, *device, color, *clipAlpha);
    PVXRect16 bounds;
    // Nothing to paint counts as success.
    if (plan.alpha == 0 || !IntersectRects(shape->bounds, clip->bounds, bounds) ||
        !IntersectRects(bounds, device->image->bounds, bounds))
        return true;

    // Masks need no test of their own: a solid colour with one always has plan.blends set.
    if (!plan.blends && !colorServer && shape->IsRectangle() && clip->IsRectangle()) { // most of what windows paint
        const bool done = device->setPaintProc(device, kPVXPaintRuns, true, color, calibration, flags | kPVXPaintSolid,
                                               &bounds, origin) &&
                          FillRectangle(device, bounds);
        device->endPaintProc(device);
        return done;
    }

    PaintArea area(&device->memory);
    if (!area.Make(*shape, *clip, bounds))
        return false;
    // The intersection of two shapes can be smaller than that of their bounds, or empty, so the
    // bounds shrink to what is really there.
    if (!IntersectRects(bounds, area.Runs().bounds, bounds))
        return true;

    // Has to come before GetImage and before the rows, where RowPainter only calls SetUp.
    if (colorServer && colorServer->Begin)
        colorServer->Begin(colorServer, current);
    // The procedures for whole images are given neither masks nor a calibration, so a paint with
    // any of these goes row by row.
    const bool mayPaintWhole = colorServer && colorServer->GetImage && !softClips && !alphaServer && !calibration;
    if (mayPaintWhole && area.Runs().kind == kSpanRuns && PaintWholeImage(device, plan, area.Runs(), bounds))
        return true;

    if (plan.blends && !device->beginBlendProc(device))
        return false;
    const bool fillsMask = area.Runs().kind == kBitmapRuns && !plan.UsesRows();
    // Blending goes before the mask mode: a blended bitmap is turned into coverage by RowPainter
    // and does not reach maskFillProc.
    const uint32_t mode = plan.blends ? kPVXPaintBlend : fillsMask ? kPVXPaintMaskRows : kPVXPaintRuns;
    if (!colorServer)
        flags |= kPVXPaintSolid;
    const bool done =
        device->setPaintProc(device, mode, HasOneRunPerRow(area.Runs()), color, calibration, flags, &bounds, origin) &&
        PaintPlanned(device, plan, area.Runs(), bounds);
    // Called even if setPaintProc failed, as on the short way above.
    device->endPaintProc(device);
    return done;
}

bool FillRunsInRect(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRect16& rectangle)
{
    constexpr int32_t kFewPairs = 16;
    int16_t few[1 + 2 * kFewPairs];
    int16_t* cut = few;
    // Cutting cannot add pairs, so the extent bounds what a row needs: a number and two edges per
    // pair. Up to 16 pairs fit into the 33 numbers on the stack.
    if (runs.extent > kFewPairs)
        cut = static_cast<int16_t*>(PVXNewPtr(&device->memory, (1 + 2 * size_t(runs.extent)) * sizeof(int16_t)));
    if (!cut)
        return false;
    bool done = true;
    const int16_t* row = FindRunRow(runs, rectangle.y0);
    for (int32_t y = rectangle.y0; y < rectangle.y1; ++y, row = NextRunRow(row)) {
        const int16_t* const end = CutRow(row, rectangle.x0, rectangle.x1, cut + 1);
        // `end` lies 1 + 2n numbers after `cut`, and the division drops the one: two pairs give 5
        // / 2 = 2. A row with no pairs left is still passed on, because runFillProc gets no y and
        // counts rows by its calls.
        cut[0] = int16_t((end - cut) / 2);
        done = device->runFillProc(device, cut, 1) && done;
    }
    if (cut != few)
        PVXDeletePtr(&device->memory, cut);
    return done;
}
