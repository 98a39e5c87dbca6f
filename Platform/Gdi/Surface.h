#pragma once

#include "Graphics/Raster/PixelAccess.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Gdi/Pixels/PixelRegion.h"

#include <memory>
#include <vector>

// How windows get contexts to draw on, and what the areas above need of contexts and regions. The program uses none
// of this.

// The picture of a top-level window, which its children share. Pixels are 0x00rrggbb, rows from the top.
class Surface {
public:
    explicit Surface(PixelSize size, uint32_t pixel = 0)
        : size(size),
          pixels(static_cast<size_t>(size.width) * size.height, pixel)
    {
    }

    PixelSize Size() const { return size; }
    uint32_t* Row(int32_t y) { return pixels.data() + static_cast<size_t>(y) * size.width; }
    const uint32_t* Row(int32_t y) const { return pixels.data() + static_cast<size_t>(y) * size.width; }

    // What was drawn since it was last shown; whoever draws adds to it.
    PixelRegion changed;

private:
    PixelSize size;
    std::vector<uint32_t> pixels;
};

// Part of a surface to draw on.
struct SurfaceArea {
    std::shared_ptr<Surface> surface; // kept as long as the context
                                      // null: a context that is only asked and compared with, of that size
    PixelPoint origin;                // the surface's pixel at the context's top left
    PixelSize size;
    PixelRegion visible; // in surface pixels: what may be drawn on, beneath any clip of the program's
};
DeviceContext CreateSurfaceContext(const SurfaceArea& area);
// The window moved, or others now cover it: a context in use follows. Its origin, clip and objects stay.
void SetSurfaceArea(DeviceContext dc, const SurfaceArea& area);

// A region handle's set, to read or change; a handle from a set.
PixelRegion& RegionOf(RegionHandle region);
RegionHandle CreateRegion(const PixelRegion& set);

// The pixels of an icon or pointer shape, 0xaarrggbb with straight alpha.
struct IconPicture {
    PixelSize size;
    PixelPoint hotSpot;
    std::vector<uint32_t> pixels;
    int systemCursor = 0; // IDC_... when the desktop has this shape itself
};
const IconPicture& PictureOf(IconHandle icon);
IconHandle CreateIconFrom(IconPicture picture);

// What the graphics library reaches contexts through; the two window procs are set by the area of windows.
extern PixelAccessProcs contextPixelAccess;
