/*
 * Copies whole bitmaps, given by handle or by resource id, into a device context. All drawing ends
 * in Combine, which lends the bitmap to a temporary memory context for one BitBlt. Bitmaps loaded
 * here belong to an OwnedGdiObject and last no longer than the call.
 */
#include "App/Framework/Drawing/Bitmaps.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "Platform/Gdi/Gdi.h"

static OwnedGdiObject LoadBitmapResource(int id)
{
    return OwnedGdiObject(id ? LoadBitmapA(application->resourceModule, id) : nullptr);
}

static PixelSize SizeOf(BitmapHandle bitmap)
{
    BitmapDescription description;
    GetObjectA(bitmap, &description);
    return {description.width, description.height};
}

static void Combine(DeviceContext dc, BitmapHandle bitmap, PixelPoint at, PixelSize size, uint32_t operation)
{
    const DeviceContext source = bitmap ? CreateCompatibleDC(dc) : nullptr;
    if (!source)
        return;
    const GdiHandle before = SelectObject(source, bitmap);
    BitBlt(dc, at.x, at.y, size.width, size.height, source, 0, 0, operation);
    // The bitmap has to be out of the context before its owner deletes it.
    SelectObject(source, before);
    DeleteDC(source);
}

void BlitBitmap(DeviceContext dc, BitmapHandle bitmap, int32_t x, int32_t y)
{
    Combine(dc, bitmap, {x, y}, SizeOf(bitmap), SRCCOPY);
}

void DrawBitmapResource(DeviceContext dc, int id, int32_t x, int32_t y)
{
    BlitBitmap(dc, LoadBitmapResource(id).get(), x, y);
}

void DrawMaskedBitmap(DeviceContext dc, int imageId, int maskId, int32_t x, int32_t y, bool useMask)
{
    const OwnedGdiObject mask = LoadBitmapResource(useMask ? maskId : 0);
    const OwnedGdiObject image = LoadBitmapResource(imageId);
    const PixelSize size = SizeOf(image ? image.get() : mask.get());
    if (mask) {
        const GdiColor background = SetBkColor(dc, MakeColor(255, 255, 255));
        // Black in the mask turns the target white, white leaves it alone. SRCAND below then sets
        // the image on the white part, and keeps the background wherever the image itself is
        // white.
        Combine(dc, mask.get(), {x, y}, size, MERGEPAINT);
        SetBkColor(dc, background);
    }
    Combine(dc, image.get(), {x, y}, size, mask ? SRCAND : SRCCOPY);
}

PixelSize BitmapResourceSize(int id)
{
    return SizeOf(LoadBitmapResource(id).get());
}
