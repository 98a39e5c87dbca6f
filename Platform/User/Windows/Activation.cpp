/*
 * Keeps which top-level window is active, which window has the focus and whether the program has
 * the keyboard, and tells the windows of changes. All of it is in one state; while the desktop is
 * kElsewhere, calls only note what is wanted, and ComeBack carries it out. Windows may activate,
 * disable or destroy others while they are being told, so the state is compared again before the
 * next step. An activation does not move the focus itself but sets focusFollows, which SettleFocus
 * acts on later.
 */
#include "Platform/User/Windows/Activation.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

namespace {

struct ActivationState {
    enum { kStarting, kOurs, kElsewhere } desktop = kStarting; // whose keyboard it is
    WindowHandle active = nullptr;                             // while it is elsewhere: the one to come back to
    // While the keyboard is elsewhere, SetFocus only writes the window here, and ComeBack gives it
    // the focus.
    WindowHandle focus = nullptr;
    bool focusFollows = false; // the activation has moved since the focus last did
    bool isLeaving = false;    // the windows are being told that the keyboard goes elsewhere
};

} // namespace

static ActivationState state;

void ResetActivation()
{
    state = {};
}

static bool IsWithin(WindowHandle top, WindowHandle window)
{
    return window && (window == top || IsChild(top, window));
}

static bool CanBeActive(const WindowRecord* window)
{
    return window && IsTopLevel(*window) && !window->Has(WS_DISABLED) && !window->isBeingDestroyed;
}

static void TellProgramActive(bool active)
{
    // Goes by handles, since a window may destroy others when it hears this.
    for (WindowHandle window : HandlesOf(DesktopRecord().children))
        SendMessageA(window, WM_ACTIVATEAPP, active, 0);
}

static void TellActive(WindowHandle window, uint32_t how, WindowHandle other)
{
    // The frame changes its look before the window itself hears of the activation.
    SendMessageA(window, WM_NCACTIVATE, how != WA_INACTIVE, AsParam(other));
    SendMessageA(window, WM_ACTIVATE, PackHalves(how, IsIconic(window)), AsParam(other));
}

void Activate(WindowHandle window, uint32_t how)
{
    const WindowHandle before = state.active;
    if (window == before)
        return;
    // No window is told anything now; ComeBack activates the one noted here.
    if (state.desktop == ActivationState::kElsewhere) {
        state.active = window;
        return;
    }
    if (before)
        TellActive(before, WA_INACTIVE, window);
    if (state.active != before || (window && !CanBeActive(RecordOf(window))))
        return; // the one that was left has settled it otherwise
    state.active = window;
    // Set before the window is told, so that a SetFocus call in its WM_ACTIVATE clears it again
    // and SettleFocus leaves that choice alone.
    state.focusFollows = true;
    if (!window)
        return;
    // Only the first activation tells all windows that the program is active; later this is up to
    // ComeBack.
    if (std::exchange(state.desktop, ActivationState::kOurs) == ActivationState::kStarting)
        TellProgramActive(true);
    RaiseWindow(window);
    TellActive(window, how, before);
}

WindowHandle SetActiveWindow(WindowHandle window)
{
    const WindowHandle before = GetActiveWindow();
    if (!CanBeActive(RecordOf(window)))
        return nullptr;
    Activate(window, WA_ACTIVE);
    return before;
}

WindowHandle GetActiveWindow()
{
    // While the keyboard is elsewhere the answer is null, though the state still remembers a
    // window.
    return state.desktop == ActivationState::kElsewhere || !IsWindow(state.active) ? nullptr : state.active;
}

bool SetForegroundWindow(WindowHandle window)
{
    if (IsOtherWindow(window))
        return RaiseOtherWindow(window);
    if (!CanBeActive(RecordOf(window)))
        return false;
    Activate(window, WA_ACTIVE);
    // Activate has only noted the window. It becomes active when SetProgramActive reports that the
    // keyboard has come.
    if (state.desktop == ActivationState::kElsewhere)
        CurrentScreen().BringToFront();
    return true;
}

void ActivateByPress(WindowHandle window)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return;
    WindowRecord& top = TopLevelOf(*record);
    if (!top.neverActive)
        Activate(top.handle, WA_CLICKACTIVE);
    // Looked up again, as the activation may have destroyed the window. The nearest MDI child
    // around it, or the window itself if it is one, comes to the top, and the walk ends there.
    for (record = RecordOf(window); record && record->parent; record = record->parent)
        if (record->exStyle & WS_EX_MDICHILD) {
            BringWindowToTop(record->handle);
            return;
        }
}

WindowHandle GetFocus()
{
    return state.desktop == ActivationState::kElsewhere || !IsWindow(state.focus) ? nullptr : state.focus;
}

// Only the program knows whether its own windows take text, and it may say so later.
static void ExpectText(WindowHandle window)
{
    const WindowRecord* const record = RecordOf(window);
    const PixelRect anywhere;
    CurrentScreen().SetTextPlace(record && !record->windowClass->isSystem ? &anywhere : nullptr);
}

// Each of the two may move the focus on; then the others hear nothing more of this change.
static void MoveFocus(WindowHandle window)
{
    const WindowHandle before = state.focus;
    if (before == window)
        return;
    // Changed before any message, so that GetFocus already names the new window during
    // WM_KILLFOCUS.
    state.focus = window;
    ExpectText(window);
    if (before)
        SendMessageA(before, WM_KILLFOCUS, reinterpret_cast<WPARAM>(window), 0);
    if (window && state.focus == window)
        SendMessageA(window, WM_SETFOCUS, reinterpret_cast<WPARAM>(before), 0);
}

WindowHandle SetFocus(WindowHandle window)
{
    const WindowHandle before = GetFocus();
    if (!window) {
        // Without this, SettleFocus would give the focus back to the active window.
        state.focusFollows = false;
        MoveFocus(nullptr);
        return before;
    }
    WindowRecord* record = RecordOf(window);
    if (!record || !record->parent || !IsUsable(*record) || record->isBeingDestroyed)
        return nullptr;
    const WindowHandle top = TopLevelOf(*record).handle;
    Activate(top, WA_ACTIVE);
    // The activation may have been settled otherwise by a window that was told of it, or the
    // window may be gone.
    if (state.active != top || !IsWindow(window))
        return nullptr;
    if (state.desktop == ActivationState::kElsewhere) {
        state.focus = window; // hears of it when the program is active again
        return nullptr;
    }
    // A focus that was asked for outranks one that follows. This must come after Activate, which
    // sets the flag.
    state.focusFollows = false;
    MoveFocus(window);
    return before;
}

void SettleFocus()
{
    if (!state.focusFollows || state.desktop == ActivationState::kElsewhere)
        return;
    state.focusFollows = false;
    // A focus that is already inside the active window stays, and a minimized window gets none.
    if (state.active && !IsWithin(state.active, state.focus) && !IsIconic(state.active))
        SetFocus(state.active);
}

static WindowHandle NextToActivate(const WindowRecord& left)
{
    // The owner comes first, so that closing a dialog leads back to its window. Otherwise it is
    // the topmost visible window that can be active.
    if (left.owner && CanBeActive(left.owner) && left.owner->Has(WS_VISIBLE))
        return left.owner->handle;
    for (const WindowRecord* window : DesktopRecord().children)
        if (window != &left && window->Has(WS_VISIBLE) && !window->neverActive && CanBeActive(window))
            return window->handle;
    return nullptr;
}

void PassOnActivation(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (record && state.active == window)
        Activate(NextToActivate(*record), WA_ACTIVE);
    // Activate may have stopped halfway because of what a window did when told. The one that goes
    // must not stay active in any case.
    if (state.active == window)
        state.active = nullptr;
}

void PassOnFocus(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !IsWithin(window, state.focus))
        return;
    const bool hasHeir = !IsTopLevel(*record) && IsUsable(*record->parent) && !record->parent->isBeingDestroyed;
    // While the keyboard is elsewhere no window has been told that it has the focus, so none needs
    // to hear that it lost it.
    if (state.desktop == ActivationState::kElsewhere)
        state.focus = nullptr;
    else if (hasHeir)
        SetFocus(record->parent->handle);
    else
        MoveFocus(nullptr);
    // SetFocus can fail, or a window can move the focus back while it is told. Nothing in here may
    // keep it.
    if (IsWithin(window, state.focus))
        state.focus = nullptr;
}

// Alerts and other dialogs disable the window that they belong to.
static WindowHandle ToComeBackTo()
{
    const WindowRecord* window = RecordOf(state.active);
    if (CanBeActive(window))
        return state.active;
    for (const WindowRecord* other : DesktopRecord().children)
        if (other->Has(WS_VISIBLE) && !other->neverActive && CanBeActive(other))
            return other->handle;
    return nullptr;
}

static void ComeBack()
{
    const WindowHandle window = ToComeBackTo();
    const WindowHandle focus = std::exchange(state.focus, nullptr);
    // Emptied and set to kOurs before Activate, which would otherwise return at once for the same
    // window or only note it.
    state.active = nullptr;
    state.desktop = ActivationState::kOurs;
    TellProgramActive(true);
    Activate(window, WA_ACTIVE);
    // Holds only if the activation came through and nobody has moved it elsewhere.
    if (focus && state.active == window && IsWithin(window, focus))
        SetFocus(focus);
}

void LookAtClipboard()
{
    // While the keyboard is elsewhere nothing is sent, since ComeBack sends the same message
    // anyway.
    if (state.desktop == ActivationState::kOurs)
        TellProgramActive(true);
}

// A field that is left with a wrong text shows an alert at once. The user who has come back to answer it stays.
static void Leave()
{
    // SetProgramActive clears this when the keyboard comes back in the middle of the telling. Each
    // later step asks for it, and the program then stays active.
    state.isLeaving = true;
    if (state.active)
        TellActive(state.active, WA_INACTIVE, nullptr);
    if (state.isLeaving)
        TellProgramActive(false);
    if (state.isLeaving)
        MoveFocus(nullptr);
    // Only now do calls merely note what they want; until here windows can still activate others
    // and move the focus.
    if (std::exchange(state.isLeaving, false))
        state.desktop = ActivationState::kElsewhere;
}

void SetProgramActive(bool active)
{
    // Coming back has two cases: from elsewhere everything is activated anew, while a return
    // during Leave only stops it and tells the windows again. Before the first activation, an
    // active program has nothing to do here.
    const bool isElsewhere = state.desktop == ActivationState::kElsewhere;
    if (active && isElsewhere)
        ComeBack();
    else if (active && std::exchange(state.isLeaving, false))
        TellProgramActive(true);
    else if (!active && !isElsewhere)
        Leave();
}
