/*
 * Joins the main window to the native one in both directions. Title, icon and wanted size go out
 * to the screen, while desktop events come back as activation, size changes, drags and requests to
 * end. Whether the main window is minimized or maximized is kept in its style bits, which
 * TakeSizeState changes before it sends WM_SIZE.
 */
#include "Platform/User/Windows/NativeFrame.h"

#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/User/Input/EndRequests.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

static void SetNativeIcon(IconHandle icon)
{
    if (!icon)
        return;
    const IconPicture& picture = PictureOf(icon);
    CurrentScreen().SetIcon({PointerShape::kPicture, picture.size, picture.hotSpot, picture.pixels});
}

PixelRect OpenNativeFrame(const WindowRecord& window, const CreationRecord& creation)
{
    PlatformScreen& screen = CurrentScreen();
    screen.SetTitle(ShownAsUtf8(window.text));
    SetNativeIcon(window.windowClass->values.icon);
    // Without a usable width and height the screen keeps its size, but a maximized window still
    // needs the call to Resize for its flag.
    const bool hasSize = creation.width != CW_USEDEFAULT && creation.width > 0 && creation.height > 0;
    if (hasSize || (creation.style & WS_MAXIMIZE))
        screen.Resize(hasSize ? PossibleFrame({}, {creation.width, creation.height}, true).Size() : screen.Size(),
                      creation.style & WS_MAXIMIZE);
    AnswerOtherInstances();
    // The size is read back from the screen, which need not have granted what was asked.
    return RectAt({}, screen.Size());
}

void UpdateNativeTitle()
{
    const WindowRecord* main = MainWindow();
    if (!main)
        return;
    const WindowRecord* document = RecordOf(MaximizedDocumentIn(*main));
    // A main window "Editor" with the maximized document "a.txt" shows "Editor - [a.txt]".
    const std::string title = document ? main->text + " - [" + document->text + "]" : main->text;
    CurrentScreen().SetTitle(ShownAsUtf8(title));
}

static bool wasMaximized = false; // when it was minimized

static void TakeSizeState(uint32_t state)
{
    WindowRecord* main = MainWindow();
    constexpr uint32_t kStates = WS_MINIMIZE | WS_MAXIMIZE;
    // An event that repeats the present state is dropped, so the window gets no second WM_SIZE for
    // it.
    if (!main || (main->style & kStates) == state)
        return;
    // A window that was maximized before it was minimized becomes maximized again, even when the
    // desktop reports it as restored with state 0.
    if (state == WS_MINIMIZE)
        wasMaximized = main->Has(WS_MAXIMIZE);
    else if (main->Has(WS_MINIMIZE) && wasMaximized)
        state = WS_MAXIMIZE;
    // Must come before the style changes: only the frame of the normal state is saved, and a
    // maximized one would overwrite the place to return to.
    if (!(main->style & kStates))
        main->restored = main->frame;
    main->style = (main->style & ~kStates) | state;
    // Minimized windows are told a size of 0 by 0, though their client area stays as it was.
    const PixelSize size = state == WS_MINIMIZE ? PixelSize{} : main->client.Size();
    SendMessageA(main->handle, WM_SIZE, SizeKindOf(*main), PackHalves(size.width, size.height));
}

void TakeDesktopEvent(const ScreenEvent& event)
{
    switch (event.kind) {
    case ScreenEvent::kActivated:
    case ScreenEvent::kDeactivated:
        return SetProgramActive(event.kind == ScreenEvent::kActivated);
    case ScreenEvent::kClipboardCame:
        return LookAtClipboard();
    case ScreenEvent::kResized:
        return TakeScreenSize();
    case ScreenEvent::kMaximized:
        return TakeSizeState(WS_MAXIMIZE);
    case ScreenEvent::kMinimized:
        return TakeSizeState(WS_MINIMIZE);
    case ScreenEvent::kRestored:
        return TakeSizeState(0);
    case ScreenEvent::kClose:
        return RequestEnd(EndRequest::kClose);
    case ScreenEvent::kSessionEnds:
        return RequestEnd(EndRequest::kLogout);
    case ScreenEvent::kSessionEnded:
        return RequestEnd(EndRequest::kSessionEnded);
    case ScreenEvent::kTerminated:
        return RequestEnd(EndRequest::kTermination);
    case ScreenEvent::kFilesDropped:
    case ScreenEvent::kDragMoved:
    case ScreenEvent::kDragLeft:
    case ScreenEvent::kDragDropped: // not in the middle of an operation that only looks for its Cancel button
        // The event is captured by value because the task may run after the caller's event is
        // gone. Whether anyone handles drags is looked up only then.
        return RunOnWindowThread([event] {
            if (foreignDragMoved)
                foreignDragMoved(event);
        });
    default:
        return;
    }
}
