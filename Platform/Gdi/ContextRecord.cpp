/*
 * Keeps the state of device contexts and turns it into what drawing needs: a block of pixels, a
 * clip region, coordinates in that block and inks. A handle leads through the table to its record;
 * SelectBitmap or SetArea then decides which pixels the record draws on. Both of them, like
 * SetClip and Restore, drop the cached clip, which Clip works out again when next asked. ToPixels
 * takes the program's coordinates through window origin and scale to the block, and AddChanged
 * notes on a window's surface what is drawn.
 */
#include "Platform/Gdi/ContextRecord.h"

#include "Platform/Gdi/HandleTable.h"
#include "Platform/Gdi/Pixels/Dither.h"

#include <cmath>

namespace {

using ContextTable = HandleTable<DeviceContext, ContextRecord>;

ContextTable& Contexts()
{
    // The table is never destroyed, so that destructors which run at exit can still look up
    // handles.
    static ContextTable& table = *new ContextTable;
    return table;
}

constexpr double kPixelsPerInch = 96;

int32_t Near(double value)
{
    // Clamped before it is rounded, since a large product would not fit the integer.
    return static_cast<int32_t>(std::lround(std::clamp<double>(value, -kFarAway, kFarAway)));
}

int32_t Near(int64_t value)
{
    return static_cast<int32_t>(std::clamp<int64_t>(value, -kFarAway, kFarAway));
}

struct Scale {
    double x, y;
};

// Gives pixels per logical unit. In the modes with fixed units y grows upwards, hence the minus:
// in MM_TWIPS, 1440 units down the y axis are -96 pixels.
Scale ScaleOf(const DrawingState& state)
{
    const auto upward = [](double unitsPerInch) {
        return Scale{kPixelsPerInch / unitsPerInch, -kPixelsPerInch / unitsPerInch};
    };
    Scale scale = {double(state.viewportExtent.width) / state.windowExtent.width,
                   double(state.viewportExtent.height) / state.windowExtent.height};
    switch (state.mapMode) {
    case MM_LOMETRIC:
        return upward(254);
    case MM_HIMETRIC:
        return upward(2540);
    case MM_LOENGLISH:
        return upward(100);
    case MM_HIENGLISH:
        return upward(1000);
    case MM_TWIPS:
        return upward(1440);
    case MM_ISOTROPIC: {
        // Both axes take the smaller scale but keep their own direction. A window of 100 by 100 on
        // a viewport of 200 by 100 has scales 2 and 1, and gets 1 for both.
        const double smaller = std::min(std::abs(scale.x), std::abs(scale.y));
        return {std::copysign(smaller, scale.x), std::copysign(smaller, scale.y)};
    }
    default:
        return scale;
    }
}

// Changes are counted in squares of this size, so that many small ones make no ragged set.
constexpr int32_t kChangedStep = 32;

} // namespace

DeviceContext AddContext(std::shared_ptr<ContextRecord> context)
{
    return Contexts().Add(std::move(context));
}

bool DeleteDC(DeviceContext dc)
{
    return Contexts().Remove(dc) != nullptr;
}

ContextRecord::ContextRecord()
{
    // PenInk reads the pen without a test, so a context has one from the start.
    state.pen = StockObject<PenRecord>(BLACK_PEN);
    state.brush = StockObject<BrushRecord>(WHITE_BRUSH);
    state.font = StockObject<FontRecord>(SYSTEM_FONT);
}

ContextRecord::~ContextRecord()
{
    // The bitmap may outlive the context. Left in place, the pointer would dangle and keep other
    // contexts from selecting the bitmap.
    if (state.bitmap && state.bitmap->holder == this)
        state.bitmap->holder = nullptr;
}

ContextRecord* ContextRecord::Of(DeviceContext dc)
{
    return Contexts().Get(dc);
}

ContextRecord* ContextRecord::Drawable(DeviceContext dc)
{
    ContextRecord* context = Of(dc);
    // Marked before the pixels are tested, so that a recording without pixels is marked too.
    if (context && context->recording)
        context->recording->isComplete = false;
    return context && context->pixels.base ? context : nullptr;
}

bool ContextRecord::SelectBitmap(const std::shared_ptr<BitmapRecord>& bitmap)
{
    if (area || printer || recording)
        return false;
    // A bitmap belongs to one context at a time. Stock bitmaps never get a holder, so many
    // contexts can have the same one.
    if (bitmap->holder && bitmap->holder != this)
        return false;
    if (state.bitmap)
        state.bitmap->holder = nullptr;
    state.bitmap = bitmap;
    if (!bitmap->isStock)
        bitmap->holder = this;
    pixels = bitmap->pixels;
    clipIsKnown = false;
    return true;
}

void ContextRecord::SetArea(const SurfaceArea& newArea)
{
    area = newArea;
    topLeft = newArea.origin;
    pixels = {};
    if (Surface* surface = newArea.surface.get()) {
        pixels.size = surface->Size();
        pixels.rowBytes = pixels.size.width * 4;
        pixels.base = pixels.Bounds().IsEmpty() ? nullptr : reinterpret_cast<uint8_t*>(surface->Row(0));
    }
    clipIsKnown = false;
}

void ContextRecord::Restore(DrawingState earlier)
{
    // The bitmap goes through SelectBitmap, because its holder and the pixels must change with it.
    // If another context has taken it meanwhile, the present one stays, while the rest of the
    // state is still restored.
    if (earlier.bitmap == state.bitmap || !SelectBitmap(earlier.bitmap))
        earlier.bitmap = state.bitmap;
    state = std::move(earlier);
    clipIsKnown = false;
}

void ContextRecord::SetClip(std::optional<PixelRegion> clip)
{
    state.clip = std::move(clip);
    clipIsKnown = false;
}

const PixelRegion& ContextRecord::Clip()
{
    // Code that writes `area` or `state.clip` directly does not reset this flag, so changes to
    // them should go through SetArea and SetClip.
    if (clipIsKnown)
        return effectiveClip;
    clipIsKnown = true;
    effectiveClip = pixels.Bounds();
    if (area) {
        effectiveClip.Intersect(RectAt(topLeft, area->size));
        effectiveClip.Intersect(area->visible);
    }
    if (state.clip) {
        // The program's clip counts from the context's top left, so a copy is moved into the block
        // and the original stays as it was.
        PixelRegion moved = *state.clip;
        moved.Move(topLeft);
        effectiveClip.Intersect(moved);
    }
    return effectiveClip;
}

void ContextRecord::AddChanged(const PixelRect& rect)
{
    if (!area)
        return;
    const PixelRect part = Intersection(rect, Clip().Bounds());
    if (part.IsEmpty())
        return;
    // Dividing rounds towards zero, which is down only because the part is already cut to the clip
    // and so not negative. A span from 10 to 40 grows to 0 to 64.
    const auto below = [](int32_t value) { return value / kChangedStep * kChangedStep; };
    const auto above = [&](int32_t value) { return below(value + kChangedStep - 1); };
    const PixelRect squares =
        Intersection({below(part.left), below(part.top), above(part.right), above(part.bottom)}, pixels.Bounds());
    if (!area->surface->changed.Covers(squares))
        area->surface->changed.Add(squares);
}

PixelPoint ContextRecord::ToPixels(PixelPoint point) const
{
    // Subtracted in 64 bits, as the difference of two 32-bit coordinates may not fit in 32.
    const int64_t x = int64_t(point.x) - state.windowOrigin.x, y = int64_t(point.y) - state.windowOrigin.y;
    if (!HasScale())
        return {Near(x + topLeft.x), Near(y + topLeft.y)};
    const Scale scale = ScaleOf(state);
    return {Near(x * scale.x + topLeft.x), Near(y * scale.y + topLeft.y)};
}

PixelRect ContextRecord::ToPixels(const PixelRect& rect) const
{
    const PixelPoint a = ToPixels(rect.TopLeft()), b = ToPixels(PixelPoint{rect.right, rect.bottom});
    // A negative scale swaps the sides, so they are put in order again.
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

PixelPoint ContextRecord::FromPixels(PixelPoint pixel) const
{
    return {Near(int64_t(pixel.x) - topLeft.x + state.windowOrigin.x),
            Near(int64_t(pixel.y) - topLeft.y + state.windowOrigin.y)};
}

Ink ContextRecord::PenInk() const
{
    return {.color = PixelOf(state.pen->color), .inverts = state.mixMode == R2_NOTXORPEN};
}

// On a bitmap of black and white a colour becomes a pattern of its lightness. That lies fixed in the logical
// coordinates, so that what is scrolled and what is drawn beside it later fit together.
Ink ContextRecord::BrushInk(const BrushRecord& brush) const
{
    // The dither pattern starts at the logical origin and moves with the window origin, while a
    // brush's own pattern below stays at the context's top left.
    if (const uint8_t* const dither = Depth() == 1 && !brush.pattern ? DitherPatternOf(brush.color) : nullptr)
        return {.color = kColorBits, .pattern = dither, .patternOrigin = ToPixels(PixelPoint()), .fillsGaps = true};
    return {.color = PixelOf(brush.color),
            .pattern = brush.pattern,
            .patternOrigin = topLeft,
            .fillsGaps = state.backMode == OPAQUE,
            .gapColor = PixelOf(state.backColor)};
}
