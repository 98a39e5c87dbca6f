/*
 * Gives the grow box its window class, which paints the grip and turns a press into sizing of the
 * parent window. RegisterGrowBoxClass must succeed before a window of that class can be created;
 * GrowBoxControl then attaches to it as to other children.
 */
#include "App/Framework/Controls/GrowBoxControl.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/SizeGrip.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

#include <algorithm>

static void PaintGrowBox(WindowHandle window)
{
    const PixelRect area = ClientRectOf(window);
    PaintRecord paint;
    // BeginPaint also marks the area as painted; without it WM_PAINT would come again and again.
    const DeviceContext dc = BeginPaint(window, &paint);
    FillRect(dc, &area, application->FaceBrush());
    const PixelRect leftEdge = {0, 0, 1, area.bottom};
    FillRect(dc, &leftEdge, GetSysColorBrush(COLOR_BTNSHADOW));
    // The last argument is one less than the number of whole ridge spacings in the shorter side.
    if (application->newShell)
        DrawSizeGrip(dc, area, std::min(area.Width(), area.Height()) / kRidgeSpacing - 1);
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
    return SizeByGrip(GetParent(window), window, lParam);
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
    // Set after the base call, which resets the kind to kItemOther.
    kind = kItemGrowBox;
    return true;
}
