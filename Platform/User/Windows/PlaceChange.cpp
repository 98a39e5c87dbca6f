/*
 * Brings the pixels up to date after a window was moved, sized, shown, hidden or restacked. The
 * constructor notes what was seen, the caller then changes the record, and Finish compares the two
 * states. Top-level windows have a surface of their own and only uncover the screen, while
 * children share that surface and have their pixels moved in it or painted anew.
 */
#include "Platform/User/Windows/PlaceChange.h"

#include "Platform/User/Windows/Composition.h"
#include "Platform/User/Windows/VisibleParts.h"
#include "Platform/User/Windows/WindowContexts.h"
#include "Platform/User/Windows/WindowPainting.h"
#include "Platform/User/Windows/WindowTree.h"

// For a top-level window this is the whole frame, whatever other windows cover it.
static PixelRegion Seen(const WindowRecord& window)
{
    if (IsTopLevel(window))
        return window.Has(WS_VISIBLE) ? PixelRegion(window.frame) : PixelRegion();
    return VisiblePart(window, WindowPart::kFrame);
}

PlaceChange::PlaceChange(WindowRecord& window) : window(window), before(Seen(window)), frame(window.frame)
{
}

// Through a copy, since the two places may share pixels.
static void MovePixels(Surface& surface, const PixelRegion& to, PixelPoint by)
{
    const PixelRect bounds = to.Bounds();
    std::vector<uint32_t> block(static_cast<size_t>(bounds.Width()) * bounds.Height());
    const auto inBlock = [&](int32_t x, int32_t y) {
        return block.data() + static_cast<size_t>(y - bounds.top) * bounds.Width() + (x - bounds.left);
    };
    // All rows are read before the first is written. The source lies at the target minus the
    // distance: moved by 10, x 50 is read from x 40.
    to.ForEach([&](const PixelRect& rect) {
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
    // An empty frame still gets a surface of one pixel.
    const PixelSize size = {std::max(1, window.frame.Width()), std::max(1, window.frame.Height())};
    if (window.surface && window.surface->Size() == size)
        return;
    const GdiColor face = GetSysColor(COLOR_BTNFACE);
    auto surface = std::make_shared<Surface>(size, RedOf(face) << 16 | GreenOf(face) << 8 | BlueOf(face));
    // Only the common part is copied: from 200 by 100 to 300 by 80, that is 200 by 80. Without an
    // old surface the loop does not run, so the null pointer is not touched.
    const PixelSize old = window.surface ? window.surface->Size() : PixelSize{};
    for (int32_t y = 0; y < std::min(old.height, size.height); ++y)
        std::copy_n(window.surface->Row(y), std::min(old.width, size.width), surface->Row(y));
    window.surface = std::move(surface);
}

void PlaceChange::FinishTopLevel()
{
    if (window.Has(WS_VISIBLE))
        FitSurface(window);
    UncoverScreen(before);
    UncoverScreen(Seen(window));
    // A mere move needs no painting, since the surface goes along with its window.
    if (window.frame.Size() != frame.Size() || before.IsEmpty())
        InvalidateWindow(window);
}

void PlaceChange::FinishChild()
{
    const PixelRegion after = Seen(window);
    const PixelPoint by = window.frame.TopLeft() - frame.TopLeft();
    // Without these two styles the old area may hold pixels of siblings above or of the parent,
    // which must not be moved along.
    const bool keepsPixels = window.frame.Size() == frame.Size() && TopLevelOf(window).surface &&
                             window.Has(WS_CLIPSIBLINGS) && window.parent->Has(WS_CLIPCHILDREN);
    PixelRegion isNew = after;
    if (keepsPixels) {
        // Suppose x 30 to 110 was visible and the window moves left by 30 to show 0 to 100. Then 0
        // to 80 is kept and only 80 to 100 is painted.
        PixelRegion kept = before;
        kept.Move(by);
        kept.Intersect(after);
        isNew.Subtract(kept);
        if (by != PixelPoint{} && !kept.IsEmpty())
            MovePixels(*TopLevelOf(window).surface, kept, by);
    }
    PixelRegion uncovered = before;
    uncovered.Subtract(after);
    InvalidateArea(*window.parent, uncovered);
    InvalidateArea(window, isNew);
}

void PlaceChange::Finish()
{
    if (IsTopLevel(window))
        FinishTopLevel();
    else
        FinishChild();
    // Comes after FitSurface, which may have replaced the surface that open contexts draw on.
    RefreshContexts();
}
