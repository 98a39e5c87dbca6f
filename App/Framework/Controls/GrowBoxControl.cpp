#include "App/Framework/Controls/GrowBoxControl.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

#include <algorithm>

constexpr int32_t kRidgeSpacing = 4, kFirstRidge = 3; // pixels from the corner
constexpr uint32_t kSizeFromBottomRight = SC_SIZE + HTBOTTOMRIGHT - HTLEFT + 1;

static void DrawLine(DeviceContext dc, int32_t color, PixelPoint from, PixelPoint to)
{
    const PenHandle pen = CreatePen(PS_SOLID, 1, GetSysColor(color));
    const GdiHandle before = SelectObject(dc, pen);
    MoveTo(dc, from.x, from.y);
    LineTo(dc, to.x, to.y);
    SelectObject(dc, before);
    DeleteObject(pen);
}

static void DrawGrip(DeviceContext dc, const PixelRect& area)
{
    const int32_t ridges = std::min(area.Width(), area.Height()) / kRidgeSpacing - 1;
    for (int32_t ridge = 0; ridge < ridges; ++ridge) {
        int32_t distance = kFirstRidge + ridge * kRidgeSpacing;
        for (const int32_t color : {COLOR_BTNSHADOW, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT}) {
            DrawLine(dc, color, {area.right - distance, area.bottom}, {area.right, area.bottom - distance});
            ++distance;
        }
    }
}

static void PaintGrowBox(WindowHandle window)
{
    const PixelRect area = ClientRectOf(window);
    PaintRecord paint;
    const DeviceContext dc = BeginPaint(window, &paint);
    FillRect(dc, &area, application->FaceBrush());
    DrawLine(dc, COLOR_BTNSHADOW, {0, 0}, {0, area.bottom});
    if (application->newShell)
        DrawGrip(dc, area);
    EndPaint(window, &paint);
}

static LRESULT GrowBoxProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_PAINT) {
        PaintGrowBox(window);
        return 0;
    }
    if (message != WM_LBUTTONDOWN)
        return DefWindowProcA(window, message, wParam, lParam);
    PixelPoint point = {LowHalf(lParam), HighHalf(lParam)};
    ClientToScreen(window, &point);
    return SendMessageA(GetParent(window), WM_SYSCOMMAND, kSizeFromBottomRight, PackHalves(point.x, point.y));
}

bool RegisterGrowBoxClass()
{
    const WindowClass growBox = {.name = kGrowBoxClass,
                                 .style = CS_DBLCLKS,
                                 .procedure = GrowBoxProc,
                                 .cursor = LoadCursorA(nullptr, IDC_ARROW)};
    return RegisterClassA(&growBox);
}

bool GrowBoxControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemGrowBox;
    return true;
}
