/*
 * Puts the screen's picture together from the surfaces of the visible top-level windows.
 * UncoverScreen gathers areas of the screen, each surface gathers what was drawn on it, and
 * TakeNewPixels empties both into one region. ComposeScreen walks the windows from the top down
 * and takes each frame out of what is left, so the topmost window supplies a pixel, and the ground
 * colour fills the rest.
 */
#include "Platform/User/Windows/Composition.h"

#include "Platform/User/Windows/WindowTree.h"

#include <utility>

static PixelRegion uncovered;

void UncoverScreen(const PixelRegion& area)
{
    uncovered.Add(area);
}

static bool IsOnScreen(const WindowRecord& window)
{
    return window.Has(WS_VISIBLE) && window.surface;
}

bool HasNewPixels()
{
    const std::vector<WindowRecord*>& windows = DesktopRecord().children;
    return !uncovered.IsEmpty() || std::any_of(windows.begin(), windows.end(), [](const WindowRecord* window) {
        return IsOnScreen(*window) && !window->surface->changed.IsEmpty();
    });
}

// What the user does not see yet: drawn or uncovered, and not covered by a window above.
static PixelRegion TakeNewPixels()
{
    PixelRegion result = std::exchange(uncovered, {});
    PixelRegion covered;
    for (const WindowRecord* window : DesktopRecord().children) {
        if (!IsOnScreen(*window))
            continue;
        // Emptied even where a window above hides it: when that one goes, UncoverScreen asks for
        // the area again.
        PixelRegion changed = std::exchange(window->surface->changed, {});
        changed.Move(window->frame.TopLeft());
        changed.Intersect(window->frame);
        changed.Subtract(covered);
        result.Add(changed);
        covered.Add(window->frame);
    }
    return result;
}

void ComposeScreen(const ScreenPicture& picture, bool all, std::vector<PixelRect>& painted)
{
    // Called even when everything is to be shown, since it also empties what was gathered.
    PixelRegion left = TakeNewPixels();
    if (all)
        left = RectAt({}, picture.size);
    left.Intersect(RectAt({}, picture.size));
    painted = left.Rectangles();

    for (const WindowRecord* window : DesktopRecord().children) {
        if (left.IsEmpty())
            return;
        if (!IsOnScreen(*window))
            continue;
        PixelRegion part = left;
        part.Intersect(window->frame);
        part.ForEach([&](const PixelRect& rect) {
            // With a frame whose top is 100, screen row 120 is row 20 of the surface.
            for (int32_t y = rect.top; y < rect.bottom; ++y)
                std::copy_n(window->surface->Row(y - window->frame.top) + rect.left - window->frame.left, rect.Width(),
                            picture.Row(y) + rect.left);
        });
        left.Subtract(window->frame);
    }
    const GdiColor ground = GetSysColor(COLOR_APPWORKSPACE);
    const uint32_t pixel = RedOf(ground) << 16 | GreenOf(ground) << 8 | BlueOf(ground);
    left.ForEach([&](const PixelRect& rect) {
        for (int32_t y = rect.top; y < rect.bottom; ++y)
            std::fill_n(picture.Row(y) + rect.left, rect.Width(), pixel);
    });
}
