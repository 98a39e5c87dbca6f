/*
 * Keeps a port's geometry: which part of the content is visible, and the buffers and window
 * context that must follow it. portRect is that part in content coordinates, so its top left is
 * the distance between content and view. Origin and clip are passed on to the screen context while
 * there is one.
 */
#include "App/Framework/Drawing/DrawingPort.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/Gdi/Gdi.h"

DrawingPort* NewDrawingPort(WindowHandle window, int32_t width, int32_t height)
{
    return new DrawingPort(window, width, height);
}

DrawingPort::DrawingPort(WindowHandle window, int32_t width, int32_t height) : DrawingPortBase(window, width, height)
{
    PixelRect client;
    if (width == 0 && height == 0 && GetClientRect(window, &client))
        portRect = ToIntRect(client);
    GdiSetBatchLimit(1); // feedback is seen as it is drawn
}

DrawingPort::~DrawingPort()
{
    // A context that the port does not own is left to its giver.
    if (state.ownsScreenDC)
        ReleaseDC(Handle(), state.screenDC);
    DeleteObject(pen);
    DeleteObject(brush);
}

int DrawingPort::SetVisibleRect(const IntRect& rect)
{
    const IntRect before = portRect;
    const bool isResized = alpha.ready && (WidthOf(rect) != WidthOf(before) || HeightOf(rect) != HeightOf(before));
    if (isResized && !Resize(rect)) {
        // The failed attempt has already changed portRect and perhaps one buffer, so the old size
        // is set again.
        Resize(before);
        return 0;
    }
    for (OffscreenBitmap* buffer : {&alpha, &beta})
        buffer->SetOrigin(static_cast<int16_t>(rect.left), static_cast<int16_t>(rect.top));
    portRect = rect;
    return 1;
}

int DrawingPort::Resize(const IntRect& rect)
{
    portRect = rect;
    for (OffscreenBitmap* buffer : {&alpha, &beta}) {
        // SetRect and Allocate answer 0 for success, the reverse of this method.
        if (buffer->SetRect(rect) != 0 || (!buffer->ready && buffer->Allocate(kDeviceBitmap, nullptr) != 0))
            return 0;
        buffer->Clear();
    }
    return 1;
}

void DrawingPort::SetContentRect(const IntRect& rect)
{
    alpha.SetClipRect(rect);
    beta.SetClipRect(rect);
}

void DrawingPort::SetClipRect(const IntRect& rect)
{
    clipRect = rect;
    ApplyOriginAndClip();
}

void DrawingPort::SetOrigin(int32_t x, int32_t y)
{
    // Taken before portRect moves. The clip moves along and so stays put in the window: going from
    // left 100 to 130 shifts a clip of 110 to 150 to 140 to 180.
    const int32_t dx = x - portRect.left, dy = y - portRect.top;
    clipRect = Moved(clipRect, dx, dy);
    portRect = Moved(portRect, dx, dy);
    ApplyOriginAndClip();
}

void DrawingPort::ApplyOriginAndClip()
{
    if (!state.screenDC)
        return;
    SetWindowOrgEx(state.screenDC, portRect.left, portRect.top, nullptr);
    ClipContext(state.screenDC, clipRect, {portRect.left, portRect.top});
}

void DrawingPort::ViewToContent(IntPoint& point)
{
    point = {point.x + portRect.left, point.y + portRect.top};
}

void DrawingPort::ContentToView(IntPoint& point)
{
    // With portRect.left at 100, content 130 is view 30.
    point = {point.x - portRect.left, point.y - portRect.top};
}

void DrawingPort::InvalidateContent(const IntRect& rect)
{
    InvalidateWindowRect(rect);
    AddToInvalidA(rect);
}

void DrawingPort::InvalidateWindowRect(const IntRect& rect)
{
    IntRect visible; // what lies far outside need not fit 32 bits when it is moved
    if (IntRectIntersect(rect, portRect, visible)) {
        const PixelRect inWindow = ToPixelRect(Moved(visible, -portRect.left, -portRect.top));
        InvalidateRect(Handle(), &inWindow, false);
    }
    // Records the whole rectangle, including what lies outside the window.
    AddToInvalidB(rect);
}
