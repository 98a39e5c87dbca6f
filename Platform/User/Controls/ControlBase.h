#pragma once

#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Controls/SystemClasses.h"
#include "Platform/User/Windows/WindowRecord.h"

#include <string_view>

// What the system's controls have in common. A control stays in memory until the message under way is over, so it may
// tell its parent anything: what it then asks of a window that is gone answers null, false or nothing.
class ControlBase : public WindowState {
public:
    explicit ControlBase(WindowHandle window) : window(window) {}

    // What no control does in a way of its own.
    virtual LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam);

protected:
    // All of `area`, in the control's font, without a background behind texts.
    virtual void Paint(DeviceContext dc, const PixelRect& area) = 0;

    uint32_t Style() const { return static_cast<uint32_t>(GetWindowLongA(window, GWL_STYLE)); }
    bool IsEnabled() const { return !(Style() & WS_DISABLED); }
    int32_t Id() const { return static_cast<int32_t>(GetWindowLongA(window, GWL_ID)); }
    PixelRect Area() const; // its client area
    static PixelPoint PointOf(LPARAM lParam) { return {LowHalf(lParam), HighHalf(lParam)}; }
    // Into a buffer of the sender's, who has seen to its size. Answers the length.
    static LRESULT HandOut(const std::string& text, LPARAM buffer);
    std::string Text() const;
    int32_t LineHeight() const;

    void Redraw() const { InvalidateRect(window, nullptr, false); }
    // Shows a change at once, also to a program that computes and takes no messages.
    void RedrawNow() const;

    // At WM_NCCREATE: a field lies lower than what is around it, in place of the plain line of WS_BORDER.
    void SinkBorder() const;

    // WM_COMMAND. The window may be gone afterwards.
    void TellParent(uint32_t code) const;
    // A press moves the focus first. False when the field that was left has taken it back: the press is lost.
    bool TakeFocus() const;
    // What the parent wants behind the control. The context gets its colours for text.
    BrushHandle AskForBackground(DeviceContext dc, uint32_t message, int32_t usualColor) const;

    const WindowHandle window;
};

// The procedure of a window class whose windows are each served by a `Control`.
template<class Control>
LRESULT ControlProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NCCREATE)
        RecordOf(window)->state = std::make_unique<Control>(window);
    auto* control = StateOf<Control>(window);
    return control ? control->Take(message, wParam, lParam) : DefWindowProcA(window, message, wParam, lParam);
}

template<class Control>
void RegisterControlClass(const char* name, uint32_t style = CS_DBLCLKS, int cursor = IDC_ARROW)
{
    RegisterSystemClass(
        {.name = name, .style = style, .procedure = ControlProcedure<Control>, .cursor = LoadCursorA(nullptr, cursor)});
}

// Measures texts in a control's font.
class TextRuler {
public:
    explicit TextRuler(WindowHandle control);
    ~TextRuler();
    TextRuler(const TextRuler&) = delete;
    void operator=(const TextRuler&) = delete;

    int32_t WidthOf(std::string_view text) const;
    int32_t LineHeight() const;
    // The place between two characters that is nearest to x.
    int32_t PlaceAt(std::string_view text, int32_t x) const;

private:
    DeviceContext dc;
    GdiHandle before;
};

// The classes, each in its own file.
void RegisterButtonClass();
void RegisterStaticClass();
void RegisterEditClass();
void RegisterComboBoxClass();
void RegisterListBoxClass();
void RegisterScrollBarClass();
void RegisterTrackbarClass();
void RegisterProgressBarClass();
