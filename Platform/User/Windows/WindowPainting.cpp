/*
 * Keeps account of what waits to be painted and hands it out. Invalidation adds to a record's
 * update region, in client coordinates, and marks erase and frameUpdate; validation and BeginPaint
 * take away again. WindowToPaint searches the tree for the next window that waits, while PaintNow
 * sends WM_PAINT directly, without the queue. Either way the region stays until the window calls
 * BeginPaint or validates, so a WM_PAINT that does neither leaves the window waiting.
 */
#include "Platform/User/Windows/WindowPainting.h"

#include "Platform/Gdi/Regions.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/VisibleParts.h"
#include "Platform/User/Windows/WindowContexts.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

// A hint that spares searching the tree. Whatever adds to a region or marks a frame must set it;
// it goes back to false only when a search from the desktop finds nothing.
static bool mayNeedPaint = false;

// What waits to be painted.

// `area` and `parentOrigin` in surface pixels.
static void InvalidateTree(WindowRecord& window, const PixelRegion& area, PixelPoint parentOrigin)
{
    // From the parent's client area to the surface: a frame at (10, 20) under a parent origin of
    // (100, 50) lies at (110, 70). A hidden window ends the walk for its children too.
    const PixelRect frame = window.frame.Moved(parentOrigin);
    if (!window.Has(WS_VISIBLE) || !area.Meets(frame))
        return;
    PixelRegion inside = area;
    inside.Intersect(frame);
    const PixelRect client = window.client.Moved(frame.TopLeft());
    // Anything that reaches beyond the client area touches the frame. This has to be asked before
    // the area is cut down to the client area, which is all that children can cover.
    window.frameUpdate |= !client.Contains(inside.Bounds());
    inside.Intersect(client);
    for (WindowRecord* child : window.children)
        InvalidateTree(*child, inside, client.TopLeft());
    // Back from surface to client coordinates, in which `update` is kept.
    inside.Move(PixelPoint{} - client.TopLeft());
    window.update.Add(inside);
    window.erase = true;
    mayNeedPaint = true;
}

void InvalidateArea(WindowRecord& window, const PixelRegion& area)
{
    if (window.parent)
        InvalidateTree(window, area, ParentOrigin(window));
}

void InvalidateWindow(WindowRecord& window)
{
    if (window.parent)
        InvalidateArea(window, PartOnSurface(window, WindowPart::kFrame));
}

// What a window paints goes over its children, unless its style leaves them out. In its client coordinates.
static void InvalidateCovered(const WindowRecord& window, PixelRegion area)
{
    // With WS_CLIPCHILDREN the window's drawing leaves the children alone, so they need no
    // repainting.
    if (window.Has(WS_CLIPCHILDREN) || window.children.empty())
        return;
    const PixelPoint origin = PartOnSurface(window, WindowPart::kClient).TopLeft();
    area.Move(origin);
    for (WindowRecord* child : window.children)
        InvalidateTree(*child, area, origin);
}

static bool Invalidate(WindowHandle handle, PixelRegion area, bool erase)
{
    WindowRecord* window = RecordOf(handle);
    if (!window)
        return false;
    // What lies outside the client area is dropped. When nothing remains, or the window does not
    // show, the call still succeeds but records nothing.
    area.Intersect(RectAt({}, window->client.Size()));
    if (area.IsEmpty() || !IsShown(*window))
        return true;
    InvalidateCovered(*window, area);
    window->update.Add(area);
    // An earlier wish to erase stays, even when this call has none.
    window->erase |= erase;
    mayNeedPaint = true;
    return true;
}

static bool Validate(WindowHandle handle, const PixelRegion& area)
{
    WindowRecord* window = RecordOf(handle);
    if (!window)
        return false;
    window->update.Subtract(area);
    window->paintIsUnanswered = false;
    // While a part still waits, its background does too.
    if (window->update.IsEmpty())
        window->erase = false;
    return true;
}

// No rectangle means the whole client area. For an unknown window the result is empty and does not
// matter, since Invalidate and Validate then return false.
static PixelRegion AreaOrAll(WindowHandle handle, const PixelRect* rect)
{
    const WindowRecord* window = RecordOf(handle);
    return rect ? *rect : window ? RectAt({}, window->client.Size()) : PixelRect{};
}

bool InvalidateRect(WindowHandle window, const PixelRect* rect, bool erase)
{
    return Invalidate(window, AreaOrAll(window, rect), erase);
}

bool InvalidateRgn(WindowHandle window, RegionHandle region, bool erase)
{
    return region ? Invalidate(window, RegionOf(region), erase) : InvalidateRect(window, nullptr, erase);
}

bool ValidateRect(WindowHandle window, const PixelRect* rect)
{
    return Validate(window, AreaOrAll(window, rect));
}

bool ValidateRgn(WindowHandle window, RegionHandle region)
{
    return region ? Validate(window, RegionOf(region)) : ValidateRect(window, nullptr);
}

// The background of what waits, with the class's brush or by the window itself. False when it is left to do.
static bool EraseBackground(WindowHandle window, DeviceContext dc)
{
    WindowRecord* record = RecordOf(window);
    // The mark is cleared before the message goes out, so a handler that begins painting again
    // does not erase twice. With nothing to erase the answer is true, and PaintRecord::erase
    // becomes false.
    if (!record || !std::exchange(record->erase, false))
        return true;
    return SendMessageA(window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(dc), 0) != 0;
}

// Only copies the region; it goes on waiting. Without a record the caller's region is left as it
// was.
bool GetUpdateRgn(WindowHandle window, RegionHandle region)
{
    const WindowRecord* record = RecordOf(window);
    if (record)
        RegionOf(region) = record->update;
    return record && !record->update.IsEmpty();
}

DeviceContext BeginPaint(WindowHandle window, PaintRecord* paint)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return nullptr;
    record->paintIsUnanswered = false;
    // The frame comes first, and its handler may invalidate more or destroy the window, so the
    // region is taken only afterwards.
    if (std::exchange(record->frameUpdate, false)) {
        SendMessageA(window, WM_NCPAINT, 0, 0);
        record = RecordOf(window);
        if (!record)
            return nullptr;
    }
    // Emptied before anything is drawn: what is invalidated during the painting starts a new
    // region and is not lost.
    const PixelRegion toPaint = std::exchange(record->update, {});
    InvalidateCovered(*record, toPaint); // some may have been painted already
    // The smallest rectangle around all parts: (0, 0)-(10, 10) and (50, 50)-(60, 60) give (0,
    // 0)-(60, 60).
    paint->rect = toPaint.Bounds();
    paint->dc = OpenPaintContext(window, toPaint);
    paint->erase = !EraseBackground(window, paint->dc);
    return paint->dc;
}

bool EndPaint(WindowHandle window, const PaintRecord* paint)
{
    return ReleaseDC(window, paint->dc);
}

// Painting in its turn.

static bool CanPaint(const WindowRecord& window)
{
    return window.Has(WS_VISIBLE) && window.redraws;
}

// Goes down the tree, the topmost child first. A window that is hidden or has its redrawing off
// keeps its whole branch from being found, though what waits there stays recorded.
static WindowRecord* FindWaiting(WindowRecord& window)
{
    if (!CanPaint(window))
        return nullptr;
    if (window.frameUpdate || !window.update.IsEmpty())
        return &window;
    for (WindowRecord* child : window.children)
        if (WindowRecord* found = FindWaiting(*child))
            return found;
    return nullptr;
}

// Sends WM_NCPAINT when only the frame waits. True when there is a client area to paint.
static bool PaintFrameFirst(WindowHandle window)
{
    // The window must exist. When the client area waits as well, frameUpdate is left alone,
    // because BeginPaint sends WM_NCPAINT itself.
    WindowRecord* record = RecordOf(window);
    if (record->update.IsEmpty() && std::exchange(record->frameUpdate, false))
        SendMessageA(window, WM_NCPAINT, 0, 0);
    record = RecordOf(window);
    return record && !record->update.IsEmpty();
}

WindowHandle WindowToPaint()
{
    // A window with only its frame waiting is dealt with on the spot and its mark cleared, so the
    // next search gets past it.
    while (mayNeedPaint) {
        const WindowRecord* found = FindWaiting(DesktopRecord());
        if (!found) {
            mayNeedPaint = false;
            return nullptr;
        }
        const WindowHandle window = found->handle;
        if (PaintFrameFirst(window))
            return window;
    }
    return nullptr;
}

void PaintNow(WindowHandle window)
{
    WindowRecord* record = RecordOf(window);
    if (!record || !CanPaint(*record))
        return;
    if (PaintFrameFirst(window))
        SendMessageA(window, WM_PAINT, 0, 0);
    record = RecordOf(window);
    // Children come after the parent, since its BeginPaint may have invalidated what it paints
    // over. They are looked up by handle, as any WM_PAINT may destroy some.
    if (record && mayNeedPaint)
        for (WindowHandle child : HandlesOf(record->children))
            PaintNow(child);
}

bool UpdateWindow(WindowHandle window)
{
    // A window that exists but does not show is left unpainted, and the answer is still true.
    const WindowRecord* record = RecordOf(window);
    if (record && IsShown(*record)) {
        PaintNow(window);
        TakeInEvents(); // who paints at once may be busy for long: the screen shows it when a frame is due
    }
    return record;
}
