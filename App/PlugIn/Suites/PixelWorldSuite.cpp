/*
 * Lets plug-ins make an offscreen bitmap, set its geometry, reach its bits and draw it to a device
 * context. The functions are thin: each hands its arguments to the PixelMap and copies what comes
 * back into the caller's variables. NewPixelWorld gives the bitmap to the plug-in, which ends its
 * life with DisposePixelWorld.
 */
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"

// Splits a point into two separate numbers. It serves sizes as well as origins, with x as the
// width and y as the height.
static void Store(const IntPoint& point, int16_t& x, int16_t& y)
{
    x = point.x;
    y = point.y;
}

// GetBits hands out the address of the bits and no copy, so it goes with GetRowBytes for stepping
// from row to row. Lock and Unlock are empty and ignore the world they are given; drawing is
// bracketed by BeginDrawing and EndDrawing instead.
const ZVPixelWorldSuite kZVPixelWorld = {
    .NewPixelWorld = Slot([](int16_t depth, int16_t width, int16_t height) -> PixelMap* {
        constexpr int16_t kDirectDepth = 32;
        // Only a depth of exactly 32 asks for a direct bitmap; 8, 16 or 24 all give kDeviceBitmap.
        return NewOffscreenBitmap(depth, width, height, true, depth == kDirectDepth ? kDirectBitmap : kDeviceBitmap);
    }),
    .DisposePixelWorld = Slot([](PixelMap* world) { delete world; }),
    .SetClipRect = Slot([](PixelMap& world, const IntRect& rect) { world.SetClipRect(rect); }),
    .GetClipRect = Slot([](PixelMap& world, IntRect& rect) { rect = world.GetClipRect(); }),
    .SetOrigin = Slot([](PixelMap& world, int16_t x, int16_t y) { world.SetOrigin(x, y); }),
    .GetOrigin = Slot([](PixelMap& world, int16_t& x, int16_t& y) { Store(world.GetOrigin(), x, y); }),
    .SetSize = Slot([](PixelMap& world, int16_t width, int16_t height) { world.SetSize(width, height); }),
    .GetSize = Slot([](PixelMap& world, int16_t& width, int16_t& height) { Store(world.GetSize(), width, height); }),
    .SetBounds = Slot([](PixelMap& world, const IntRect& rect) { world.SetRect(rect); }),
    .GetBounds = Slot([](PixelMap& world, IntRect& rect) { rect = world.GetRect(); }),
    .SetUpdateRect = Slot([](PixelMap& world, const IntRect& rect) { world.SetUpdateRect(rect); }),
    .GetUpdateRect = Slot([](PixelMap& world, IntRect& rect) { rect = world.GetUpdateRect(); }),
    .GetDC = Slot([](PixelMap& world, DeviceContext& dc) { dc = static_cast<DeviceContext>(world.GetDevice()); }),
    .GetBits = Slot([](PixelMap& world, uint8_t*& bits) { bits = world.GetBits(); }),
    .GetRowBytes = Slot([](PixelMap& world, int32_t& rowBytes) { rowBytes = world.GetRowBytes(); }),
    .DrawTo = Slot<1>([](PixelMap& world, DeviceContext dc, int mode, const IntRect* source, const IntRect* target) {
        return world.BlitTo(dc, mode, source, target);
    }),
    .BeginDrawing = Slot([](PixelMap& world) { world.BeginDraw(); }),
    .EndDrawing = Slot([](PixelMap& world) { world.EndDraw(); }),
    .Lock = [](ZVPixelWorld*) {},
    .Unlock = [](ZVPixelWorld*) {},
    .Clear = Slot([](PixelMap& world) { world.Clear(); }),
    .SetOwner = kSetter<PixelMap, &PixelMap::ready>,
};
