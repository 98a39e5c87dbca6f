/*
 * Runs an MDI frame with its documents, palette and system dialogs, and notes what happens. Start
 * creates the frame, whose first messages tie the window to the object and make the MDI client;
 * Run then offers each message to TakeKeys before it is dispatched. Menu and accelerator commands
 * arrive as WM_COMMAND in HandleFrame and end in DoCommand. Destroying the frame posts the quit
 * message that ends Run.
 */
#include "Tests/Platform/Shell/TestProgram/TestProgram.h"

#include "Tests/Platform/Shell/TestProgram/ControlsDialog.h"
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"

#include <algorithm>

static constexpr char kFrameClass[] = "TestFrameClass";
static constexpr int kClientId = 1;

TestProgram::TestProgram(ModuleHandle resources) : resources(resources)
{
}

TestProgram::~TestProgram()
{
    // After a normal close the frame is gone already. If not, destroying it still sends messages
    // to HandleFrame, so this comes before the members are cleared, and the class can go only
    // after its last window.
    if (IsWindow(frame))
        DestroyWindow(frame);
    documents.clear();
    palette.reset();
    GlobalFree(printer.deviceMode);
    GlobalFree(printer.deviceNames);
    UnregisterClassA(kFrameClass);
}

bool TestProgram::Start()
{
    // The 8 is room in each window for the object's pointer, which FrameProcedure keeps at offset
    // 0.
    const WindowClass frameClass = {kFrameClass,
                                    CS_HREDRAW | CS_VREDRAW,
                                    FrameProcedure,
                                    8,
                                    LoadIconA(resources, 100),
                                    LoadCursorA(nullptr, IDC_ARROW),
                                    GetStockObject(WHITE_BRUSH)};
    accelerators = LoadAcceleratorsA(resources, 100);
    // The handle returned here is only tested: FrameProcedure has set frame by then, because
    // CreateClient needs it during WM_CREATE, before this call returns.
    if (!RegisterClassA(&frameClass) ||
        !CreateWindowExA(0, kFrameClass, "Platform test", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 0, 0, CW_USEDEFAULT,
                         CW_USEDEFAULT, nullptr, nullptr, this))
        return false;
    SetMenu(frame, LoadMenuA(resources, 100));
    SetForegroundWindow(frame);
    ShowWindow(frame, SW_SHOWNORMAL);
    UpdateWindow(frame);
    DoCommand(kNewDocument);
    return true;
}

LRESULT TestProgram::FrameProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // The creation parameter is the object that Start passed. Messages that come before this one
    // find no pointer and are answered with 0.
    if (message == WM_NCCREATE) {
        auto* program = static_cast<TestProgram*>(FromParam<CreationRecord*>(lParam)->parameter);
        SetWindowLongA(window, 0, AsParam(program));
        program->frame = window;
    }
    auto* program = FromParam<TestProgram*>(GetWindowLongA(window, 0));
    return program ? program->HandleFrame(message, wParam, lParam) : 0;
}

bool TestProgram::CreateClient()
{
    CLIENTCREATESTRUCT record = {nullptr, 100};
    // Made without a size; WM_SIZE fits it to the frame.
    client = CreateWindowExA(0, "MDICLIENT", nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | MDIS_ALLCHILDSTYLES, 0,
                             0, 0, 0, frame, kClientId, &record);
    return client != nullptr;
}

LRESULT TestProgram::HandleFrame(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_CREATE:
        // -1 makes the creation of the frame fail, and with it Start.
        return CreateClient() ? 0 : -1;
    case WM_DESTROY:
        PostQuitMessage(0);
        return 0;
    case WM_SIZE:
        // A minimized frame has no room to give, so the client keeps its size.
        if (wParam != SIZE_MINIMIZED)
            MoveWindow(client, 0, 0, LowWord(lParam), HighWord(lParam), true);
        return 0;
    case WM_CLOSE:
        Note("close");
        DestroyWindow(frame);
        return 0;
    case WM_ACTIVATE:
        Note(LowWord(wParam) ? "frame activated" : "frame deactivated");
        break;
    case WM_NCACTIVATE:
        // Kept from DefFrameProcA, which would redraw the title bar whenever TakeKeys borrows the
        // activation.
        if (isSwitching)
            return 0;
        break;
    case WM_INITMENU:
        SetFocus(frame);
        // Commands are brought up to date here, just before a menu opens, so nothing else has to
        // do it when documents or the palette come and go.
        EnableCommands();
        break;
    case WM_COMMAND:
        // The system commands of a maximized document reach the frame as WM_COMMAND too;
        // DefFrameProcA passes them on to the document.
        if (LowWord(wParam) > SC_SIZE)
            break;
        DoCommand(LowWord(wParam));
        return 0;
    default:
        break;
    }
    return DefFrameProcA(frame, client, message, wParam, lParam);
}

TestDocument* TestProgram::ActiveDocument() const
{
    // The client knows only the active window, the list finds its object. The test for null keeps
    // a listed document that has no window yet from matching when none is active.
    const auto active = FromParam<WindowHandle>(SendMessageA(client, WM_MDIGETACTIVE, 0, 0));
    for (const auto& document : documents)
        if (active && document->window == active)
            return document.get();
    return nullptr;
}

// The document must be in the list. It is deleted when closing leaves its scope, after the entry
// is erased and the note written, so whoever asks for documents meanwhile finds no empty entry.
void TestProgram::CloseDocument(TestDocument* document)
{
    const auto isIt = [&](const auto& listed) { return listed.get() == document; };
    const auto found = std::find_if(documents.begin(), documents.end(), isIt);
    const std::unique_ptr<TestDocument> closing = std::move(*found); // while it goes, others become active
    documents.erase(found);
    Note("document closed");
}

void TestProgram::EnableCommands()
{
    const bool hasDocument = ActiveDocument() != nullptr;
    for (uint32_t command : {kCloseDocument, kSaveFile, kPrint, kCut, kCopy, kPaste})
        EnableMenuItem(GetMenu(frame), command, MF_BYCOMMAND | (hasDocument ? MF_ENABLED : MF_GRAYED));
    EnableMenuItem(GetMenu(frame), kUndo, MF_BYCOMMAND | MF_GRAYED);
    CheckMenuItem(GetMenu(frame), kShowPalette, MF_BYCOMMAND | (palette ? MF_CHECKED : MF_UNCHECKED));
}

void TestProgram::DoCommand(uint32_t command)
{
    Note("command " + std::to_string(command));
    switch (command) {
    case kNewDocument:
        // Listed before its window is created, and taken out again if that fails. The title counts
        // open documents, this one included: with two open the next is "Document 3", and after a
        // close a number can come twice.
        documents.push_back(std::make_unique<TestDocument>(*this));
        if (!documents.back()->Create("Document " + std::to_string(documents.size())))
            documents.pop_back();
        break;
    case kCloseDocument:
        if (TestDocument* document = ActiveDocument())
            SendMessageA(document->window, WM_CLOSE, 0, 0);
        break;
    case kOpenFile:
    case kSaveFile:
        ChooseFile(command == kSaveFile);
        break;
    case kPageSetup:
        ChoosePrinter(PD_PRINTSETUP);
        break;
    case kPrint:
        ChoosePrinter(PD_RETURNDC);
        break;
    case kExit:
        // Posted, not sent, so that this command returns before the frame is destroyed.
        PostMessageA(frame, WM_CLOSE, 0, 0);
        break;
    case kShowPalette:
        // The cast gives both branches the type void, which reset() has.
        palette ? palette.reset() : void(palette = std::make_unique<TestPalette>(*this));
        break;
    case kShowControls:
        Note("dialog " + std::to_string(RunControlsDialog(*this)));
        break;
    case kCascade:
        SendMessageA(client, WM_MDICASCADE, 0, 0);
        break;
    case kTile:
        SendMessageA(client, WM_MDITILE, GetKeyState(VK_SHIFT) < 0 ? MDITILE_HORIZONTAL : MDITILE_VERTICAL, 0);
        break;
    default:
        // The command is the tool's value as well: 1002 selects kEllipseTool. Other commands
        // without a case, such as kCut, leave just their note.
        if (command >= kFirstTool && command <= kLastTool)
            tool = static_cast<int32_t>(command);
        break;
    }
}

void TestProgram::ChooseFile(bool save)
{
    char file[261] = "", title[261] = "";
    FileDialogRecord record;
    record.owner = frame;
    // Pairs of description and pattern, each ended by a zero; the literal's own zero makes the
    // second one that ends the list.
    record.filter = "Text (*.txt)\0*.txt\0All files\0*.*\0";
    record.filterIndex = 1;
    record.file = file;
    record.fileSize = sizeof file;
    record.fileTitle = title;
    record.fileTitleSize = sizeof title;
    record.defaultExtension = "txt";
    record.flags =
        OFN_EXPLORER | OFN_HIDEREADONLY | OFN_PATHMUSTEXIST | (save ? OFN_OVERWRITEPROMPT : OFN_FILEMUSTEXIST);
    const bool chosen = save ? GetSaveFileNameA(&record) : GetOpenFileNameA(&record);
    Note(chosen ? std::string("file ") + file : "no file");
}

void TestProgram::ChoosePrinter(uint32_t flags)
{
    // The record is a member so that deviceMode and deviceNames last from one dialog to the next;
    // the destructor frees them.
    printer.owner = frame;
    printer.flags = flags;
    EnableWindow(frame, false);
    const bool accepted = PrintDlgA(&printer);
    EnableWindow(frame, true);
    // The frame was disabled while the dialog closed, so the activation may have gone elsewhere.
    SetForegroundWindow(frame);
    Note(accepted ? "printer chosen" : "no printer");
    // Page setup ends here: a device context comes only with PD_RETURNDC, and then it must be
    // deleted below.
    if (!accepted || !(flags & PD_RETURNDC))
        return;
    PrintDocument document;
    document.name = "Test page";
    if (StartDocA(printer.dc, &document) > 0 && StartPage(printer.dc) > 0) {
        // Passed-through data starts with its length in two bytes, low byte first: here 44 and 0,
        // then the 44 characters. Past 255 the second byte would be needed. 600/72 scales 72 to
        // 600 and 144 to 1200, which gives a square of 1200 units at (600, 600).
        static constexpr char kPage[] = "600 72 div dup scale 72 72 144 144 rectfill\r";
        std::string data(2, '\0');
        data[0] = sizeof kPage - 1;
        data += kPage;
        Escape(printer.dc, POSTSCRIPT_PASSTHROUGH, static_cast<int32_t>(data.size()), data.data(), nullptr);
        EndPage(printer.dc);
    }
    EndDoc(printer.dc);
    DeleteDC(printer.dc);
}

void TestProgram::Run()
{
    for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0);) {
        if (TakeKeys(message))
            continue;
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
}

// While the palette is active, the frame becomes active for a moment with every message, so that its accelerators work;
// the palette's fields must not notice.
// Those of the menus that no palette uses itself.
static bool IsMenuKey(const WindowMessage& message)
{
    return message.message == WM_SYSKEYDOWN &&
           (message.wParam == 'F' || message.wParam == 'E' || message.wParam == 'V' || message.wParam == VK_SPACE);
}

bool TestProgram::TakeKeys(const WindowMessage& message)
{
    const WindowHandle active = GetActiveWindow();
    const bool fromPalette = palette && active == palette->window;
    // The key is never translated, so the frame gets the WM_SYSCHAR directly and opens its menu.
    // The frame stays active for it.
    if (fromPalette && IsMenuKey(message)) {
        SetActiveWindow(frame);
        SendMessageA(frame, WM_SYSCHAR, message.wParam, message.lParam);
        return true;
    }
    // Set before the first switch and cleared after the last, so that WM_NCACTIVATE is held back
    // for both.
    isSwitching = fromPalette;
    if (fromPalette)
        SetActiveWindow(frame);
    const bool taken = TranslateMDISysAccel(client, &message) || TranslateAcceleratorA(frame, accelerators, &message);
    // After a taken key the frame stays active; the command may have been kShowPalette, and then
    // the palette's window is gone.
    if (fromPalette && !taken)
        SetActiveWindow(active);
    isSwitching = false;
    // IsDialogMessageA dispatches what it handles, so true must keep Run from dispatching it
    // again.
    return taken || (fromPalette && IsDialogMessageA(active, &message));
}
