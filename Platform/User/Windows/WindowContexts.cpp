/*
 * Keeps the list of open contexts that draw on windows and tells each which part of which surface
 * it may touch. AreaOf derives this from the present state of the window, once on opening and
 * again in RefreshContexts. A context whose window is gone or has no surface gets a shared surface
 * of one pixel and nothing visible, so it can be kept until it is released.
 */
#include "Platform/User/Windows/WindowContexts.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/User/Windows/VisibleParts.h"
#include "Platform/User/Windows/WindowTree.h"

namespace {

struct WindowContext {
    DeviceContext dc;
    WindowHandle window;
    WindowPart part;
    bool isForPaint;
    // Stays in client coordinates, so it remains right when the window moves.
    PixelRegion toPaint; // in client coordinates
};

} // namespace

static std::vector<WindowContext> contexts;

static const std::shared_ptr<Surface>& NoSurface()
{
    static const auto surface = std::make_shared<Surface>(PixelSize{1, 1});
    return surface;
}

static SurfaceArea AreaOf(const WindowContext& context)
{
    const WindowRecord* window = RecordOf(context.window);
    // Also the case of the desktop, which has no parent: such a context has the desktop's size but
    // shows nothing.
    if (!window || !window->parent)
        return {NoSurface(), {}, DesktopRecord().frame.Size(), {}};
    const PixelRect rect = PartOnSurface(*window, context.part);
    const std::shared_ptr<Surface>& surface = TopLevelOf(*window).surface;
    if (!surface)
        return {NoSurface(), rect.TopLeft(), rect.Size(), {}};
    SurfaceArea area = {surface, rect.TopLeft(), rect.Size(), VisiblePart(*window, context.part)};
    if (context.isForPaint) {
        PixelRegion toPaint = context.toPaint;
        // With the client area at (4, 23), a part that begins at (0, 0) is moved to (4, 23) before
        // it cuts the visible region.
        toPaint.Move(rect.TopLeft());
        area.visible.Intersect(toPaint);
    }
    return area;
}

static DeviceContext OpenContext(WindowContext context)
{
    // A context that could not be made is not listed, and the caller gets null. The handle is a
    // plain pointer, so it can still be read after the move below.
    context.dc = CreateSurfaceContext(AreaOf(context));
    if (context.dc)
        contexts.push_back(std::move(context));
    return context.dc;
}

void RefreshContexts()
{
    for (const WindowContext& context : contexts)
        SetSurfaceArea(context.dc, AreaOf(context));
}

void ForgetContextsOf(const WindowRecord& window)
{
    // The contexts stay in the list and keep their handles until ReleaseDC. They merely let go of
    // the window's surface.
    for (const WindowContext& context : contexts)
        if (context.window == window.handle)
            SetSurfaceArea(context.dc, {NoSurface(), {}, {}, {}});
}

DeviceContext OpenPaintContext(WindowHandle window, const PixelRegion& toPaint)
{
    return OpenContext({nullptr, window, WindowPart::kClient, true, toPaint});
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
    // Only a context from this list is deleted, and it leaves the list first, so that
    // RefreshContexts cannot reach a deleted one. The window argument plays no part.
    return std::erase_if(contexts, [&](const WindowContext& context) { return context.dc == dc; }) > 0 && DeleteDC(dc);
}

// What the graphics library needs to draw on windows that it knows by their handle.
static const bool windowContextsAreKnown = [] {
    // Set while static variables are initialized, without a call from elsewhere.
    contextPixelAccess.getWindowContext = [](void* window) -> void* {
        return GetDC(static_cast<WindowHandle>(window));
    };
    contextPixelAccess.releaseWindowContext = [](void* window, void* context) {
        ReleaseDC(static_cast<WindowHandle>(window), static_cast<DeviceContext>(context));
    };
    return true;
}();
