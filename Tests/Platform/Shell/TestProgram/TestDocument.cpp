/*
 * Implements a document window inside an MDI frame, with a scrolling view, two scroll bars and a
 * box that offers drawing tools. The three window procedures find their object through a pointer
 * kept in the window from WM_NCCREATE on. A drag in the view adds a shape in content coordinates,
 * and painting shifts the shapes back by the scrolled distance. The bars hold the scroll position,
 * and scrolling moves the existing pixels and repaints only the uncovered strip. The window
 * classes are shared and counted by the living documents.
 */
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"

#include <algorithm>

static constexpr char kDocumentClass[] = "TestDocumentClass", kViewClass[] = "TestViewClass",
                      kBoxClass[] = "TestBoxClass";
static constexpr PixelSize kContent = {1296, 1296};
static constexpr int32_t kLine = 16;

TestDocument::TestDocument(TestProgram& program) : program(program)
{
    // Only the first document registers the classes; the last one to go removes them.
    if (users++)
        return;
    const CursorHandle arrow = LoadCursorA(nullptr, IDC_ARROW);
    // The 8 is extra room in each window for the pointer that DocumentOf stores at offset 0.
    const WindowClass classes[] = {
        {kDocumentClass, CS_HREDRAW | CS_VREDRAW, DocumentProcedure, 8, LoadIconA(program.resources, 101), arrow,
         GetSysColorBrush(COLOR_BTNFACE)},
        {kViewClass, CS_HREDRAW | CS_VREDRAW, ViewProcedure, 8, nullptr, nullptr, GetStockObject(WHITE_BRUSH)},
        {kBoxClass, CS_HREDRAW | CS_VREDRAW, BoxProcedure, 8, nullptr, arrow, GetSysColorBrush(COLOR_BTNFACE)},
    };
    for (const WindowClass& windowClass : classes)
        RegisterClassA(&windowClass);
}

TestDocument::~TestDocument()
{
    // The window may have gone before its object. If not, it must go now, because a class cannot
    // be unregistered while it has windows.
    if (IsWindow(window))
        SendMessageA(program.client, WM_MDIDESTROY, AsParam(window), 0);
    if (--users)
        return;
    for (const char* name : {kDocumentClass, kViewClass, kBoxClass})
        UnregisterClassA(name);
}

bool TestDocument::Create(const std::string& title)
{
    MdiCreationRecord record;
    record.className = kDocumentClass;
    record.title = title.c_str();
    record.style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_OVERLAPPEDWINDOW | WS_VISIBLE;
    record.parameter = this;
    // By the time this returns, WM_CREATE has been handled and the members are set. Parts that
    // could not be created make the answer null.
    return FromParam<WindowHandle>(SendMessageA(program.client, WM_MDICREATE, 0, AsParam(&record))) != nullptr;
}

// The object of a window is kept from its first message on.
static TestDocument* DocumentOf(WindowHandle window, uint32_t message, LPARAM lParam)
{
    if (message == WM_NCCREATE) {
        void* parameter = FromParam<CreationRecord*>(lParam)->parameter;
        char name[32];
        GetClassNameA(window, name, sizeof name);
        // The MDI client passes its own record as the parameter, with ours inside it. The view and
        // the box get the document directly.
        if (std::string(name) == kDocumentClass)
            parameter = static_cast<MdiCreationRecord*>(parameter)->parameter;
        SetWindowLongA(window, 0, AsParam(parameter));
    }
    return FromParam<TestDocument*>(GetWindowLongA(window, 0));
}

LRESULT TestDocument::DocumentProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    TestDocument* document = DocumentOf(window, message, lParam);
    // WM_GETMINMAXINFO can arrive before WM_NCCREATE, when there is no object yet.
    return document ? document->HandleDocument(window, message, wParam, lParam)
                    : DefMDIChildProcA(window, message, wParam, lParam);
}

bool TestDocument::CreateParts()
{
    const auto create = [&](const char* className, uint32_t style, int id) {
        // The parts start without a size; Layout gives them one at WM_SIZE.
        return CreateWindowExA(0, className, nullptr, WS_CHILD | WS_VISIBLE | style, 0, 0, 0, 0, window, id, this);
    };
    box = create(kBoxClass, 0, 1);
    across = create("SCROLLBAR", SBS_HORZ, 2);
    down = create("SCROLLBAR", SBS_VERT, 3);
    view = create(kViewClass, 0, 6);
    if (view)
        smooth = std::make_unique<SmoothPort>(view);
    return box && across && down && view;
}

// The ranges end where the far edge of the content meets the edge of the view. With a client area
// of 400 x 300 and bars of 16, the view is 384 x 284 and the ranges end at 912 and 1012. A view
// larger than the content gets the range 0.
void TestDocument::Layout()
{
    const int32_t bar = GetSystemMetrics(SM_CXVSCROLL), boxWidth = 90;
    PixelRect area;
    GetClientRect(window, &area);
    MoveWindow(view, 0, 0, area.right - bar, area.bottom - bar, true);
    MoveWindow(box, 0, area.bottom - bar, boxWidth, bar, true);
    MoveWindow(across, boxWidth, area.bottom - bar, area.right - bar - boxWidth, bar, true);
    MoveWindow(down, area.right - bar, 0, bar, area.bottom - bar, true);
    SetScrollRange(across, 0, std::max(0, kContent.width - area.right + bar), true);
    SetScrollRange(down, 0, std::max(0, kContent.height - area.bottom + bar), true);
}

void TestDocument::Scroll(WindowHandle bar, uint32_t code, int32_t position)
{
    const int32_t before = GetScrollPos(bar);
    int32_t target = before;
    switch (code) {
    case SB_LINEUP:
    case SB_LINEDOWN:
        target += code == SB_LINEUP ? -kLine : kLine;
        break;
    case SB_PAGEUP:
    case SB_PAGEDOWN:
        target += code == SB_PAGEUP ? -10 * kLine : 10 * kLine;
        break;
    case SB_THUMBPOSITION:
        target = position;
        break;
    // Other codes, such as those sent while the thumb is dragged, change nothing; the view follows
    // when the thumb is let go.
    default:
        return;
    }
    UpdateWindow(view); // what still waits to be painted would stay where it is
    SetScrollPos(bar, target, true);
    // The bar keeps the target within its range, so the real distance is read back. A line up from
    // 5 aims at -11, stops at 0 and moves the picture by 5.
    const int32_t moved = before - GetScrollPos(bar);
    const PixelPoint by = bar == across ? PixelPoint{moved, 0} : PixelPoint{0, moved};
    scrolled = scrolled - by;

    // ScrollDC replaces the contents of this region with the area it could not fill by moving, so
    // it must exist beforehand.
    const RegionHandle uncovered = CreateRectRgn(0, 0, 0, 0);
    const DeviceContext dc = GetDC(view);
    ScrollDC(dc, by.x, by.y, nullptr, uncovered);
    ReleaseDC(view, dc);
    InvalidateRgn(view, uncovered, true);
    DeleteObject(uncovered);
    UpdateWindow(view);
}

LRESULT TestDocument::HandleDocument(WindowHandle handle, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_CREATE:
        // Needed already by CreateParts as the parent, long before the creating call returns.
        window = handle;
        return CreateParts() ? 0 : -1;
    case WM_SIZE:
        // A minimized window has no room to share out. In either case the default procedure must
        // see the message too, as it handles maximized documents.
        if (wParam != SIZE_MINIMIZED)
            Layout();
        break;
    case WM_SETFOCUS:
        SetFocus(view);
        return 0;
    case WM_MDIACTIVATE:
        // lParam names the document that becomes active; both the old and the new one get this
        // message.
        program.Note(FromParam<WindowHandle>(lParam) == window ? "document activated" : "document deactivated");
        return 0;
    case WM_HSCROLL:
    case WM_VSCROLL:
        Scroll(FromParam<WindowHandle>(lParam), LowWord(wParam), HighHalf(wParam));
        return 0;
    case WM_CLOSE:
        // The default procedure is not called, as it would destroy the window without the program.
        program.CloseDocument(this);
        return 0;
    default:
        break;
    }
    return DefMDIChildProcA(handle, message, wParam, lParam);
}

LRESULT TestDocument::ViewProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    TestDocument* document = DocumentOf(window, message, lParam);
    switch (message) {
    case WM_PAINT: {
        PaintRecord paint;
        // BeginPaint also marks the area as painted; without it WM_PAINT would come again and
        // again.
        BeginPaint(window, &paint);
        document->Paint(paint.dc);
        EndPaint(window, &paint);
        return 0;
    }
    case WM_CHAR:
        document->typed += static_cast<char>(wParam);
        return 0;
    case WM_MOUSEMOVE:
        // The view's class has no cursor, so it is set on each move.
        SetCursor(LoadCursorA(nullptr, IDC_ARROW));
        return 0;
    case WM_LBUTTONDOWN:
        SetFocus(window);
        document->DragShape({LowHalf(lParam), HighHalf(lParam)});
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

LRESULT TestDocument::BoxProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    TestDocument* document = DocumentOf(window, message, lParam);
    if (message == WM_LBUTTONDOWN) {
        document->ShowTools();
        return 0;
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

// The shapes with a pen and a hatch, the smooth ones by the graphics library; their handles through a monochrome
// buffer.
void TestDocument::Paint(DeviceContext dc)
{
    // Lets shapes be drawn by their content coordinates: with 30 scrolled, x = 100 appears at 70.
    SetWindowOrgEx(dc, scrolled.x, scrolled.y, nullptr);
    const PenHandle pen = CreatePen(PS_SOLID, 2, MakeColor(0, 60, 160));
    const BrushHandle brush = CreateHatchBrush(HS_BDIAGONAL, MakeColor(220, 120, 0));
    const GdiHandle oldPen = SelectObject(dc, pen), oldBrush = SelectObject(dc, brush);
    smooth->PaintOn(dc);
    for (const Shape& shape : shapes)
        if (shape.tool == kSmoothTool)
            smooth->FillEllipse(shape.bounds, MakeColor(40, 160, 90));
        else
            (shape.tool == kEllipseTool ? Ellipse : Rectangle)(dc, shape.bounds.left, shape.bounds.top,
                                                               shape.bounds.right, shape.bounds.bottom);
    // The context ends with EndPaint, so the port must not keep it.
    smooth->PaintOn(nullptr);

    const DeviceContext memory = CreateCompatibleDC(dc);
    const BitmapHandle handle = CreateBitmap(7, 7, 1, 1, nullptr);
    const GdiHandle oldBitmap = SelectObject(memory, handle);
    const PixelRect whole = {0, 0, 7, 7}, middle = {2, 2, 5, 5};
    FillRect(memory, &whole, GetStockObject(BLACK_BRUSH));
    FillRect(memory, &middle, GetStockObject(WHITE_BRUSH));
    // A monochrome bitmap takes the colors of the target: black becomes the text color, white the
    // background. Each handle is a red square with a white middle.
    SetTextColor(dc, MakeColor(200, 0, 0));
    SetBkColor(dc, MakeColor(255, 255, 255));
    // Right and bottom lie just outside the shape, hence the -1. The 7 pixels are centered: a
    // corner at 100 covers 97 to 103.
    for (const Shape& shape : shapes)
        for (const PixelPoint corner :
             {shape.bounds.TopLeft(), PixelPoint{shape.bounds.right - 1, shape.bounds.bottom - 1}})
            BitBlt(dc, corner.x - 3, corner.y - 3, 7, 7, memory, 0, 0, SRCCOPY);
    SelectObject(memory, oldBitmap);
    DeleteDC(memory);
    DeleteObject(handle);

    // Objects must be out of the context before they are deleted.
    SelectObject(dc, oldPen);
    SelectObject(dc, oldBrush);
    DeleteObject(pen);
    DeleteObject(brush);
}

// A rubber band that is drawn and drawn away again while the loop polls: no message is dispatched until the button is
// up.
void TestDocument::DragShape(PixelPoint from)
{
    const DeviceContext dc = GetDC(view);
    // With this mode a second drawing of the same band restores the pixels, so each drawBand must
    // be matched by another at the same place.
    SetROP2(dc, R2_NOTXORPEN);
    SelectObject(dc, GetStockObject(HOLLOW_BRUSH));
    PixelPoint to = from;
    const auto drawBand = [&] {
        // Works for a drag in any direction and is never empty: from 50, 40 to 20, 60 gives 20,
        // 40, 51, 61, which is 31 x 21.
        const PixelRect band = Union({from.x, from.y, from.x + 1, from.y + 1}, {to.x, to.y, to.x + 1, to.y + 1});
        Rectangle(dc, band.left, band.top, band.right, band.bottom);
        return band;
    };
    SetCapture(view);
    drawBand();
    WindowMessage message;
    while (GetAsyncKeyState(VK_LBUTTON) < 0) {
        // Keys pressed during the drag are taken out and dropped.
        PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE);
        if (PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE) && message.message == WM_LBUTTONUP)
            break;
        PixelPoint now;
        GetCursorPos(&now);
        ScreenToClient(view, &now);
        if (now == to)
            continue;
        // First removes the band at the old place, then draws it at the new one.
        drawBand();
        to = now;
        drawBand();
    }
    // Removes the last band and keeps its bounds for the shape.
    const PixelRect band = drawBand();
    ReleaseCapture();
    ReleaseDC(view, dc);
    // From view to content coordinates, the reverse of the origin set in Paint.
    shapes.push_back({band.Moved(scrolled), program.tool});
    InvalidateRect(view, nullptr, true);
    program.Note("shape " + std::to_string(band.Width()) + " x " + std::to_string(band.Height()));
}

void TestDocument::ShowTools()
{
    const MenuHandle menu = CreatePopupMenu();
    const char* names[] = {"&Rectangle", "&Ellipse", "&Smooth Ellipse"};
    // The tool numbers serve as command ids, and the names stand in the order of the tools.
    for (int32_t tool = kFirstTool; tool <= kLastTool; ++tool)
        AppendMenuA(menu, MF_STRING | (tool == program.tool ? MF_CHECKED : 0), tool, names[tool - kFirstTool]);
    PixelRect clear;
    GetWindowRect(box, &clear);
    TrackPopupMenu(menu, clear.left, clear.top - 3 * kLine, box, &clear);
    WindowMessage choice;
    // The menu posts its choice to the box, whose procedure does not handle commands, so it is
    // fetched here. Without a choice there is no message and the tool stays.
    if (PeekMessageA(&choice, box, WM_COMMAND, WM_COMMAND, PM_REMOVE))
        program.DoCommand(LowWord(choice.wParam));
    DestroyMenu(menu);
}
