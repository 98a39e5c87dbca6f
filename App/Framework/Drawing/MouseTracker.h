#pragma once

#include "App/Geometry/IntPoint.h"
#include "Platform/User/Input/MessageLoop.h"

#include <optional>

class DrawingPort;

enum TrackModifiers : uint32_t {
    kTrackPrimaryButton = 0x10,
    kTrackMiddleButton = 0x20,
    kTrackSecondaryButton = 0x40,
    kTrackShift = 0x100,
    kTrackAlt = 0x200,
    kTrackCtrl = 0x400,
    kTrackAuxiliaryKey = 0x800, // only from an event
    kTrackZKey = 0x1000,        // never from an event
};

enum TrackEvent {
    kTrackReleased = 0, // the drag is over
    kTrackPressed = 1,
    kTrackMoved = 2,
    kTrackModifiersChanged = 3,
    kTrackTimeout = 4,
};

// Follows the mouse from a press to its release, in the coordinates of a port. It has the mouse for as long as it
// exists, and takes the messages of mouse and keyboard from the queue itself: what is typed meanwhile is lost.
//
//     MouseTracker tracker(port, x, y);
//     while (tracker.Poll())
//         if (tracker.GetPoint(point)) ...
class MouseTracker {
public:
    explicit MouseTracker(DrawingPort& port); // from where the mouse is now
    MouseTracker(DrawingPort& port, int32_t x, int32_t y);
    MouseTracker(DrawingPort& port, int32_t x, int32_t y, uint16_t eventModifiers);
    MouseTracker(const MouseTracker&) = delete;
    MouseTracker& operator=(const MouseTracker&) = delete;
    virtual ~MouseTracker() { Release(); }

    static uint32_t ReadModifiers();

    TrackEvent StillDown(); // waits for the next change
    bool Poll();            // the same; false when the drag is over
    void Track();           // again and again, while KeepTracking says so
    virtual bool KeepTracking(TrackEvent) { return false; }
    TrackEvent LastEvent() const { return lastEvent; }

    // In ticks: after which StillDown gives up, 0 for never. The next two set it, unless they are given 0.
    void SetDelay(uint32_t ticks) { delay = ticks; }
    bool Pause(uint32_t ticks);          // always true
    bool WaitForRelease(uint32_t ticks); // false as soon as the button goes up

    // True when the mouse has moved since the last time that one of them said so.
    bool GetPoint(IntPoint& point);
    bool GetDelta(IntPoint& vector);

    bool PrimaryDown() const { return modifiers & kTrackPrimaryButton; }
    bool ShiftDown() const { return modifiers & kTrackShift; }
    bool AltDown() const { return modifiers & kTrackAlt; }
    bool CtrlDown() const { return modifiers & kTrackCtrl; }
    bool AuxKeyDown() const { return modifiers & kTrackAuxiliaryKey; }
    bool ZKeyDown() const { return modifiers & kTrackZKey; }

    void Capture();
    void Release();

private:
    std::optional<TrackEvent> EventOf(const WindowMessage& message);
    bool MoveToCandidate();
    bool NoteMovement();

    DrawingPort& port;
    IntPoint current;
    IntPoint candidate; // read, but not yet reported
    IntPoint previous;
    bool moved = false;      // the caller has seen `current`
    bool isReleased = false; // which is told after the last movement
    uint32_t modifiers;
    uint32_t reportedModifiers = 0;
    uint32_t delay = 0;
    WindowHandle previousCapture = nullptr;
    TrackEvent lastEvent = kTrackPressed;
};
