/*
 * Shows a message with an icon and a row of buttons, or waits for something with a chance to
 * cancel. Ask describes the controls and runs the dialog; Begin measures the text and derives the
 * layout from it, and Take ends the dialog on a click or when isDone says so. AwaitOrCancel first
 * waits without a dialog and then uses the same class with a timer.
 */
#include "Platform/Shell/MessageDialog.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Shell/ShellDialog.h"
#include "Platform/User/Input/Input.h"

#include <thread>

using namespace std::chrono_literals;

namespace {

constexpr int32_t kIcon = 100, kText = 101, kFirstButton = 200;
constexpr int32_t kMargin = 16, kIconSize = 32, kMostTextWidth = 340, kLeastWidth = 260;
constexpr PixelSize kButton = {88, 25};
constexpr int32_t kButtonGap = 8;
constexpr uintptr_t kWaitTimer = 1;
constexpr auto kPause = 20ms, kMoment = 500ms;

class MessageDialog : public ShellDialog {
public:
    MessageDialog(const std::string& text, int32_t icon, const std::vector<std::string>& buttons)
        : text(text),
          icon(icon),
          buttons(buttons)
    {
    }

    std::function<bool()> isDone; // ends the dialog by itself; null: only the user does

    int32_t Ask(WindowHandle owner, const std::string& title)
    {
        std::vector<Control> controls = {{"STATIC", kIcon, SS_ICON, std::to_string(icon)},
                                         {"STATIC", kText, SS_LEFT | SS_NOPREFIX, text}};
        for (size_t i = 0; i < buttons.size(); ++i)
            controls.push_back(
                {"BUTTON", IdOf(i), WS_TABSTOP | (IdOf(i) == IDCANCEL ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON), buttons[i]});
        const uint32_t style = buttons.size() > 1 ? DS_QUESTION : 0;
        const auto pressed = static_cast<int32_t>(Run(owner, title, controls, style));
        // With three buttons the ids are 200, 201 and IDCANCEL, so 201 gives 1. IDCANCEL lies
        // below kFirstButton and gives the last place, 2, as does whatever else ends the dialog
        // with a low number.
        return pressed >= kFirstButton ? pressed - kFirstButton : static_cast<int32_t>(buttons.size()) - 1;
    }

private:
    // The last one is the cancel button.
    int32_t IdOf(size_t i) const { return i + 1 == buttons.size() ? IDCANCEL : kFirstButton + static_cast<int32_t>(i); }

    PixelSize TextSize() const
    {
        const DeviceContext dc = GetDC(Item(kText));
        // A new device context has the system font, so the control's own is selected to measure
        // what will be drawn.
        const GdiHandle before = SelectObject(dc, FromParam<FontHandle>(Send(kText, WM_GETFONT)));
        // DT_CALCRECT draws nothing: it breaks the text at this width and sets the rectangle to
        // what the lines need.
        PixelRect rect = {0, 0, kMostTextWidth, 0};
        DrawTextA(dc, text.c_str(), -1, &rect, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
        SelectObject(dc, before);
        ReleaseDC(Item(kText), dc);
        return rect.Size();
    }

    void Begin() override
    {
        const PixelSize size = TextSize();
        // A text 15 pixels high is centred beside the icon and starts at 24; one taller than the
        // icon starts at the margin.
        const int32_t textLeft = kMargin + kIconSize + kMargin,
                      textTop = kMargin + std::max(0, kIconSize - size.height) / 2;
        // The last button has no gap after it: two take 2 * 96 - 8 = 184.
        const int32_t buttonWidth = static_cast<int32_t>(buttons.size()) * (kButton.width + kButtonGap) - kButtonGap;
        const int32_t width = std::max({kLeastWidth, textLeft + size.width + kMargin, buttonWidth + 2 * kMargin});
        const int32_t buttonTop = kMargin + std::max(kIconSize, size.height) + kMargin;
        Place(kIcon, RectAt({kMargin, kMargin}, {kIconSize, kIconSize}));
        Place(kText, RectAt({textLeft, textTop}, {size.width + 2, size.height}));
        int32_t x = width - kMargin - buttonWidth;
        for (size_t i = 0; i < buttons.size(); ++i, x += kButton.width + kButtonGap)
            Place(IdOf(i), RectAt({x, buttonTop}, kButton));
        SetClientSize({width, buttonTop + kButton.height + kMargin - 4});
        SetFocus(Item(IDCANCEL));
        if (isDone)
            SetTimer(dialog, kWaitTimer, kPause.count(), nullptr);
        else
            MessageBeep(static_cast<uint32_t>(icon));
    }

    bool Take(uint32_t message, WPARAM wParam, LPARAM) override
    {
        if (message == WM_COMMAND && HighWord(wParam) == BN_CLICKED)
            EndDialog(dialog, LowWord(wParam));
        if (message == WM_TIMER && isDone && isDone())
            EndDialog(dialog, IDCANCEL);
        return message == WM_COMMAND || message == WM_TIMER;
    }

    const std::string text;
    const int32_t icon;
    // Only a reference, so the list has to outlive the dialog.
    const std::vector<std::string>& buttons;
};

} // namespace

int32_t ShowMessage(WindowHandle owner, const std::string& title, const std::string& text, int32_t icon,
                    const std::vector<std::string>& buttons)
{
    return MessageDialog(text, icon, buttons).Ask(owner, title);
}

bool AwaitOrCancel(const std::string& title, const std::string& text, const std::function<bool()>& isDone)
{
    // Up to 25 checks, 20 ms apart, let short work pass without a dialog flashing up.
    for (auto waited = 0ms; waited < kMoment; waited += kPause) {
        if (isDone())
            return true;
        std::this_thread::sleep_for(kPause);
    }
    const std::vector<std::string> buttons = {"Cancel"};
    MessageDialog dialog(text, IDI_ASTERISK, buttons);
    dialog.isDone = isDone;
    dialog.Ask(GetActiveWindow(), title);
    // Asked once more, so work that finished just as Cancel was pressed still counts. isDone
    // therefore has to stay true once it was.
    return isDone();
}
