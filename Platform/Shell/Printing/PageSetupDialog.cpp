/*
 * Lets the user choose printer, paper and orientation, with a small picture of the sheet.
 * PageSetupDialog works on its own copy of the choice: Begin puts it into the controls, Take reads
 * them back after a command and has the preview drawn again, and AskForPageSetup hands the copy to
 * the caller only after OK. Lengths of paper are in tenths of a millimetre, those of the layout in
 * pixels.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Shell/Printing/PrinterCombo.h"
#include "Platform/Shell/Printing/PrinterDialogs.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/Shell/ShellDialog.h"

#include <cstdio>

namespace {

enum SetupItem : int32_t {
    kPrinterLabel = 100,
    kPrinter,
    kPaperLabel,
    kPaper,
    kOrientationLabel,
    kUpright,
    kSideways,
    kPreview,
};

constexpr int32_t kMargin = 16, kLabelWidth = 74, kFieldWidth = 240, kPreviewSize = 132;
// kOpenHeight is the height of a combo box with its list open; closed, it keeps to the height of
// its own field.
constexpr int32_t kLine = 34, kFieldHeight = 21, kLabelHeight = 15, kOpenHeight = 200;
constexpr PixelSize kButton = {88, 25};

std::string LabelOf(const Paper& paper)
{
    char text[64];
    // An inch has 254 tenths of a millimetre, so Letter with 2159 by 2794 reads 8.5 by 11.
    const double inch = 254;
    if (paper.isInInches)
        std::snprintf(text, sizeof text, "%s  (%.3g \xD7 %.3g in)", paper.name, paper.width / inch,
                      paper.height / inch);
    else
        std::snprintf(text, sizeof text, "%s  (%d \xD7 %d mm)", paper.name, paper.width / 10, paper.height / 10);
    return text;
}

class PageSetupDialog : public ShellDialog {
public:
    explicit PageSetupDialog(const PrinterChoice& choice) : choice(choice) {}

    bool Ask(WindowHandle owner, DialogProcedure hook, LPARAM hookParameter)
    {
        SetHook(hook, hookParameter);
        // WS_GROUP on Portrait starts the pair of radio buttons and WS_GROUP on the preview ends
        // it, so that checking one clears just the other. The preview is a button that Take draws;
        // disabled, it accepts neither clicks nor the focus.
        return Run(owner, "Page Setup",
                   {{"STATIC", kPrinterLabel, SS_LEFT, "P&rinter:"},
                    {"COMBOBOX", kPrinter, CBS_DROPDOWNLIST | WS_TABSTOP},
                    {"STATIC", kPaperLabel, SS_LEFT, "Pa&per:"},
                    {"COMBOBOX", kPaper, CBS_DROPDOWNLIST | WS_TABSTOP},
                    {"STATIC", kOrientationLabel, SS_LEFT, "Orientation:"},
                    {"BUTTON", kUpright, BS_AUTORADIOBUTTON | WS_TABSTOP | WS_GROUP, "P&ortrait"},
                    {"BUTTON", kSideways, BS_AUTORADIOBUTTON, "&Landscape"},
                    {"BUTTON", kPreview, BS_OWNERDRAW | WS_GROUP | WS_DISABLED},
                    {"BUTTON", IDOK, BS_DEFPUSHBUTTON | WS_TABSTOP | WS_GROUP, "OK"},
                    {"BUTTON", IDCANCEL, BS_PUSHBUTTON | WS_TABSTOP, "Cancel"}}) == IDOK;
    }

    PrinterChoice choice;

private:
    void Begin() override
    {
        printers.Fill(Item(kPrinter), choice.names);
        // When the choice names a paper that is not in the list, the first one is selected.
        int32_t current = 0;
        for (const Paper& paper : Papers()) {
            // The combo box does not sort, so the place of an entry is also the paper's place in
            // Papers(), which TakeChoice relies on.
            const auto added = static_cast<int32_t>(Send(kPaper, CB_ADDSTRING, 0, AsParam(LabelOf(paper).c_str())));
            if (paper.name == std::string_view(choice.mode.paper))
                current = added;
        }
        Send(kPaper, CB_SETCURSEL, static_cast<WPARAM>(current));
        Send(choice.mode.orientation == kLandscape ? kSideways : kUpright, BM_SETCHECK, 1);
        Layout();
    }

    void Layout()
    {
        const int32_t field = kMargin + kLabelWidth, preview = field + kFieldWidth + kMargin;
        const auto placeLine = [&](int32_t line, int32_t label, int32_t control) {
            const int32_t y = kMargin + line * kLine;
            Place(label, RectAt({kMargin, y + 4}, {kLabelWidth, kLabelHeight}));
            Place(control, RectAt({field, y}, {kFieldWidth, kOpenHeight}));
        };
        placeLine(0, kPrinterLabel, kPrinter);
        placeLine(1, kPaperLabel, kPaper);
        const int32_t y = kMargin + 2 * kLine;
        Place(kOrientationLabel, RectAt({kMargin, y + 4}, {kLabelWidth, kLabelHeight}));
        Place(kUpright, RectAt({field, y}, {86, kFieldHeight}));
        Place(kSideways, RectAt({field + 92, y}, {100, kFieldHeight}));
        Place(kPreview, RectAt({preview, kMargin}, {kPreviewSize, kPreviewSize}));
        const PixelSize size = {preview + kPreviewSize + kMargin,
                                kMargin + kPreviewSize + kMargin + kButton.height + 12};
        const PixelPoint cancel = {size.width - kMargin - kButton.width, size.height - 12 - kButton.height};
        Place(IDCANCEL, RectAt(cancel, kButton));
        Place(IDOK, RectAt(cancel - PixelPoint{kButton.width + 8, 0}, kButton));
        SetClientSize(size);
    }

    void TakeChoice()
    {
        choice.names = printers.Chosen();
        // Needs a selected entry: Begin sets one, and a drop-down list offers the user no way to
        // clear it.
        SetPaper(choice.mode, Papers()[static_cast<size_t>(Send(kPaper, CB_GETCURSEL))]);
        choice.mode.orientation = Send(kSideways, BM_GETCHECK) ? kLandscape : kPortrait;
    }

    bool Take(uint32_t message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_DRAWITEM) {
            const auto& item = *FromParam<const DRAWITEMSTRUCT*>(lParam);
            DrawPreview(item.dc, item.rect);
            return true;
        }
        // PrinterCombo gets its turn on timer messages; a change it makes reaches choice with the
        // next command, OK at the latest.
        if (message == WM_TIMER)
            printers.Update();
        if (message != WM_COMMAND)
            return false;
        TakeChoice();
        // Without erasing, as DrawPreview fills the whole area itself and erasing first would make
        // it flicker.
        InvalidateRect(Item(kPreview), nullptr, false);
        if (LowWord(wParam) == IDOK || LowWord(wParam) == IDCANCEL)
            EndDialog(dialog, LowWord(wParam));
        return true;
    }

    // The sheet, with the edge that stays white.
    void DrawPreview(DeviceContext dc, const PixelRect& area) const
    {
        constexpr int32_t kEdge = 64, kShadow = 3;
        FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
        const bool isSideways = choice.mode.orientation == kLandscape;
        // Width alone sets the scale, which fits because the preview is square: 132 less a
        // shadow's width on both sides leaves 126.
        const int32_t room = area.Width() - 2 * kShadow;
        const int32_t longest = std::max(choice.mode.paperWidth, choice.mode.paperHeight);
        // The longer side fills the room. A4 gets 89 by 126 upright, as 2100 * 126 / 2970 is 89.
        // The longest side is the divisor, so the paper needs a size above zero.
        const auto scaled = [&](int32_t length) { return length * room / longest; };
        const PixelSize size = {scaled(isSideways ? choice.mode.paperHeight : choice.mode.paperWidth),
                                scaled(isSideways ? choice.mode.paperWidth : choice.mode.paperHeight)};
        const PixelRect sheet =
            RectAt({(area.left + area.right - size.width) / 2, (area.top + area.bottom - size.height) / 2}, size);
        const PixelRect shadow = sheet.Moved({kShadow, kShadow});
        FillRect(dc, &shadow, GetSysColorBrush(COLOR_BTNSHADOW));
        FillRect(dc, &sheet, GetStockObject(WHITE_BRUSH));
        FrameRect(dc, &sheet, GetSysColorBrush(COLOR_WINDOWFRAME));

        // For A4 the edge of 6.4 mm would scale to 2 pixels, hardly apart from the frame, so 4 is
        // the least.
        const int32_t edge = std::max(4, scaled(kEdge));
        const PixelRect inside = sheet.Inset(edge, edge);
        const PenHandle pen = CreatePen(PS_DOT, 1, GetSysColor(COLOR_BTNSHADOW));
        const GdiHandle oldPen = SelectObject(dc, pen), oldBrush = SelectObject(dc, GetStockObject(HOLLOW_BRUSH));
        Rectangle(dc, inside.left, inside.top, inside.right, inside.bottom);
        // The pen has to leave the device context before it is deleted.
        SelectObject(dc, oldPen);
        SelectObject(dc, oldBrush);
        DeleteObject(pen);
    }

    PrinterCombo printers;
};

} // namespace

bool AskForPageSetup(WindowHandle owner, PrinterChoice& choice, DialogProcedure hook, LPARAM hookParameter)
{
    PageSetupDialog dialog(choice);
    const bool isAccepted = dialog.Ask(owner, hook, hookParameter);
    if (isAccepted)
        choice = dialog.choice;
    return isAccepted;
}
