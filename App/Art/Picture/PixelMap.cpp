/*
 * Keeps the geometry of an off-screen map and manages its port; the update rectangle is stored
 * relative to the origin, so that SetOrigin moves it along without touching it.
 */
#include "App/Art/Picture/PixelMap.h"

#include "App/Geometry/View/GfxPort.h"

GfxPort* PixelMap::CreatePort()
{
    // An earlier port must have gone through DeletePort by now, since the pointer to it is
    // overwritten.
    port = NewGfxPortForBitmap ? NewGfxPortForBitmap(*this) : nullptr;
    return port;
}

void PixelMap::DeletePort()
{
    delete port;
    // The destructor calls this again, so the pointer must not outlive the port.
    port = nullptr;
}

void PixelMap::SetOrigin(int16_t x, int16_t y)
{
    originX = x;
    originY = y;
}

int PixelMap::SetSize(int16_t newWidth, int16_t newHeight)
{
    width = newWidth;
    height = newHeight;
    return 0;
}

IntRect PixelMap::GetRect() const
{
    return {originX, originY, originX + width, originY + height};
}

int PixelMap::SetRect(const IntRect& rect)
{
    SetOrigin(static_cast<int16_t>(rect.left), static_cast<int16_t>(rect.top));
    return SetSize(static_cast<int16_t>(rect.right - rect.left), static_cast<int16_t>(rect.bottom - rect.top));
}

int PixelMap::SetDepth(uint16_t bitsPerPixel)
{
    depth = bitsPerPixel;
    return 0;
}

IntRect PixelMap::GetUpdateRect() const
{
    IntRect rect = updateRect;
    IntRectOffset(rect, originX, originY);
    return rect;
}

void PixelMap::SetUpdateRect(const IntRect& rect)
{
    updateRect = rect;
    IntRectOffset(updateRect, -originX, -originY);
}
