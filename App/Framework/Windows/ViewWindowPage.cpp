/*
 * Works out the printed page from the printer, draws it on the pasteboard and lets the mouse move
 * it. UpdatePageFromPrinter turns the printer's measures into pageRect and printRect, both in
 * points and centred on the origin. PageToContent scales them by the zoom and puts that origin in
 * the middle of the content; drawing, invalidation and mouse tracking start from its results.
 * TrackPagePlacement goes back to points and hands the moved pair to a command.
 */
#include "App/Framework/Windows/ViewWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Shell/CommonDialogs.h"

#include <cmath>

namespace {

constexpr int32_t kPointsPerInch = 72;
constexpr int32_t kShadowWidth = 2, kShadowOffset = 3; // pixels
constexpr int32_t kPageAreaMargin = 10;

// Along one axis, in points from the paper's edge.
struct PaperSide {
    // The far margin is taken to be as wide as the near one. At 600 pixels per inch, with 4800
    // printable pixels and an offset of 150, printStart is 18, printEnd 594 and length 612.
    PaperSide(DeviceContext printer, int32_t resolutionItem, int32_t sizeItem, int32_t offsetItem)
    {
        const int32_t resolution = GetDeviceCaps(printer, resolutionItem);
        // A resolution of 0 makes all three measures 0, and UpdatePageFromPrinter then keeps the
        // old page.
        const auto inPoints = [resolution](int32_t pixels) {
            return resolution > 0 ? static_cast<int32_t>(int64_t{pixels} * kPointsPerInch / resolution) : 0;
        };
        const int32_t size = GetDeviceCaps(printer, sizeItem), offset = GetDeviceCaps(printer, offsetItem);
        printStart = inPoints(offset);
        printEnd = inPoints(offset + size);
        length = inPoints(size + 2 * offset);
    }

    int32_t printStart, printEnd, length;
};

void PaintWhereMet(DrawingPort& port, const IntRect& area, std::initializer_list<IntRect> bands)
{
    for (const IntRect& band : bands)
        if (IntRectOverlaps(band, area))
            port.PaintRect(band);
}

} // namespace

IntRect ViewWindow::PageToContent(const IntRect& rect) const
{
    const double across = static_cast<double>(ZoomFactor()) * hScale, down = static_cast<double>(ZoomFactor()) * vScale;
    const IntPoint middle = {ContentWidth() / 2 + hMargin, ContentHeight() / 2 + vMargin};
    // Truncating before the shift rounds both sides toward the middle alike: at a scale of 0.5
    // with the middle at 400, -5 and 5 become 398 and 402.
    const auto x = [&](int32_t value) { return SaturatingInt(std::trunc(value * across) + middle.x); };
    const auto y = [&](int32_t value) { return SaturatingInt(std::trunc(value * down) + middle.y); };
    return {x(rect.left), y(rect.top), x(rect.right), y(rect.bottom)};
}

IntRect ViewWindow::GetPageRect() const
{
    return PageToContent(pageRect);
}

IntRect ViewWindow::GetPrintRect() const
{
    return PageToContent(printRect);
}

void ViewWindow::SetPageRects(const PageRects& rects)
{
    pageRect = rects.page;
    printRect = rects.print;
}

// Tries the saved settings first and the driver's defaults second. The caller owns the context and
// must delete it; null means no setup, no device names, or two refusals.
DeviceContext ViewWindow::OpenPrinter(decltype(CreateDCA)* create) const
{
    if (!printSetup)
        return nullptr;
    const PRINTDLG& setup = *printSetup;
    const auto* const names = static_cast<const DeviceNames*>(GlobalLock(setup.deviceNames));
    const auto* const mode = static_cast<const DeviceMode*>(GlobalLock(setup.deviceMode));
    DeviceContext printer = names ? create(names->driver, names->device, names->port, mode) : nullptr;
    if (names && !printer)
        printer = create(names->driver, names->device, names->port, nullptr);
    // names and mode point into the locked blocks, so these stay locked until both attempts are
    // over.
    GlobalUnlock(setup.deviceMode);
    GlobalUnlock(setup.deviceNames);
    return printer;
}

void ViewWindow::UpdatePageFromPrinter()
{
    const DeviceContext printer = OpenPrinter(CreateICA);
    if (!printer)
        return;
    const PaperSide across(printer, LOGPIXELSX, HORZRES, PHYSICALOFFSETX);
    const PaperSide down(printer, LOGPIXELSY, VERTRES, PHYSICALOFFSETY);
    DeleteDC(printer);
    if (across.length <= 0 || down.length <= 0)
        return;

    // Half the length goes to each side of the origin: a width of 612 gives dx -306, so the page
    // runs from -306 to 306, and a printable part from 18 to 594 becomes -288 to 288.
    const int32_t dx = -(across.length / 2), dy = -(down.length / 2);
    pageRect = Moved({0, 0, across.length, down.length}, dx, dy);
    printRect = Moved({across.printStart, down.printStart, across.printEnd, down.printEnd}, dx, dy);
}

void ViewWindow::InvalidatePageArea()
{
    // Covers only the present place, so a change of the rectangles needs one call before it and
    // another after it.
    viewPort->InvalidateContent(Enlarged(IntRectUnion(GetPageRect(), GetPrintRect()), kPageAreaMargin));
}

void ViewWindow::DrawPageFrame(const IntRect& rect)
{
    const IntRect content = GetContentRect();
    const int32_t right = content.right + hMargin, bottom = content.bottom + vMargin;
    viewPort->SetDrawMode(kPenPaints);
    viewPort->SetPenPattern(kPenLightGray);
    PaintWhereMet(*viewPort, rect,
                  {{0, 0, content.left, bottom},
                   {content.left, 0, content.right, content.top},
                   {content.right, 0, right, bottom},
                   {content.left, content.bottom, content.right, bottom}});
    viewPort->SetPenPattern(kPenSolid);
    viewPort->FrameRect(Enlarged(content, 1));
}

void ViewWindow::DrawPageMarks(const IntRect& rect)
{
    if (!preferences.showPageMarks)
        return;
    const IntRect page = GetPageRect();
    viewPort->FrameRect(page);
    viewPort->SetPenPattern(kPenGray);
    PaintWhereMet(*viewPort, rect,
                  {{page.left + kShadowOffset, page.bottom, page.right + kShadowWidth, page.bottom + kShadowWidth},
                   {page.right, page.top + kShadowOffset, page.right + kShadowWidth, page.bottom + kShadowWidth}});
    viewPort->FrameRect(GetPrintRect());
    viewPort->SetPenPattern(kPenSolid);
}

// The page hangs at the mouse by its bottom left corner, and its printable part stays on the pasteboard.
Command* ViewWindow::TrackPagePlacement(const IntPoint& point)
{
    const IntRect page = GetPageRect(), print = GetPrintRect(), content = GetContentRect();
    const IntPoint anchor = {page.left, page.bottom};
    // Limits the mouse so that print stays inside content, while the rest of the page may hang
    // over. With page.left 100, print from 118 to 676 and content from 10 to 700, x stays between
    // -8 and 124. If print is the larger, the right and bottom limits win.
    const auto allowed = [&](const IntPoint& mouse) {
        return IntPoint{
            std::min(std::max(mouse.x, anchor.x + content.left - print.left), anchor.x + content.right - print.right),
            std::min(std::max(mouse.y, anchor.y + content.top - print.top), anchor.y + content.bottom - print.bottom)};
    };
    // Inverting twice restores the pixels, so each call is undone by a second one at the same
    // place. Equal rectangles are inverted once, or they would cancel out.
    const auto invertAt = [&](const IntPoint& place) {
        viewPort->InvertFrame(Moved(page, place.x - anchor.x, place.y - anchor.y));
        if (print != page)
            viewPort->InvertFrame(Moved(print, place.x - anchor.x, place.y - anchor.y));
    };

    IntPoint place = allowed(point);
    invertAt(place);
    for (IntPoint mouse; viewPort->GetMouseStillDown(mouse);) {
        if (allowed(mouse) == place)
            continue;
        // The frame must go before AutoScroll moves the pixels under it.
        invertAt(place);
        place = allowed(mouse);
        AutoScroll(place.x, place.y, true, true);
        invertAt(place);
    }
    invertAt(place);

    const Point2D from = viewMapping->DeviceToPage(anchor), to = viewMapping->DeviceToPage(place);
    // pageRect grows downward like the view, so dy is taken the other way round from dx.
    const int32_t dx = SaturatingInt(to.x - from.x), dy = SaturatingInt(from.y - to.y);
    Command* const command = new MovePageCommand(*this, {Moved(pageRect, dx, dy), Moved(printRect, dx, dy)});
    if (!command)
        owner->NoMemoryAlert();
    return command;
}
