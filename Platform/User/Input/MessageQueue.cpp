#include "Platform/User/Input/MessageQueue.h"

#include "Platform/User/Input/EndRequests.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/Activation.h"
#include "Platform/User/Windows/Composition.h"
#include "Platform/User/Windows/WindowPainting.h"
#include "Platform/User/Windows/WindowTree.h"

#include <deque>
#include <optional>
#include <utility>

static std::deque<WindowMessage> posted;
static std::optional<int32_t> exitCode; // the program is to end
static int32_t messagesUnderWay = 0;

void ResetMessages()
{
    posted.clear();
    exitCode.reset();
    ResetEndRequest();
    ResetTimers();
}

void ForgetMessagesFor(WindowHandle window)
{
    std::erase_if(posted, [&](const WindowMessage& message) { return message.window == window; });
    ForgetTimersOf(window);
}

// Sending.

static LRESULT CallWindow(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->procedure)
        return 0;
    struct Count {
        Count() { ++messagesUnderWay; }
        ~Count() { --messagesUnderWay; }
    } count;
    return record->procedure(window, message, wParam, lParam);
}

LRESULT SendMessageA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (!RecordOf(window) && IsOtherWindow(window))
        return SendToOtherWindow(window, message, wParam, lParam);
    return CallWindow(window, message, wParam, lParam);
}

LRESULT CallWindowProcA(WindowProcedure procedure, WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return procedure && IsWindow(window) ? procedure(window, message, wParam, lParam) : 0;
}

// A window that neither painted nor validated what it was asked for would be asked for ever.
static LRESULT DispatchPaint(const WindowMessage& message)
{
    WindowRecord* record = RecordOf(message.window);
    if (!record)
        return 0;
    record->paintIsUnanswered = true;
    const LRESULT result = CallWindow(message.window, WM_PAINT, message.wParam, message.lParam);
    record = RecordOf(message.window);
    if (record && record->paintIsUnanswered)
        DefWindowProcA(message.window, WM_PAINT, 0, 0);
    return result;
}

LRESULT DispatchMessageA(const WindowMessage* message)
{
    if (message->message == WM_TIMER && message->lParam) {
        if (IsTimerRunning(message->window, message->wParam))
            FromParam<TimerProcedure>(message->lParam)(message->window, WM_TIMER, message->wParam, message->time);
        return 0;
    }
    if (message->message == WM_PAINT)
        return DispatchPaint(*message);
    return CallWindow(message->window, message->message, message->wParam, message->lParam);
}

// Posting.

static WindowMessage Stamped(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return {.window = window,
            .message = message,
            .wParam = wParam,
            .lParam = lParam,
            .time = CurrentScreen().Milliseconds(),
            .point = PointerNow()};
}

bool PostMessageA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (window && !IsWindow(window))
        return false;
    posted.push_back(Stamped(window, message, wParam, lParam));
    return true;
}

void PostQuitMessage(int32_t code)
{
    exitCode = code;
}

bool TranslateMessage(const WindowMessage* message)
{
    const bool isSystemKey = message->message == WM_SYSKEYDOWN;
    if (!message->text || (message->message != WM_KEYDOWN && !isSystemKey))
        return false;
    WindowMessage character = *message;
    character.message = isSystemKey ? WM_SYSCHAR : WM_CHAR;
    character.wParam = std::exchange(character.text, 0);
    posted.push_front(character);
    return true;
}

// Taking.

static bool TakePosted(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    const auto found =
        std::find_if(posted.begin(), posted.end(), [&](const WindowMessage& each) { return filter.Takes(each); });
    if (found == posted.end())
        return false;
    message = *found;
    if (remove)
        posted.erase(found);
    return true;
}

static bool TakeQuit(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    if (!exitCode || !filter.Takes(WM_QUIT))
        return false;
    message = Stamped(nullptr, WM_QUIT, static_cast<WPARAM>(*exitCode), 0);
    if (remove)
        exitCode.reset();
    return true;
}

static bool TakePaint(const MessageFilter& filter, WindowMessage& message)
{
    const WindowHandle window = filter.Takes(WM_PAINT) ? WindowToPaint() : nullptr;
    if (!window || !filter.Takes(window))
        return false;
    message = Stamped(window, WM_PAINT, 0, 0);
    return true;
}

// Behind input that no window took.
static bool IsNewsNext(const MessageFilter& filter)
{
    return filter.IsOpen() && HasDesktopNews();
}

static bool TakeMessage(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    if (TakePosted(filter, remove, message) || TakeInput(filter, remove, message))
        return true;
    return !IsNewsNext(filter) &&
           (TakeQuit(filter, remove, message) || TakePaint(filter, message) || TakeTimer(filter, remove, message));
}

// What happens before any message. Who wants only some messages is in the middle of something, a drag or a long
// operation: no other instance opens a file then, and the windows keep their size.
static void Prepare(const MessageFilter& filter)
{
    if (messagesUnderWay == 0)
        FreeRemovedRecords();
    TakeInEvents();
    if (!filter.IsOpen())
        return;
    RunWindowThreadTasks();
    TakeDesktopNews();
    if (messagesUnderWay == 0 && posted.empty())
        DeliverEndRequest();
}

static bool WaitForMessage(const MessageFilter& filter, bool remove, WindowMessage& message)
{
    for (;;) {
        Prepare(filter);
        SettleFocus();
        if (TakeMessage(filter, remove, message))
            return message.message != WM_QUIT;
        if (IsNewsNext(filter) || FollowPointer())
            continue;
        if (TakeQuit({}, remove, message)) // whatever was asked for
            return false;
        if (HasNewPixels())
            CurrentScreen().Invalidate();
        CurrentScreen().Wait(NextTimerIn());
    }
}

bool GetMessageA(WindowMessage* message, WindowHandle window, uint32_t first, uint32_t last)
{
    return WaitForMessage({window, first, last}, true, *message);
}

bool AwaitMessage(WindowMessage* message)
{
    return WaitForMessage({}, false, *message);
}

bool PeekMessageA(WindowMessage* message, WindowHandle window, uint32_t first, uint32_t last, uint32_t remove)
{
    const MessageFilter filter = {window, first, last};
    Prepare(filter);
    if (TakeMessage(filter, remove & PM_REMOVE, *message))
        return true;
    PollScreen(remove & PM_REMOVE);
    return false;
}
