#pragma once

#include "App/Geometry/IntPoint.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/View/RgbaColor.h"
#include "App/System/Allocation.h"

class GfxPort;
class RasterArt;

// An off-screen picture: a rectangle of pixels with an origin in the space of whoever draws on it. The
// base has no pixels; it keeps the geometry, and does nothing where a kind of map can do nothing.
//
// Origins and sizes have 16 bits.
class PixelMap : public Allocated {
public:
    PixelMap() : PixelMap(1, 0, 0) {}
    PixelMap(uint16_t depth, int16_t width, int16_t height) : depth(depth), width(width), height(height) {}
    PixelMap(const PixelMap&) = delete;
    PixelMap& operator=(const PixelMap&) = delete;
    virtual ~PixelMap() { DeletePort(); }

    // A port of the 2D graphics library on the map, which has one at a time; null on failure.
    GfxPort* CreatePort();
    void DeletePort();

    virtual int AttachDevice(void* /*device*/) { return 0; }
    virtual int Allocate(int /*kind*/, void* /*referenceDevice*/) { return 0; } // 1 on failure
    virtual void SetClipRect(const IntRect& rect) { clipRect = rect; }
    virtual IntRect GetClipRect() const { return clipRect; }
    virtual IntPoint GetOrigin() const { return {originX, originY}; }
    virtual void SetOrigin(int16_t x, int16_t y);
    virtual IntPoint GetSize() const { return {width, height}; }
    virtual int SetSize(int16_t newWidth, int16_t newHeight); // 1 on failure
    virtual IntRect GetRect() const;
    virtual int SetRect(const IntRect& rect); // the answer of SetSize

    virtual int BlitTo(void* /*device*/, int /*mode*/, const IntRect* /*source*/, const IntRect* /*destination*/)
    {
        return 0;
    }
    virtual int BlitToMap(PixelMap& /*other*/, int /*mode*/, const IntRect* /*source*/, const IntRect* /*destination*/)
    {
        return 0;
    }
    virtual void Clear() {}
    // The pixels from the corner on; null without memory, or when there are not so many.
    virtual RasterArt* MakeRasterArt(float /*width*/, float /*height*/, const IntPoint& /*corner*/ = {})
    {
        return nullptr;
    }
    virtual void* BeginDraw() { return nullptr; } // the device to draw on
    virtual void EndDraw() {}
    virtual int SetDepth(uint16_t bitsPerPixel);
    virtual void SetPixel(int x, int y) = 0; // in the pen's colour
    virtual void* GetDevice() { return nullptr; }
    virtual uint8_t* GetBits() = 0;
    virtual int32_t GetRowBytes() const = 0;

    // The bounds of what its user has drawn into it; they move with the origin.
    IntRect GetUpdateRect() const;
    void SetUpdateRect(const IntRect& rect);

    bool ready = false; // has its pixels
    RgbaColor penColour;
    RgbaColor backColour{255, 255, 255, 255};
    GfxPort* port = nullptr; // owned

protected:
    uint16_t depth; // bits per pixel
    int32_t width;
    int32_t height;
    int32_t originX = 0;
    int32_t originY = 0;
    IntRect clipRect;
    IntRect updateRect; // relative to the origin
};
