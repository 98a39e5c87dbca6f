#pragma once

#include "Platform/Kernel/Parameters.h"
#include "Platform/Kernel/PixelRect.h"

// What windows are told. Behind each message: wParam; lParam; the answer where there is one. "Point" is x and y packed
// as halves. Numbers from WM_USER on belong to window classes and to the program.

// Life.
constexpr uint32_t WM_NCCREATE = 0x01;        // -; CreationRecord*; false: no window
constexpr uint32_t WM_CREATE = 0x02;          // -; CreationRecord*; -1: no window
constexpr uint32_t WM_DESTROY = 0x03;         // children are still there
constexpr uint32_t WM_NCDESTROY = 0x04;       // the last message; children are gone
constexpr uint32_t WM_CLOSE = 0x05;           // the default destroys the window
constexpr uint32_t WM_QUERYENDSESSION = 0x06; // may the program end? lParam: it does, as was answered before
constexpr uint32_t WM_ENDSESSION = 0x08;      // it ends when this is answered
constexpr uint32_t WM_QUIT = 0x07;            // exit code; ends GetMessageA loops

// Place and looks.
constexpr uint32_t WM_MOVE = 0x10; // -; point: the client area's top left, in the parent's client area or on the screen
constexpr uint32_t WM_SIZE = 0x11; // SIZE_...; client width and height packed as halves
constexpr uint32_t WM_SIZING = 0x12; // hit code - 9; PixelRect*: the new window rectangle, to be changed
constexpr uint32_t WM_ENTERSIZEMOVE = 0x13;
constexpr uint32_t WM_EXITSIZEMOVE = 0x14; // the user has moved or sized the window
constexpr uint32_t WM_SHOWWINDOW = 0x15;   // shown?
constexpr uint32_t WM_ENABLE = 0x16;       // enabled?
constexpr uint32_t WM_SETREDRAW = 0x17;    // false: changes are not painted until it is true again
constexpr uint32_t WM_SETTEXT = 0x18;      // -; const char*
constexpr uint32_t WM_GETTEXT = 0x19;      // room in bytes; char*; characters copied
constexpr uint32_t WM_GETTEXTLENGTH = 0x1A;
constexpr uint32_t WM_SETFONT = 0x1B; // font; redraw?
constexpr uint32_t WM_GETFONT = 0x1C;
constexpr uint32_t WM_DISPLAYCHANGE = 0x1D; // 32; new width and height packed as halves; to top-level windows
constexpr uint32_t WM_SYSCOLORCHANGE = 0x1E;

constexpr uint32_t SIZE_RESTORED = 0, SIZE_MINIMIZED = 1, SIZE_MAXIMIZED = 2;

// Painting.
constexpr uint32_t WM_PAINT = 0x20;      // made when the queue is empty, as long as something waits to be painted
constexpr uint32_t WM_ERASEBKGND = 0x21; // context; -; true when it was erased
constexpr uint32_t WM_NCPAINT = 0x22;    // region on the screen, or 0: the whole frame
constexpr uint32_t WM_NCCALCSIZE = 0x23; // false; PixelRect*: the window, becomes the client area, both in the parent's
                                         // coordinates. true; PixelRect[3]: the first as above, then the old window
                                         // and the old client area
// The control's context; its handle; the brush for its background, or 0: the default. Sent to the parent.
constexpr uint32_t WM_CTLCOLORBTN = 0x24, WM_CTLCOLORDLG = 0x25, WM_CTLCOLORSTATIC = 0x26, WM_CTLCOLOREDIT = 0x27,
                   WM_CTLCOLORLISTBOX = 0x28;
constexpr uint32_t WM_DRAWITEM = 0x2A;    // control id, 0 for menus; DRAWITEMSTRUCT*
constexpr uint32_t WM_MEASUREITEM = 0x2B; // control id, 0 for menus; MeasureItemRecord*

// Activation and focus.
constexpr uint32_t WM_ACTIVATE = 0x30;    // low word WA_..., high word minimized?; the other window
constexpr uint32_t WM_ACTIVATEAPP = 0x31; // the program has the desktop's focus?
constexpr uint32_t WM_NCACTIVATE = 0x32;  // look active?; the other window; the answer changes nothing
constexpr uint32_t WM_SETFOCUS = 0x33;    // who had it
constexpr uint32_t WM_KILLFOCUS = 0x34;   // who gets it
constexpr uint32_t WM_CHILDACTIVATE = 0x35;
constexpr uint32_t WM_CAPTURECHANGED = 0x36; // -; who has the mouse now
constexpr uint32_t WM_CANCELMODE = 0x37;     // let go of the mouse

constexpr uint32_t WA_INACTIVE = 0, WA_ACTIVE = 1, WA_CLICKACTIVE = 2;

// The frame of a window.
constexpr uint32_t WM_NCHITTEST = 0x40; // -; point on the screen; HT...
constexpr uint32_t WM_SETCURSOR = 0x41; // window under the pointer; hit code, message as halves; true: it is set
// The hit code; the point on the screen. In the order of the mouse messages below.
constexpr uint32_t WM_NCMOUSEMOVE = 0xA0, WM_NCLBUTTONDOWN = 0xA1, WM_NCLBUTTONUP = 0xA2, WM_NCLBUTTONDBLCLK = 0xA3,
                   WM_NCRBUTTONDOWN = 0xA4, WM_NCRBUTTONUP = 0xA5, WM_NCRBUTTONDBLCLK = 0xA6, WM_NCMBUTTONDOWN = 0xA7,
                   WM_NCMBUTTONUP = 0xA8, WM_NCMBUTTONDBLCLK = 0xA9;

constexpr int32_t HTTRANSPARENT = -1; // ask the window below
constexpr int32_t HTNOWHERE = 0, HTCLIENT = 1, HTCAPTION = 2, HTSYSMENU = 3, HTMENU = 5, HTMINBUTTON = 8,
                  HTMAXBUTTON = 9, HTLEFT = 10, HTRIGHT = 11, HTTOP = 12, HTTOPLEFT = 13, HTTOPRIGHT = 14,
                  HTBOTTOM = 15, HTBOTTOMLEFT = 16, HTBOTTOMRIGHT = 17, HTBORDER = 18, HTCLOSE = 20;

// Keys: VK_...; bits 0-15 repeats, 16-23 scan code, 24 extended key, 29 Alt is down, 30 the key was down before, 31 the
// key goes up. Characters: the Windows-1252 code; the key's lParam. The whole range is 0x100 to 0x108.
constexpr uint32_t WM_KEYDOWN = 0x100, WM_KEYUP = 0x101, WM_CHAR = 0x102;
constexpr uint32_t WM_UNICHAR = 0x103; // a code point that Windows-1252 lacks; by default it becomes a WM_CHAR of "?"
constexpr uint32_t WM_SYSKEYDOWN = 0x104, WM_SYSKEYUP = 0x105, WM_SYSCHAR = 0x106; // with Alt and without Ctrl, and F10
constexpr uint32_t WM_KEYFIRST = 0x100, WM_KEYLAST = 0x108;

// Mouse: MK_...; point in the client area. The whole range is 0x200 to 0x209.
constexpr uint32_t WM_MOUSEMOVE = 0x200, WM_LBUTTONDOWN = 0x201, WM_LBUTTONUP = 0x202, WM_LBUTTONDBLCLK = 0x203,
                   WM_RBUTTONDOWN = 0x204, WM_RBUTTONUP = 0x205, WM_RBUTTONDBLCLK = 0x206, WM_MBUTTONDOWN = 0x207,
                   WM_MBUTTONUP = 0x208, WM_MBUTTONDBLCLK = 0x209;
constexpr uint32_t WM_MOUSEFIRST = 0x200, WM_MOUSELAST = 0x209;
constexpr uint32_t MK_LBUTTON = 0x1, MK_RBUTTON = 0x2, MK_SHIFT = 0x4, MK_CONTROL = 0x8, MK_MBUTTON = 0x10,
                   MK_ALT = 0x20; // the last only in drag and drop

// Commands.
constexpr uint32_t WM_COMMAND = 0x110;    // id, code as halves: 0 from menus, 1 from accelerators; the control or 0
constexpr uint32_t WM_SYSCOMMAND = 0x111; // SC_..., whose low four bits say where it came from; point on the screen
constexpr uint32_t WM_INITMENU = 0x112;   // the menu bar is about to be used
constexpr uint32_t WM_HSCROLL = 0x114, WM_VSCROLL = 0x115; // SB_..., position as halves; the scroll bar
constexpr uint32_t WM_TIMER = 0x116;                       // id; procedure or 0; made when the queue is empty
constexpr uint32_t WM_NOTIFY = 0x117;                      // control id; NotificationRecord*
constexpr uint32_t WM_HELP = 0x118;                        // F1
constexpr uint32_t WM_CUT = 0x11A, WM_COPY = 0x11B, WM_PASTE = 0x11C, WM_CLEAR = 0x11D;

constexpr uint32_t SC_SIZE = 0xF000, SC_MOVE = 0xF010, SC_MINIMIZE = 0xF020, SC_MAXIMIZE = 0xF030, SC_CLOSE = 0xF060,
                   SC_KEYMENU = 0xF100, SC_RESTORE = 0xF120;

// Dialogs.
constexpr uint32_t WM_INITDIALOG = 0x120; // the control that would get the focus; the parameter; true: give it
constexpr uint32_t WM_GETDLGCODE = 0x121; // -; WindowMessage* or 0; DLGC_...: the keys that the control wants

constexpr uint32_t DLGC_WANTARROWS = 0x1, DLGC_HASSETSEL = 0x8, DLGC_DEFPUSHBUTTON = 0x10, DLGC_UNDEFPUSHBUTTON = 0x20,
                   DLGC_RADIOBUTTON = 0x40, DLGC_WANTCHARS = 0x80, DLGC_STATIC = 0x100, DLGC_BUTTON = 0x2000;

// Documents in a frame: sent to the client window, except where it says otherwise.
constexpr uint32_t WM_MDICREATE = 0x130;  // -; MdiCreationRecord*; the child
constexpr uint32_t WM_MDIDESTROY = 0x131; // child
// To the client: the child. From it to the child that loses and to the one that gets it: the old one; the new one,
// either of which may be 0.
constexpr uint32_t WM_MDIACTIVATE = 0x132;
constexpr uint32_t WM_MDIMAXIMIZE = 0x133, WM_MDIRESTORE = 0x134; // child
constexpr uint32_t WM_MDINEXT = 0x135;                            // child; previous instead of next?
constexpr uint32_t WM_MDITILE = 0x136;                            // MDITILE_...
constexpr uint32_t WM_MDICASCADE = 0x137, WM_MDIICONARRANGE = 0x138;
constexpr uint32_t WM_MDIGETACTIVE = 0x139; // -; bool* maximized or 0; the active child

constexpr uint32_t MDITILE_VERTICAL = 0, MDITILE_HORIZONTAL = 1;

constexpr uint32_t WM_USER = 0x400;
