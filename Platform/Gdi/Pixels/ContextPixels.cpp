/*
 * Lends a context's pixels to code that writes to memory directly, through the lock and unlock
 * procedures in contextPixelAccess. Locking hands out the address, the bounds and the clip in the
 * context's coordinates, and keeps what these rest on in the context's lent list. Each successful
 * lock needs its unlock, which records the painted part as changed and, with the last loan,
 * empties that list.
 */
#include "Platform/Gdi/Pixels/Painting.h"

namespace {

// The part of the block that has device coordinates; it begins with a whole byte.
PixelRect ReachablePart(const PixelBlock& pixels, PixelPoint toContext)
{
    PixelRect part = Intersection(pixels.Bounds(), kDeviceRange.Moved(PixelPoint{} - toContext));
    // With one bit per pixel, the base address can only name a whole byte: a left edge of 5
    // becomes 8, and the pixels before it cannot be reached.
    part.left = (part.left + 7) & ~7;
    return part;
}

const PVXRunArray* LendClip(ContextRecord& context, const PixelRect& part, PixelPoint toContext)
{
    PixelRegion allowed = context.Clip();
    allowed.Intersect(part);
    const auto clip = std::make_shared<PVXRunSet>(&rasterMemory);
    if (!SetRegionRuns(*clip, allowed, toContext))
        return nullptr;
    context.lent.push_back(clip);
    return &clip->Runs();
}

bool LockPixels(void* handle, PixelAccess* access)
{
    ContextRecord* context = ContextRecord::Drawable(static_cast<DeviceContext>(handle));
    // The borrower gets only an offset between pixels and coordinates, which cannot express a
    // scale.
    if (!context || context->HasScale())
        return false;
    const PixelBlock& pixels = context->Pixels();
    const PixelPoint toContext = context->FromPixels({});
    const PixelRect part = ReachablePart(pixels, toContext);
    if (part.IsEmpty())
        return false;
    const PVXRunArray* clip = LendClip(*context, part, toContext);
    if (!clip)
        return false;

    if (context->area)
        context->lent.push_back(context->area->surface);
    else
        context->lent.push_back(context->state.bitmap);
    ++context->loans;
    const PixelRect bounds = part.Moved(toContext);
    *access = {.base = pixels.Bits(part.top) + part.left * pixels.depth / 8,
               .rowBytes = static_cast<uint32_t>(pixels.rowBytes),
               .depth = pixels.depth,
               .bounds = {static_cast<int16_t>(bounds.left), static_cast<int16_t>(bounds.top),
                          static_cast<int16_t>(bounds.right), static_cast<int16_t>(bounds.bottom)},
               .clip = clip};
    return true;
}

void UnlockPixels(void* handle, const PVXRect16* painted)
{
    ContextRecord* context = ContextRecord::Of(static_cast<DeviceContext>(handle));
    if (!context || context->loans == 0)
        return;
    if (painted && !painted->IsEmpty())
        context->AddChanged(context->ToPixels(PixelRect{painted->x0, painted->y0, painted->x1, painted->y1}));
    // Loans may overlap: after two locks, the first unlock leaves a count of 1 and everything
    // still in place.
    if (--context->loans == 0)
        context->lent.clear();
}

} // namespace

PixelAccessProcs contextPixelAccess = {
    .lock = LockPixels,
    .unlock = UnlockPixels,
    .getWindowContext = nullptr,
    .releaseWindowContext = nullptr,
};
