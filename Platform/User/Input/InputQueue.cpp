/*
 * Queues the screen's events and turns them into mouse and key messages when the program asks.
 * TakeInEvents records events and updates the keys and pointer as they are now; TakeInput finds
 * the window for a record and, when removing it, brings the second set of states, as of the last
 * message, up to that record. The two sets differ while records wait. News such as the wheel share
 * the queue: TakeInput passes over them, and TakeDesktopNews acts on them once they are in front.
 */
#include "Platform/User/Input/InputQueue.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/Keyboard.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/KeyStates.h"
#include "Platform/User/Input/WheelScrolling.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Composition.h"
#include "Platform/User/Windows/HitTest.h"
#include "Platform/User/Windows/NativeFrame.h"
#include "Platform/User/Windows/WindowTree.h"

#include <deque>
#include <utility>

namespace {

struct InputRecord {
    ScreenEvent event;
    // Tells records apart, since a place in the queue may hold another one after a window
    // procedure has run.
    uint32_t number = 0;
    uint32_t message = 0; // of keys and characters
    LPARAM keyBits = 0;
    char32_t character = 0; // of Windows-1252, but for WM_UNICHAR
};

// A press that a second one may follow.
struct Press {
    WindowHandle window = nullptr;
    int32_t button = 0;
    uint32_t time = 0;
    PixelPoint point;
};

struct InputState {
    std::deque<InputRecord> inputs;
    uint32_t lastNumber = 0;
    // `now` runs ahead as events come in; `atLastMessage` follows as records are removed.
    KeyStates now, atLastMessage;
    PixelPoint pointer, pointerAtLastMessage;
    bool hasPointer = false; // the desktop has said where it is
    bool looksForPointer = false;
    WindowHandle windowBelow = nullptr; // that heard of the pointer last
    Press lastPress;
};

} // namespace

static InputState state;

void ResetInput()
{
    state = {};
}

const KeyStates& KeysNow()
{
    return state.now;
}

const KeyStates& KeysAtLastMessage()
{
    return state.atLastMessage;
}

PixelPoint PointerNow()
{
    return state.pointer;
}

PixelPoint PointerAtLastMessage()
{
    return state.pointerAtLastMessage;
}

// Taking events in.

static void Add(InputRecord input)
{
    input.number = ++state.lastNumber;
    state.inputs.push_back(std::move(input));
}

// What the keyboard gives besides what the desktop composed: Ctrl with letters, and the keys that edit.
static uint8_t ControlCharacter(int32_t key, bool isControlDown)
{
    // Ctrl+C gives 'C' - 'A' + 1 = 3, and Ctrl+Enter gives 10 where Enter alone gives 13.
    if (isControlDown)
        return key >= 'A' && key <= 'Z' ? static_cast<uint8_t>(key - 'A' + 1) : key == VK_RETURN ? '\n' : 0;
    // The codes of these four keys are also their control characters: 8, 9, 13 and 27.
    return key == VK_BACK || key == VK_TAB || key == VK_RETURN || key == VK_ESCAPE ? static_cast<uint8_t>(key) : 0;
}

static uint8_t CharacterOf(const ScreenEvent& event)
{
    const bool isControlDown = state.now.down[VK_CONTROL], isAltDown = state.now.down[VK_MENU];
    // Ctrl and Alt together give no character here; Alt alone gives what is plainly on the key,
    // for menus.
    if (!isAltDown || isControlDown)
        return isAltDown ? 0 : ControlCharacter(event.key, isControlDown);
    const KeyPlace* place = PlaceOfKey(event.key);
    return place ? static_cast<uint8_t>(place->plain) : 0;
}

static void AddCharacters(const ScreenEvent& event, std::string_view text)
{
    while (!text.empty()) {
        const char32_t codePoint = TakeCodePoint(text);
        const uint8_t own = FromCodePoint(codePoint);
        // A character outside the one-byte code goes as WM_UNICHAR with its whole code point: é
        // arrives as WM_CHAR 0xE9, α as WM_UNICHAR 0x3B1.
        Add({.event = event, .message = own ? WM_CHAR : WM_UNICHAR, .keyBits = 1, .character = own ? own : codePoint});
    }
}

static void AddKey(const ScreenEvent& event)
{
    // Both states have to be read before Take changes them: bit 30 tells a repeat from a first
    // press, and the release of Alt must still count as a system key.
    const bool wasDown = state.now.down[static_cast<uint8_t>(event.key)];
    const bool isUp = event.kind == ScreenEvent::kKeyUp;
    const bool wasAltDown = state.now.down[VK_MENU];
    state.now.Take(event);

    // Alt itself comes and goes as a system key.
    const bool isAltDown = wasAltDown || state.now.down[VK_MENU];
    // With Ctrl held as well, Alt makes no system key.
    const bool isSystem = (isAltDown && !state.now.down[VK_CONTROL]) || event.key == VK_F10;
    const uint32_t message = isSystem ? (isUp ? WM_SYSKEYUP : WM_SYSKEYDOWN) : (isUp ? WM_KEYUP : WM_KEYDOWN);
    // For scan code 0x1E without Alt, the first press gives 0x001E0001 and the release 0xC01E0001.
    const uint32_t bits = 1 | event.scanCode << 16 | uint32_t(event.isExtended) << 24 | uint32_t(isAltDown) << 29 |
                          uint32_t(wasDown) << 30 | uint32_t(isUp) << 31;
    // The key carries the first character of its text. A dead key that did not go with it gives more. With Alt it
    // chooses from menus, whose letters not every keyboard has.
    std::string_view text = event.text, rest = text;
    uint8_t character = text.empty() ? 0 : FromCodePoint(TakeCodePoint(rest));
    if (text.empty() || (isSystem && !character))
        character = CharacterOf(event);
    Add({.event = event,
         .message = message,
         .keyBits = static_cast<int32_t>(bits),
         .character = isUp ? 0u : character});
    // If the key carries a character, the first of the text is spent, also where Alt put the plain
    // letter in its stead. Otherwise the whole text follows, so that a character the key cannot
    // hold still arrives.
    AddCharacters(event, character ? rest : text);
}

static void AddPointer(const ScreenEvent& event)
{
    state.now.Take(event);
    state.pointer = event.point;
    state.hasPointer = true;
    std::deque<InputRecord>& inputs = state.inputs;
    const bool isMove = event.kind == ScreenEvent::kPointerMove;
    // Only neighbouring moves are merged. A move before a press stays, so the order of moves and
    // buttons is kept.
    if (isMove && !inputs.empty() && inputs.back().event.kind == ScreenEvent::kPointerMove)
        inputs.pop_back(); // only the last place counts
    Add({.event = event});
}

// A script is over. Drags see their button released, and then the program ends.
static void TakeEnd()
{
    for (int32_t button : {VK_LBUTTON, VK_RBUTTON, VK_MBUTTON})
        if (state.now.down[button])
            AddPointer({.kind = ScreenEvent::kButtonUp, .point = state.pointer, .button = button});
    // Input comes before WM_QUIT, so the releases just added are still delivered.
    PostQuitMessage(0);
}

static void TakeIn(const ScreenEvent& event)
{
    switch (event.kind) {
    case ScreenEvent::kNothing:
        break;
    case ScreenEvent::kKeyDown:
    case ScreenEvent::kKeyUp:
        AddKey(event);
        break;
    case ScreenEvent::kText:
        AddCharacters(event, event.text);
        break;
    case ScreenEvent::kPointerMove:
    case ScreenEvent::kButtonDown:
    case ScreenEvent::kButtonUp:
        AddPointer(event);
        break;
    case ScreenEvent::kDeactivated:
        // Starts above the mouse buttons, whose states are left as they are.
        for (int32_t key = VK_MBUTTON + 1; key < kKeyCount; ++key)
            state.now.down[key] = state.atLastMessage.down[key] = false; // released where the program hears nothing
        Add({.event = event});
        break;
    default:
        Add({.event = event});
    }
}

void TakeInEvents()
{
    PlatformScreen& screen = CurrentScreen();
    // Asked here so that a program which only polls still gets its drawing shown.
    if (HasNewPixels())
        screen.Invalidate();
    ScreenEvent event;
    while (screen.NextEvent(event)) {
        if (event.kind == ScreenEvent::kEnd)
            return TakeEnd();
        TakeIn(event);
    }
}

void PollScreen(bool mayWait)
{
    PlatformScreen& screen = CurrentScreen();
    const uint32_t before = screen.Milliseconds();
    screen.Tick();
    // A clock that Tick or time itself has moved on needs no wait.
    if (mayWait && screen.Milliseconds() == before)
        screen.Wait(1);
    TakeInEvents();
}

// News that are no messages.

static bool IsNews(const InputRecord& input)
{
    // Relies on the order of the kinds: kWheel and those after it never become messages.
    return input.event.kind >= ScreenEvent::kWheel;
}

bool HasDesktopNews()
{
    return !state.inputs.empty() && IsNews(state.inputs.front());
}

void TakeDesktopNews()
{
    while (HasDesktopNews()) {
        const ScreenEvent event = std::move(state.inputs.front().event);
        // The record leaves the queue before it is acted on, so that a message loop run meanwhile
        // does not meet it again.
        state.inputs.pop_front();
        if (event.kind == ScreenEvent::kWheel)
            ScrollByWheel(event);
        else
            TakeDesktopEvent(event);
    }
}

// From input to messages.

static bool IsPointerInput(const InputRecord& input)
{
    return input.event.kind >= ScreenEvent::kPointerMove && input.event.kind <= ScreenEvent::kButtonUp;
}

static int32_t LogicalButton(int32_t button)
{
    if (!GetSystemMetrics(SM_SWAPBUTTON) || button == VK_MBUTTON)
        return button;
    // Swapping is its own inverse, so this serves both to name a pressed button and, in MouseKeys,
    // to find the real one behind a logical one.
    return button == VK_LBUTTON ? VK_RBUTTON : VK_LBUTTON;
}

static WPARAM MouseKeys(const ScreenEvent& event)
{
    // Works on a copy of the state at the last message plus this event: `now` may already be
    // ahead, and a mere look must change nothing. A press thus includes its own button.
    KeyStates keys = state.atLastMessage;
    keys.Take(event);
    const auto flag = [&](int32_t key, uint32_t bit) { return keys.down[LogicalButton(key)] ? bit : 0; };
    return flag(VK_LBUTTON, MK_LBUTTON) | flag(VK_RBUTTON, MK_RBUTTON) | flag(VK_MBUTTON, MK_MBUTTON) |
           (keys.down[VK_SHIFT] ? MK_SHIFT : 0) | (keys.down[VK_CONTROL] ? MK_CONTROL : 0);
}

static bool IsHastyPress(const ScreenEvent& event)
{
    const Press& last = state.lastPress;
    const PixelPoint apart = event.point - last.point;
    return event.kind == ScreenEvent::kButtonDown && last.button == event.button &&
           event.time - last.time <= GetDoubleClickTime() &&
           std::abs(apart.x) <= GetSystemMetrics(SM_CXDOUBLECLK) / 2 &&
           std::abs(apart.y) <= GetSystemMetrics(SM_CYDOUBLECLK) / 2;
}

static bool IsSecondPress(const ScreenEvent& event, const Hit& hit)
{
    const WindowRecord* window = RecordOf(hit.window);
    // In the client area the window class must ask for double clicks with CS_DBLCLKS; title bars
    // and borders get them without.
    return window && state.lastPress.window == hit.window && IsHastyPress(event) &&
           (hit.code != HTCLIENT || (window->windowClass->values.style & CS_DBLCLKS));
}

static uint32_t PointerMessage(const ScreenEvent& event, const Hit& hit)
{
    if (event.kind == ScreenEvent::kPointerMove)
        return WM_MOUSEMOVE;
    const int32_t button = LogicalButton(event.button);
    const uint32_t down = button == VK_LBUTTON   ? WM_LBUTTONDOWN
                          : button == VK_RBUTTON ? WM_RBUTTONDOWN
                                                 : WM_MBUTTONDOWN;
    // For each button the numbers run down, up, double click: 0x201, 0x202 and 0x203 for the left
    // one.
    if (event.kind == ScreenEvent::kButtonUp)
        return down + 1;
    return IsSecondPress(event, hit) ? down + 2 : down;
}

static WindowMessage MakePointerMessage(const ScreenEvent& event, const Hit& hit)
{
    const uint32_t message = PointerMessage(event, hit);
    WindowMessage result = {.window = hit.window, .time = event.time, .point = event.point};
    result.isHasty = IsHastyPress(event);
    if (hit.code == HTCLIENT) {
        PixelPoint point = event.point;
        ScreenToClient(hit.window, &point);
        result.message = message;
        result.wParam = MouseKeys(event);
        result.lParam = PackHalves(point.x, point.y);
    } else {
        // Both ranges have the same order, so WM_LBUTTONDOWN, 0x201, becomes 0x201 - 0x200 + 0xA0
        // = 0xA1. Outside the client area the point stays in screen coordinates.
        result.message = message - WM_MOUSEMOVE + WM_NCMOUSEMOVE;
        result.wParam = static_cast<WPARAM>(hit.code);
        result.lParam = PackHalves(event.point.x, event.point.y);
    }
    return result;
}

static WindowMessage MakeKeyMessage(const InputRecord& input)
{
    WindowHandle window = GetFocus() ? GetFocus() : GetActiveWindow();
    const WindowRecord* record = RecordOf(window);
    // Keys for a window that cannot be used get none, and TakeOne then drops them.
    if (record && !IsUsable(*record))
        window = nullptr;
    const bool isCharacter = input.message == WM_CHAR || input.message == WM_UNICHAR;
    return {.window = window,
            .message = input.message,
            .wParam = isCharacter ? input.character : static_cast<WPARAM>(input.event.key),
            .lParam = input.keyBits,
            .time = input.event.time,
            .point = state.pointer,
            .text = isCharacter ? uint8_t(0) : static_cast<uint8_t>(input.character)};
}

// The window under the pointer hears of a press only once it is active, and has set the pointer's shape.
static void BeforePointerMessage(const ScreenEvent& event, const Hit& hit, const WindowMessage& message)
{
    // Runs after the message is made, which still needed the press before. A double click leaves
    // no window behind, so a third quick press is a plain one again.
    if (event.kind == ScreenEvent::kButtonDown)
        state.lastPress = {IsSecondPress(event, hit) ? nullptr : hit.window, event.button, event.time, event.point};
    state.windowBelow = hit.window;
    // While the mouse is captured, a press activates nothing and the shape is left to the holder.
    if (GetCapture())
        return;
    if (event.kind == ScreenEvent::kButtonDown)
        ActivateByPress(hit.window);
    SendMessageA(hit.window, WM_SETCURSOR, reinterpret_cast<WPARAM>(hit.window), PackHalves(hit.code, message.message));
}

// A press that brought up a question on its way, whose loop took the release: nobody would hear of that any more.
static bool HasEnded(const ScreenEvent& event)
{
    return event.kind == ScreenEvent::kButtonDown && !state.atLastMessage.down[event.button];
}

// Nobody takes the pointer there. Windows that a dialog has disabled say so.
static void RefusePointer(const ScreenEvent& event, const Hit& hit)
{
    // With none noted, FollowPointer will tell a window that later appears or becomes usable at
    // this place.
    state.windowBelow = nullptr;
    if (hit.isDisabled && event.kind == ScreenEvent::kButtonDown)
        MessageBeep(0);
    SetCursor(LoadCursorA(nullptr, IDC_ARROW));
}

static bool MayBe(const InputRecord& input, const MessageFilter& filter)
{
    // A first sieve that spares the hit test. Whether a pointer message belongs to the client area
    // is not known yet, so a filter that meets either range lets it through.
    if (!IsPointerInput(input))
        return filter.Takes(input.message);
    const auto meets = [&](uint32_t first, uint32_t last) {
        return (filter.first == 0 && filter.last == 0) || (filter.first <= last && filter.last >= first);
    };
    return meets(WM_MOUSEFIRST, WM_MOUSELAST) || meets(WM_NCMOUSEMOVE, WM_NCMBUTTONDBLCLK);
}

// How one piece of input ends.
enum class Taking { kSkip, kAgain, kTaken };

static Taking TakeOne(size_t place, const MessageFilter& filter, bool remove, WindowMessage& message)
{
    std::deque<InputRecord>& inputs = state.inputs;
    // A copy, because the hit test may run window procedures that change the queue.
    const InputRecord input = inputs[place];
    const bool isPointer = IsPointerInput(input);
    const Hit hit = !isPointer ? Hit() : GetCapture() ? Hit{GetCapture(), HTCLIENT} : HitTest(input.event.point);
    if (place >= inputs.size() || inputs[place].number != input.number)
        return Taking::kAgain; // a window has taken input while it was asked
    const WindowMessage made = isPointer ? MakePointerMessage(input.event, hit) : MakeKeyMessage(input);
    if (made.window && !filter.Takes(made))
        return Taking::kSkip;
    // Input without a window is removed even by a mere look; otherwise it would be tried again
    // each time.
    if (made.window && !remove) {
        message = made;
        return Taking::kTaken;
    }
    // The record must be gone and the states brought up to date before the steps below, which send
    // messages and may run another loop.
    inputs.erase(inputs.begin() + static_cast<ptrdiff_t>(place));
    state.atLastMessage.Take(input.event);
    state.pointerAtLastMessage = made.point;
    if (isPointer && made.window)
        BeforePointerMessage(input.event, hit, made);
    else if (isPointer)
        RefusePointer(input.event, hit);
    // The window may have been destroyed by those messages, and input without a window ends here
    // too.
    if (!IsWindow(made.window) || HasEnded(input.event))
        return Taking::kAgain;
    message = made;
    return Taking::kTaken;
}

bool TakeInput(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    for (size_t i = 0; i < state.inputs.size();) {
        const bool isPossible = !IsNews(state.inputs[i]) && MayBe(state.inputs[i], filter);
        const Taking taking = isPossible ? TakeOne(i, filter, remove, message) : Taking::kSkip;
        if (taking == Taking::kTaken)
            return true;
        // After kAgain the places may have shifted, so the search starts from the front.
        i = taking == Taking::kAgain ? 0 : i + 1;
    }
    return false;
}

bool TakeKeyPresses(int32_t key)
{
    TakeInEvents();
    // Releases, system keys and characters queued on their own stay, and the state at the last
    // message is not touched.
    return std::erase_if(state.inputs, [key](const InputRecord& input) {
               return input.message == WM_KEYDOWN && input.event.key == key;
           }) > 0;
}

// The pointer's window.

void LookForPointer()
{
    state.looksForPointer = true;
}

bool FollowPointer()
{
    // The request is used up even if nothing comes of it. A window that already heard of the
    // pointer last gets no further move.
    if (!std::exchange(state.looksForPointer, false) || !state.hasPointer || GetCapture() ||
        HitTest(state.pointer).window == state.windowBelow)
        return false;
    // An ordinary move in the queue, so the window is looked up anew when it is taken and sets the
    // pointer's shape.
    AddPointer({.kind = ScreenEvent::kPointerMove, .time = CurrentScreen().Milliseconds(), .point = state.pointer});
    return true;
}
