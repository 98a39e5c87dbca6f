#pragma once

#include "Platform/Kernel/PixelRect.h"
#include "Platform/Screen/DesktopDrags.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// A key of the American keyboard, by which shortcuts are named; 0: no shortcut has it.
struct ShortcutKey {
    int32_t key = 0; // Keys.h
    bool hasShift = false;
};

// What happened at the screen. Coordinates are pixels of the program's picture.
struct ScreenEvent {
    enum Kind {
        kNothing,
        kKeyDown,     // key, scanCode, isExtended, locks, text; again while it is held
        kKeyUp,       // the same without text
        kText,        // text that no key of its own belongs to: what an input method composed
        kPointerMove, // point
        kButtonDown,  // point, button
        kButtonUp,    // point, button
        kWheel,       // point, steps
        kActivated,   // the desktop gave the program the keyboard
        kDeactivated,
        kClipboardCame, // another program has put something there, or what it has can be had at last
        kResized,       // the picture has another size and is to be painted whole
        kMaximized,     // and its two opposites; a kResized of its own follows where the size changes
        kMinimized,
        kRestored,
        kClose,        // the native close button
        kSessionEnds,  // the user logs out, which waits for AnswerSessionEnd and may yet come to nothing
        kSessionEnded, // it has not: the program is to end, as was answered
        kTerminated,   // the system wants the program to end
        kFilesDropped, // point, files
        kDragMoved,    // point, drag: that of another program
        kDragLeft,     // drag
        kDragDropped,  // point, drag
        kEnd,          // a script has ended and nothing more can happen: comes again and again
    };
    Kind kind = kNothing;
    uint32_t time = 0; // of Milliseconds()
    PixelPoint point = {};

    int32_t key = 0;      // Keys.h; Shift, Ctrl and Alt without their side
    uint8_t scanCode = 0; // the key's place on a PC keyboard
    bool isExtended = false;
    uint8_t locks = 0;     // of LockBits, after the event
    std::string text = {}; // UTF-8, as the desktop composed it; never control characters such as Tab or Ctrl+S
    // Of a key pressed with Ctrl: what that may stand for in the user's layout, the likeliest first. Empty: the key,
    // with the Shift that is held.
    std::vector<ShortcutKey> shortcuts = {};

    int32_t button = 0; // VK_LBUTTON, VK_RBUTTON or VK_MBUTTON
    int32_t steps = 0;  // notches of the wheel, above 0 away from the user
    bool isSideways = false;

    std::vector<std::string> files = {}; // real paths
    std::shared_ptr<IncomingDrag> drag = {};
};

enum LockBits : uint8_t { kCapsLock = 1, kNumLock = 2, kScrollLock = 4 };

// 0x00rrggbb, rows from the top.
struct ScreenPicture {
    uint32_t* pixels = nullptr;
    int32_t rowPixels = 0;
    PixelSize size;

    uint32_t* Row(int32_t y) const { return pixels + static_cast<size_t>(y) * rowPixels; }
};

// Paints what changed since the last time, or everything, into the picture and adds the rectangles it touched.
using ScreenPainter = std::function<void(const ScreenPicture& picture, bool all, std::vector<PixelRect>& painted)>;

struct PointerShape {
    enum Standard { kArrow, kIBeam, kWait, kSizeNWSE, kSizeNESW, kSizeWE, kSizeNS, kSizeAll, kHidden, kPicture };
    Standard standard = kArrow;
    PixelSize size; // of kPicture
    PixelPoint hotSpot;
    std::vector<uint32_t> pixels; // 0xaarrggbb, straight alpha
};

// One form of what is on the clipboard. `type` is a media type ("text/plain;charset=utf-8", "image/png") or the name
// of a format that only some programs know.
struct ClipboardItem {
    std::string type;
    std::string data = {};
    std::function<std::string()> make = {}; // makes the data when somebody first asks for them, on any thread

    const std::string& Data()
    {
        if (make)
            data = std::exchange(make, nullptr)();
        return data;
    }
};

// The one screen behind everything: a picture, input, a clock, the pointer's shape, the clipboard and a beep. All calls
// come from the thread that made it, except Wake.
class PlatformScreen {
public:
    virtual ~PlatformScreen() = default;

    // The picture's size, never below 800 x 600; known before anything is visible.
    virtual PixelSize Size() const = 0;
    // The size that the program would like; the desktop decides, and tells with kResized.
    virtual void Resize(PixelSize size, bool maximized) = 0;
    virtual void SetTitle(const std::string& title) = 0; // UTF-8
    virtual void SetIcon(const PointerShape& icon) = 0;
    virtual void Show() = 0; // it starts hidden
    virtual void Minimize() = 0;
    virtual void BringToFront() = 0; // and back from minimized

    // The painter is asked at most once a frame, and only after Invalidate or a new size.
    virtual void SetPainter(ScreenPainter painter) = 0;
    virtual void Invalidate() = 0;

    virtual uint32_t Milliseconds() = 0;
    // Takes the next event that is there already; shows the picture when a frame is due. Never waits.
    virtual bool NextEvent(ScreenEvent& event) = 0;
    // Returns as soon as there is an event or Wake was called, at the latest after that time. Meanwhile frames that are
    // due are shown, and no processor time is used.
    virtual void Wait(uint32_t milliseconds) = 0;
    static constexpr uint32_t kForever = 0xFFFFFFFF;
    // A call that polls found nothing: a clock that only such calls turn goes on by a millisecond.
    virtual void Tick() = 0;
    virtual void Wake() = 0; // from any thread

    virtual void SetPointer(const PointerShape& shape) = 0;
    // Where text would appear: the input method shows there what is being composed. Null: none is expected, and keys
    // are only keys.
    virtual void SetTextPlace(const PixelRect* caret) = 0;
    virtual void Beep() = 0;
    virtual void AnswerSessionEnd(bool /*mayEnd*/) {} // false stops the logout; ignored when nobody has asked

    // Other programs see what is offered until they offer something themselves.
    virtual void OfferClipboard(std::vector<ClipboardItem> items) = 0;
    // Changes with every new owner or offer.
    virtual uint32_t ClipboardNumber() = 0;
    // What is on offer there. None of it is fetched, and an owner who doesn't say so at once is not waited for.
    virtual std::vector<std::string> ClipboardTypes() = 0;
    // Its owner has not answered what it was asked last, not even what is on offer perhaps.
    virtual bool IsClipboardSilent() = 0;
    // Empty when there is none of that type. Asked of its owner once and then remembered until the owner changes.
    // Somebody who wants it enough to wait while the owner is at work says with `isGivenUp`, now and then, if no more.
    using GivenUp = std::function<bool()>;
    virtual std::string ClipboardData(const std::string& type, const GivenUp& isGivenUp = {}) = 0;

    // Null where there are no other programs. It ends before the screen does.
    virtual std::unique_ptr<OutgoingDrag> StartDrag(const std::vector<std::string>& /*types*/, OutgoingDrag::Renderer)
    {
        return nullptr;
    }
};
