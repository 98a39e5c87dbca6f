#pragma once

#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Screen/DesktopSession.h"
#include "Platform/Screen/FramePicture.h"
#include "Platform/Screen/Monitors.h"

#include <deque>
#include <optional>

class DragLine;
struct SDL_Cursor;
struct SDL_Window;
struct SDL_KeyboardEvent;
struct SDL_WindowEvent;
union SDL_Event;

// The screen that users see: a window of their desktop, in which the program shows everything. On dense displays each
// of its pixels is a square of whole display pixels.
class WindowedScreen : public PlatformScreen {
public:
    // Null, with the reason in `problem`, when there is no display. There can be one at a time.
    static std::unique_ptr<WindowedScreen> Open(std::string* problem);
    ~WindowedScreen() override;

    PixelSize Size() const override { return frame.Size(); }
    void Resize(PixelSize size, bool maximized) override;
    void SetTitle(const std::string& title) override;
    void SetIcon(const PointerShape& icon) override;
    void Show() override;
    void Minimize() override;
    void BringToFront() override;
    void SetPainter(ScreenPainter painter) override { frame.SetPainter(std::move(painter)); }
    void Invalidate() override { frame.Invalidate(); }
    uint32_t Milliseconds() override;
    bool NextEvent(ScreenEvent& event) override;
    void Wait(uint32_t milliseconds) override;
    void Tick() override {}
    void Wake() override;
    void SetPointer(const PointerShape& shape) override;
    void SetTextPlace(const PixelRect* caret) override;
    void Beep() override;
    void AnswerSessionEnd(bool mayEnd) override { session.Answer(mayEnd); }
    void OfferClipboard(std::vector<ClipboardItem> items) override { clipboard.Offer(std::move(items)); }
    uint32_t ClipboardNumber() override { return clipboard.Number(); }
    std::vector<std::string> ClipboardTypes() override { return clipboard.Types(); }
    bool IsClipboardSilent() override { return clipboard.IsSilent(); }
    std::string ClipboardData(const std::string& type, const GivenUp& isGivenUp = {}) override
    {
        return clipboard.Data(type, isGivenUp);
    }
    std::unique_ptr<OutgoingDrag> StartDrag(const std::vector<std::string>& types,
                                            OutgoingDrag::Renderer render) override;

private:
    static constexpr uint32_t kPointerPeriod = 30; // milliseconds between shapes while the program is busy

    explicit WindowedScreen(SDL_Window* window);

    uint32_t FrameDueIn(); // milliseconds; nothing is due while the window cannot be seen
    void ShowFrame();
    void CopyToWindow(const PixelRect& rect);
    Monitor CurrentMonitor() const;
    void ChooseScale();
    void LimitSize();
    void HearOfMonitors();
    void FitMonitor();
    void TakeSize();
    bool IsShownMaximized() const;
    void AwaitSize();
    void TakeSizeState();
    void UpdatePointer(uint32_t period); // unless it has changed within so many milliseconds
    void ShowPointer(const PointerShape& shape);

    // Turns what the desktop sent into events.
    void TakeEvents();
    void TakeDragEvents();
    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_WindowEvent& event);
    void TakeKey(const SDL_KeyboardEvent& event);
    void Add(ScreenEvent event);
    void ShowAltGr(bool isDown, uint8_t locks);
    PixelPoint ToPicture(int32_t x, int32_t y) const;

    SDL_Window* const window;
    Display* const display;
    const unsigned long native; // the window, as the display knows it
    const int monitorsChangedEvent;
    int32_t scale = 0; // of the program's pixels, on the monitor where the window is
    FramePicture frame;
    bool isMinimized = false;
    bool isMaximized = false; // also while it is minimized
    bool copiesAll = true;    // the window has lost what it showed
    bool isAltGrDown = false; // and the program knows
    std::deque<ScreenEvent> events;
    uint32_t lastLook = 0;
    bool wasWoken = false;
    SDL_Cursor* cursor = nullptr;
    std::optional<PointerShape> nextPointer;
    uint32_t pointerChangedAt = 0;
    std::vector<std::string> droppedFiles;
    DesktopClipboard clipboard;
    std::unique_ptr<DragLine> drags;
    DesktopSession session;
};
