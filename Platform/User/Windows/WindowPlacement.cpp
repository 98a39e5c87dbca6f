/*
 * Decides where windows lie, in what order, and whether they show. SetWindowPos, MoveWindow and
 * ShowWindow come down to three inner steps: MoveInOrder for the order among siblings,
 * SetWindowFrame for frame and client area, SetShown for WS_VISIBLE. Each change is enclosed by a
 * PlaceChange, made before the record is altered and finished after it. The main window is the
 * exception throughout: its size belongs to the screen, so it is asked for there and reaches the
 * record through TakeScreenSize. Messages go out between the steps, and records are looked up
 * again after them.
 */
#include "Platform/User/Windows/WindowPlacement.h"

#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Composition.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/PlaceChange.h"
#include "Platform/User/Windows/WindowPainting.h"
#include "Platform/User/Windows/WindowTree.h"

// Order.

static int32_t Layer(const WindowRecord& window)
{
    // The higher layer lies in front: topmost windows, then ordinary ones, then the main window at
    // the very back.
    return window.isMain ? 0 : window.exStyle & WS_EX_TOPMOST ? 2 : 1;
}

// Gives the size of the list when the window is not in it, which MoveInOrder relies on for a
// window without an owner.
static size_t PlaceOf(const std::vector<WindowRecord*>& windows, const WindowRecord* window)
{
    return std::find(windows.begin(), windows.end(), window) - windows.begin();
}

// Behind `above`, or in front of all siblings; but a top-level window stays in its layer and above its owner.
static void MoveInOrder(WindowRecord& window, const WindowRecord* above, bool toBottom)
{
    // The topmost comes first. Take T topmost, A and B ordinary, M the main window, in the order
    // T, A, B, M. Raising B takes it out and starts at 0; T is of a higher layer, so the place
    // becomes 1 and the order T, B, A, M. Sending A to the bottom starts at 3, and M pushes it
    // back to 2: T, B, A, M again.
    std::vector<WindowRecord*>& siblings = window.parent->children;
    std::erase(siblings, &window);
    size_t place = toBottom ? siblings.size() : 0;
    // An `above` that is not among the siblings leads to the bottom: its place is the size of the
    // list, and one more is cut back to that.
    if (above)
        place = std::min(PlaceOf(siblings, above) + 1, siblings.size());
    if (IsTopLevel(window)) {
        while (place < siblings.size() && Layer(*siblings[place]) > Layer(window))
            ++place;
        while (place > 0 && Layer(*siblings[place - 1]) < Layer(window))
            --place;
        // Not behind its owner. Inserting at the owner's own place pushes the owner one down.
        place = std::min(place, PlaceOf(siblings, window.owner));
    }
    siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(place), &window);
}

// Those that would lie below it.
static void RaiseOwnedBy(const WindowRecord& owner)
{
    if (!IsTopLevel(owner) || owner.isMain)
        return; // the main window is the ground of all
    const std::vector<WindowHandle> owned = WindowsOwnedBy(owner);
    // From the back, since each raised window lands in front of those raised before it; so the
    // first in the list ends up frontmost. A larger place means further down.
    for (auto window = owned.rbegin(); window != owned.rend(); ++window)
        if (PlaceOf(owner.parent->children, RecordOf(*window)) > PlaceOf(owner.parent->children, &owner))
            RaiseWindow(*window);
}

void RaiseWindow(WindowHandle handle)
{
    WindowRecord* window = RecordOf(handle);
    if (!window || !window->parent)
        return;
    const std::vector<WindowRecord*>& siblings = window->parent->children;
    // The main window is not moved. Windows owned by the raised one follow through RaiseOwnedBy,
    // which calls back here, so owners of owners work too.
    if (siblings.front() != window && !window->isMain) {
        PlaceChange change(*window);
        MoveInOrder(*window, nullptr, false);
        change.Finish();
    }
    RaiseOwnedBy(*window);
}

// SWP_NOACTIVATE is not among the flags, so a visible top-level window is activated as well,
// unless it is marked neverActive.
bool BringWindowToTop(WindowHandle window)
{
    return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}

// Size and place.

uint32_t SizeKindOf(const WindowRecord& window)
{
    // Minimized counts before maximized when both bits are set.
    return window.Has(WS_MINIMIZE) ? SIZE_MINIMIZED : window.Has(WS_MAXIMIZE) ? SIZE_MAXIMIZED : SIZE_RESTORED;
}

// Lets the window's procedure turn the frame into its client area through WM_NCCALCSIZE. Nothing
// is stored, and the window must exist at the call but may be gone afterwards, so callers look it
// up again before they use the result.
PixelRect MeasureClient(WindowHandle window, const PixelRect& frame, bool isNew)
{
    const WindowRecord* record = RecordOf(window);
    // In: the new frame, the old frame and the old client area, all in the parent's coordinates.
    // Out: the new client area in the first one.
    PixelRect rects[3] = {frame, record->frame, record->client.Moved(record->frame.TopLeft())};
    SendMessageA(window, WM_NCCALCSIZE, !isNew, AsParam(rects));
    // A frame (100, 50)-(300, 200) answered with (104, 70)-(296, 196) gives the client area (4,
    // 20)-(196, 146).
    PixelRect client = rects[0].Moved(PixelPoint{} - frame.TopLeft());
    // A frame smaller than its borders would turn the client area inside out; it becomes empty
    // instead.
    client.right = std::max(client.left, client.right);
    client.bottom = std::max(client.top, client.bottom);
    return client;
}

void TellPlace(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (record)
        SendMessageA(window, WM_SIZE, SizeKindOf(*record), PackHalves(record->client.Width(), record->client.Height()));
    record = RecordOf(window);
    if (!record)
        return;
    // WM_MOVE tells of the client area, not of the frame: a frame at (100, 50) with its client
    // area at (4, 20) is told as (104, 70).
    const PixelPoint place = record->frame.TopLeft() + record->client.TopLeft();
    SendMessageA(window, WM_MOVE, 0, PackHalves(place.x, place.y));
}

void SetWindowFrame(WindowHandle window, const PixelRect& frame, bool hasNewState)
{
    // Measured before anything else is read, since the handler may change the record or destroy
    // the window.
    const PixelRect client = MeasureClient(window, frame, false);
    WindowRecord* record = RecordOf(window);
    if (!record)
        return;
    // Both in the parent's coordinates, so that WM_MOVE also comes when the frame stays and only
    // its borders grow.
    const PixelRect oldClient = record->client.Moved(record->frame.TopLeft());
    const PixelRect newClient = client.Moved(frame.TopLeft());

    PlaceChange change(*record);
    record->frame = frame;
    record->client = client;
    // What waited beyond the new edge has nothing left to be painted on.
    record->update.Intersect(RectAt({}, client.Size()));
    change.Finish();
    LookForPointer();

    if (oldClient.TopLeft() != newClient.TopLeft())
        SendMessageA(window, WM_MOVE, 0, PackHalves(newClient.left, newClient.top));
    record = RecordOf(window);
    // Maximizing may leave the client area as large as it was, yet the window has to hear of the
    // new state.
    if (record && (hasNewState || oldClient.Size() != newClient.Size()))
        SendMessageA(window, WM_SIZE, SizeKindOf(*record), PackHalves(newClient.Width(), newClient.Height()));
}

PixelRect PossibleFrame(PixelPoint place, PixelSize size, bool isTopLevel)
{
    constexpr int32_t kFarthest = INT16_MAX; // that messages can tell
    const PixelSize screen = CurrentScreen().Size();
    // A top-level window keeps its whole picture in memory.
    const PixelSize largest =
        isTopLevel ? PixelSize{2 * screen.width, 2 * screen.height} : PixelSize{kFarthest, kFarthest};
    // On a screen of 800 by 600 a top-level window gets at most 1600 by 1200. A child 40000 wide
    // is cut to 32767, a place of -40000 becomes -32767, and negative sizes become 0.
    return RectAt({std::clamp(place.x, -kFarthest, kFarthest), std::clamp(place.y, -kFarthest, kFarthest)},
                  {std::clamp(size.width, 0, largest.width), std::clamp(size.height, 0, largest.height)});
}

// Works in a fixed order: place among the siblings, frame, showing, activation. Later steps may
// find the window gone, which still counts as success; false comes only for an unknown window or
// the desktop.
bool SetWindowPos(WindowHandle window, WindowHandle above, int32_t x, int32_t y, int32_t width, int32_t height,
                  uint32_t flags)
{
    WindowRecord* record = RecordOf(window);
    if (!record || !record->parent)
        return false;
    const bool isRaised = !(flags & SWP_NOZORDER);
    if (isRaised && above == HWND_TOP) {
        RaiseWindow(window);
    } else if (isRaised) {
        PlaceChange change(*record);
        MoveInOrder(*record, RecordOf(above), above == HWND_BOTTOM);
        change.Finish();
        RaiseOwnedBy(*record);
    }

    // Whatever the flags hold fixed is taken from the record, so the caller's numbers for it are
    // not read.
    const PixelRect frame =
        PossibleFrame(flags & SWP_NOMOVE ? record->frame.TopLeft() : PixelPoint{x, y},
                      flags & SWP_NOSIZE ? record->frame.Size() : PixelSize{width, height}, IsTopLevel(*record));
    // The screen is asked for the main window's new size; the record is not touched here. A wish
    // to move the main window changes nothing, since it keeps its own frame in the branches below.
    if (record->isMain && frame.Size() != record->frame.Size())
        CurrentScreen().Resize(frame.Size(), false);
    else if (flags & SWP_FRAMECHANGED)
        SetWindowFrame(window, record->isMain ? record->frame : frame, false);
    else if (!record->isMain && frame != record->frame)
        SetWindowFrame(window, frame, false);
    // New borders need both the measuring above, even with an unchanged frame, and a full repaint.
    if (flags & SWP_FRAMECHANGED)
        if (WindowRecord* changed = RecordOf(window))
            InvalidateWindow(*changed);

    if (flags & SWP_SHOWWINDOW)
        SetShown(window, true);
    record = RecordOf(window);
    // Activation goes with the order: SWP_NOZORDER rules it out just as SWP_NOACTIVATE does. A
    // child hears WM_CHILDACTIVATE instead.
    if (!record || !isRaised || (flags & SWP_NOACTIVATE))
        return true;
    if (!IsTopLevel(*record))
        SendMessageA(window, WM_CHILDACTIVATE, 0, 0);
    else if (record->Has(WS_VISIBLE) && !record->neverActive)
        Activate(window, WA_ACTIVE);
    return true;
}

bool MoveWindow(WindowHandle window, int32_t x, int32_t y, int32_t width, int32_t height, bool)
{
    // HWND_TOP only fills the argument; SWP_NOZORDER keeps it from being read.
    return SetWindowPos(window, HWND_TOP, x, y, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
}

// The screen is a window that its user makes smaller at will. Dialogs come along, since there is no way round them.
static void KeepInside(WindowHandle dialog, PixelSize screen)
{
    const WindowRecord* record = RecordOf(dialog);
    // Only captioned windows that are neither the main window nor tool windows are moved. Has
    // wants all bits of WS_CAPTION, so a mere border is not enough.
    if (!record || record->isMain || !record->Has(WS_CAPTION) || (record->exStyle & WS_EX_TOOLWINDOW))
        return;
    const PixelRect& frame = record->frame;
    // On a screen 640 wide, a dialog at 500 that is 200 wide moves to 440. One that is 700 wide
    // would get -60 and goes to 0, so its top left corner stays in view.
    const PixelPoint corner = {std::max(0, std::min(frame.left, screen.width - frame.Width())),
                               std::max(0, std::min(frame.top, screen.height - frame.Height()))};
    if (corner != frame.TopLeft())
        SetWindowFrame(dialog, RectAt(corner, frame.Size()), false);
}

void TakeScreenSize()
{
    const PixelSize size = CurrentScreen().Size();
    // The desktop comes first, as it is the parent of all top-level windows. The main window
    // follows, and only then are the others moved and told.
    DesktopRecord().frame = DesktopRecord().client = RectAt({}, size);
    UncoverScreen(RectAt({}, size));
    const WindowRecord* main = MainWindow();
    if (main && main->frame.Size() != size)
        SetWindowFrame(main->handle, RectAt({}, size), false);
    // By handle, since any of these messages may destroy windows further on in the list. The main
    // window gets WM_DISPLAYCHANGE too, with 32 as the bits per pixel.
    for (WindowHandle window : HandlesOf(DesktopRecord().children)) {
        KeepInside(window, size);
        SendMessageA(window, WM_DISPLAYCHANGE, 32, PackHalves(size.width, size.height));
    }
}

// Showing.

void SetShown(WindowHandle window, bool shown)
{
    WindowRecord* record = RecordOf(window);
    if (!record || record->Has(WS_VISIBLE) == shown)
        return;
    // Sent before the bit changes, so the handler still finds the old state. When nothing would
    // change, no message goes out.
    SendMessageA(window, WM_SHOWWINDOW, shown, 0);
    record = RecordOf(window);
    if (!record)
        return;
    PlaceChange change(*record);
    record->style = shown ? record->style | WS_VISIBLE : record->style & ~WS_VISIBLE;
    change.Finish();
    LookForPointer();
    // A hidden window cannot keep activation or focus; they are passed on once WS_VISIBLE is off.
    if (!shown) {
        PassOnActivation(window);
        PassOnFocus(window);
    } else if (IsTopLevel(*record)) {
        CurrentScreen().Show();
        if (record->isMain && CurrentScreen().Size() != record->frame.Size()) {
            TakeInEvents(); // that it is maximized comes before its size
            TakeDesktopNews();
        }
    }
}

// Maximized, minimized or neither, told in any case.
static void SetSizeState(WindowHandle window, uint32_t state)
{
    WindowRecord* record = RecordOf(window);
    constexpr uint32_t kStates = WS_MINIMIZE | WS_MAXIMIZE;
    if ((record->style & kStates) == state)
        return;
    // The main window's style and frame stay as they are here; only the screen is asked. Coming
    // back from minimized needs no size, anything else is a resize to the restored size, with or
    // without maximizing.
    if (record->isMain) {
        if (state == WS_MINIMIZE)
            CurrentScreen().Minimize();
        else if (state == 0 && record->Has(WS_MINIMIZE))
            CurrentScreen().BringToFront(); // as it was before
        else
            CurrentScreen().Resize(record->restored.Size(), state == WS_MAXIMIZE);
        return;
    }
    // Saved only when leaving the normal state. After maximizing and then minimizing, `restored`
    // still holds the normal frame and not the maximized one, so SW_RESTORE leads back to it.
    if (!(record->style & kStates))
        record->restored = record->frame;
    record->style = (record->style & ~kStates) | state;
    const PixelRect frame = state == WS_MAXIMIZE   ? MaximizedFrame(*record)
                            : state == WS_MINIMIZE ? MinimizedFrame(*record)
                                                   : record->restored;
    // The flag makes WM_SIZE come even when the client area keeps its size.
    SetWindowFrame(window, frame, true);
    if ((record = RecordOf(window)))
        InvalidateWindow(*record);
}

// Gives the state bits that a show command leads to. Commands without a case of their own, such as
// SW_SHOW and SW_SHOWNA, keep the present state.
static uint32_t StateAfter(const WindowRecord& window, int32_t command)
{
    switch (command) {
    case SW_SHOWNORMAL:
        // The first call shows the main window as it was made: maximized when its user left it so.
        return window.isMain && !window.Has(WS_VISIBLE) ? window.style & WS_MAXIMIZE : 0;
    case SW_RESTORE:
        return 0;
    case SW_SHOWMAXIMIZED:
        return WS_MAXIMIZE;
    case SW_SHOWMINIMIZED:
    case SW_MINIMIZE:
        return WS_MINIMIZE;
    default:
        return window.style & (WS_MINIMIZE | WS_MAXIMIZE);
    }
}

// The answer tells whether WS_VISIBLE was set before the call, not whether the call worked.
bool ShowWindow(WindowHandle window, int32_t command)
{
    if (IsOtherWindow(window))
        return ShowOtherWindow(window, command);
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->parent)
        return false;
    const bool wasVisible = record->Has(WS_VISIBLE);
    if (command == SW_HIDE) {
        SetShown(window, false);
        return wasVisible;
    }
    // The state comes before the showing, so a hidden window appears in its final frame at once.
    SetSizeState(window, StateAfter(*record, command));
    SetShown(window, true);
    record = RecordOf(window);
    // SW_SHOWMINIMIZED activates the window, SW_MINIMIZE does not.
    const bool activates = command != SW_SHOWNA && command != SW_MINIMIZE;
    if (record && activates && IsTopLevel(*record) && !record->neverActive)
        Activate(window, WA_ACTIVE);
    return wasVisible;
}

bool IsWindowVisible(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    return record && IsShown(*record);
}

bool IsIconic(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    return record && record->Has(WS_MINIMIZE);
}

bool IsZoomed(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    return record && record->Has(WS_MAXIMIZE);
}

bool EnableWindow(WindowHandle window, bool enable)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return false;
    const bool wasDisabled = record->Has(WS_DISABLED);
    // Equal values mean a change: disabled and to be enabled, or enabled and to be disabled.
    // Otherwise the window is already as wanted, and no message is sent.
    if (wasDisabled != enable)
        return wasDisabled;
    // The change is certain by now, so flipping the bit is enough.
    record->style ^= WS_DISABLED;
    if (!enable)
        PassOnFocus(window);
    if (GetWindowLongA(window, GWL_EXSTYLE) & WS_EX_TOOLWINDOW) // its caption shows it
        SendMessageA(window, WM_NCPAINT, 0, 0);
    SendMessageA(window, WM_ENABLE, enable, 0);
    return wasDisabled;
}

bool IsWindowEnabled(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    // An unknown window counts as disabled.
    return record && !record->Has(WS_DISABLED);
}

// Coordinates.

bool GetWindowRect(WindowHandle window, PixelRect* rect)
{
    // When the window is unknown the answer is false and the caller's rectangle stays untouched;
    // the three calls below do the same.
    const WindowRecord* record = RecordOf(window);
    if (record)
        *rect = FrameOnScreen(*record);
    return record;
}

// In the window's own coordinates, so the top left is always (0, 0) and right and bottom are width
// and height.
bool GetClientRect(WindowHandle window, PixelRect* rect)
{
    const WindowRecord* record = RecordOf(window);
    if (record)
        *rect = RectAt({}, record->client.Size());
    return record;
}

// With the client area at (104, 70) on the screen, the point (10, 5) becomes (114, 75);
// ScreenToClient turns it back.
bool ClientToScreen(WindowHandle window, PixelPoint* point)
{
    const WindowRecord* record = RecordOf(window);
    if (record)
        *point = *point + ClientOrigin(*record);
    return record;
}

bool ScreenToClient(WindowHandle window, PixelPoint* point)
{
    const WindowRecord* record = RecordOf(window);
    if (record)
        *point = *point - ClientOrigin(*record);
    return record;
}
