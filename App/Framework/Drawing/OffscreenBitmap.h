#pragma once

#include "App/Art/Picture/PixelMap.h"
#include "Platform/Gdi/GdiObjects.h"

enum BitmapAllocation {
    kDeviceBitmap = 0,
    kDirectBitmap = 1, // with 32 bits a pixel: GetBits has them, from the top row down, as blue, green, red and 0
};

// A pixel map in a bitmap of the platform. Its devices are device contexts.
class OffscreenBitmap : public PixelMap {
public:
    OffscreenBitmap() = default;
    OffscreenBitmap(uint16_t depth, int16_t width, int16_t height) : PixelMap(depth, width, height) {}
    ~OffscreenBitmap() override;

    int AttachDevice(void* device) override; // a memory context that stays the caller's
    // As deep as the reference when there is one, else as its own depth says; 0 is that of the screen. A failure keeps
    // the pixels of before.
    int Allocate(int kind, void* referenceDevice) override;

    void SetClipRect(const IntRect& rect) override; // an empty one clips nothing
    void SetOrigin(int16_t x, int16_t y) override;
    int SetSize(int16_t newWidth, int16_t newHeight) override; // the pixels are lost, as with the next
    int SetDepth(uint16_t bitsPerPixel) override;

    // By a BlitMode; either rectangle stands for the other when that is null, and the whole map for both. 1 when there
    // is nothing to copy from or to.
    int BlitTo(void* device, int mode, const IntRect* source, const IntRect* destination) override;
    int BlitToMap(PixelMap& other, int mode, const IntRect* source, const IntRect* destination) override;
    void Clear() override; // to white
    RasterArt* MakeRasterArt(float artWidth, float artHeight, const IntPoint& corner = {}) override;

    // Calls nest; the context is there from the first until the last has ended.
    void* BeginDraw() override;
    void EndDraw() override;
    void SetPixel(int x, int y) override;
    void* GetDevice() override { return memoryDC; }
    DeviceContext GetDC() const { return memoryDC; }
    uint8_t* GetBits() override { return bits; }
    int32_t GetRowBytes() const override;

private:
    BitmapHandle NewBitmap(int kind, DeviceContext reference, void*& pixels) const;
    void OpenContext();
    void CloseContext();
    void ApplyOriginAndClip();

    BitmapHandle bitmap = nullptr; // owned; null when a context is attached
    DeviceContext memoryDC = nullptr;
    uint8_t* bits = nullptr;
    int allocation = kDeviceBitmap;
    int openCount = 0;
};

// The caller's; null on failure.
OffscreenBitmap* NewOffscreenBitmap(uint16_t depth, int16_t width, int16_t height, bool allocate, int kind);
OffscreenBitmap* NewOffscreenBitmapCopy(DeviceContext dc); // on the pixels of that memory context

// Lets the context draw only within `clip`, given in the coordinates that have `origin` at its top left.
void ClipContext(DeviceContext dc, const IntRect& clip, const IntPoint& origin);
