#include "Platform/User/Dialogs/Dialogs.h"

#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Dialogs/DialogState.h"
#include "Platform/User/Dialogs/DialogTemplate.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/ModalLoop.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/WindowClasses.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

static constexpr int32_t kPointsPerInch = 72, kPixelsPerInch = 96;

// One for each size and face, for as long as the program runs.
static FontHandle DialogFont(const std::string& name, int32_t points)
{
    static std::map<std::pair<std::string, int32_t>, FontHandle> fonts;
    FontHandle& font = fonts[{name, points}];
    if (!font)
        font = CreateFontA(-(points * kPixelsPerInch + kPointsPerInch / 2) / kPointsPerInch, FW_NORMAL, name.c_str());
    return font;
}

PixelRect BroughtIntoView(const PixelRect& frame)
{
    const int32_t right = std::max(0, GetSystemMetrics(SM_CXSCREEN) - frame.Width());
    const int32_t bottom = std::max(0, GetSystemMetrics(SM_CYSCREEN) - frame.Height());
    return RectAt({std::clamp(frame.left, 0, right), std::clamp(frame.top, 0, bottom)}, frame.Size());
}

// Where the whole window lies: children in their parent, others beside their owner's top left, but always on
// the screen.
static PixelRect FrameOf(const DialogTemplate& source, uint32_t exStyle, WindowHandle owner)
{
    WindowRecord measured;
    measured.style = source.style;
    measured.exStyle = exStyle;
    PixelRect frame = FrameAround(measured, source.place);
    frame = RectAt(source.place.TopLeft(), frame.Size());
    if (source.style & WS_CHILD)
        return frame;
    PixelPoint corner = frame.TopLeft();
    ClientToScreen(owner, &corner);
    return BroughtIntoView(RectAt(corner, frame.Size()));
}

static bool MakeControls(WindowHandle dialog, const DialogTemplate& source)
{
    const FontHandle font = DialogFont(source.fontName, source.fontSize);
    SendMessageA(dialog, WM_SETFONT, reinterpret_cast<WPARAM>(font), false);
    for (const DialogTemplate::Control& control : source.controls) {
        const PixelRect& place = control.place;
        const WindowHandle window =
            CreateWindowExA(control.exStyle, control.className.c_str(), control.text.c_str(), control.style | WS_CHILD,
                            place.left, place.top, place.Width(), place.Height(), dialog, control.id, nullptr);
        if (!window)
            return false;
        SendMessageA(window, WM_SETFONT, reinterpret_cast<WPARAM>(font), false);
    }
    return true;
}

// The system's other classes keep something else where a dialog has its state.
static bool CanBeDialog(NameOrNumber className)
{
    const ClassRecord* const found = FindClass(className);
    return found && (!found->isSystem || found == FindClass(kDialogClass));
}

// The window with its controls, still hidden, once it has heard WM_INITDIALOG. Null when it could not be made or did
// not outlive that.
static WindowHandle MakeDialog(const DialogTemplate& source, WindowHandle owner, DialogProcedure procedure,
                               LPARAM parameter, ModalRun* run)
{
    const uint32_t exStyle = source.exStyle | (source.style & DS_MODALFRAME ? WS_EX_DLGMODALFRAME : 0);
    const PixelRect frame = FrameOf(source, exStyle, owner);
    const NameOrNumber className = source.className.empty() ? kDialogClass : NameOrNumber(source.className.c_str());
    if (!CanBeDialog(className))
        return nullptr;
    const WindowHandle dialog =
        CreateWindowExA(exStyle, className, source.title.c_str(), source.style & ~WS_VISIBLE, frame.left, frame.top,
                        frame.Width(), frame.Height(), owner, nullptr, nullptr);
    if (!dialog)
        return nullptr;
    auto state = std::make_unique<DialogState>();
    state->run = run;
    RecordOf(dialog)->state = std::move(state);
    SetWindowLongA(dialog, DWL_DLGPROC, reinterpret_cast<intptr_t>(procedure));
    if (!MakeControls(dialog, source)) {
        DestroyWindow(dialog);
        return nullptr;
    }

    const WindowHandle first = NextTabStop(dialog, nullptr, false);
    const bool givesFocus = SendMessageA(dialog, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter);
    // A palette that opens leaves the focus where it is.
    if (givesFocus && run && !run->isOver)
        if (const WindowHandle control = NextTabStop(dialog, nullptr, false))
            GiveFocus(control);
    return IsWindow(dialog) ? dialog : nullptr;
}

WindowHandle CreateDialogIndirectParamA(const void* dialogTemplate, WindowHandle owner, DialogProcedure procedure,
                                        LPARAM parameter)
{
    DialogTemplate source;
    if (!source.Read(dialogTemplate))
        return nullptr;
    const WindowHandle dialog = MakeDialog(source, owner, procedure, parameter, nullptr);
    if (dialog && (source.style & WS_VISIBLE))
        ShowWindow(dialog, SW_SHOW);
    return IsWindow(dialog) ? dialog : nullptr;
}

// Not the owner alone: whichever window the call came from, another dialog perhaps, must not be ended under it.
static void DisableOthers(ModalRun& run, WindowHandle dialog, WindowHandle owner)
{
    const auto disable = [&](WindowHandle window) {
        if (window == dialog || !IsWindowEnabled(window))
            return;
        run.disabled.push_back(window);
        EnableWindow(window, false);
    };
    disable(owner);
    for (const WindowHandle window : HandlesOf(DesktopRecord().children))
        if (IsWindowVisible(window))
            disable(window);
}

static void GiveOthersBack(ModalRun& run)
{
    for (const WindowHandle window : std::exchange(run.disabled, {}))
        EnableWindow(window, true);
}

intptr_t DialogBoxIndirectParamA(const void* dialogTemplate, WindowHandle owner, DialogProcedure procedure,
                                 LPARAM parameter)
{
    DialogTemplate source;
    ModalRun run;
    if ((owner && !IsWindow(owner)) || !source.Read(dialogTemplate))
        return -1;
    source.style &= ~WS_CHILD;
    const WindowHandle dialog = MakeDialog(source, owner, procedure, parameter, &run);
    if (!dialog)
        return run.isOver ? run.result : -1;
    // One that the desktop owns stands in front of the whole program.
    const WindowHandle behind = GetParent(dialog) ? GetParent(dialog) : MainWindow() ? MainWindow()->handle : nullptr;
    if (!run.isOver) {
        ShowWindow(dialog, SW_SHOW);
        DisableOthers(run, dialog, behind);
        ReleaseCapture(); // in the middle of a drag too, a click is for the dialog
        if (source.style & DS_QUESTION)
            AwaitReader(dialog);
        RunModalLoop([&] { return run.isOver || !IsWindow(dialog); },
                     [&](const WindowMessage& message) { return IsDialogMessageA(dialog, &message); });
    }
    // A dialog that was destroyed, or that the program's end cut short, has left the others disabled.
    const bool wasCutShort = !run.disabled.empty();
    GiveOthersBack(run);
    DestroyWindow(dialog);
    if (wasCutShort)
        SetActiveWindow(behind);
    return run.result;
}

bool EndDialog(WindowHandle dialog, intptr_t result)
{
    DialogState* state = DialogStateOf(dialog);
    if (!state)
        return false;
    if (ModalRun* run = state->run) {
        run->isOver = true;
        run->result = result;
        GiveOthersBack(*run);
    }
    ShowWindow(dialog, SW_HIDE); // the owner becomes active
    return true;
}

WindowHandle GetDlgItem(WindowHandle dialog, int32_t id)
{
    const WindowRecord* record = RecordOf(dialog);
    for (const WindowRecord* child : record ? record->children : std::vector<WindowRecord*>())
        if (child->id == id)
            return child->handle;
    return nullptr;
}

int32_t GetDlgCtrlID(WindowHandle control)
{
    return static_cast<int32_t>(GetWindowLongA(control, GWL_ID));
}
