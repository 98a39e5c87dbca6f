/*
 * Sets up the window classes of a document window and leads their messages to its ScrollDocWindow.
 * The frame and the view keep that object in their first long; while it is null, before creation
 * or after ForgetScrollDocWindow, their messages go to the system's default. The view turns
 * presses and characters into EventRecords, and the info box passes its painting and clicks to its
 * parent. Keys and pointer moves over the view renew the temporary tool through FollowKeys, and
 * keyHeld remembers between messages whether such a key was down.
 */
#include "App/Framework/Windows/ScrollDocClasses.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/SizeGrip.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ScrollDocWindow.h"
#include "App/Framework/Windows/WindowClassUse.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"

namespace {

constexpr int32_t kObjectLong = 0, kExtraBytes = 8;

WindowClassUse frameClass, viewClass, infoClass, growBoxClass;
bool keyHeld = false; // when a view last looked: a key that may lend a tool

ScrollDocWindow* ObjectOf(WindowHandle window)
{
    return FromParam<ScrollDocWindow*>(GetWindowLongA(window, kObjectLong));
}

// Of a part, which learns it at its creation.
ScrollDocWindow* ObjectOf(WindowHandle part, uint32_t message, LPARAM lParam)
{
    // Messages that come before WM_CREATE find 0 here, which ViewProc leaves to the default
    // procedure.
    if (message == WM_CREATE)
        SetWindowLongA(part, kObjectLong, AsParam(FromParam<const CreationRecord*>(lParam)->parameter));
    return ObjectOf(part);
}

LRESULT FrameProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NCCREATE) {
        // For an MDI child the creation parameter is the request of WM_MDICREATE, and the object
        // lies one level deeper. It is stored at WM_NCCREATE because WM_CREATE must already reach
        // ScrollDocWindow::WindowProc.
        const auto* request = static_cast<MdiCreationRecord*>(FromParam<const CreationRecord*>(lParam)->parameter);
        SetWindowLongA(window, kObjectLong, AsParam(request->parameter));
    }
    ScrollDocWindow* const object = ObjectOf(window);
    return object ? object->WindowProc(window, message, wParam, lParam)
                  : DefMDIChildProcA(window, message, wParam, lParam);
}

// --- The view

IntPoint CursorInContent(const ScrollDocWindow& window)
{
    return window.ScreenToView(GetCursorPoint());
}

// The keys that are held lend a tool wherever they went down, and those that came up elsewhere no longer do.
void FollowKeys(ScrollDocWindow& window, const IntPoint& point)
{
    // AltGr arrives as Ctrl with Alt, so without this test typing a character with it would lend a
    // tool.
    const uint16_t keys = AltGrDown ? 0 : HeldToolKeys();
    keyHeld = keys != 0;
    window.UpdateTemporaryTool(point.x, point.y, keys);
    if (!ShowHelpCursor())
        window.AdjustCursor(point.x, point.y);
}

void OnViewKey(ScrollDocWindow& window, WPARAM key, LPARAM lParam)
{
    if (IsAltGrKey(key, lParam))
        return;
    // The view gets keys by its focus, wherever the pointer is. Away from the view no tool is
    // lent; only the release of the last key counts, and clearing keyHeld lets it end the loan
    // just once.
    if (WindowFromPoint(ToPixelPoint(GetCursorPoint())) == window.viewHandle) {
        FollowKeys(window, CursorInContent(window));
    } else if (keyHeld && HeldToolKeys() == 0) { // a palette may have opened under the pointer meanwhile
        keyHeld = false;
        window.UpdateTemporaryTool(0, 0, 0);
        application->ShowToolName(Application::kCurrentToolName);
    }
}

void OnViewCharacter(ScrollDocWindow& window, WPARAM character, LPARAM lParam)
{
    EventRecord event{.what = kEventKey, .message = TranslateEnterKey(character, lParam)};
    // A character typed with AltGr keeps its modifiers at 0, so that it doesn't pass for a
    // shortcut with Ctrl and Alt.
    if (!IsAltGrKey(character, lParam))
        event.modifiers = HeldModifierKeys();
    if (event.message != 0)
        window.KeyDown(event);
}

void OnViewMouseMove(ScrollDocWindow& window, LPARAM point)
{
    // Only the active document shows tool cursors; over the others the pointer stays an arrow.
    if (FromParam<WindowHandle>(SendMessageA(application->mdiClient, WM_MDIGETACTIVE, 0, 0)) != window.handle)
        return SetCursorById(kCursorArrow);

    // Client pixels become content coordinates by adding the scroll position: 40 with scrollX at
    // 100 is 140.
    FollowKeys(window, {LowHalf(point) + window.scrollX, HighHalf(point) + window.scrollY});
}

void OnViewPress(ScrollDocWindow& window, WPARAM keyState, LPARAM point)
{
    // The handle is copied because MouseDown may delete `window`. After that only the handle can
    // be asked, and ObjectOf gives null for it.
    const WindowHandle view = currentViewHandle = window.viewHandle;
    application->ActivateWindow(&window);
    EventRecord event = MouseDownEvent(keyState, point);
    if (AltGrDown)
        event.modifiers &= kButtonModifiers;
    window.MouseDown(event);
    if (ObjectOf(view)) // a tool may have closed its window
        FollowKeys(window, CursorInContent(window));
}

LRESULT ViewProc(WindowHandle view, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    ScrollDocWindow* const window = ObjectOf(view, message, lParam);
    // Without an object the message counts as 0, which no case takes, so the default branch gets
    // it and `window` is never followed.
    switch (window ? message : 0) {
    case WM_CREATE:
        currentViewHandle = view;
        return 0;
    case WM_KILLFOCUS:
        window->LoseFocus();
        return 0;
    case WM_PAINT:
        window->PaintWindow(view);
        return 0;
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
    case WM_KEYUP:
    case WM_SYSKEYUP:
        OnViewKey(*window, wParam, lParam);
        return 0;
    case WM_CHAR:
        OnViewCharacter(*window, wParam, lParam);
        return 0;
    case WM_MOUSEMOVE:
        OnViewMouseMove(*window, lParam);
        return 0;
    case WM_LBUTTONDOWN:
        OnViewPress(*window, wParam, lParam);
        return 0;
    case kMsgGetDrawingDC:
        return SendMessageA(GetParent(view), message, wParam, lParam);
    default:
        return DefWindowProcA(view, message, wParam, lParam);
    }
}

// --- The info box and the grow box

template<class Draw>
LRESULT PaintOnFace(WindowHandle window, Draw draw)
{
    PaintRecord paint;
    const PixelRect client = ClientRectOf(window);
    // The DC holds only between BeginPaint and EndPaint, so `draw` has to finish its work before
    // it returns.
    FillRect(BeginPaint(window, &paint), &client, application->FaceBrush());
    draw(paint);
    EndPaint(window, &paint);
    return 0;
}

LRESULT InfoProc(WindowHandle box, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_PAINT)
        return PaintOnFace(
            box, [box](PaintRecord& paint) { SendMessageA(GetParent(box), kMsgDrawInfo, 0, AsParam(&paint)); });
    if ((message == WM_MOUSEMOVE || message == WM_LBUTTONDOWN || message == WM_LBUTTONUP) && ShowHelpCursor())
        return 0;
    if (message == WM_LBUTTONDOWN)
        return SendMessageA(GetParent(box), kMsgInfoClick, wParam, lParam);
    return DefWindowProcA(box, message, wParam, lParam);
}

LRESULT GrowBoxProc(WindowHandle box, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // A maximized document fills the frame, so a drag in its corner sizes the frame, and no grip
    // is drawn.
    const bool isMaximized = IsZoomed(GetParent(box));
    if (message == WM_PAINT)
        return PaintOnFace(box, [=](PaintRecord& paint) {
            const PixelRect area = ClientRectOf(box);
            if (application->newShell && !isMaximized)
                DrawSizeGrip(paint.dc, area, std::min(area.Width(), area.Height()) / kRidgeSpacing);
        });
    if (message != WM_LBUTTONDOWN)
        return DefWindowProcA(box, message, wParam, lParam);
    return SizeByGrip(isMaximized ? application->frameWindow : GetParent(box), box, lParam);
}

} // namespace

// The constructor of ScrollDocWindow calls this and its destructor calls EndUseOfScrollDocClasses;
// the two must stay paired.
void UseScrollDocClasses()
{
    constexpr uint32_t kStyle = CS_HREDRAW | CS_VREDRAW;
    const CursorHandle arrow = LoadCursorA(nullptr, IDC_ARROW);
    const BrushHandle face = GetSysColorBrush(COLOR_BTNFACE);
    const IconHandle icon = LoadIconA(application->resourceModule, kIconDocument);
    frameClass.Add({kScrollDocClassName, kStyle, FrameProc, kExtraBytes, icon, arrow, face});
    // The view class has no cursor, since the system would otherwise put it back at each move,
    // over the one that the view sets itself.
    viewClass.Add({kViewClassName, kStyle, ViewProc, kExtraBytes, nullptr, nullptr, GetStockObject(WHITE_BRUSH)});
    infoClass.Add({kInfoClassName, kStyle, InfoProc, kExtraBytes, nullptr, arrow, face});
    growBoxClass.Add(
        {kGrowBoxClassName, kStyle, GrowBoxProc, kExtraBytes, nullptr, LoadCursorA(nullptr, IDC_SIZENWSE), face});
}

void EndUseOfScrollDocClasses()
{
    for (WindowClassUse* use : {&frameClass, &viewClass, &infoClass, &growBoxClass})
        use->Remove();
}

// Must come before the object dies, because destroying the window still sends messages to
// FrameProc and ViewProc.
void ForgetScrollDocWindow(WindowHandle window)
{
    SetWindowLongA(window, kObjectLong, 0);
}
