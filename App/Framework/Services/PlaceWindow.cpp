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
    if (isInClient) {
        ScreenToClient(client, &place);
        place = AtLeast(place, kClientMargin);
    }
    SetWindowPos(window, nullptr, place.x, place.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    return ToIntRect(WindowRectOf(window));
}
