/*
 * Asks the user for one line of text in a small dialog. AskForName hands the proposed text to
 * NameDialog, whose Ask describes the controls and runs it; Begin places them, and Take reads the
 * field and ends the dialog.
 */
#include "Platform/Shell/Files/NameDialog.h"

#include "Platform/Shell/ShellDialog.h"

namespace {

constexpr int32_t kLabel = 100, kField = 101;
constexpr int32_t kMargin = 16, kWidth = 300;
constexpr PixelSize kButton = {88, 25};

class NameDialog : public ShellDialog {
public:
    explicit NameDialog(const std::string& proposed) : name(proposed) {}

    bool Ask(WindowHandle owner, const std::string& title, const std::string& label)
    {
        return Run(owner, title,
                   {{"STATIC", kLabel, SS_LEFT, label},
                    {"EDIT", kField, WS_BORDER | WS_TABSTOP | ES_AUTOHSCROLL | ES_FILENAME, name},
                    {"BUTTON", IDOK, BS_DEFPUSHBUTTON | WS_TABSTOP, "OK"},
                    {"BUTTON", IDCANCEL, BS_PUSHBUTTON | WS_TABSTOP, "Cancel"}}) == IDOK;
    }

    // Holds the proposed text first and then whatever the field contains, even after Cancel, so it
    // counts only when Ask returned true.
    std::string name;

private:
    void Begin() override
    {
        Place(kLabel, RectAt({kMargin, kMargin}, {kWidth, 15}));
        Place(kField, RectAt({kMargin, kMargin + 20}, {kWidth, 21}));
        const PixelPoint cancel = {kMargin + kWidth - kButton.width, kMargin + 58};
        Place(IDCANCEL, RectAt(cancel, kButton));
        Place(IDOK, RectAt(cancel - PixelPoint{kButton.width + 8, 0}, kButton));
        SetClientSize({kWidth + 2 * kMargin, cancel.y + kButton.height + 12});
    }

    bool Take(uint32_t message, WPARAM wParam, LPARAM) override
    {
        if (message != WM_COMMAND)
            return false;
        name = TextOf(kField);
        // OK does nothing while the field is empty, since an empty answer means cancelled to the
        // caller.
        if (LowWord(wParam) == IDCANCEL || (LowWord(wParam) == IDOK && !name.empty()))
            EndDialog(dialog, LowWord(wParam));
        return true;
    }
};

} // namespace

std::string AskForName(WindowHandle owner, const std::string& title, const std::string& label,
                       const std::string& proposed)
{
    NameDialog dialog(proposed);
    return dialog.Ask(owner, title, label) ? dialog.name : "";
}
