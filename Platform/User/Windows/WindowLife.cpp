/*
 * Brings windows into being and takes them away again. CreateWindowExA checks class and parent,
 * makes the record, then sends WM_NCCREATE, WM_NCCALCSIZE, WM_CREATE, WM_SIZE and WM_MOVE before
 * it shows the window. DestroyWindow hides the window, tells the whole tree of its end and then
 * removes the records. A procedure may destroy its own window during a message, so records are
 * looked up again by handle afterwards, and isBeingDestroyed keeps a second destruction from
 * starting inside the first.
 */
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/MessageQueue.h"
#include "Platform/User/Menus/MenuBar.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/NativeFrame.h"
#include "Platform/User/Windows/WindowClasses.h"
#include "Platform/User/Windows/WindowContexts.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

// Creation.

static bool IsMainWindow(const CreationRecord& creation)
{
    return !creation.parent && (creation.style & WS_THICKFRAME) && !(creation.style & (WS_CHILD | WS_POPUP)) &&
           !(creation.exStyle & WS_EX_TOOLWINDOW) && !MainWindow();
}

// Where a window lies that leaves the choice to the system. Only windows with a title bar of their own get a place and
// a size.
static PixelRect FirstFrame(const CreationRecord& creation, const WindowRecord& parent)
{
    // Popups and plain children start from an empty rectangle instead: with CW_USEDEFAULT as width
    // they get 0 by 0.
    const bool isOverlapped = !(creation.style & (WS_POPUP | WS_CHILD)) || (creation.exStyle & WS_EX_MDICHILD);
    const PixelRect usual = isOverlapped ? NextCascadeFrame(parent) : PixelRect{};
    // Only x and width are asked. A default x makes y default too, whatever y says, and a default
    // width does the same to the height.
    const bool hasPlace = creation.x != CW_USEDEFAULT, hasSize = creation.width != CW_USEDEFAULT;
    const PixelPoint place = hasPlace ? PixelPoint{creation.x, creation.y} : usual.TopLeft();
    const PixelSize size = hasSize ? PixelSize{creation.width, creation.height} : usual.Size();
    return PossibleFrame(place, size, !parent.parent);
}

// Climbs to the desktop, which has no parent; one ancestor under destruction is enough to refuse.
// A null window has no record and is refused as well, so WS_CHILD needs a parent.
static bool CanHaveChildren(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    while (record && !record->isBeingDestroyed && record->parent)
        record = record->parent;
    return record && !record->isBeingDestroyed;
}

static WindowRecord& MakeRecord(ClassRecord& windowClass, const CreationRecord& creation)
{
    const bool isChild = creation.style & WS_CHILD;
    WindowRecord* const parent = RecordOf(creation.parent);
    const bool isMain = IsMainWindow(creation);
    // Controls lie in the order of their creation, everything else comes on top.
    WindowRecord& record = AddWindowRecord(isChild ? parent : nullptr, !isChild || (creation.exStyle & WS_EX_MDICHILD));
    record.windowClass = &windowClass;
    ++windowClass.windowCount;
    record.procedure = windowClass.values.procedure;
    // These three bits are left out, since SetShown and SetSizeState do nothing when they are
    // already there. ShowFirst takes them from the style that the caller gave.
    record.style = creation.style & ~(WS_VISIBLE | WS_MINIMIZE | WS_MAXIMIZE);
    record.exStyle = creation.exStyle;
    if (isChild)
        record.id = creation.menu.Id();
    else
        record.menu = creation.menu.Menu();
    // The owner is a top-level window even when a control is named: a dialog's button as parent
    // makes the dialog the owner. The desktop as parent gives no owner.
    if (!isChild && parent && parent->parent)
        record.owner = &TopLevelOf(*parent);
    record.text = creation.title ? creation.title : "";
    record.isMain = isMain;
    record.frame = isMain ? OpenNativeFrame(record, creation) : FirstFrame(creation, *record.parent);
    record.restored = record.frame;
    return record;
}

// The end of a window and its children. Alone it is for a window that never came to be.
static void Remove(WindowHandle window)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return;
    record->isBeingDestroyed = true;
    // Goes over handles, not over the list itself, since each removal changes the children.
    for (WindowHandle child : HandlesOf(record->children))
        Remove(child);
    ForgetMessagesFor(window);
    if (GetCapture() == window)
        ReleaseCapture();
    SendMessageA(window, WM_NCDESTROY, 0, 0);
    if (!(record = RecordOf(window)))
        return;
    DestroyWindowMenus(window);
    // Once more, since the handler of WM_NCDESTROY may have posted something.
    ForgetMessagesFor(window);
    ForgetContextsOf(*record);
    --record->windowClass->windowCount;
    RemoveWindowRecord(*record);
}

static void ShowFirst(WindowHandle window, uint32_t style)
{
    if (style & WS_MAXIMIZE)
        ShowWindow(window, SW_SHOWMAXIMIZED);
    else if (style & WS_MINIMIZE)
        ShowWindow(window, SW_SHOWMINIMIZED);
    else
        ShowWindow(window, SW_SHOW);
}

WindowHandle CreateWindowExA(uint32_t exStyle, NameOrNumber className, const char* title, uint32_t style, int32_t x,
                             int32_t y, int32_t width, int32_t height, WindowHandle parent, MenuOrId menu,
                             void* parameter)
{
    ClassRecord* const windowClass = FindClass(className);
    if (!windowClass || (parent && !RecordOf(parent)) || ((style & WS_CHILD) && !CanHaveChildren(parent)))
        return nullptr;
    CreationRecord creation = {parameter, windowClass->name.c_str(), title, style, exStyle, x, y, width, height, parent,
                               menu};
    WindowRecord* record = &MakeRecord(*windowClass, creation);
    const WindowHandle window = record->handle;
    // A refusal here ends with WM_NCDESTROY alone; one at WM_CREATE goes through DestroyWindow and
    // brings WM_DESTROY too.
    if (!SendMessageA(window, WM_NCCREATE, 0, AsParam(&creation))) {
        Remove(window);
        return nullptr;
    }
    if (!RecordOf(window))
        return nullptr;
    const PixelRect client = MeasureClient(window, RecordOf(window)->frame, true);
    if (!(record = RecordOf(window)))
        return nullptr;
    record->client = client;
    if (SendMessageA(window, WM_CREATE, 0, AsParam(&creation)) == -1) {
        DestroyWindow(window);
        return nullptr;
    }
    TellPlace(window);
    if (style & WS_VISIBLE)
        ShowFirst(window, style);
    return IsWindow(window) ? window : nullptr;
}

// Destruction.

static void TellDestroy(WindowHandle window)
{
    // Parents hear WM_DESTROY before their children, but WM_NCDESTROY after them. A dialog with
    // one button gives: WM_DESTROY to the dialog, then to the button, WM_NCDESTROY to the button,
    // then to the dialog.
    SendMessageA(window, WM_DESTROY, 0, 0);
    if (const WindowRecord* record = RecordOf(window))
        for (WindowHandle child : HandlesOf(record->children))
            if (WindowRecord* childRecord = RecordOf(child)) {
                // From here on DestroyWindow returns false for the child, so its own handler
                // cannot start a second destruction.
                childRecord->isBeingDestroyed = true;
                TellDestroy(child);
            }
}

bool DestroyWindow(WindowHandle window)
{
    WindowRecord* record = RecordOf(window);
    // The desktop has no parent and so cannot be destroyed.
    if (!record || !record->parent || record->isBeingDestroyed)
        return false;
    record->isBeingDestroyed = true;
    // Owned windows go first, each with its full run of messages, while the owner still has its
    // record.
    for (WindowHandle owned : WindowsOwnedBy(*record))
        DestroyWindow(owned);
    SetShown(window, false);
    PassOnActivation(window); // hidden ones may have them too
    PassOnFocus(window);
    TellDestroy(window);
    Remove(window);
    return true;
}
