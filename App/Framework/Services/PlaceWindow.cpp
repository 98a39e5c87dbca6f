#include "App/Framework/Services/PlaceWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"

namespace {

constexpr int32_t kCaptionDepth = 6; // of the point by which the user would drag it
constexpr int32_t kScreenMargin = 5;
constexpr int32_t kClientMargin = 16;

PixelPoint AtLeast(PixelPoint point, int32_t margin)
{
    return {std::max(point.x, margin), std::max(point.y, margin)};
}

bool IsWithinReach(PixelPoint place, PixelSize size, const PixelRect& area)
{
    const int64_t x = int64_t{place.x} + size.width / 2, y = int64_t{place.y} + kCaptionDepth;
    return place.x != 0 && place.y != 0 && x >= area.left && x <= area.right && y >= area.top && y <= area.bottom;
}

PixelPoint AboveTheMiddle(PixelSize size, const PixelRect& area)
{
    return {area.left + area.Width() / 2 - size.width / 2,
            area.top + area.Height() / 3 + area.Height() / 12 - size.height / 2};
}

// From the area's top left.
PixelRect WholeWithin(PixelSize area, PixelPoint place, PixelSize size)
{
    const auto fitted = [](int32_t length, int32_t room) {
        return std::min(length, std::max(room - kClientMargin, 1));
    };
    const PixelSize smaller = {fitted(size.width, area.width), fitted(size.height, area.height)};
    return RectAt(
        AtLeast({std::min(place.x, area.width - smaller.width), std::min(place.y, area.height - smaller.height)},
                kClientMargin),
        smaller);
}

} // namespace

IntRect PlaceWindow(WindowHandle window, int32_t x, int32_t y)
{
    const WindowHandle client = application->mdiClient;
    const bool isInClient = client && GetParent(window) == client && !IsPaletteWindow(window);
    const PixelRect area = WindowRectOf(isInClient ? client : GetDesktopWindow());
    const PixelSize size = WindowRectOf(window).Size();

    PixelPoint place = {x, y};
    if (!IsWithinReach(place, size, area))
        place = AtLeast(AboveTheMiddle(size, area), kScreenMargin);
    PixelRect placed = RectAt(place, size);
    if (isInClient) {
        ScreenToClient(client, &place);
        placed = WholeWithin(area.Size(), place, size);
    }
    SetWindowPos(window, nullptr, placed.left, placed.top, placed.Width(), placed.Height(),
                 SWP_NOZORDER | SWP_NOACTIVATE);
    return ToIntRect(WindowRectOf(window));
}
