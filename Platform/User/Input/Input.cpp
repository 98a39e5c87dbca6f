/*
 * Answers what the program asks about keys and pointer, and keeps the pointer's shape and the
 * window that has captured the mouse. Key states and positions belong to the input queue; the two
 * calls that programs poll, GetAsyncKeyState and GetCursorPos, bring it up to date before they
 * answer.
 */
#include "Platform/User/Input/Input.h"

#include "Platform/Gdi/Surface.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/KeyStates.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

static int16_t StateOf(const KeyStates& keys, int32_t key)
{
    if (key < 0 || key >= kKeyCount)
        return 0;
    const uint8_t lock = key == VK_CAPITAL   ? kCapsLock
                         : key == VK_NUMLOCK ? kNumLock
                         : key == VK_SCROLL  ? kScrollLock
                                             : 0;
    // The top bit makes the result negative while the key is down. Caps Lock held down and
    // switched on gives 0x8001; for a key that is no lock, bit 0 stays 0.
    return static_cast<int16_t>((keys.down[key] ? 0x8000 : 0) | ((keys.locks & lock) != 0));
}

int16_t GetKeyState(int32_t key)
{
    return StateOf(KeysAtLastMessage(), key);
}

int16_t GetAsyncKeyState(int32_t key)
{
    PollScreen(false);
    return StateOf(KeysNow(), key);
}

bool GetCursorPos(PixelPoint* point)
{
    static PixelPoint last;
    TakeInEvents();
    // Waiting is allowed only if the pointer is where the previous call found it, so a loop that
    // follows a moving pointer is not slowed down.
    PollScreen(PointerNow() == last);
    *point = last = PointerNow();
    return true;
}

// The pointer's shape.

static CursorHandle cursor = nullptr;

static PointerShape ShapeOf(CursorHandle handle)
{
    if (!handle)
        return {PointerShape::kHidden, {}, {}, {}};
    const IconPicture& picture = PictureOf(handle);
    const std::pair<int, PointerShape::Standard> known[] = {
        {IDC_ARROW, PointerShape::kArrow},       {IDC_IBEAM, PointerShape::kIBeam},
        {IDC_WAIT, PointerShape::kWait},         {IDC_SIZENWSE, PointerShape::kSizeNWSE},
        {IDC_SIZENESW, PointerShape::kSizeNESW}, {IDC_SIZEWE, PointerShape::kSizeWE},
        {IDC_SIZENS, PointerShape::kSizeNS},     {IDC_SIZEALL, PointerShape::kSizeAll},
    };
    // System cursors go to the screen by name, and all others as a picture with its hot spot.
    for (const auto& [number, shape] : known)
        if (picture.systemCursor == number)
            return {shape, {}, {}, {}};
    return {PointerShape::kPicture, picture.size, picture.hotSpot, picture.pixels};
}

CursorHandle SetCursor(CursorHandle shape)
{
    if (shape != cursor)
        CurrentScreen().SetPointer(ShapeOf(shape));
    return std::exchange(cursor, shape);
}

CursorHandle GetCursor()
{
    return cursor;
}

// The capture.

static WindowHandle capture = nullptr;

static void MoveCapture(WindowHandle window)
{
    // The new holder is in place before the old one hears of it, so GetCapture already answers
    // with the new one in its WM_CAPTURECHANGED.
    const WindowHandle before = std::exchange(capture, window);
    if (before && before != window)
        SendMessageA(before, WM_CAPTURECHANGED, 0, AsParam(window));
}

WindowHandle SetCapture(WindowHandle window)
{
    const WindowHandle before = GetCapture();
    // A handle that is no window leaves the capture where it was.
    if (IsWindow(window))
        MoveCapture(window);
    return before;
}

bool ReleaseCapture()
{
    MoveCapture(nullptr);
    // During the capture the window below heard nothing of the pointer; this has FollowPointer
    // tell it.
    LookForPointer();
    return true;
}

WindowHandle GetCapture()
{
    // A holder that has been destroyed counts as none, though its handle is still stored.
    return IsWindow(capture) ? capture : nullptr;
}

uint32_t GetDoubleClickTime()
{
    return 500;
}

uint32_t GetCaretBlinkTime()
{
    return 530;
}

void SetTextInputPlace(WindowHandle window, const PixelRect* caret)
{
    const WindowRecord* record = RecordOf(window);
    // A window without the focus must not move the place that belongs to the one with it.
    if (!record || window != GetFocus())
        return;
    const PixelRect place = caret ? caret->Moved(ClientOrigin(*record)) : PixelRect{};
    CurrentScreen().SetTextPlace(caret ? &place : nullptr);
}

void MessageBeep(uint32_t)
{
    CurrentScreen().Beep();
}

void ResetPointerShape()
{
    cursor = nullptr;
    capture = nullptr;
}
