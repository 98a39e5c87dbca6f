/*
 * Keeps a pixel map in a GDI bitmap and makes a memory context for it while somebody draws.
 * BeginDraw and EndDraw count their calls, and the helpers that blit, clear or set a pixel pair
 * them through OpenMap. Allocate puts a new bitmap in the place of the old one; SetSize and
 * SetDepth change their fields first, because the new bitmap is made from them, and restore them
 * on failure. A context can be attached instead of a bitmap, and is then neither made nor deleted
 * here. Origin and clip are kept in the map and applied again at each BeginDraw, since a new
 * context doesn't have them.
 */
#include "App/Framework/Drawing/OffscreenBitmap.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Framework/Drawing/MarkColor.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Kernel/Debugger.h"
#include "Platform/User/Windows/Windows.h"

#include <utility>

namespace {

constexpr int kDirectDepth = 32;
constexpr int kBytesPerPixel = 4;
constexpr uint32_t kInvertWhereBlack = 0x99; // flips the bits that the source lacks, as R2_NOTXORPEN does

// The map's context, for as long as it exists.
class OpenMap {
public:
    explicit OpenMap(PixelMap& map) : dc(static_cast<DeviceContext>(map.BeginDraw())), map(map) {}
    ~OpenMap() { map.EndDraw(); }

    const DeviceContext dc; // null when the map has no pixels

private:
    PixelMap& map;
};

uint32_t OperationOf(int mode)
{
    switch (mode) {
    case kBlitCopy:
        return SRCCOPY;
    case kBlitOr:
        return SRCPAINT;
    case kBlitXor:
        return kInvertWhereBlack;
    default:
        return NOTSRCCOPY;
    }
}

// From blue, green, red and nothing to nothing, red, green and blue.
void CopyRowAsRGB(const uint8_t* from, uint8_t* to, int32_t count)
{
    // Blue 10, green 20, red 30 become 30, 20, 10 in bytes 1 to 3. Byte 0 of the target is left as
    // it was.
    for (; count > 0; --count, from += kBytesPerPixel, to += kBytesPerPixel) {
        to[1] = from[2];
        to[2] = from[1];
        to[3] = from[0];
    }
}

} // namespace

void ClipContext(DeviceContext dc, const IntRect& clip, const IntPoint& origin)
{
    // Clip regions are in device pixels and ignore the window origin, so it is subtracted here:
    // with an origin of 10, a left edge of 15 becomes 5.
    const IntRect device = Moved(clip, -origin.x, -origin.y);
    const OwnedGdiObject region(clip.IsEmpty() ? nullptr
                                               : CreateRectRgn(device.left, device.top, device.right, device.bottom));
    // A null region takes the clipping away. Any other is copied by the call, so ours can be
    // deleted on return.
    SelectClipRgn(dc, region.get());
}

OffscreenBitmap* NewOffscreenBitmap(uint16_t depth, int16_t width, int16_t height, bool allocate, int kind)
{
    std::unique_ptr<OffscreenBitmap> map(new OffscreenBitmap(depth, width, height));
    // Allocate answers 0 for success. After a failure `map` still owns the object and deletes it.
    return map && allocate && map->Allocate(kind, nullptr) != 0 ? nullptr : map.release();
}

OffscreenBitmap* NewOffscreenBitmapCopy(DeviceContext dc)
{
    std::unique_ptr<OffscreenBitmap> map(new OffscreenBitmap);
    return map && map->AttachDevice(dc) != 0 ? nullptr : map.release();
}

OffscreenBitmap::~OffscreenBitmap()
{
    DeletePort(); // while its pixels are there
    if (!bitmap)
        return;
    // The context goes first, because a bitmap can't be deleted while it is selected into one.
    CloseContext();
    DeleteObject(bitmap);
}

int OffscreenBitmap::AttachDevice(void* device)
{
    // A map that has its own bitmap refuses, since a null `bitmap` is what marks the context as
    // the caller's.
    if (!device || bitmap)
        return 1;
    memoryDC = static_cast<DeviceContext>(device);
    ready = true;
    return 0;
}

BitmapHandle OffscreenBitmap::NewBitmap(int kind, DeviceContext reference, void*& pixels) const
{
    if (kind == kDirectBitmap && depth == kDirectDepth) {
        // The negative height puts the top row first in memory. `pixels` is set on this path
        // alone; the other kinds of bitmap leave it null.
        const BITMAPINFOHEADER header{.width = width, .height = -height, .bitsPerPixel = kDirectDepth};
        return CreateDIBSection(reference, &header, &pixels);
    }
    if (reference)
        return CreateCompatibleBitmap(reference, width, height);
    if (depth != 0)
        return CreateBitmap(width, height, 1, depth, nullptr);

    // The screen's context serves as the model because a bitmap compatible with a fresh memory
    // context would have one bit a pixel.
    const DeviceContext screen = ::GetDC(nullptr);
    const BitmapHandle made = CreateCompatibleBitmap(screen, width, height);
    ReleaseDC(nullptr, screen);
    return made;
}

int OffscreenBitmap::Allocate(int kind, void* referenceDevice)
{
    void* pixels = nullptr;
    // The new bitmap is made before anything is given up, so when this fails the old pixels, port
    // and context are untouched.
    const BitmapHandle made = NewBitmap(kind, static_cast<DeviceContext>(referenceDevice), pixels);
    if (!made)
        return 1;

    const bool hadPort = port != nullptr;
    DeletePort();
    // Without this, the new bitmap would be selected into a context that belongs to the caller.
    if (!bitmap)
        memoryDC = nullptr; // an attached one is given up
    // The old bitmap is deleted when the function returns. By then SelectObject below has put the
    // new one in its place in an open context.
    const OwnedGdiObject before(std::exchange(bitmap, made));
    bits = static_cast<uint8_t*>(pixels);
    allocation = kind;
    ready = true;
    if (memoryDC) // whoever draws goes on with the same context
        SelectObject(memoryDC, bitmap);
    return hadPort && !CreatePort();
}

void OffscreenBitmap::SetClipRect(const IntRect& rect)
{
    if (std::exchange(clipRect, rect) != rect)
        ApplyOriginAndClip();
}

void OffscreenBitmap::SetOrigin(int16_t x, int16_t y)
{
    PixelMap::SetOrigin(x, y);
    ApplyOriginAndClip();
}

int OffscreenBitmap::SetSize(int16_t newWidth, int16_t newHeight)
{
    const IntPoint before = GetSize();
    PixelMap::SetSize(newWidth, newHeight);
    // A map that isn't ready just takes the new size and gets its pixels with a later Allocate.
    const bool failed = ready && Allocate(allocation, nullptr) != 0;
    if (failed) {
        width = before.x;
        height = before.y;
    }
    SetClipRect(GetRect());
    return failed;
}

int OffscreenBitmap::SetDepth(uint16_t bitsPerPixel)
{
    const uint16_t before = std::exchange(depth, bitsPerPixel);
    if (!ready || Allocate(allocation, nullptr) == 0)
        return 0;
    depth = before;
    return 1;
}

int32_t OffscreenBitmap::GetRowBytes() const
{
    // With 32 bits and a width of 100 this is 4 * 100 = 400, a multiple of 4, so the rows of a
    // direct bitmap need no padding.
    return depth / 8 * width;
}

void* OffscreenBitmap::BeginDraw()
{
    ++openCount;
    if (bitmap && !memoryDC)
        OpenContext();
    ApplyOriginAndClip();
    return memoryDC;
}

void OffscreenBitmap::EndDraw()
{
    // An EndDraw without a BeginDraw does nothing. Without a bitmap the context is an attached one
    // and stays open.
    if (openCount > 0 && --openCount == 0 && bitmap)
        CloseContext();
}

void OffscreenBitmap::OpenContext()
{
    memoryDC = CreateCompatibleDC(nullptr);
    if (memoryDC)
        SelectObject(memoryDC, bitmap);
}

void OffscreenBitmap::CloseContext()
{
    if (memoryDC)
        DeleteDC(std::exchange(memoryDC, nullptr));
}

void OffscreenBitmap::ApplyOriginAndClip()
{
    if (!memoryDC)
        return;
    SetWindowOrgEx(memoryDC, originX, originY, nullptr);
    ClipContext(memoryDC, clipRect, GetOrigin());
}

int OffscreenBitmap::BlitTo(void* device, int mode, const IntRect* source, const IntRect* destination)
{
    const OpenMap open(*this);
    if (!open.dc || !device)
        return 1;

    const PixelRect from = ToPixelRect(source ? *source : destination ? *destination : GetRect());
    // With one rectangle given, both sides use it. With none, the whole map goes to the zero point
    // of the target.
    const PixelRect to = destination ? ToPixelRect(*destination) : source ? from : RectAt({}, from.Size());
    const DeviceContext target = static_cast<DeviceContext>(device);
    const bool isOfMarks = mode == kBlitXor;
    const GdiColor textBefore = isOfMarks ? SetTextColor(target, kMarkColor) : 0; // black of one bit takes that color
    StretchBlt(target, to.left, to.top, to.Width(), to.Height(), open.dc, from.left, from.top, from.Width(),
               from.Height(), OperationOf(mode));
    // The context is the caller's, so its text color is put back.
    if (isOfMarks)
        SetTextColor(target, textBefore);
    return 0;
}

int OffscreenBitmap::BlitToMap(PixelMap& other, int mode, const IntRect* source, const IntRect* destination)
{
    // The temporary OpenMap lives until the end of the whole expression, so the other map stays
    // open during the blit. If it has no context, BlitTo gets null and answers 1.
    return BlitTo(OpenMap(other).dc, mode, source, destination);
}

void OffscreenBitmap::Clear()
{
    if (!ready)
        return OutputDebugStringA("clear:  Not Initialized");
    const PixelRect all = ToPixelRect(GetRect());
    FillRect(OpenMap(*this).dc, &all, GetStockObject(WHITE_BRUSH));
}

void OffscreenBitmap::SetPixel(int x, int y)
{
    if (ready)
        ::SetPixel(OpenMap(*this).dc, x, y, ToGdiColor(penColour));
}

RasterArt* OffscreenBitmap::MakeRasterArt(float artWidth, float artHeight, const IntPoint& corner)
{
    const int32_t columns = SaturatingInt(artWidth), rows = SaturatingInt(artHeight);
    // `bits` is null unless the bitmap is a direct one. Subtracting the corner, already known not
    // to be negative, avoids a sum that could overflow: with a width of 100 and a corner at 30, up
    // to 70 columns fit.
    if (!bits || corner.x < 0 || corner.y < 0 || columns > width - corner.x || rows > height - corner.y)
        return nullptr;
    std::unique_ptr<RasterArt> art(new RasterArt);
    if (!art)
        return nullptr;
    RasterData* const raster = art->raster = new RasterData;
    if (!raster || !raster->AllocateRGB(columns, rows) || art->SetRectangle(0, -1, 1, 0) != 0)
        return nullptr;

    // With a width of 100 and the corner at (2, 3), the first row starts at byte 3 * 400 + 2 * 4 =
    // 1208. Source and target rows advance by their own lengths.
    for (std::ptrdiff_t row = 0; row < rows; ++row)
        CopyRowAsRGB(bits + (corner.y + row) * GetRowBytes() + corner.x * kBytesPerPixel,
                     raster->pixels + row * raster->rowBytes, columns);
    Matrix4 toSize;
    // The rectangle set above measures one unit each way, so these factors give it the size asked
    // for, fractions included, whereas the pixels are whole columns and rows.
    toSize.m[0] = artWidth;
    toSize.m[5] = artHeight;
    art->Transform(toSize, false);
    return art.release();
}
