/*
 * Follows a drag by taking mouse and keyboard input from the queue and handing it to the caller
 * one change at a time. StillDown waits: EventOf turns a message into an event, and when that
 * gives none, the button, the delay and the mouse position are checked directly. A position passes
 * through three stages: `candidate` when read, `current` when reported, and `previous` once the
 * caller has asked for it and StillDown is called again. The capture is taken on construction and
 * given back by Release, which the destructor calls.
 */
#include "App/Framework/Drawing/MouseTracker.h"

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Windows/EventRecord.h"
#include "App/System/Flags.h"
#include "Platform/User/User.h"

#include <utility>

namespace {

uint32_t ModifiersOfEvent(uint16_t event)
{
    constexpr std::pair<uint16_t, uint32_t> kSame[] = {
        {kMouseEvent, kTrackPrimaryButton},
        {kMiddleButtonDown, kTrackMiddleButton},
        {kRightButtonDown, kTrackSecondaryButton},
        {kShiftKey, kTrackShift},
        {kAltKey, kTrackAlt},
        {kControlKey, kTrackCtrl},
        {kAuxiliaryKey, kTrackAuxiliaryKey},
    };
    uint32_t modifiers = 0;
    for (const auto& [ofEvent, ofTracker] : kSame)
        SetFlag(modifiers, ofTracker, event & ofEvent);
    return modifiers;
}

// What came first. A key pressed before the release must not be left to the program, nor one pressed after it be taken.
bool TakeInput(WindowMessage& message)
{
    const auto take = [&message](uint32_t first, uint32_t last) {
        return PeekMessageA(&message, nullptr, first, last, PM_REMOVE);
    };
    // The range looked at also spans messages such as WM_TIMER and WM_COMMAND, so this look
    // removes nothing, and what is taken comes from the two narrow ranges. When one of those
    // others is found first, keys go before the mouse.
    const bool isMouseFirst =
        PeekMessageA(&message, nullptr, WM_KEYFIRST, WM_MOUSELAST, PM_NOREMOVE) && message.message >= WM_MOUSEFIRST;
    return (isMouseFirst && take(WM_MOUSEFIRST, WM_MOUSELAST)) || take(WM_KEYFIRST, WM_KEYLAST) ||
           take(WM_MOUSEFIRST, WM_MOUSELAST);
}

bool IsKeyRepeat(const WindowMessage& message)
{
    return (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && (message.lParam & kKeyWasDown);
}

IntPoint MouseOf(DrawingPort& port)
{
    IntPoint point;
    port.GetMouse(point);
    return point;
}

} // namespace

MouseTracker::MouseTracker(DrawingPort& port) : MouseTracker(port, 0, 0)
{
    // The zeros passed on are placeholders, replaced here once the capture is taken.
    current = candidate = previous = MouseOf(port);
}

MouseTracker::MouseTracker(DrawingPort& port, int32_t x, int32_t y) : MouseTracker(port, x, y, 0)
{
    modifiers = ReadModifiers();
}

MouseTracker::MouseTracker(DrawingPort& port, int32_t x, int32_t y, uint16_t eventModifiers)
    : port(port),
      current{x, y},
      candidate{x, y},
      previous{x, y},
      modifiers(ModifiersOfEvent(eventModifiers))
{
    Capture();
}

void MouseTracker::Capture()
{
    // StillDown calls SetCapture itself instead of this, so that `previousCapture` keeps the
    // window from before the tracker.
    previousCapture = SetCapture(port.Handle());
}

void MouseTracker::Release()
{
    if (previousCapture)
        SetCapture(previousCapture);
    else
        ReleaseCapture();
}

uint32_t MouseTracker::ReadModifiers()
{
    // The key codes mean physical buttons, while WM_LBUTTONDOWN means the primary one. Exchanging
    // the codes keeps both in agreement for users who have swapped their buttons.
    const bool isSwapped = GetSystemMetrics(SM_SWAPBUTTON);
    const std::pair<int32_t, uint32_t> keys[] = {
        {isSwapped ? VK_RBUTTON : VK_LBUTTON, kTrackPrimaryButton},
        {VK_MBUTTON, kTrackMiddleButton},
        {isSwapped ? VK_LBUTTON : VK_RBUTTON, kTrackSecondaryButton},
        {VK_SHIFT, kTrackShift},
        {VK_MENU, kTrackAlt},
        {VK_CONTROL, kTrackCtrl},
        {'Z', kTrackZKey},
    };
    uint32_t held = 0;
    for (const auto& [key, modifier] : keys)
        SetFlag(held, modifier, IsKeyDown(key));
    return held;
}

TrackEvent MouseTracker::StillDown()
{
    const uint32_t start = TickCount();
    SetCapture(port.Handle()); // which a dialog has taken, if there was one
    // `previous` catches up only if the caller has asked about the movement. Otherwise movements
    // add up: from x = 10 to 14 unasked, then to 17, GetDelta gives 7.
    if (std::exchange(moved, false))
        previous = current;
    // EventOf left this behind when the release message also moved the mouse, so the answer is
    // given without waiting.
    if (std::exchange(isReleased, false))
        return kTrackReleased;
    if (MoveToCandidate()) // it came with a change of keys, and the release may be waiting already
        return kTrackMoved;

    for (;;) {
        if (WindowMessage message; TakeInput(message)) {
            // A held key repeats without changing anything. Skipping it here also skips the checks
            // below for this round.
            if (IsKeyRepeat(message))
                continue;
            if (const std::optional<TrackEvent> event = EventOf(message))
                return *event;
        }
        if (!WasPrimaryButtonDown() && !IsPrimaryButtonDown()) // an alert after the press has taken the release
            return kTrackReleased;
        // The unsigned difference stays right when the tick count wraps around. The time runs from
        // this call, not from the press.
        if (delay != 0 && TickCount() - start > delay)
            return kTrackTimeout;
        candidate = MouseOf(port);
        if (MoveToCandidate())
            return kTrackMoved;
    }
}

std::optional<TrackEvent> MouseTracker::EventOf(const WindowMessage& message)
{
    modifiers = ReadModifiers();
    if (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) {
        candidate = {LowHalf(message.lParam), HighHalf(message.lParam)};
        port.ViewToContent(candidate);
    }
    if (message.message == WM_LBUTTONDOWN || message.message == WM_LBUTTONUP) {
        const bool isDown = message.message == WM_LBUTTONDOWN;
        // The message settles the state of the primary button, because the keys are read later
        // than the event happened.
        SetFlag(modifiers, kTrackPrimaryButton, isDown);
        reportedModifiers = modifiers;
        // If the last report was (10, 5) and the button goes up at (30, 5), this call answers
        // kTrackMoved and the next one kTrackReleased. Without movement the release is told at
        // once.
        isReleased = !isDown && MoveToCandidate(); // a quick drag's only movement may have come with it
        return isDown ? kTrackPressed : isReleased ? kTrackMoved : kTrackReleased;
    }
    // A change of keys goes before a movement in the same message. The new position then waits in
    // `candidate` for the next StillDown.
    if (std::exchange(reportedModifiers, modifiers) != modifiers)
        return kTrackModifiersChanged;
    return MoveToCandidate() ? std::optional(kTrackMoved) : std::nullopt;
}

bool MouseTracker::MoveToCandidate()
{
    // Makes `candidate` current and compares it with the position that was current before.
    return std::exchange(current, candidate) != candidate;
}

bool MouseTracker::Poll()
{
    lastEvent = StillDown();
    return lastEvent != kTrackReleased;
}

void MouseTracker::Track()
{
    // The event is stored before KeepTracking is asked, so an override can use LastEvent. Without
    // an override, one StillDown is all that happens.
    do
        lastEvent = StillDown();
    while (KeepTracking(lastEvent));
}

bool MouseTracker::Pause(uint32_t ticks)
{
    if (ticks != 0)
        SetDelay(ticks);
    WindowMessage dropped;
    // Input is taken and thrown away for the whole wait, so that it doesn't reach the program
    // afterwards. With a delay of 0 the loop doesn't run.
    for (const uint32_t start = TickCount(); TickCount() - start < delay;)
        TakeInput(dropped);
    return true;
}

bool MouseTracker::WaitForRelease(uint32_t ticks)
{
    if (ticks != 0)
        SetDelay(ticks);
    WindowMessage message;
    for (const uint32_t start = TickCount(); TickCount() - start < delay;)
        if (TakeInput(message) && message.message == WM_LBUTTONUP)
            return false;
    return true;
}

bool MouseTracker::GetPoint(IntPoint& point)
{
    point = current;
    return NoteMovement();
}

bool MouseTracker::GetDelta(IntPoint& vector)
{
    vector = {current.x - previous.x, current.y - previous.y};
    return NoteMovement();
}

bool MouseTracker::NoteMovement()
{
    // This just leaves a note for StillDown. `previous` stays put until then, so GetPoint and
    // GetDelta agree when both are asked after the same event.
    moved = moved || current != previous;
    return current != previous;
}
