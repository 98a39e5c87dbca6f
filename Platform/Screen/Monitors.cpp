/*
 * Finds the monitor under a point through RandR, takes the desktop's panels off its area and works
 * out its density, from which Scale derives a whole factor. Nothing is kept between calls, so a
 * caller has to ask again after an event of the type that MonitorsChangedEvent gives.
 */
#include "Platform/Screen/Monitors.h"

#include "Platform/Screen/FramePicture.h"
#include "Platform/Screen/WindowProperty.h"

#include <X11/extensions/Xrandr.h>
#include <algorithm>
#include <cstdlib>
#include <span>

static constexpr double kOrdinaryDensity = 96; // dots per inch at which a pixel is a pixel

int32_t Monitor::Scale() const
{
    constexpr int32_t kTitleBar = 37; // the highest of today's desktops, which a window has only once it is shown
    constexpr PixelSize kRoom = {kSmallestScreen.width, kSmallestScreen.height + kTitleBar};
    // Goes up only from three quarters on: 144 dpi is 1.5 and gives 1, 168 dpi is 1.75 and gives
    // 2. An unknown density of 0 gives 1.
    int32_t scale = std::max(1, static_cast<int32_t>(density / kOrdinaryDensity + 0.25));
    while (scale > 1 && (area.Width() / scale < kRoom.width || area.Height() / scale < kRoom.height))
        --scale;
    return scale;
}

// The window manager says where no panels are, for all monitors together.
static PixelRect WithoutPanels(Display* display, const PixelRect& monitor)
{
    const std::vector<unsigned long> words = WordsOf(display, DefaultRootWindow(display), "_NET_WORKAREA");
    if (words.size() < 4)
        return monitor;
    const PixelRect area = RectAt({static_cast<int32_t>(words[0]), static_cast<int32_t>(words[1])},
                                  {static_cast<int32_t>(words[2]), static_cast<int32_t>(words[3])});
    // The work area spans all monitors, so it is cut to this one; a monitor that it misses stays
    // whole.
    return area.Meets(monitor) ? Intersection(area, monitor) : monitor;
}

static double DensityOf(Display* display, const XRRMonitorInfo& monitor)
{
    constexpr double kMillimetresPerInch = 25.4;
    const char* const setting = XGetDefault(display, "Xft", "dpi");
    const double wanted = setting ? std::atof(setting) : 0;
    // The user's setting wins. Without one, 1080 pixels on 285 mm make about 96; with no height in
    // millimetres either, 0 remains.
    return wanted > 0 || monitor.mheight <= 0 ? wanted : monitor.height * kMillimetresPerInch / monitor.mheight;
}

static PixelRect PlaceOf(const XRRMonitorInfo& monitor)
{
    return RectAt({monitor.x, monitor.y}, {monitor.width, monitor.height});
}

Monitor MonitorAt(Display* display, PixelPoint point)
{
    int count = 0;
    XRRMonitorInfo* const first = XRRGetMonitors(display, DefaultRootWindow(display), True, &count);
    if (!first || count <= 0)
        return {RectAt({}, {DisplayWidth(display, 0), DisplayHeight(display, 0)})};
    const std::span monitors(first, static_cast<size_t>(count));
    const auto found =
        std::ranges::find_if(monitors, [&](const XRRMonitorInfo& each) { return PlaceOf(each).Contains(point); });
    const XRRMonitorInfo& monitor = found == monitors.end() ? monitors.front() : *found;
    // Copies what is needed while the list still exists, since `monitor` points into it.
    const Monitor result = {WithoutPanels(display, PlaceOf(monitor)), DensityOf(display, monitor)};
    XRRFreeMonitors(first);
    return result;
}

int MonitorsChangedEvent(Display* display)
{
    int firstEvent = 0, firstError = 0;
    // The display numbers the events of an extension from a base of its own, so the type is known
    // only at run time.
    return XRRQueryExtension(display, &firstEvent, &firstError) ? firstEvent + RRNotify : -1;
}
