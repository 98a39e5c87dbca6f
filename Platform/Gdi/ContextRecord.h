#pragma once

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/MetafileRecord.h"
#include "Platform/Gdi/ObjectRecords.h"
#include "Platform/Gdi/Printing.h"
#include "Platform/Gdi/Surface.h"

#include <optional>

// Coordinates. The program's go through the window origin, and seldom through a scale, to pixels of the block that the
// context draws on. Everything below the calls of the program works in those.

// Farther away than any pixel. Places beyond are moved here, so that sums and differences always fit.
constexpr int32_t kFarAway = 1 << 29;

// For rectangles that are measured before they become pixels.
inline PixelRect BroughtNear(const PixelRect& rect)
{
    const auto near = [](int32_t value) { return std::clamp(value, -kFarAway, kFarAway); };
    return {near(rect.left), near(rect.top), near(rect.right), near(rect.bottom)};
}

// What SaveDC keeps.
struct DrawingState {
    std::shared_ptr<PenRecord> pen;
    std::shared_ptr<BrushRecord> brush;
    std::shared_ptr<FontRecord> font;
    std::shared_ptr<BitmapRecord> bitmap; // null unless it is a context of CreateCompatibleDC
    GdiColor textColor = 0;
    GdiColor backColor = MakeColor(255, 255, 255);
    int32_t backMode = OPAQUE;
    int32_t mixMode = R2_COPYPEN;
    int32_t mapMode = MM_TEXT;
    PixelPoint windowOrigin;
    PixelSize windowExtent = {1, 1};
    PixelSize viewportExtent = {1, 1};
    PixelPoint position;             // where LineTo begins
    std::optional<PixelRegion> clip; // from the context's top left
};

class ContextRecord {
public:
    ContextRecord();
    ~ContextRecord();

    // Null for wrong handles.
    static ContextRecord* Of(DeviceContext dc);
    // Null also when there are no pixels to draw on; a metafile then remembers that something was not recorded.
    static ContextRecord* Drawable(DeviceContext dc);

    bool SelectBitmap(const std::shared_ptr<BitmapRecord>& bitmap);
    void SetArea(const SurfaceArea& newArea);
    void Restore(DrawingState saved);
    void SetClip(std::optional<PixelRegion> clip);

    const PixelBlock& Pixels() const { return pixels; }
    int32_t Depth() const { return state.bitmap ? pixels.depth : 32; }
    PixelPoint TopLeft() const { return topLeft; } // of the context, in the block
    // What may be drawn on.
    const PixelRegion& Clip();
    // The pixels of that rectangle are about to change.
    void AddChanged(const PixelRect& rect);

    PixelPoint ToPixels(PixelPoint point) const;
    PixelRect ToPixels(const PixelRect& rect) const; // turned upright
    PixelPoint FromPixels(PixelPoint pixel) const;   // where there is no scale
    bool HasScale() const { return state.mapMode != MM_TEXT; }

    // The ink of the selected pen, and of a brush.
    Ink PenInk() const;
    Ink BrushInk(const BrushRecord& brush) const;

    DrawingState state;
    std::vector<DrawingState> saved;

    // Of the four, what it draws on: a window, a printer, a metafile or else a bitmap.
    std::optional<SurfaceArea> area;
    std::unique_ptr<PrinterTarget> printer;
    std::unique_ptr<MetafileRecord> recording;

    std::vector<std::shared_ptr<const void>> lent; // kept while the graphics library paints
    int32_t loans = 0;

private:
    PixelBlock pixels;
    PixelPoint topLeft;
    PixelRegion effectiveClip;
    bool clipIsKnown = false;
};

DeviceContext AddContext(std::shared_ptr<ContextRecord> context);
