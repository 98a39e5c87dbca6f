/*
 * Keeps a record for each window and finds it from the handle by arithmetic on its slot number.
 * Slot 0 is the desktop, made when first needed; a new window takes the next slot and a place
 * among its parent's children, which run from the topmost down. Slots are not used again: removal
 * leaves a null one, so the old handle fails, while the record waits in a second list for
 * FreeRemovedRecords. The queries climb parent pointers or scan child lists.
 */
#include "Platform/User/Windows/WindowTree.h"

// Handles are numbers that no pointer has, four apart, and count up for as long as the program runs.
static constexpr uintptr_t kFirstHandle = 0x10000, kHandleStep = 4;

const WindowHandle HWND_BOTTOM = FromParam<WindowHandle>(1);

static std::vector<std::unique_ptr<WindowRecord>> records;
static std::vector<std::unique_ptr<WindowRecord>> removedRecords;

static WindowRecord& NewRecord()
{
    // Growth of the vector moves only its pointers, so references to records stay good. The handle
    // is worked out after the push: the third record has slot 2 and gets 0x10008.
    records.push_back(std::make_unique<WindowRecord>());
    WindowRecord& record = *records.back();
    record.handle = FromParam<WindowHandle>(kFirstHandle + (records.size() - 1) * kHandleStep);
    return record;
}

WindowRecord* RecordOf(WindowHandle window)
{
    // A handle below kFirstHandle, such as null or HWND_BOTTOM, wraps round to a huge unsigned
    // number and fails the bound. 0x10008 gives 8 / 4 = slot 2.
    const uintptr_t number = (reinterpret_cast<uintptr_t>(window) - kFirstHandle) / kHandleStep;
    return number < records.size() ? records[number].get() : nullptr;
}

WindowRecord& DesktopRecord()
{
    if (records.empty())
        NewRecord().style = WS_VISIBLE | WS_CLIPCHILDREN;
    return *records[0];
}

WindowRecord* MainWindow()
{
    for (WindowRecord* window : DesktopRecord().children)
        if (window->isMain)
            return window;
    return nullptr;
}

bool IsTopLevel(const WindowRecord& window)
{
    return window.parent == &DesktopRecord();
}

const WindowRecord& TopLevelOf(const WindowRecord& window)
{
    const WindowRecord* top = &window;
    while (top->parent && !IsTopLevel(*top))
        top = top->parent;
    return *top;
}

WindowRecord& TopLevelOf(WindowRecord& window)
{
    return const_cast<WindowRecord&>(TopLevelOf(static_cast<const WindowRecord&>(window)));
}

WindowRecord& AddWindowRecord(WindowRecord* parent, bool onTop)
{
    // Must come before NewRecord: with no records yet, the new window would otherwise take slot 0
    // and count as the desktop.
    WindowRecord& desktop = DesktopRecord();
    WindowRecord& record = NewRecord();
    record.parent = parent ? parent : &desktop;
    std::vector<WindowRecord*>& siblings = record.parent->children;
    siblings.insert(onTop ? siblings.begin() : siblings.end(), &record);
    return record;
}

// Needs a window with a parent, so not the desktop. Children are not detached here: they have to
// go first, or their parent pointers outlive the record once FreeRemovedRecords runs.
void RemoveWindowRecord(WindowRecord& window)
{
    std::erase(window.parent->children, &window);
    for (WindowRecord* other : DesktopRecord().children)
        if (other->owner == &window)
            other->owner = nullptr;
    const size_t number = (reinterpret_cast<uintptr_t>(window.handle) - kFirstHandle) / kHandleStep;
    // Only the pointer moves, so `window` still refers to a live record; the null left in the slot
    // is what makes RecordOf fail.
    removedRecords.push_back(std::move(records[number]));
}

void FreeRemovedRecords()
{
    removedRecords.clear();
}

bool IsShown(const WindowRecord& window)
{
    // The climb ends with the desktop, which needs its WS_VISIBLE from DesktopRecord or nothing
    // would count as shown.
    for (const WindowRecord* record = &window; record; record = record->parent)
        if (!record->Has(WS_VISIBLE) || !record->redraws)
            return false;
    return true;
}

bool IsUsable(const WindowRecord& window)
{
    for (const WindowRecord* record = &window; record; record = record->parent)
        if (record->Has(WS_DISABLED))
            return false;
    return true;
}

PixelPoint ClientOrigin(const WindowRecord& window)
{
    PixelPoint origin;
    // A frame is placed in the parent's client area and a client area in its own frame, so each
    // level adds both: a frame at (100, 50) with its client area at (4, 20) adds (104, 70).
    for (const WindowRecord* record = &window; record; record = record->parent)
        origin = origin + record->frame.TopLeft() + record->client.TopLeft();
    return origin;
}

PixelRect FrameOnScreen(const WindowRecord& window)
{
    return window.parent ? window.frame.Moved(ClientOrigin(*window.parent)) : window.frame;
}

std::vector<WindowHandle> HandlesOf(const std::vector<WindowRecord*>& windows)
{
    std::vector<WindowHandle> handles;
    for (const WindowRecord* window : windows)
        handles.push_back(window->handle);
    return handles;
}

std::vector<WindowHandle> WindowsOwnedBy(const WindowRecord& owner)
{
    std::vector<WindowHandle> owned;
    for (const WindowRecord* window : DesktopRecord().children)
        if (window->owner == &owner)
            owned.push_back(window->handle);
    return owned;
}

bool IsWindow(WindowHandle window)
{
    return RecordOf(window) != nullptr;
}

WindowHandle GetDesktopWindow()
{
    return DesktopRecord().handle;
}

WindowHandle GetParent(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->parent)
        return nullptr;
    if (IsTopLevel(*record))
        return record->owner ? record->owner->handle : nullptr;
    return record->parent->handle;
}

bool IsChild(WindowHandle parent, WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    // Ends at the top-level window, so the desktop is not found as a parent, and a window is not
    // its own child.
    while (record && record->parent && !IsTopLevel(*record)) {
        record = record->parent;
        if (record->handle == parent)
            return true;
    }
    return false;
}

WindowHandle GetTopWindow(WindowHandle parent)
{
    const WindowRecord* record = parent ? RecordOf(parent) : &DesktopRecord();
    return record && !record->children.empty() ? record->children.front()->handle : nullptr;
}

WindowHandle GetWindow(WindowHandle window, uint32_t relation)
{
    const WindowRecord* record = RecordOf(window);
    if (!record)
        return nullptr;
    // Comes before the test for a parent, since the desktop has children but no siblings.
    if (relation == GW_CHILD)
        return GetTopWindow(window);
    if (!record->parent)
        return nullptr;

    const std::vector<WindowRecord*>& siblings = record->parent->children;
    const auto place = std::find(siblings.begin(), siblings.end(), record);
    switch (relation) {
    case GW_HWNDFIRST:
        return siblings.front()->handle;
    case GW_HWNDNEXT:
        return place + 1 == siblings.end() ? nullptr : place[1]->handle;
    case GW_HWNDPREV:
        return place == siblings.begin() ? nullptr : place[-1]->handle;
    default:
        return nullptr;
    }
}
