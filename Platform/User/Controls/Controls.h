#pragma once

#include "Platform/User/Windows/Windows.h"

// The system's controls. They tell their parent with WM_COMMAND, the scrolling ones with WM_HSCROLL and WM_VSCROLL.
// A press moves the focus first: the field that is left may take it back, and then the press is lost.

// "BUTTON", low four bits of the style.
constexpr uint32_t BS_PUSHBUTTON = 0, BS_DEFPUSHBUTTON = 1, BS_CHECKBOX = 2, BS_AUTOCHECKBOX = 3, BS_RADIOBUTTON = 4,
                   BS_3STATE = 5, BS_AUTO3STATE = 6, BS_GROUPBOX = 7, BS_AUTORADIOBUTTON = 9, BS_OWNERDRAW = 11;
constexpr uint32_t BS_TYPEMASK = 0xF;
constexpr uint32_t BM_GETCHECK = WM_USER + 0x10, BM_SETCHECK = WM_USER + 0x11; // 0, 1, or 2 for undecided
constexpr uint32_t BM_CLICK = WM_USER + 0x15;                                  // as if it had been pressed and let go
constexpr uint32_t BN_CLICKED = 0, BN_DOUBLECLICKED = 5; // the second for radio and owner-drawn buttons

// "STATIC", low four bits. It lets the mouse through; a subclass that answers WM_NCHITTEST gets it. The text may be the
// number of an icon or bitmap. Rectangles and frames are the program's to draw.
constexpr uint32_t SS_LEFT = 0, SS_CENTER = 1, SS_RIGHT = 2, SS_ICON = 3, SS_GRAYRECT = 5, SS_BLACKFRAME = 7,
                   SS_GRAYFRAME = 8, SS_WHITEFRAME = 9, SS_SIMPLE = 11, SS_LEFTNOWORDWRAP = 12, SS_BITMAP = 14;
constexpr uint32_t SS_TYPEMASK = 0xF, SS_NOPREFIX = 0x80;

// "EDIT": one line.
constexpr uint32_t ES_LEFT = 0, ES_CENTER = 1, ES_RIGHT = 2, ES_AUTOHSCROLL = 0x80, // every field scrolls
    ES_FILENAME = 0x400;                       // takes every character, as the codes of ProgramFileName
constexpr uint32_t EM_GETSEL = WM_USER + 0x20; // int32* start or 0; int32* end or 0; both as halves
constexpr uint32_t EM_SETSEL = WM_USER + 0x21; // start; end; -1: to the end of the text
constexpr uint32_t EN_SETFOCUS = 0x100, EN_KILLFOCUS = 0x200, EN_CHANGE = 0x300,
                   EN_UPDATE = 0x400; // the text has changed and is not drawn yet; also after WM_SETTEXT

// "COMBOBOX". Only the drop-down list. What opens is as high as the control was made.
constexpr uint32_t CBS_DROPDOWNLIST = 3; // of the low six bits
constexpr uint32_t CB_ADDSTRING = WM_USER + 0x30, CB_RESETCONTENT = WM_USER + 0x31, CB_SETCURSEL = WM_USER + 0x32,
                   CB_GETCURSEL = WM_USER + 0x33, CB_GETCOUNT = WM_USER + 0x34, CB_GETITEMHEIGHT = WM_USER + 0x35,
                   CB_GETLBTEXT = WM_USER + 0x36, // index; char*
    CB_SELECTSTRING = WM_USER + 0x37,             // index before the first one looked at; the beginning of a text
    CB_SETEXTENDEDUI = WM_USER + 0x38,            // Down opens the list in place of changing the choice
    CB_GETDROPPEDCONTROLRECT = WM_USER + 0x39;    // -; PixelRect* on the screen, as if open
constexpr int32_t CB_ERR = -1;
constexpr uint32_t CBN_SELCHANGE = 1, CBN_DROPDOWN = 7, CBN_CLOSEUP = 8;

// "LISTBOX".
constexpr uint32_t LBS_NOTIFY = 0x1, LBS_MULTIPLESEL = 0x8, LBS_OWNERDRAWFIXED = 0x10, LBS_HASSTRINGS = 0x40;
// Without LBS_HASSTRINGS an owner-drawn list keeps the lParam of LB_ADDSTRING as the item's data.
constexpr uint32_t LB_ADDSTRING = WM_USER + 0x40, LB_RESETCONTENT = WM_USER + 0x41, LB_SETCURSEL = WM_USER + 0x42,
                   LB_GETCURSEL = WM_USER + 0x43, LB_GETCOUNT = WM_USER + 0x44,
                   LB_SETSEL = WM_USER + 0x45, // selected?; index, -1: all; tells nobody
    LB_GETSEL = WM_USER + 0x46, LB_GETITEMDATA = WM_USER + 0x47,
                   LB_SETITEMDATA = WM_USER + 0x48, // index; data
    LB_SETTOPINDEX = WM_USER + 0x49, LB_GETTOPINDEX = WM_USER + 0x4A,
                   LB_GETTEXT = WM_USER + 0x4B, // index; char*
    LB_GETITEMHEIGHT = WM_USER + 0x4C,
                   LB_ITEMFROMPOINT = WM_USER + 0x4D; // -; point in the client area; the index or LB_ERR
constexpr int32_t LB_ERR = -1;
constexpr uint32_t LBN_SELCHANGE = 1, LBN_DBLCLK = 2;
constexpr uint32_t LBN_CLICKED = 16; // follows LBN_SELCHANGE where it was the mouse

// Owner-drawn items of lists, buttons and menus.
constexpr uint32_t ODT_MENU = 1, ODT_LISTBOX = 2, ODT_BUTTON = 4;
constexpr uint32_t ODA_DRAWENTIRE = 1, ODA_SELECT = 2, ODA_FOCUS = 4;
constexpr uint32_t ODS_SELECTED = 1, ODS_GRAYED = 2, ODS_DISABLED = 4, ODS_CHECKED = 8, ODS_FOCUS = 0x10;
struct DRAWITEMSTRUCT {
    uint32_t type = 0;
    uint32_t controlId = 0;
    int32_t itemId = 0; // index; the command id in menus
    uint32_t action = 0, state = 0;
    WindowHandle window = nullptr; // the control; in menus the menu's handle
    DeviceContext dc = nullptr;
    PixelRect rect;
    uintptr_t data = 0;
};
struct MeasureItemRecord {
    uint32_t type = 0;
    uint32_t controlId = 0;
    int32_t itemId = 0;
    uint32_t width = 0, height = 0; // to be filled in; a menu adds the width of a check mark
    uintptr_t data = 0;
};

// "SCROLLBAR". All calls are for controls of this class.
constexpr uint32_t SBS_HORZ = 0, SBS_VERT = 1;
constexpr uint32_t SB_LINEUP = 0, SB_LINELEFT = 0, SB_LINEDOWN = 1, SB_LINERIGHT = 1, SB_PAGEUP = 2, SB_PAGEDOWN = 3,
                   SB_THUMBPOSITION = 4, SB_THUMBTRACK = 5, SB_TOP = 6, SB_BOTTOM = 7, SB_ENDSCROLL = 8;
int32_t GetScrollPos(WindowHandle bar);
int32_t SetScrollPos(WindowHandle bar, int32_t position, bool redraw); // kept within the range; the one before
bool GetScrollRange(WindowHandle bar, int32_t* minimum, int32_t* maximum);
bool SetScrollRange(WindowHandle bar, int32_t minimum, int32_t maximum, bool redraw); // an empty one disables the bar
constexpr uint32_t ESB_ENABLE_BOTH = 0, ESB_DISABLE_BOTH = 3;
bool EnableScrollBar(WindowHandle bar, uint32_t arrows);

// "msctls_trackbar32". wParam: redraw? where something is set; lParam: the value.
constexpr uint32_t TBM_GETPOS = WM_USER + 0x50, TBM_GETRANGEMIN = WM_USER + 0x51, TBM_GETRANGEMAX = WM_USER + 0x52,
                   TBM_SETPOS = WM_USER + 0x53, TBM_SETRANGEMIN = WM_USER + 0x54, TBM_SETRANGEMAX = WM_USER + 0x55,
                   TBM_SETTHUMBLENGTH = WM_USER + 0x56; // pixels; -

// "msctls_progress32".
constexpr uint32_t PBM_SETRANGE = 1025; // -; minimum and maximum as halves
constexpr uint32_t PBM_SETPOS = 1026;   // position

// What WM_NOTIFY points to begins with this.
struct NotificationRecord {
    WindowHandle from = nullptr;
    uintptr_t id = 0;
    uint32_t code = 0;
};
