/*
 * Asks for printer and number of copies before printing, and leads to the page setup. PrintDialog
 * edits its own copy of the choice, which AskForPrinter gives back only after OK. The text of the
 * paper and the row below it follow that copy, so a new printer or setup is followed by
 * ShowChoice; FillPrinters comes before it, as it may change the names.
 */
#include "Platform/Shell/Printing/PrinterCombo.h"
#include "Platform/Shell/Printing/PrinterDialogs.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/Shell/ShellDialog.h"

#include <cstdlib>

namespace {

enum PrintItem : int32_t {
    kPrinterLabel = 100,
    kPrinter,
    kPaperLabel,
    kPaper,
    kSetup,
    kCopiesLabel,
    kCopies,
    kNote,
};

constexpr int32_t kMargin = 16, kLabelWidth = 60, kFieldWidth = 300;
constexpr int32_t kLine = 34, kFieldHeight = 21, kLabelHeight = 15, kOpenHeight = 200, kMostCopies = 999;
constexpr PixelSize kButton = {88, 25}, kSetupButton = {110, 25};

class PrintDialog : public ShellDialog {
public:
    // Both hooks get the same hookParameter: the one for this dialog in Ask, the one for the page
    // setup when that is opened.
    PrintDialog(const PrinterChoice& choice, DialogProcedure setupHook, LPARAM hookParameter)
        : choice(choice),
          setupHook(setupHook),
          hookParameter(hookParameter)
    {
    }

    bool Ask(WindowHandle owner, DialogProcedure hook)
    {
        SetHook(hook, hookParameter);
        return Run(owner, "Print",
                   {{"STATIC", kPrinterLabel, SS_LEFT, "P&rinter:"},
                    {"COMBOBOX", kPrinter, CBS_DROPDOWNLIST | WS_TABSTOP},
                    {"STATIC", kPaperLabel, SS_LEFT, "Paper:"},
                    {"STATIC", kPaper, SS_LEFT | SS_NOPREFIX},
                    {"BUTTON", kSetup, BS_PUSHBUTTON | WS_TABSTOP, "Page &Setup..."},
                    {"STATIC", kCopiesLabel, SS_LEFT, "&Copies:"},
                    {"EDIT", kCopies, ES_RIGHT | WS_BORDER | WS_TABSTOP},
                    {"STATIC", kNote, SS_LEFT, "You choose the file in the next step."},
                    {"BUTTON", IDOK, BS_DEFPUSHBUTTON | WS_TABSTOP, "Print"},
                    {"BUTTON", IDCANCEL, BS_PUSHBUTTON | WS_TABSTOP, "Cancel"}}) == IDOK;
    }

    PrinterChoice choice;

private:
    void Begin() override
    {
        FillPrinters();
        // A number of copies below 1 is shown as 1.
        SetText(kCopies, std::to_string(std::max(1, choice.mode.copies)));
        ShowChoice();
        Layout();
    }

    void FillPrinters()
    {
        printers.Fill(Item(kPrinter), choice.names);
        choice.names = printers.Chosen(); // the one before may be gone
    }

    void Layout()
    {
        const int32_t field = kMargin + kLabelWidth;
        const auto label = [&](int32_t id, int32_t line) {
            Place(id, RectAt({kMargin, kMargin + line * kLine + 4}, {kLabelWidth, kLabelHeight}));
        };
        label(kPrinterLabel, 0);
        label(kPaperLabel, 1);
        label(kCopiesLabel, 2);
        const PixelSize size = {field + kFieldWidth + kMargin, kMargin + 3 * kLine + kButton.height + 14};
        Place(kPrinter, RectAt({field, kMargin}, {kFieldWidth, kOpenHeight}));
        // The text shares its line with the Page Setup button and gets 300 - 110 - 8 = 182 pixels.
        Place(kPaper, RectAt({field, kMargin + kLine + 4}, {kFieldWidth - kSetupButton.width - 8, kLabelHeight}));
        Place(kSetup, RectAt({size.width - kMargin - kSetupButton.width, kMargin + kLine - 2}, kSetupButton));
        Place(kCopies, RectAt({field, kMargin + 2 * kLine}, {46, kFieldHeight}));
        // Shares its place with the copies field, as ShowChoice shows either the note or the
        // copies, never both.
        Place(kNote, RectAt({field, kMargin + 2 * kLine + 4}, {kFieldWidth, kLabelHeight}));
        const PixelPoint cancel = {size.width - kMargin - kButton.width, size.height - 12 - kButton.height};
        Place(IDCANCEL, RectAt(cancel, kButton));
        Place(IDOK, RectAt(cancel - PixelPoint{kButton.width + 8, 0}, kButton));
        SetClientSize(size);
    }

    // A file needs no copies.
    void ShowChoice()
    {
        const bool isFile = IsFilePrinter(choice.names);
        for (const int32_t id : {kCopiesLabel, kCopies})
            ShowWindow(Item(id), isFile ? SW_HIDE : SW_SHOWNA);
        ShowWindow(Item(kNote), isFile ? SW_SHOWNA : SW_HIDE);
        SetText(kPaper, std::string(choice.mode.paper) +
                            (choice.mode.orientation == kLandscape ? ", landscape" : ", portrait"));
    }

    void TakePrinter()
    {
        choice.names = printers.Chosen();
        ShowChoice();
    }

    void ChangeSetup()
    {
        // The page setup writes into choice only when it was accepted. It can name another
        // printer, so the list is filled anew before the texts are brought up to date.
        if (AskForPageSetup(dialog, choice, setupHook, hookParameter)) {
            FillPrinters();
            ShowChoice();
        }
    }

    bool Take(uint32_t message, WPARAM wParam, LPARAM) override
    {
        // When Update returns true, the chosen printer is read again, just as after a choice by
        // the user; the timer message itself still counts as not handled.
        if (message == WM_TIMER && printers.Update())
            TakePrinter();
        if (message != WM_COMMAND)
            return false;
        switch (LowWord(wParam)) {
        case kPrinter:
            // Other notices of the combo box, such as the list opening, leave the choice as it is.
            if (HighWord(wParam) == CBN_SELCHANGE)
                TakePrinter();
            break;
        case kSetup:
            ChangeSetup();
            break;
        case IDOK:
            // atoi gives 0 for an empty field or for words, which becomes 1; "5000" becomes 999.
            // For a file the hidden field still gives its number.
            choice.mode.copies = std::clamp(std::atoi(TextOf(kCopies).c_str()), 1, kMostCopies);
            [[fallthrough]];
        // Both buttons end the dialog, and the copies are read for OK alone.
        case IDCANCEL:
            EndDialog(dialog, LowWord(wParam));
        }
        return true;
    }

    const DialogProcedure setupHook;
    const LPARAM hookParameter;
    PrinterCombo printers;
};

} // namespace

bool AskForPrinter(WindowHandle owner, PrinterChoice& choice, DialogProcedure hook, DialogProcedure setupHook,
                   LPARAM hookParameter)
{
    PrintDialog dialog(choice, setupHook, hookParameter);
    const bool isAccepted = dialog.Ask(owner, hook);
    if (isAccepted)
        choice = dialog.choice;
    return isAccepted;
}
