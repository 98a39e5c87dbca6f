#pragma once

#include "Platform/Screen/FramePicture.h"

#include <map>

// A screen without a display. Its input comes from a script, and its clock goes on only when the program waits or
// polls, so that every run is the same. What it shows can be looked at.
//
// Each entry has its time. The calls below add entries at the script's present time, which At and After move on;
// nothing happens before its time. Ten seconds after the last entry, or as soon as the program would wait for ever, the
// script is over and kEnd comes each time that it waits.
class ScriptedScreen : public PlatformScreen {
public:
    explicit ScriptedScreen(PixelSize size = {1024, 768});

    ScriptedScreen& At(uint32_t time);
    ScriptedScreen& After(uint32_t milliseconds);
    ScriptedScreen& Move(PixelPoint to);
    ScriptedScreen& Press(int32_t button = 1); // VK_LBUTTON and the others, where the pointer is then
    ScriptedScreen& Release(int32_t button = 1);
    ScriptedScreen& Click(PixelPoint at, int32_t button = 1);
    ScriptedScreen& Drag(PixelPoint from, PixelPoint to); // in ten steps of 10 ms
    ScriptedScreen& Wheel(PixelPoint at, int32_t steps);
    ScriptedScreen& KeyDown(int32_t key, const std::string& text = "");
    ScriptedScreen& KeyUp(int32_t key);
    // Such as "S", "Ctrl+Shift+F6", "Alt+F", "AltGr+Q" with the text that it gives on the user's keyboard. False for
    // keys that do not exist.
    bool Key(const std::string& combination, const std::string& text = "");
    static int32_t KeyNamed(const std::string& name); // "Ctrl", "F6", "a"; 0 for others
    ScriptedScreen& Type(const std::string& text); // UTF-8, on an American keyboard; other characters as composed text
    ScriptedScreen& Add(ScreenEvent event);        // anything else
    ScriptedScreen& SavePicture(const std::string& path);
    ScriptedScreen& Call(std::function<void()> look); // when the program next asks for input; it may add entries

    // The same as text, one entry a line, times in milliseconds from the start or with "+" after the one before:
    //   500 click 200 150 | +20 key Ctrl+S | +0 type Hello | +9 picture /tmp/menu.png
    // and move X Y, press, release (left, right or middle), drag X Y X Y, wheel X Y STEPS, down KEY, up KEY, resize W
    // H, activate, deactivate, close, logout, end. "#" begins a comment. False, with the line's number and text in
    // `problem`, for a line that says nothing of this; the lines before it hold.
    bool ReadScript(const std::string& text, std::string* problem);

    // When it is set the script is never over: it is asked for more entries whenever the program waits for some, or has
    // been busy for those ten seconds.
    std::function<void(bool isProgramBusy)> improvise;

    // What there is to see and hear, painted anew when something has changed.
    const ScreenPicture& Picture();
    uint32_t PixelAt(PixelPoint point) { return Picture().Row(point.y)[point.x]; }
    const PointerShape& Pointer() const { return pointer; }
    const PixelRect* TextPlace() const { return hasTextPlace ? &textPlace : nullptr; }
    const std::string& Title() const { return title; }
    bool IsShown() const { return isShown; }
    int32_t Beeps() const { return beeps; }
    int32_t Frames() const { return frames; }                                // shown so far
    const std::vector<bool>& LogoutAnswers() const { return logoutAnswers; } // so far
    const std::vector<ClipboardItem>& Offered() const { return clipboard; }
    // As another program would, which takes its time to say what it has, or hangs.
    enum class OtherProgram { kAnswers, kIsSlow, kHangs };
    void OfferFromElsewhere(std::vector<ClipboardItem> items, OtherProgram owner = OtherProgram::kAnswers);

    PixelSize Size() const override { return frame.Size(); }
    void Resize(PixelSize size, bool maximized) override;
    void SetTitle(const std::string& text) override { title = text; }
    void SetIcon(const PointerShape&) override {}
    void Show() override; // and the desktop activates it
    void Minimize() override;
    void BringToFront() override;
    void SetPainter(ScreenPainter painter) override { frame.SetPainter(std::move(painter)); }
    void Invalidate() override { frame.Invalidate(); }
    uint32_t Milliseconds() override { return now; }
    bool NextEvent(ScreenEvent& event) override;
    void Wait(uint32_t milliseconds) override;
    void Tick() override { Advance(1); }
    void Wake() override {}
    void SetPointer(const PointerShape& shape) override { pointer = shape; }
    void SetTextPlace(const PixelRect* caret) override;
    void Beep() override { ++beeps; }
    void AnswerSessionEnd(bool mayEnd) override { logoutAnswers.push_back(mayEnd); }
    void OfferClipboard(std::vector<ClipboardItem> items) override;
    uint32_t ClipboardNumber() override { return clipboardNumber; }
    std::vector<std::string> ClipboardTypes() override;
    bool IsClipboardSilent() override { return clipboardOwner != OtherProgram::kAnswers; }
    std::string ClipboardData(const std::string& type, const GivenUp& isGivenUp = {}) override;

private:
    struct Entry {
        ScreenEvent event;
        std::function<void()> call; // set: it takes the place of the event
    };

    void Insert(uint32_t time, Entry entry);
    void SendNow(ScreenEvent::Kind kind);
    void Advance(uint32_t milliseconds);
    uint32_t EndTime() const;
    void ShowFrame();

    FramePicture frame;
    uint32_t now = 0;
    uint32_t scriptTime = 0;
    uint32_t lastEntry = 0;
    PixelPoint scriptPointer;
    std::multimap<uint32_t, Entry> entries; // of the same time in the order they were added
    bool isOver = false;

    PointerShape pointer;
    PixelRect textPlace;
    bool hasTextPlace = false;
    std::string title;
    bool isShown = false;
    bool isActive = false;
    bool isMinimized = false;
    int32_t beeps = 0;
    int32_t frames = 0;
    std::vector<bool> logoutAnswers;
    std::vector<ClipboardItem> clipboard;
    OtherProgram clipboardOwner = OtherProgram::kAnswers;
    // Each screen counts on its own stretch, so that what was read from an earlier one never passes for its data.
    static inline uint32_t screensMade = 0;
    uint32_t clipboardNumber = ++screensMade << 16;
};
