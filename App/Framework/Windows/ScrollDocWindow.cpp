/*
 * Runs a document window: an MDI child with an info box, two scroll bars, a grow box and a view.
 * Create sends WM_MDICREATE, and the WM_CREATE that follows enters WindowProc and runs OnCreate
 * before Create has its handle. From then on WindowProc spreads the messages over the methods,
 * which shift points and rectangles by scrollX and scrollY between the view and its content. At
 * the end the destructor first cuts the ties to the windows and the globals, then drops the ports
 * and the windows, and the classes last.
 */
#include "App/Framework/Windows/ScrollDocWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ScrollDocClasses.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/User/User.h"

#include <utility>

namespace {

enum ChildId { kInfoBoxId = 1, kHorizontalBarId, kVerticalBarId, kGrowBoxId, kViewBarId, kViewId };

void OnCaretTimer(WindowHandle, uint32_t, uintptr_t, uint32_t)
{
    // The timer belongs to no window and carries no object, so its ticks go to whichever document
    // is current.
    if (application->currentWindow)
        application->currentWindow->OnTimer();
}

void FreeBlocksOf(PRINTDLG& setup)
{
    // PrintDlgA leaves both blocks and the DC to its caller, so they have to be freed here.
    GlobalFree(setup.deviceMode);
    GlobalFree(setup.deviceNames);
    DeleteDC(setup.dc);
}

} // namespace

ScrollDocWindow::ScrollDocWindow(Application* owner, WindowKindCode kindCode) : Window(owner, kindCode)
{
    autoHide = false;
    removeOnClose = true;
    UseScrollDocClasses();
}

ScrollDocWindow::~ScrollDocWindow()
{
    // The order matters. Once detached, the object gets none of the messages that the destruction
    // of its windows sends, and a class can't be removed while a window of it exists.
    Detach();
    infoPort.reset();
    viewPort.reset();
    if (handle)
        SendMessageA(owner->mdiClient, WM_MDIDESTROY, AsParam(std::exchange(handle, nullptr)), 0);
    if (printSetup)
        FreeBlocksOf(*printSetup);
    EndUseOfScrollDocClasses();
}

// What is left of the object can neither be told anything nor be asked.
void ScrollDocWindow::Detach()
{
    ForgetScrollDocWindow(handle);
    ForgetScrollDocWindow(viewHandle);
    // The timer has no window that would take it along, so it has to be stopped by itself.
    KillTimer(nullptr, caretTimer);
    if (owner->currentWindow == this)
        owner->currentWindow = nullptr;
    if (currentViewWindow == this)
        currentViewWindow = nullptr;
    if (currentViewHandle == viewHandle)
        currentViewHandle = nullptr;
}

bool ScrollDocWindow::Create(WindowHandle)
{
    SetActiveWindow(owner->frameWindow);
    MdiCreationRecord request{.className = kScrollDocClassName,
                              .title = "",
                              .style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_OVERLAPPEDWINDOW,
                              .parameter = this};
    // WM_CREATE has already set `handle` by now. A failure in OnCreate makes this answer null,
    // which also clears the handle of the window that the system has destroyed.
    handle = FromParam<WindowHandle>(SendMessageA(owner->mdiClient, WM_MDICREATE, 0, AsParam(&request)));
    if (!handle)
        return false;
    PrepareView();
    FlushView();
    return true;
}

bool ScrollDocWindow::OnCreate()
{
    // The steps run from left to right and stop at the first failure. CreateViewContents needs the
    // view that CreateChildren makes, so it must stay behind it.
    if (!Window::OnCreate() || !handle || !CreateBar() || !CreateChildren() || !CreateViewContents(viewHandle))
        return false;
    infoPort.reset(NewDrawingPort(infoHandle, 0, 0));
    // A missing printer is no failure: printSetup just stays empty.
    ReadDefaultPrinter();
    return infoPort != nullptr;
}

bool ScrollDocWindow::CreateBar()
{
    Dialog* const bar = CreateViewBar();
    // A window without a view bar is complete too; only a bar that can't be made is a failure.
    if (!bar)
        return true;
    if (!bar->Create(handle))
        return false;
    SetWindowLongA(bar->handle, GWL_ID, kViewBarId);
    // Shows the bar without activating it.
    ShowWindow(bar->handle, SW_SHOWNA);
    return true;
}

bool ScrollDocWindow::CreateChildren()
{
    const auto child = [this](const char* className, uint32_t style, int id) {
        // `this` travels as the creation parameter, from which the view learns its object at
        // WM_CREATE. The parts must be children of `handle`, since the info box and the grow box
        // work through their parent.
        return CreateWindowExA(0, className, "", WS_CHILD | WS_VISIBLE | style, 0, 0, 0, 0, handle, id, this);
    };
    infoHandle = child(kInfoClassName, 0, kInfoBoxId);
    hBarHandle = child("SCROLLBAR", SBS_HORZ, kHorizontalBarId);
    vBarHandle = child("SCROLLBAR", SBS_VERT, kVerticalBarId);
    growHandle = child(kGrowBoxClassName, 0, kGrowBoxId);
    viewHandle = child(kViewClassName, 0, kViewId);
    return infoHandle && hBarHandle && vBarHandle && growHandle && viewHandle;
}

void ScrollDocWindow::ReadDefaultPrinter()
{
    // With PD_RETURNDEFAULT the call answers at once and shows no dialog.
    PRINTDLG setup{.flags = PD_RETURNDEFAULT | PD_RETURNDC};
    if (PrintDlgA(&setup) && setup.dc)
        printSetup = std::make_unique<PRINTDLG>(setup);
    else
        FreeBlocksOf(setup);
}

LRESULT ScrollDocWindow::WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_CREATE:
        // WM_MDICREATE has not returned yet, but OnCreate needs the handle as the parent of the
        // parts. An answer of -1 makes the system give up the window.
        handle = window;
        return OnCreate() ? 0 : -1;
    case WM_MOVE:
        OnMove();
        break;
    case WM_SIZE:
        // A minimized window reports no useful size, so the parts keep the layout they had.
        if (wParam != SIZE_MINIMIZED)
            OnSize(LowWord(lParam), HighWord(lParam));
        break;
    case WM_SETFOCUS:
        TakeFocus();
        return 0;
    case WM_CLOSE:
        // The default procedure would destroy the window by itself; the owner decides here, and
        // the object may be gone when the call returns.
        owner->CloseWindow(this);
        return 0;
    case WM_CHILDACTIVATE:
        // While a palette is active, activating a document within the frame doesn't make the frame
        // the active window.
        if (GetActiveWindow() != owner->frameWindow)
            SetActiveWindow(owner->frameWindow);
        break;
    case WM_SYSCOMMAND:
        SetFocus(window);
        break;
    case WM_HSCROLL:
    case WM_VSCROLL:
        OnScrollBar(message == WM_HSCROLL ? hBarHandle : vBarHandle, LowHalf(wParam), HighHalf(wParam));
        return 0;
    case WM_MDIACTIVATE:
        OnMdiActivate(FromParam<WindowHandle>(lParam));
        return 0;
    case kMsgGetDrawingDC:
        return viewPort ? AsParam(viewPort->GetDC()) : 0;
    case kMsgDrawInfo:
        DrawInfo(FromParam<PaintRecord*>(lParam));
        return 0;
    case kMsgInfoClick:
        ShowPopupMenu({LowHalf(lParam), HighHalf(lParam)}, MouseDownEvent(wParam, lParam).modifiers);
        return 0;
    }
    return DefMDIChildProcA(window, message, wParam, lParam);
}

// Both the document that loses the activation and the one that gains it get this message, with the
// handle of the gaining one. When none gains it, `activated` is null: the window stays current but
// is still deactivated below.
void ScrollDocWindow::OnMdiActivate(WindowHandle activated)
{
    const EventRecord event{.what = kEventKey};
    if (activated == handle || !activated) { // the last one stays the current window
        owner->currentWindow = this;
        owner->OnWindowActivated(this);
        // The broadcast may delete this object, so afterwards only a local copy of the handle can
        // be tested.
        const WindowHandle ownHandle = handle;
        owner->BroadcastDocumentChanged();
        if (!IsWindow(ownHandle)) // a palette may have no more use for it
            return;
    }
    if (activated == handle)
        Activate(event);
    else
        Deactivate(event);
    if (Dialog* const bar = GetViewBar())
        activated == handle ? bar->OnActivate() : bar->OnDeactivate();
}

void ScrollDocWindow::OnActivate()
{
    currentViewWindow = this;
}

void ScrollDocWindow::Paint(const IntRect& update, PaintRecord& paint)
{
    UpdatePortGeometry();
    // The update area comes in view pixels: rows 0 to 50 with scrollY at 300 are rows 300 to 350
    // of the content.
    DrawContents(Moved(update, scrollX, scrollY), &paint);
}

void ScrollDocWindow::Show()
{
    Select();
    ShowWindow(handle, SW_SHOW);
    owner->menuBar.Redraw(); // it has the boxes of a maximized window
}

void ScrollDocWindow::Zoom()
{
    Window::Zoom();
    SendMessageA(owner->mdiClient, WM_MDIMAXIMIZE, AsParam(handle), 0);
    PrepareView();
    FlushView();
}

void ScrollDocWindow::Select()
{
    SendMessageA(owner->mdiClient, WM_MDIACTIVATE, AsParam(handle), 0);
}

bool ScrollDocWindow::TakeFocus()
{
    SetFocus(viewHandle);
    SetTextInputPlace(viewHandle, nullptr); // keys are shortcuts there, unless a text is open
    currentViewHandle = viewHandle;
    hasFocus = true;
    // A second WM_SETFOCUS without a loss between them must not start another timer, whose id
    // would be lost. A tick at half the blink time is 265 ms for a time of 530.
    if (!caretTimer)
        caretTimer = SetTimer(nullptr, 0, GetCaretBlinkTime() / 2, OnCaretTimer);
    return true;
}

bool ScrollDocWindow::LoseFocus()
{
    // The 0 left behind lets the next TakeFocus start a timer again.
    KillTimer(nullptr, std::exchange(caretTimer, 0));
    return Window::LoseFocus();
}

bool ScrollDocWindow::SetViewOption(int32_t option)
{
    BeginUpdate();
    const bool answer = Window::SetViewOption(option);
    Layout();
    UpdateScrollBars();
    ViewOptionChanged(option);
    return answer;
}

bool ScrollDocWindow::OnSize(int32_t width, int32_t height)
{
    const bool answer = Window::OnSize(width, height);
    // ViewSizeChanged comes last, so that it finds the parts and the scroll bars already updated.
    Layout();
    UpdateScrollBars();
    ViewSizeChanged(width, height);
    return answer;
}

void ScrollDocWindow::MouseDown(const EventRecord& event)
{
    UpdatePortGeometry();
    EventRecord inContent = event;
    // The event holds view pixels, as MouseDownEvent made it; ViewMouseDown gets content
    // coordinates.
    inContent.x += scrollX;
    inContent.y += scrollY;
    ViewMouseDown(inContent);
}

void ScrollDocWindow::NoteViewChange()
{
    if (Command* const notice = new ViewChangeNotice)
        DoCommand(notice);
}

IntRect ScrollDocWindow::GetViewRect() const
{
    return ToIntRect(ClientRectOf(viewHandle));
}

IntRect ScrollDocWindow::GetClientRect() const
{
    return Moved(GetViewRect(), scrollX, scrollY);
}

IntRect ScrollDocWindow::GetInfoRect() const
{
    return ToIntRect(ClientRectOf(infoHandle));
}

IntPoint ScrollDocWindow::ScreenToView(const IntPoint& point) const
{
    // Both steps only shift, so the scroll position can be added first. With the view at 200 on
    // the screen and scrollX at 50, 230 becomes 280 and then 80; ViewToScreen leads 80 back to
    // 230.
    PixelPoint moved = {point.x + scrollX, point.y + scrollY};
    ScreenToClient(viewHandle, &moved);
    return ToIntPoint(moved);
}

IntPoint ScrollDocWindow::ViewToScreen(const IntPoint& point) const
{
    PixelPoint moved = {point.x - scrollX, point.y - scrollY};
    ClientToScreen(viewHandle, &moved);
    return ToIntPoint(moved);
}

void ScrollDocWindow::ShowPopupMenu(const IntPoint&, uint16_t)
{
    Menu menu(CreatePopupMenu());
    WindowMessage choice;
    if (BuildPopupMenu(menu, false)) {
        const PixelRect box = WindowRectOf(infoHandle).Inset(-1, -1);
        // The menu is to end at the top of the info box, so it starts higher by its estimated
        // height: 5 items of 20 pixels above a top of 500 give 400.
        TrackPopupMenu(menu.Handle(), box.left, box.top - menu.ItemCount(0) * GetSystemMetrics(SM_CYMENU), infoHandle,
                       &box);
        // The choice is queued for the info box and must be taken out here, or its procedure would
        // get it later.
        PeekMessageA(&choice, infoHandle, WM_COMMAND, WM_COMMAND, PM_REMOVE);
    }
    DestroyMenu(menu.Handle());
    // Nothing chosen leaves no WM_COMMAND to act on. The cast keeps the sign of an item's number:
    // 0xFFFF is -1, not 65535.
    if (choice.message == WM_COMMAND)
        DoPopupItem(static_cast<int16_t>(LowWord(choice.wParam)));
}
