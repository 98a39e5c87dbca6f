/*
 * Creates a dialog's window from its template, ties it to the Dialog object and takes both apart
 * again. Create leaves the object in pendingDialog, and ClassProc moves it into the window's extra
 * bytes at the first message, from where later messages find it. Initialize then makes the items
 * and settles the window. Closing through PostClose takes a posted message that leads to End.
 */
#include "App/Framework/Dialogs/Dialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/WindowClassUse.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"

#include <utility>

constexpr char kDialogClassName[] = "ZentuDialogClass";
constexpr int32_t kDialogSlot = DLGWINDOWEXTRA; // of the window's extra bytes, behind the system's

static WindowClassUse classUse;
static Dialog* pendingDialog = nullptr; // whose window is about to get its first message

static Dialog* DialogOf(WindowHandle window)
{
    return FromParam<Dialog*>(GetWindowLongA(window, kDialogSlot));
}

Dialog::Dialog(Application* owner, bool floating)
    : Window(owner, kPlainWindowKind),
      fontKind(floating || owner->newShell ? kDialogFont : kOldDialogFont),
      floating(floating)
{
    autoHide = floating;

    WindowClass windowClass;
    // The system's dialog class is the base, so the copy keeps its other settings; only the name,
    // the procedure and the room for the pointer differ.
    GetClassInfoA(kDialogClass, &windowClass);
    windowClass.name = kDialogClassName;
    windowClass.procedure = ClassProc;
    windowClass.extraBytes = kDialogSlot + sizeof(Dialog*);
    classUse.Add(windowClass);
}

Dialog::~Dialog()
{
    // The focused field is a plain pointer to one of the items, so it must be cleared before they
    // are deleted.
    if (OwnsFocusedField())
        ClearFocusedField();
    items.clear();
    DestroyWindow(std::exchange(handle, nullptr));
    classUse.Remove();
}

uint16_t Dialog::GetResourceId() const
{
    return kTemplateDefault;
}

// --- The beginning

bool RunDialog(Dialog* dialog, WindowHandle parent)
{
    // After a success the dialog must not be touched, as a modal one may already be deleted.
    if (dialog && dialog->Create(parent))
        return true;
    delete dialog;
    application->NoMemoryAlert();
    return false;
}

bool Dialog::Create(WindowHandle parent)
{
    explicitParent = parent;
    const ModuleHandle module = owner->resourceModule;
    const void* source = LockResource(LoadResource(module, FindResourceA(module, GetResourceId(), RT_DIALOG)));
    if (!source)
        return false;

    const WindowHandle above = parent ? parent : owner->frameWindow;
    // This lies on the stack and not in the dialog, so that it can still be read when a modal
    // dialog has deleted itself.
    bool isInitialized = false;
    pendingDialog = this;
    if (modal) // and after this, the dialog may be gone
        DialogBoxIndirectParamA(source, above, ForwardToDialogProc, AsParam(&isInitialized));
    else if (const auto window =
                 CreateDialogIndirectParamA(source, above, ForwardToDialogProc, AsParam(&isInitialized));
             !isInitialized)
        DestroyWindow(window);
    // If no window came into being, the pointer is still set, and the next dialog window would be
    // tied to this object.
    pendingDialog = nullptr;
    return isInitialized;
}

LRESULT Dialog::ClassProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // A window without a dialog procedure is still being created. The test keeps an older dialog
    // that gets a message meanwhile from taking the pointer, and the exchange hands it over just
    // once.
    if (pendingDialog && !GetWindowLongA(window, DWL_DLGPROC))
        SetWindowLongA(window, kDialogSlot, AsParam(std::exchange(pendingDialog, nullptr)));
    Dialog* dialog = DialogOf(window);
    if (!dialog)
        return 0;
    if (message != kMsgCloseDialog)
        return dialog->WindowProc(window, message, wParam, lParam);
    // End may delete the dialog, so nothing of it is used afterwards.
    dialog->End();
    return 0;
}

intptr_t Dialog::ForwardToDialogProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    Dialog* dialog = DialogOf(window);
    return dialog && dialog->DialogProc(window, message, wParam, lParam);
}

bool Dialog::Initialize()
{
    // This must come before the wrapping, which goes through the child windows and would otherwise
    // hold on to placeholders that are then destroyed.
    SubstituteCustomControls();
    if (!WrapControls() || !OnCreate()) {
        if (OwnsFocusedField())
            ClearFocusedField();
        EndDialog(handle, 0);
        return false;
    }
    Settle();
    return true;
}

// Takes its place on the screen and among the application's windows.
void Dialog::Settle()
{
    if (floating && !owner->newShell) {
        const IntRect rect = GetWindowRect();
        // The height changes by the difference between the two captions: 200 with a system caption
        // of 23 and a palette caption of 14 becomes 191.
        const int32_t height = HeightOf(rect) + PaletteCaptionHeight() - GetSystemMetrics(SM_CYCAPTION);
        SetWindowPos(handle, nullptr, 0, 0, WidthOf(rect), height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    if (explicitParent)
        return;
    PlaceAt(GetSavedPosition());
    owner->AddWindow(this);
}

// --- The end

void Dialog::PostClose()
{
    finished = true;
    if (OwnsFocusedField()) // what is still wrong in it no longer matters
        ClearFocusedField();
    // Posted and not sent, because End can delete the dialog while the caller is still running in
    // one of its methods.
    PostMessageA(handle, kMsgCloseDialog, 0, 0);
}

void Dialog::End()
{
    EndDialog(handle, 0);
    // The cleared slot keeps late messages away from the deleted object, and the null handle keeps
    // the destructor from destroying the window itself.
    if (modal) // the system destroys the window, after the application has deleted the dialog
        SetWindowLongA(std::exchange(handle, nullptr), kDialogSlot, 0);
    owner->CloseWindow(this);
}

bool Dialog::Close()
{
    finished = true;
    Hide();
    return true;
}

// --- Defaults

bool Dialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    return item != kOkItem && item != kCancelItem;
}

bool Dialog::Help()
{
    owner->LeaveHelpMode();
    return owner->ShowHelp(0, kHelpContents);
}

IntPoint Dialog::GetSavedPosition() const
{
    return preferences.GetPalettePosition(PaletteIndex());
}

void Dialog::OnRectChanged(const IntRect& rect)
{
    // Only the corner is kept, not the size.
    preferences.SetPalettePosition(PaletteIndex(), rect.left, rect.top);
}

RgbaColor Dialog::GetBackColor() const
{
    const GdiColor face = GetSysColor(COLOR_BTNFACE);
    return {RedOf(face), GreenOf(face), BlueOf(face), 0};
}
