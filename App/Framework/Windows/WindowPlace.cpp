/*
 * Places a window, keeps it reachable on the screen, and hands the rectangle worth remembering to
 * OnRectChanged. A window that had to be shifted carries two places: displacedTo, where it was
 * put, and displacedFrom, where it was wanted. PlaceLeft answers the wanted one for as long as the
 * window still stands at displacedTo, so a forced shift does not replace the chosen place. Once
 * the window stands elsewhere, its real place counts again.
 */
#include "App/Framework/Windows/Window.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/PlaceWindow.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/User/Input/Input.h"

constexpr int32_t kKeepVisible = 20; // pixels

// Where a window shows whole that is wanted at `place`. At the edge, not in the middle, where all palettes would pile
// up over the page.
static IntPoint WholeOnScreen(const IntPoint& place, const IntRect& rect, int32_t screenWidth, int32_t screenHeight)
{
    constexpr int32_t kLeast = 1; // 0 stands for no place
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // requires; a window larger than the screen lands at 1. On a screen 1920 wide, a window 300
    // wide that is wanted at 1800 goes to 1620.
    return {std::clamp(place.x, kLeast, std::max(screenWidth - WidthOf(rect), kLeast)),
            std::clamp(place.y, kLeast, std::max(screenHeight - HeightOf(rect), kLeast))};
}

IntRect Window::GetClientRect() const
{
    return ToIntRect(ClientRectOf(handle));
}

IntRect Window::GetWindowRect() const
{
    return ToIntRect(WindowRectOf(handle));
}

void Window::MoveTo(int32_t x, int32_t y)
{
    SetWindowPos(handle, nullptr, x, y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

bool Window::SetRect(const IntRect& rect)
{
    if (rect.IsEmpty() || IsZoomed(handle) || IsIconic(handle))
        return false;
    // The size comes first, because PlaceAt measures the window to find out where it shows whole.
    SetWindowPos(handle, nullptr, 0, 0, WidthOf(rect), HeightOf(rect), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    PlaceAt({rect.left, rect.top});
    ReportRect();
    return true;
}

void Window::PlaceAt(const IntPoint& wanted)
{
    // A 0 in either coordinate means that no place was chosen. The wish is then passed on
    // unclamped, and the place found becomes both displacedTo and displacedFrom.
    const bool isChosen = wanted.x != 0 && wanted.y != 0;
    const IntPoint place =
        isChosen && PaletteIndex() >= 0
            ? WholeOnScreen(wanted, GetWindowRect(), GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN))
            : wanted;
    const IntRect placed = PlaceWindow(handle, place.x, place.y);
    displacedTo = {placed.left, placed.top};
    displacedFrom = isChosen ? wanted : displacedTo;
    OnMove(); // on the way it was not yet known as displaced
}

IntPoint Window::PlaceLeft() const
{
    const IntRect rect = GetWindowRect();
    const IntPoint place = {rect.left, rect.top};
    return place == displacedTo ? displacedFrom : place;
}

void Window::ReportRect()
{
    if (!handle || IsIconic(handle) || IsZoomed(handle)) // neither is a rectangle to come back to
        return;
    const IntRect rect = GetWindowRect();
    const IntPoint left = PlaceLeft();
    // Only the origin goes back to the wanted place, the size is the present one. Standing at x
    // 1620 but wanted at 1800, the rectangle is reported 180 further right.
    OnRectChanged(Moved(rect, left.x - rect.left, left.y - rect.top));
}

void Window::OnMove()
{
    if (IsVisible())
        ReportRect();
}

bool Window::OnSize(int32_t, int32_t)
{
    if (IsVisible())
        ReportRect();
    return true;
}

void Window::KeepOnScreenAfterMove()
{
    if (!IsVisible())
        return;
    // A window from -300 to -80 moves to -300 + 80 + 20 = -200 and so ends at 20. One that starts
    // at 1915 on a screen of 1920 goes back to 1900.
    const auto pulledBack = [](int32_t start, int32_t end, int32_t screen) {
        return end < kKeepVisible ? start - end + kKeepVisible : std::min(start, screen - kKeepVisible);
    };
    const IntRect rect = GetWindowRect();
    MoveBackTo(rect, {pulledBack(rect.left, rect.right, GetSystemMetrics(SM_CXSCREEN)),
                      pulledBack(rect.top, rect.bottom, GetSystemMetrics(SM_CYSCREEN))});
}

void Window::KeepOnScreenAfterDisplayChange(int32_t screenWidth, int32_t screenHeight)
{
    Displace(WholeOnScreen(PlaceLeft(), GetWindowRect(), screenWidth, screenHeight));
}

void Window::Displace(const IntPoint& place)
{
    // Read before displacedTo changes, since PlaceLeft compares with it. After several display
    // changes in a row the first wish is still kept.
    displacedFrom = PlaceLeft();
    displacedTo = place;
    MoveBackTo(GetWindowRect(), place);
}

void Window::MoveBackTo(const IntRect& before, const IntPoint& place)
{
    if (place == IntPoint{before.left, before.top})
        return;
    MoveTo(place.x, place.y);
    ReportRect();
}
