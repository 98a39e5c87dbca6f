/*
 * Computes frames for maximized, minimized and new documents from the parent's client area, and
 * finds the maximized document below a frame. It only reads window records; moving the windows is
 * up to the callers.
 */
#include "Platform/User/Windows/Documents.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/WindowTree.h"

static constexpr int32_t kMinimizedWidth = 160;

static const WindowRecord* MaximizedWithin(const WindowRecord& window)
{
    for (const WindowRecord* child : window.children) {
        if (child->exStyle & WS_EX_MDICHILD)
            return child->Has(WS_MAXIMIZE | WS_VISIBLE) ? child : nullptr; // the topmost has the say
        if (const WindowRecord* found = MaximizedWithin(*child))
            return found;
    }
    return nullptr;
}

WindowHandle MaximizedDocumentIn(const WindowRecord& frame)
{
    const WindowRecord* document = MaximizedWithin(frame);
    return document ? document->handle : nullptr;
}

PixelRect MaximizedFrame(const WindowRecord& window)
{
    return FrameAround(window, RectAt({}, window.parent->client.Size()));
}

PixelRect MinimizedFrame(const WindowRecord& window)
{
    const PixelSize size = {kMinimizedWidth, CaptionHeight(window) + 2 * BorderWidth(window)};
    const PixelSize area = window.parent->client.Size();
    const int32_t columns = std::max(1, area.width / size.width);
    const auto isTaken = [&](const PixelRect& place) {
        const std::vector<WindowRecord*>& others = window.parent->children;
        return std::any_of(others.begin(), others.end(), [&](const WindowRecord* other) {
            return other != &window && other->Has(WS_MINIMIZE) && other->frame == place;
        });
    };
    // Places fill rows from the bottom left upwards. In a width of 500 there are 3 columns, so i =
    // 4 is the second place of the second row. The loop ends because each other window can block
    // only one place.
    for (int32_t i = 0;; ++i) {
        const PixelPoint corner = {i % columns * size.width, area.height - (i / columns + 1) * size.height};
        if (!isTaken(RectAt(corner, size)))
            return RectAt(corner, size);
    }
}

PixelRect NextCascadeFrame(const WindowRecord& parent)
{
    constexpr int32_t kPlaces = 8;
    const int32_t step = GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYFRAME);
    // One is taken off for the new window, which is among the children already. A third child lies
    // two steps in, a ninth at the corner again.
    const int32_t offset = static_cast<int32_t>((parent.children.size() - 1) % kPlaces) * step;
    return RectAt({offset, offset}, {parent.client.Width() * 3 / 4, parent.client.Height() * 3 / 4});
}
