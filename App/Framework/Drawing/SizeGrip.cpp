/*
 * Draws the diagonal ridges of a size grip, and turns a press on the grip into the system's own
 * sizing of the window.
 */
#include "App/Framework/Drawing/SizeGrip.h"

#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

void DrawSizeGrip(DeviceContext dc, const PixelRect& area, int32_t ridges)
{
    constexpr int32_t kFirstRidge = 3;                                                    // pixels from the corner
    constexpr int32_t kColors[] = {COLOR_BTNSHADOW, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT}; // across a ridge
    // The three colors start 3, 4 and 5 pixels from the corner. With a spacing of 4, the first
    // draws at 3, 7, 11, which leaves one pixel free between ridges.
    for (int32_t line = kFirstRidge; const int32_t color : kColors) {
        const OwnedGdiObject pen(CreatePen(PS_SOLID, 1, GetSysColor(color)));
        const GdiHandle before = SelectObject(dc, pen.get());
        for (int32_t ridge = 0, reach = line++; ridge < ridges; ++ridge, reach += kRidgeSpacing) {
            MoveTo(dc, area.right - reach, area.bottom);
            LineTo(dc, area.right, area.bottom - reach);
        }
        // The pen must be out of the context before its owner deletes it.
        SelectObject(dc, before);
    }
}

LRESULT SizeByGrip(WindowHandle sized, WindowHandle grip, LPARAM press)
{
    // The low digit of SC_SIZE names the edge, counted from 1 at HTLEFT: 17 - 10 + 1 = 8 is the
    // bottom right.
    constexpr WPARAM kSizeFromBottomRight = SC_SIZE + HTBOTTOMRIGHT - HTLEFT + 1;
    PixelPoint point = {LowHalf(press), HighHalf(press)};
    // WM_SYSCOMMAND expects screen coordinates, but the press is relative to the grip.
    ClientToScreen(grip, &point);
    return SendMessageA(sized, WM_SYSCOMMAND, kSizeFromBottomRight, PackHalves(point.x, point.y));
}
