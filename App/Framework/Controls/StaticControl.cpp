/*
 * Lets static controls act like buttons and paint themselves. Attach derives the item's kind from
 * the style and subclasses the window, after which OnMessage sees its messages. For WM_PAINT the
 * painter comes first, then the styles drawn here, then the system. Presses and double clicks go
 * to the parent as WM_COMMAND.
 */
#include "App/Framework/Controls/StaticControl.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/User/User.h"

#include <cstdlib>

static DialogItemKind KindOfStatic(uint32_t type)
{
    if (type <= SS_RIGHT || type == SS_LEFTNOWORDWRAP)
        return kItemText;
    if (type == SS_ICON)
        return kItemIcon;
    // The icon's type, 3, has to be tested before this, as the comparison would take it for a
    // frame; here it covers 4 to 11.
    if (type <= SS_SIMPLE)
        return kItemFrame;
    return type == SS_BITMAP ? kItemPicture : kItemOther;
}

static void DrawNumberedPicture(DeviceContext dc, const PixelRect& area, int number)
{
    // The program's resources come first; a null module stands for the system's own icons. Only
    // when neither has the number is it taken for a bitmap's.
    for (const ModuleHandle module : {application->resourceModule, ModuleHandle()}) {
        if (const IconHandle icon = LoadIconA(module, number)) {
            DrawIcon(dc, 0, 0, icon);
            return;
        }
    }
    const PixelSize size = BitmapResourceSize(number);
    // A bitmap 32 wide in an area of 100 begins at 34. One that is larger than the area begins at
    // a negative offset and loses both sides alike.
    DrawBitmapResource(dc, number, (area.Width() - size.width) / 2, (area.Height() - size.height) / 2);
}

bool PaintStaticByStyle(WindowHandle control)
{
    const uint32_t type = StyleOf(control) & SS_TYPEMASK;
    const uint32_t edge = type == SS_BLACKFRAME   ? EDGE_SUNKEN
                          : type == SS_GRAYFRAME  ? EDGE_ETCHED
                          : type == SS_WHITEFRAME ? EDGE_RAISED
                                                  : 0;
    // This has to be decided before BeginPaint, which would validate the area and leave the old
    // procedure nothing to paint.
    if (!edge && type != SS_GRAYRECT && type != SS_SIMPLE)
        return false;

    PixelRect area = ClientRectOf(control);
    PaintRecord paint;
    const DeviceContext dc = BeginPaint(control, &paint);
    if (edge)
        DrawEdge(dc, &area, edge, BF_RECT);
    else if (type == SS_SIMPLE)
        DrawNumberedPicture(dc, area, std::atoi(TextOf(control).c_str()));
    EndPaint(control, &paint);
    return true;
}

bool StaticControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = KindOfStatic(Style() & SS_TYPEMASK);
    Subclass();
    return true;
}

void StaticControl::RunPainter() const
{
    PaintRecord paint;
    const DeviceContext dc = BeginPaint(window, &paint);
    const PixelRect area = ClientRectOf(window);
    painter(dc, area);
    // Drawn after the painter, which would otherwise cover it.
    if (GetFocus() == window)
        DrawFocusRect(dc, &area);
    EndPaint(window, &paint);
}

LRESULT StaticControl::OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NCHITTEST) // by itself it would let the mouse through
        return DefWindowProcA(window, message, wParam, lParam);
    if (message == WM_PAINT && painter) {
        RunPainter();
        return 0;
    }
    if (message == WM_PAINT && PaintStaticByStyle(window))
        return 0;
    // The focus rectangle is part of the painting, so it comes and goes only with a repaint.
    if (message == WM_SETFOCUS || message == WM_KILLFOCUS)
        Invalidate();
    const bool isPressed = message == WM_LBUTTONDOWN || (message == WM_KEYDOWN && wParam == VK_SPACE);
    if (!isPressed && message != WM_LBUTTONDBLCLK)
        return CallOldProc(message, wParam, lParam);
    // The second press of a double click arrives as WM_LBUTTONDBLCLK, so the parent gets
    // BN_CLICKED and then BN_DOUBLECLICKED, not two clicks.
    const uint32_t code = isPressed ? BN_CLICKED : BN_DOUBLECLICKED;
    return SendMessageA(GetParent(window), WM_COMMAND, PackHalves(GetDlgCtrlID(window), code), AsParam(window));
}
