/*
 * Fills a dialog from a resource with sample values, draws one of its lists itself and reports
 * each command to the test program. The program travels as the creation parameter, is stored in
 * the dialog at WM_INITDIALOG and is read back for each WM_COMMAND. The call returns when OK or
 * Cancel has ended the dialog.
 */
#include "Tests/Platform/Shell/TestProgram/ControlsDialog.h"

static void FillControls(WindowHandle dialog)
{
    const auto send = [&](int32_t id, uint32_t message, WPARAM wParam, LPARAM lParam) {
        return SendMessageA(GetDlgItem(dialog, id), message, wParam, lParam);
    };
    SetWindowTextA(GetDlgItem(dialog, kNameField), "12.5 mm");
    send(kCheckBox, BM_SETCHECK, 1, 0);
    // 2 is the third state, neither on nor off.
    send(kThreeStates, BM_SETCHECK, 2, 0);
    send(kFirstRadio, BM_SETCHECK, 1, 0);
    for (const char* text : {"Points", "Inches", "Centimetres", "Millimetres"}) {
        send(kChoice, CB_ADDSTRING, 0, AsParam(text));
        send(kList, LB_ADDSTRING, 0, AsParam(text));
    }
    send(kChoice, CB_SETCURSEL, 3, 0);
    for (int32_t i = 0; i < 12; ++i) {
        // The text stays empty; the number stored with the item decides its color.
        send(kDrawnList, LB_ADDSTRING, 0, AsParam(""));
        send(kDrawnList, LB_SETITEMDATA, i, i);
    }
    // For each of these controls the range comes before the position, which is held within the
    // range.
    SetScrollRange(GetDlgItem(dialog, kScrollBar), 0, 100, true);
    SetScrollPos(GetDlgItem(dialog, kScrollBar), 30, true);
    send(kTrackbar, TBM_SETRANGEMAX, true, 100);
    send(kTrackbar, TBM_SETPOS, true, 40);
    // Both limits travel in one parameter, the lower in the low half.
    send(kProgress, PBM_SETRANGE, 0, PackHalves(0, 100));
    send(kProgress, PBM_SETPOS, 60, 0);
}

static void DrawListItem(const DRAWITEMSTRUCT& item)
{
    // A list without items still asks for its focus to be drawn, with the item -1.
    if (item.itemId < 0)
        return;
    const bool selected = item.state & ODS_SELECTED;
    FillRect(item.dc, &item.rect, GetSysColorBrush(selected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    // Red grows with the item number: 0 for the first, 220 for item 11, still within a byte.
    const BrushHandle color = CreateSolidBrush(MakeColor(20 * static_cast<uint32_t>(item.data), 80, 160));
    const PixelRect sample = item.rect.Inset(3, 3);
    FillRect(item.dc, &sample, color);
    DeleteObject(color);
    // Inverts pixels, so it comes last, over a fresh background.
    if (item.state & ODS_FOCUS)
        DrawFocusRect(item.dc, &item.rect);
}

static intptr_t ControlsProcedure(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_INITDIALOG:
        // Stored before the controls are filled, because setting the field's text can already send
        // a WM_COMMAND, which needs the program.
        SetWindowLongA(dialog, DWL_USER, lParam);
        FillControls(dialog);
        return true;
    case WM_MEASUREITEM:
        FromParam<MeasureItemRecord*>(lParam)->height = 14;
        return true;
    case WM_DRAWITEM:
        DrawListItem(*FromParam<DRAWITEMSTRUCT*>(lParam));
        return true;
    case WM_CTLCOLORSTATIC:
        SetBkColor(FromParam<DeviceContext>(wParam), GetSysColor(COLOR_BTNFACE));
        // For this message the brush itself is the result. It belongs to the system and is not
        // deleted.
        return AsParam(GetSysColorBrush(COLOR_BTNFACE));
    case WM_COMMAND:
        FromParam<TestProgram*>(GetWindowLongA(dialog, DWL_USER))
            ->Note("item " + std::to_string(LowWord(wParam)) + " code " + std::to_string(HighWord(wParam)));
        if (LowWord(wParam) == IDOK || LowWord(wParam) == IDCANCEL)
            EndDialog(dialog, LowWord(wParam));
        return true;
    default:
        return false;
    }
}

int32_t RunControlsDialog(TestProgram& program)
{
    const ResourceHandle found = FindResourceA(program.resources, 961, RT_DIALOG);
    const ResourceHandle loaded = LoadResource(program.resources, found);
    // Returns only once the dialog has ended, so the template can be freed right after.
    const intptr_t result =
        DialogBoxIndirectParamA(LockResource(loaded), program.frame, ControlsProcedure, AsParam(&program));
    FreeResource(loaded);
    return static_cast<int32_t>(result);
}
