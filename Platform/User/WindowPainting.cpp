/*
 * Keeps what of each window still has to be painted, and hands out contexts that are clipped to
 * what of it can be seen. Each invalidation adds to update regions in client coordinates and sets
 * mayNeedPaint; WindowToPaint and PaintNow look for such windows, and BeginPaint takes the region
 * away and opens a context clipped to it. A top-level window and all windows inside it draw on one
 * surface, so visible areas are reckoned in its pixels. PlaceChange compares what was seen before
 * and after a change, moves the pixels that can be kept, invalidates the rest and refreshes the
 * open contexts.
 */
#include "Platform/User/WindowPainting.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Regions.h"
#include "Platform/User/Composition.h"
#include "Platform/User/InputQueue.h"
#include "Platform/User/MessageLoop.h"
#include "Platform/User/WindowTree.h"

#include <utility>

namespace {

// Holds what AreaOf needs to work out the context's area again at any time. The window is kept by
// handle, so that one that has gone is noticed.
struct WindowContext {
    DeviceContext dc;
    WindowHandle window;
    WindowPart part;
    bool isForPaint;
    PixelRegion toPaint; // in client coordinates
};

} // namespace

// Entries stay from OpenContext until ReleaseDC. A context that is not in here does not follow
// when windows move.
static std::vector<WindowContext> contexts;
// Set by each invalidation and cleared only when WindowToPaint has searched the whole tree in
// vain, so that further calls need no search.
static bool mayNeedPaint = false;

// The parent's client area in surface pixels; of top-level windows, what makes their frame begin at (0, 0).
static PixelPoint ParentOrigin(const WindowRecord& window)
{
    // A frame at (100, 50) gives (-100, -50); moved by this, the frame begins at (0, 0).
    if (IsTopLevel(window))
        return PixelPoint{} - window.frame.TopLeft();
    // A frame is relative to the parent's client area, and a client area to its own frame, so the
    // sum climbs level by level. For the child of a top-level window at (100, 50) whose client
    // area begins at (4, 23): (-100, -50) + (100, 50) + (4, 23) = (4, 23).
    return ParentOrigin(*window.parent) + window.parent->frame.TopLeft() + window.parent->client.TopLeft();
}

static PixelRect PartOnSurface(const WindowRecord& window, WindowPart part)
{
    const PixelRect frame = window.frame.Moved(ParentOrigin(window));
    return part == WindowPart::kFrame ? frame : window.client.Moved(frame.TopLeft());
}

PixelRegion VisiblePart(const WindowRecord& window, WindowPart part)
{
    // With redrawing off nothing counts as visible, so contexts on the window draw nothing until
    // it is on again.
    if (!window.parent || !IsShown(window) || !window.redraws)
        return {};
    PixelRegion visible(PartOnSurface(window, part));
    // Every ancestor's client area cuts the region, up to the top-level window. What covers that
    // one is left to ComposeScreen, as each top-level window has a surface of its own.
    for (const WindowRecord* record = &window; !IsTopLevel(*record); record = record->parent) {
        visible.Intersect(PartOnSurface(*record->parent, WindowPart::kClient));
        // Such a window may draw over its siblings, but the ancestors further up still cut it.
        if (!record->Has(WS_CLIPSIBLINGS))
            continue;
        const PixelPoint origin = ParentOrigin(*record);
        for (const WindowRecord* sibling : record->parent->children) {
            // Children are listed from the top down: those before the record cover it, those after
            // it lie below.
            if (sibling == record)
                break;
            if (sibling->Has(WS_VISIBLE))
                visible.Subtract(sibling->frame.Moved(origin));
        }
    }
    // Without this style the window draws over its children, which is why Invalidate then queues
    // them as well.
    if (part == WindowPart::kClient && window.Has(WS_CLIPCHILDREN)) {
        const PixelPoint origin = PartOnSurface(window, part).TopLeft();
        for (const WindowRecord* child : window.children)
            if (child->Has(WS_VISIBLE))
                visible.Subtract(child->frame.Moved(origin));
    }
    return visible;
}

// What waits to be painted.

// `area` and `parentOrigin` in surface pixels.
static void InvalidateTree(WindowRecord& window, const PixelRegion& area, PixelPoint parentOrigin)
{
    const PixelRect frame = window.frame.Moved(parentOrigin);
    if (!window.Has(WS_VISIBLE) || !area.Meets(frame))
        return;
    PixelRegion inside = area;
    inside.Intersect(frame);
    const PixelRect client = window.client.Moved(frame.TopLeft());
    // Must come before the cut to the client area, since what lies outside it is the frame's. The
    // bounds are enough: a rectangle contains a region exactly when it contains the region's
    // bounds.
    window.frameUpdate |= !client.Contains(inside.Bounds());
    inside.Intersect(client);
    // The children need the area while it is still in surface pixels; after this it is moved to
    // client coordinates for the window's own region.
    for (WindowRecord* child : window.children)
        InvalidateTree(*child, inside, client.TopLeft());
    inside.Move(PixelPoint{} - client.TopLeft());
    window.update.Add(inside);
    window.erase = true;
    mayNeedPaint = true;
}

void InvalidateWindow(WindowRecord& window)
{
    if (window.parent)
        InvalidateTree(window, PartOnSurface(window, WindowPart::kFrame), ParentOrigin(window));
}

static bool Invalidate(WindowHandle handle, PixelRegion area, bool erase)
{
    WindowRecord* window = RecordOf(handle);
    if (!window)
        return false;
    area.Intersect(RectAt({}, window->client.Size()));
    // A hidden window gathers nothing, yet the call succeeds: only a handle without a record gives
    // false.
    if (area.IsEmpty() || !IsShown(*window))
        return true;
    // The window will paint over its children, so they must be painted again after it. With
    // WS_CLIPCHILDREN their pixels stay untouched and they are left alone.
    if (!window->Has(WS_CLIPCHILDREN) && !window->children.empty()) {
        const PixelPoint origin = PartOnSurface(*window, WindowPart::kClient).TopLeft();
        PixelRegion onSurface = area;
        onSurface.Move(origin);
        for (WindowRecord* child : window->children)
            InvalidateTree(*child, onSurface, origin);
    }
    window->update.Add(area);
    // An earlier wish to erase stays, even when a later call does not ask for it.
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
    // Otherwise an old wish to erase would be carried over to the next invalidation that does not
    // ask for it.
    if (window->update.IsEmpty())
        window->erase = false;
    return true;
}

static PixelRegion AreaOrAll(WindowHandle handle, const PixelRect* rect)
{
    const WindowRecord* window = RecordOf(handle);
    // No rectangle means the whole client area. Without a record the result is empty, and it is
    // Invalidate or Validate that then reports the failure.
    return rect ? *rect : window ? RectAt({}, window->client.Size()) : PixelRect{};
}

bool InvalidateRect(WindowHandle window, const PixelRect* rect, bool erase)
{
    return Invalidate(window, AreaOrAll(window, rect), erase);
}

bool InvalidateRgn(WindowHandle window, RegionHandle region, bool erase)
{
    // Invalidate takes its area by value, so cutting it to the client area leaves the caller's
    // region as it is.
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
    // The flag is taken before the message goes out, so that a window that comes here again while
    // it erases is not asked twice. Nothing to erase counts as done.
    if (!record || !std::exchange(record->erase, false))
        return true;
    return SendMessageA(window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(dc), 0) != 0;
}

bool GetUpdateRgn(WindowHandle window, RegionHandle region, bool erase)
{
    const WindowRecord* record = RecordOf(window);
    if (!record)
        return false;
    RegionOf(region) = record->update;
    if (erase && !record->update.IsEmpty()) {
        const DeviceContext dc = GetDC(window);
        // Clipped to what waits, so that the erasing leaves the valid parts of the window alone.
        SelectClipRgn(dc, region);
        EraseBackground(window, dc);
        ReleaseDC(window, dc);
    }
    // The copy answers, not the record: the window may have been destroyed while it erased.
    return !RegionOf(region).IsEmpty();
}

// Contexts.

static const std::shared_ptr<Surface>& NoSurface()
{
    // One pixel shared by all contexts that have nowhere to draw. They come with an empty visible
    // region.
    static const auto surface = std::make_shared<Surface>(PixelSize{1, 1});
    return surface;
}

static SurfaceArea AreaOf(const WindowContext& context)
{
    const WindowRecord* window = RecordOf(context.window);
    // A handle without a record still gets a context, with the size of the desktop and nothing
    // visible.
    if (!window || !window->parent)
        return {NoSurface(), {}, DesktopRecord().frame.Size(), {}};
    const PixelRect rect = PartOnSurface(*window, context.part);
    const std::shared_ptr<Surface>& surface = TopLevelOf(*window).surface;
    // The surface comes with FitSurface, when a place change ends with the window visible. Until
    // then the context has its right size but shows nothing.
    if (!surface)
        return {NoSurface(), rect.TopLeft(), rect.Size(), {}};
    SurfaceArea area = {surface, rect.TopLeft(), rect.Size(), VisiblePart(*window, context.part)};
    if (context.isForPaint) {
        // Kept in client coordinates, the region still fits when the window moves in the middle of
        // its painting.
        PixelRegion toPaint = context.toPaint;
        toPaint.Move(rect.TopLeft());
        area.visible.Intersect(toPaint);
    }
    return area;
}

static DeviceContext OpenContext(WindowContext context)
{
    context.dc = CreateSurfaceContext(AreaOf(context));
    if (context.dc)
        contexts.push_back(std::move(context));
    return context.dc;
}

static void RefreshContexts()
{
    for (const WindowContext& context : contexts)
        SetSurfaceArea(context.dc, AreaOf(context));
}

void ForgetContextsOf(const WindowRecord& window)
{
    // The contexts stay in the list and must still be released; until then they have no size and
    // draw nothing.
    for (const WindowContext& context : contexts)
        if (context.window == window.handle)
            SetSurfaceArea(context.dc, {NoSurface(), {}, {}, {}});
}

DeviceContext GetDC(WindowHandle window)
{
    return OpenContext({nullptr, window, WindowPart::kClient, false, {}});
}

DeviceContext GetWindowDC(WindowHandle window)
{
    return OpenContext({nullptr, window, WindowPart::kFrame, false, {}});
}

bool ReleaseDC(WindowHandle, DeviceContext dc)
{
    // The context alone finds its entry, whatever window is given. One that is not in the list,
    // such as one released twice, is not deleted again and gives false.
    return std::erase_if(contexts, [&](const WindowContext& context) { return context.dc == dc; }) > 0 && DeleteDC(dc);
}

DeviceContext BeginPaint(WindowHandle window, PaintRecord* paint)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return nullptr;
    record->paintIsUnanswered = false;
    if (std::exchange(record->frameUpdate, false)) {
        SendMessageA(window, WM_NCPAINT, 0, 0);
        // The window may have been destroyed while it painted its frame, so the old pointer must
        // not be used.
        record = RecordOf(window);
        if (!record)
            return nullptr;
    }
    // Taken away before anything is drawn: what is invalidated during the painting gathers anew
    // and leads to another WM_PAINT.
    const PixelRegion toPaint = std::exchange(record->update, {});
    paint->rect = toPaint.Bounds();
    paint->dc = OpenContext({nullptr, window, WindowPart::kClient, true, toPaint});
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

// Parents come before their children, since a parent may paint over them. A hidden window ends the
// search in its branch, so what waits in there does not keep WindowToPaint busy.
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
    // The handle must have a record here; both callers have just made sure of it.
    WindowRecord* record = RecordOf(window);
    // When the client area waits too, the flag is left for BeginPaint, which sends WM_NCPAINT
    // itself. So the frame is not painted twice.
    if (record->update.IsEmpty() && std::exchange(record->frameUpdate, false))
        SendMessageA(window, WM_NCPAINT, 0, 0);
    record = RecordOf(window);
    return record && !record->update.IsEmpty();
}

WindowHandle WindowToPaint()
{
    // Frames that wait alone are painted on the way, so this call can send messages. The window
    // returned keeps its update region, and is found again until BeginPaint or a validation takes
    // it.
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
    // Goes by handles, because each WM_PAINT may create or destroy windows; every call looks up
    // its own record.
    if (record && mayNeedPaint)
        for (WindowHandle child : HandlesOf(record->children))
            PaintNow(child);
}

bool UpdateWindow(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (record && IsShown(*record)) {
        PaintNow(window);
        TakeInEvents(); // who paints at once may be busy for long: the screen shows it when a frame is due
    }
    return record;
}

// Changes of place.

static PixelRegion Seen(const WindowRecord& window)
{
    // Top-level windows count with their whole frame in screen pixels, even where others cover
    // them; the composition sorts that out.
    if (IsTopLevel(window))
        return window.Has(WS_VISIBLE) ? PixelRegion(window.frame) : PixelRegion();
    return VisiblePart(window, WindowPart::kFrame);
}

// Must be made before the change, as it notes what was seen until then. The record has to outlive
// it, since it is held by reference.
PlaceChange::PlaceChange(WindowRecord& window) : window(window), before(Seen(window)), frame(window.frame)
{
}

// Rows in the order that reads each pixel before it is overwritten.
static void MovePixels(Surface& surface, const PixelRegion& to, PixelPoint by)
{
    const PixelRect bounds = to.Bounds();
    // All pixels are read into a block before the first is written, so old and new place may
    // overlap in any direction.
    std::vector<uint32_t> block(static_cast<size_t>(bounds.Width()) * bounds.Height());
    const auto inBlock = [&](int32_t x, int32_t y) {
        return block.data() + static_cast<size_t>(y - bounds.top) * bounds.Width() + (x - bounds.left);
    };
    to.ForEach([&](const PixelRect& rect) {
        // Moved by (0, 10), target row 30 is read from row 20.
        for (int32_t y = rect.top; y < rect.bottom; ++y)
            std::copy_n(surface.Row(y - by.y) + rect.left - by.x, rect.Width(), inBlock(rect.left, y));
    });
    to.ForEach([&](const PixelRect& rect) {
        for (int32_t y = rect.top; y < rect.bottom; ++y)
            std::copy_n(inBlock(rect.left, y), rect.Width(), surface.Row(y) + rect.left);
    });
    surface.changed.Add(to);
}

static void FitSurface(WindowRecord& window)
{
    const PixelSize size = {std::max(1, window.frame.Width()), std::max(1, window.frame.Height())};
    if (window.surface && window.surface->Size() == size)
        return;
    auto surface = std::make_shared<Surface>(size);
    const GdiColor face = GetSysColor(COLOR_BTNFACE);
    const uint32_t pixel = RedOf(face) << 16 | GreenOf(face) << 8 | BlueOf(face);
    const PixelSize old = window.surface ? window.surface->Size() : PixelSize{};
    for (int32_t y = 0; y < size.height; ++y) {
        // From 200 by 100 to 300 by 120, rows 0 to 99 keep 200 pixels and get 100 in the face
        // colour; rows 100 to 119 keep none.
        const int32_t kept = y < old.height ? std::min(old.width, size.width) : 0;
        if (kept > 0)
            std::copy_n(window.surface->Row(y), kept, surface->Row(y));
        std::fill(surface->Row(y) + kept, surface->Row(y) + size.width, pixel);
    }
    window.surface = std::move(surface);
}

void PlaceChange::Finish()
{
    const PixelRegion after = Seen(window);
    const bool hasNewSize = window.frame.Size() != frame.Size();
    if (IsTopLevel(window)) {
        if (window.Has(WS_VISIBLE))
            FitSurface(window);
        UncoverScreen(before);
        UncoverScreen(after);
        // A window that was only moved or raised takes its finished surface along and need not
        // paint.
        if (hasNewSize || before.IsEmpty())
            InvalidateWindow(window);
    } else {
        const PixelPoint by = window.frame.TopLeft() - frame.TopLeft();
        PixelRegion isNew = after;
        const std::shared_ptr<Surface>& surface = TopLevelOf(window).surface;
        // Pixels can be moved only if they are the window's own: both styles together make sure
        // that neither siblings above it nor the parent have drawn into them.
        if (!hasNewSize && surface && window.Has(WS_CLIPSIBLINGS) && window.parent->Has(WS_CLIPCHILDREN)) {
            // In a parent 200 wide, a window 100 wide moves from 130 to 50. It showed columns 130
            // to 200, which become 50 to 120; after the move 50 to 150 show, so only 120 to 150
            // are new.
            PixelRegion kept = before;
            kept.Move(by);
            kept.Intersect(after);
            isNew.Subtract(kept);
            if (by != PixelPoint{} && !kept.IsEmpty())
                MovePixels(*surface, kept, by);
        }
        PixelRegion uncovered = before;
        uncovered.Subtract(after);
        // Through the parent this also reaches the siblings that lay below.
        InvalidateTree(*window.parent, uncovered, ParentOrigin(*window.parent));
        InvalidateTree(window, isNew, ParentOrigin(window));
    }
    // Comes last, as it needs the new frames and surfaces. All contexts are refreshed, because
    // those of siblings, parents and children may see more or less now.
    RefreshContexts();
}

// What the graphics library needs to draw on windows that it knows by their handle.
static const bool windowContextsAreKnown = [] {
    // Set while the program's static variables are initialised; the constant exists only to run
    // this. These contexts go into the same list as all others and must be given back.
    contextPixelAccess.getWindowContext = [](void* window) -> void* {
        return GetDC(static_cast<WindowHandle>(window));
    };
    contextPixelAccess.releaseWindowContext = [](void* window, void* context) {
        ReleaseDC(static_cast<WindowHandle>(window), static_cast<DeviceContext>(context));
    };
    return true;
}();
