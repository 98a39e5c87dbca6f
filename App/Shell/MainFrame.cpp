/*
 * Builds the frame window with its MDI client and information bar, sends the frame's messages on
 * to the application object, and takes it all down again. Creation is nested: CreateFrame calls
 * CreateWindowExA, and WM_CREATE stores the object in the window and makes the children before
 * that call returns. Files from outside take two steps: a message puts them in waitingFiles, and
 * OpenWaitingFiles, which HandleMessage calls after dispatching a message, opens them. Layout
 * depends on infoBar and mdiClient, so both are cleared when the frame goes.
 */
#include "App/Shell/MainApplication.h"

#include "App/Commands/UndoList.h"
#include "App/Dialog/Bars/InfoBar.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Shell/Start/HandOver.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// The MDI client numbers its children upward from kFirstDocumentId, so the fixed children have to
// stay below it.
enum ChildId { kClientId = 1, kInfoBarId = 2, kFirstDocumentId = 100 };
// One long at offset 0 of the extra bytes holds the application object that FrameWindowProc works
// for.
constexpr int32_t kObjectLong = 0, kExtraBytes = 4;
constexpr uint32_t kMsgWakeUp = WM_USER; // says nothing
// From here up the numbers in WM_COMMAND are system commands for a maximized document, which the
// default MDI handling passes on.
constexpr uint16_t kFirstSystemCommand = SC_SIZE;

} // namespace

// False if the class or the window cannot be made. That includes a failed client or bar: WM_CREATE
// then answers -1 and CreateWindowExA returns null.
bool MainApplication::CreateFrame()
{
    const WindowClass frameClass{.name = kFrameClassName,
                                 .style = CS_HREDRAW | CS_VREDRAW,
                                 .procedure = FrameWindowProc,
                                 .extraBytes = kExtraBytes,
                                 .icon = LoadIconA(resourceModule, kIconProgram),
                                 .cursor = LoadCursorA(nullptr, IDC_ARROW),
                                 .background = GetStockObject(WHITE_BRUSH)};
    if (!RegisterClassA(&frameClass))
        return false;

    const uint32_t style = WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN | (preferences.frameMaximized ? WS_MAXIMIZE : 0);
    const PixelRect saved = preferences.frameRect.IsEmpty() ? PixelRect() : ToPixelRect(preferences.frameRect);
    // Without a kept rectangle Windows chooses the size.
    const PixelSize size = saved.IsEmpty() ? PixelSize{CW_USEDEFAULT, CW_USEDEFAULT} : saved.Size();
    frameWindow = CreateWindowExA(0, kFrameClassName, LoadResourceString(kProgramTitleString).c_str(), style,
                                  saved.left, saved.top, size.width, size.height, nullptr, nullptr, this);
    startTurn.End();
    return frameWindow;
}

bool MainApplication::OnCreateFrame(WindowHandle frame)
{
    // CreateWindowExA has not returned yet, but the bar and the layout need the handle now.
    frameWindow = frame;
    CLIENTCREATESTRUCT client{.firstChildId = kFirstDocumentId};
    mdiClient = CreateWindowExA(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | MDIS_ALLCHILDSTYLES, 0, 0,
                                0, 0, frame, kClientId, &client);
    // The client has to exist first, because CreateInfoBar goes on to LayOutFrame, which moves the
    // client too.
    return mdiClient && CreateInfoBar();
}

Window* MainApplication::NewInfoBar()
{
    return new InfoBar(this);
}

void MainApplication::ShowToolName(int32_t tool)
{
    if (InfoBar* const bar = InfoBar::Find())
        bar->SetToolName(tool);
}

bool MainApplication::CreateInfoBar()
{
    infoBar = NewInfoBar();
    // Having no bar is no failure, and the code that uses infoBar tests it for null. A bar whose
    // window cannot be made does fail.
    if (!infoBar)
        return true;
    if (!infoBar->Create(frameWindow))
        return false;
    SetWindowLongA(infoBar->handle, GWL_ID, kInfoBarId);
    ShowInfoBar(preferences.IsPaletteOpen(kInfoBarPalette));
    return true;
}

void MainApplication::ShowInfoBar(bool show)
{
    if (!infoBar)
        return;
    // SW_SHOWNA leaves the activation where it is. The layout follows because the client gains or
    // loses the strip of the bar.
    ShowWindow(infoBar->handle, show ? SW_SHOWNA : SW_HIDE);
    LayOutFrame();
}

// Collects first, so that callers can close or remove documents without changing the list that
// ForAllWindows is walking.
static std::vector<Window*> DocumentsOf(Application& program)
{
    std::vector<Window*> documents;
    program.ForAllWindows([&](Window& window) {
        if (window.GetResourceId() == kDocumentWindowId)
            documents.push_back(&window);
    });
    return documents;
}

// Asks about everything that is not saved, and closes nothing: a logout may yet be stopped by another program.
bool MainApplication::MayEnd(bool isAnswered)
{
    // An answer holds as long as AddedSoFar() gives the value noted after the last round: 12 then
    // and 12 now returns at once, 13 asks again.
    if (isAnswered && changesAnsweredFor == UndoList::AddedSoFar())
        return true;
    // Stops at the first document whose Close() returns false; those after it are not asked.
    const bool mayEnd = std::ranges::all_of(DocumentsOf(*this), [](Window* document) { return document->Close(); });
    changesAnsweredFor = UndoList::AddedSoFar();
    return mayEnd;
}

// What is not saved now was not wanted.
void MainApplication::End()
{
    for (Window* const document : DocumentsOf(*this))
        RemoveWindow(document);
    Exit();
}

void MainApplication::Quit()
{
    Application::Quit();
    DestroyFrame();
}

void MainApplication::DestroyFrame()
{
    // The pointers are cleared before their windows are deleted, so a message that arrives
    // meanwhile finds null and not a dead window.
    objectToolPalette = documentToolPalette = currentToolPalette = nullptr;
    if (Window* const bar = std::exchange(infoBar, nullptr))
        RemoveWindow(bar);
    DeleteAllWindows();
    // This sends WM_DESTROY, whose quit message ends the loop in Run. The client is a child and
    // goes with the frame.
    if (frameWindow)
        DestroyWindow(frameWindow);
    frameWindow = mdiClient = nullptr;
    menuBar = Menu();
}

void MainApplication::LayOutFrame()
{
    // With a client area of 800 by 600 and a bar 20 high, the bar goes to y = 580 and the
    // documents get 800 by 580. A hidden bar is moved as well, but the documents then get all 600.
    PixelRect area = ClientRectOf(frameWindow);
    if (infoBar) {
        const int32_t height = ClientRectOf(infoBar->handle).Height();
        MoveWindow(infoBar->handle, 0, area.bottom - height, area.right, height, true);
        // The bar's own style bit counts here: IsWindowVisible would also say no while the frame
        // itself is still hidden.
        if (StyleOf(infoBar->handle) & WS_VISIBLE)
            area.bottom -= height;
    }
    MoveWindow(mdiClient, 0, 0, area.right, area.bottom, true);
}

// While it is maximized, the size to come back to stays the one that is kept.
void MainApplication::RememberFrame()
{
    preferences.frameMaximized = IsZoomed(frameWindow);
    if (!preferences.frameMaximized)
        preferences.frameRect = ToIntRect(WindowRectOf(frameWindow));
    preferences.changed = true;
}

bool MainApplication::RenewBrushes()
{
    // The old set stays in use until the new one is complete, so a failure changes nothing.
    std::unique_ptr<BrushSet> brushes(new BrushSet);
    if (!brushes || !brushes->Create(newShell))
        return false;
    brushSet = std::move(brushes);
    return true;
}

// A file may come while a dialog, a drag or a long operation works on the current document, which opening it would
// change or even close. So it waits for the message loop.
LRESULT MainApplication::TakeHandedOverFiles(uint32_t message, WPARAM list)
{
    if (isExiting || quitFlag)
        return kAskAgain;
    for (const std::string& path : HandedOverPaths(list, startupFiles))
        waitingFiles.push_back({path, message == kMsgPrintFiles});
    // A sent message is handled inside GetMessageA, which does not return for it. This posted one
    // makes it return, and so the loop gets to OpenWaitingFiles.
    PostMessageA(frameWindow, kMsgWakeUp, 0, 0);
    return 0;
}

void MainApplication::OpenWaitingFiles()
{
    if (waitingFiles.empty())
        return;
    // The list is emptied before the first file opens: files that arrive meanwhile join a new
    // list, and none is opened twice. quitFlag is tested for each file, so a quit on the way drops
    // the rest.
    for (const WaitingFile& file : std::exchange(waitingFiles, {})) {
        ViewWindow* const document = quitFlag ? nullptr : OpenDocument(FileSpec(file.path.c_str()), 0);
        if (document && file.print)
            document->Print(true, 0);
    }
    if (!quitFlag && windowMenuWindows.empty()) // after a file that could only be imported, for example
        NewUntitledDocument(true);
}

LRESULT MainApplication::FrameWindowProc(WindowHandle frame, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_CREATE)
        SetWindowLongA(frame, kObjectLong, AsParam(FromParam<const CreationRecord*>(lParam)->parameter));
    // Some messages come before WM_CREATE, when no object is stored yet; they get the default
    // handling.
    auto* const program = FromParam<MainApplication*>(GetWindowLongA(frame, kObjectLong));
    if (!program)
        return DefWindowProcA(frame, message, wParam, lParam);

    switch (message) {
    case WM_CREATE:
        return program->OnCreateFrame(frame) ? 0 : -1;
    case WM_DESTROY:
        PostQuitMessage(0);
        return 0;
    case WM_SIZE:
        // A minimized frame has no area to lay out and no size worth keeping.
        if (wParam != SIZE_MINIMIZED) {
            program->LayOutFrame();
            program->RememberFrame();
        }
        return 0;
    case WM_ACTIVATEAPP: // the user may leave from a palette, and come back to one
    case WM_ACTIVATE:
        // WM_ACTIVATEAPP has TRUE or FALSE here and WA_INACTIVE is 0, so one test serves both
        // messages.
        if (LowWord(wParam) != WA_INACTIVE)
            program->ImportClipboard();
        else
            program->ExportClipboard();
        break;
    case WM_SYSCOMMAND:
        if (!IsCloseCommand(wParam))
            break;
        [[fallthrough]];
    case WM_CLOSE:
        return program->Exit();
    case WM_QUERYENDSESSION:
        return program->MayEnd(lParam);
    case WM_ENDSESSION:
        program->End();
        return 0;
    case WM_SYSCOLORCHANGE:
        program->RenewBrushes();
        return 0;
    case WM_SETCURSOR:
        if (ShowHelpCursor())
            return true;
        break;
    case WM_COMMAND:
        if (LowWord(wParam) >= kFirstSystemCommand)
            break;
        program->DoMenuCommand(static_cast<int16_t>(LowWord(wParam)));
        return 0;
    case WM_INITMENU:
        // EnableMenuCommands asks whether the frontmost window has the focus, so its answer
        // depends on this move coming first.
        SetFocus(frame);
        program->EnableMenuCommands();
        break;
    case kMsgOpenFiles:
    case kMsgPrintFiles:
        return program->TakeHandedOverFiles(message, wParam);
    }
    return FrameDefProc(frame, program->mdiClient, message, wParam, lParam);
}
