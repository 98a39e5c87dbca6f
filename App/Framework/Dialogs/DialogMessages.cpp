/*
 * Turns window messages into calls on a dialog and settles what its two procedures answer.
 * WindowProc deals with moving, sizing, closing and the framework's own messages, DialogProc with
 * help, painting and what the controls report. Such a report goes through OnNotification or
 * OnScroll, which decide whether it counts as a hit. A hit is passed by Hit to ItemHit, and when
 * that answers true in a modal dialog, the dialog closes. In help mode a click explains instead of
 * acting.
 */
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Controls/Slider.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/User/Controls/ScrollBar.h"
#include "Platform/User/User.h"

#include <algorithm>

constexpr uint32_t kListRowHeight = 14; // pixels
constexpr int32_t kPageStep = 10;

// --- The window

LRESULT Dialog::WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // A case that breaks still reaches the default procedure below; one that returns keeps the
    // message from it.
    switch (message) {
    case WM_NCCREATE:
        handle = window;
        break;
    // The last message a window gets, so `handle` must not outlive it. The default procedure below
    // uses the parameter instead.
    case WM_NCDESTROY:
        handle = nullptr;
        break;
    case WM_MOVE:
    case WM_SIZING:
        OnMove();
        break;
    case WM_SIZE:
        OnSize(LowWord(lParam), HighWord(lParam));
        break;
    case WM_CLOSE:
        OnCloseBox();
        return 0;
    case WM_DISPLAYCHANGE:
        if (!(StyleOf(window) & WS_CHILD))
            KeepOnScreenAfterDisplayChange(LowWord(lParam), HighWord(lParam));
        return 0;
    case WM_EXITSIZEMOVE:
        KeepOnScreenAfterMove();
        return 0;
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORDLG:
    case WM_CTLCOLORSTATIC:
        return AnswerControlColors(message, wParam, lParam);
    case kMsgGetUserLong:
        return GetWindowLongA(window, DWL_USER);
    case kMsgSetUserLong:
        return SetWindowLongA(window, DWL_USER, lParam);
    case kMsgSetupWindowMenu:
    case kMsgWindowMenuCommand:
    case kMsgGetWindowObject:
    case kMsgGetDrawingDC:
        return AnswerFrameworkMessage(message, wParam);
    }
    return floating ? PaletteDefProc(DefDlgProcA, window, message, wParam, lParam)
                    : DefDlgProcA(window, message, wParam, lParam);
}

// For a modal dialog it is Cancel, and ends it whatever that answers.
void Dialog::OnCloseBox()
{
    if (!modal) {
        owner->CloseWindow(this);
        return;
    }
    Hit(kCancelItem);
    PostClose();
}

// --- The dialog

bool Dialog::DialogProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // 0 stands for no hit.
    int hit = 0;
    switch (message) {
    // The outcome goes back through the bool that lParam points to, because the return value
    // already answers the question of focus.
    case WM_INITDIALOG:
        *FromParam<bool*>(lParam) = Initialize();
        return !HasFocus(); // unless OnCreate has chosen a field, the first one gets it
    case WM_LBUTTONDOWN:
        return ExplainInHelpMode();
    case WM_SETCURSOR:
        // The system reads the answer to this message from DWL_MSGRESULT, and only if the
        // procedure returns true. When ShowHelpCursor returns false, the value set here is ignored
        // and the default cursor handling goes on.
        SetWindowLongA(window, DWL_MSGRESULT, true);
        return ShowHelpCursor();
    case WM_HELP:
        if (modal) {
            Help();
            owner->LeaveHelpMode();
        }
        return modal;
    case WM_PAINT:
        PaintWindow(window);
        break;
    case WM_MEASUREITEM:
        if (auto& row = *FromParam<MeasureItemRecord*>(lParam); row.type == ODT_LISTBOX)
            row.height = kListRowHeight;
        break;
    case WM_DRAWITEM:
        // An empty list asks with the id -1, which is LB_ERR: there is no row to draw then.
        if (const auto& request = *FromParam<DRAWITEMSTRUCT*>(lParam); request.itemId != LB_ERR)
            if (const DialogItem* item = GetItem(LowWord(wParam)); item && item->kind == kItemList)
                ItemAs<OwnerDrawList>(LowWord(wParam)).OnItemNotify(request);
        break;
    case WM_COMMAND:
        if (DialogItem* item = GetItem(LowWord(wParam)); item && OnNotification(*item, HighWord(wParam), lParam))
            hit = LowWord(wParam);
        break;
    case WM_HSCROLL:
    case WM_VSCROLL:
        // The message names the bar by its window, so the id must be looked up before the item can
        // be found. The position means something for the two thumb codes alone.
        if (const int id = GetDlgCtrlID(FromParam<WindowHandle>(lParam));
            GetItem(id) && OnScroll(*GetItem(id), LowWord(wParam), HighHalf(wParam)))
            hit = id;
        break;
    }
    // Comes after the switch, so that values are already clamped and stored when ItemHit reads
    // them. Modeless dialogs get the hit too, but its answer does not close them.
    if (hit && Hit(hit) && modal)
        PostClose();
    return false;
}

// False outside help mode, where the user means the thing itself.
bool Dialog::ExplainInHelpMode()
{
    if (!owner->helpMode)
        return false;
    // One explanation ends the mode, so the next press acts again.
    Help();
    owner->LeaveHelpMode();
    return true;
}

// Where the press was: a long rendering may have come between, and the pointer has moved on.
bool Dialog::Hit(int item)
{
    PixelPoint pointer = PointerAtLastMessage();
    ScreenToClient(handle, &pointer);
    return ItemHit(item, pointer.x, pointer.y, 0);
}

// --- What controls tell

static int32_t WithinRange(const DialogItem& item, int32_t value)
{
    // With a range of 0 to 100, 130 becomes 100 and -5 becomes 0. The minimum is applied last and
    // wins if the two limits cross.
    return std::max(item.GetMin(), std::min(value, item.GetMax()));
}

// Writes the value back only if it lay outside the range. The callback runs for every
// notification, but only letting go of the slider is a hit.
static bool OnRangeNotification(DialogItem& range, LPARAM news)
{
    if (const int32_t value = WithinRange(range, range.GetValue()); value != range.GetValue())
        range.SetValue(value);
    range.RunCallback();
    return LowWord(news) == kSliderReleased;
}

// A hit only when the list closes on another value than it opened with: opened at 3 and closed at
// 3 reports nothing.
static bool OnPopupNotification(PopupListControl& popup, uint32_t code)
{
    if (code == CBN_DROPDOWN)
        popup.valueWhenOpened = popup.GetValue();
    return code == CBN_CLOSEUP && popup.GetValue() != popup.valueWhenOpened;
}

// The double-click flag is only ever set here, so a later notification does not wipe it out;
// whoever reads it has to clear it.
static bool OnListNotification(OwnerDrawList& list, uint32_t code)
{
    list.doubleClicked |= code == LBN_DBLCLK;
    return code == LBN_SELCHANGE || code == LBN_DBLCLK;
}

// The kind must match the real class of the item, since the casts are unchecked. A field handles
// its own notification and is never a hit. Where ExplainInHelpMode answers true, the click is used
// up and no hit follows.
bool Dialog::OnNotification(DialogItem& item, uint32_t code, LPARAM lParam)
{
    switch (item.kind) {
    case kItemOther:
        return false;
    case kItemField:
        OnFieldNotification(static_cast<NumericEditControl&>(item), code);
        return false;
    case kItemPopup:
        return OnPopupNotification(static_cast<PopupListControl&>(item), code);
    case kItemList:
        return OnListNotification(static_cast<OwnerDrawList&>(item), code);
    case kItemRange:
        return !ExplainInHelpMode() && OnRangeNotification(item, lParam);
    default:
        return !ExplainInHelpMode() && (code == BN_CLICKED || code == BN_DOUBLECLICKED);
    }
}

// A drag of the thumb is one hit, at its end.
bool Dialog::OnScroll(DialogItem& item, uint32_t code, int32_t position)
{
    // While the thumb is dragged from 10 to 40, each SB_THUMBTRACK stores the value and runs the
    // callback, but answers false. The closing SB_THUMBPOSITION then finds 40 already stored, so
    // it must count without a change. An arrow pressed at the end of the range changes nothing and
    // is no hit.
    const bool isThumb = code == SB_THUMBPOSITION || code == SB_THUMBTRACK;
    const int32_t wanted =
        isThumb ? position : ScrolledPlace(code, item.GetValue(), kPageStep, item.GetMin(), item.GetMax());
    const int32_t value = WithinRange(item, wanted);
    const bool hasChanged = value != item.GetValue();
    if (hasChanged) {
        item.SetValue(value);
        item.RunCallback();
    }
    return code == SB_THUMBPOSITION || (hasChanged && code != SB_THUMBTRACK);
}
