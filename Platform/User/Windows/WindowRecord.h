#pragma once

#include "Platform/Gdi/Surface.h"
#include "Platform/User/Windows/Windows.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

// How the parts of this area meet.
//
// Records. Window*.cpp own the tree of records; everyone else asks for one with RecordOf, changes it only through the
// calls of Windows.h, and asks again after every message sent, since the window may be gone by then. What RecordOf no
// longer finds stays in memory until no message is under way, its `state` included.
//
// Messages. Buttons, dialogs, the client window of documents and open menus are windows of ordinary classes, registered
// by SystemClasses.h. They know no back doors: what happens to them reaches their procedure, what they have to say goes
// out with SendMessageA. What they remember is in `state`; dialogs and open menus get it once they are created.
//
// Painting. Each top-level window has a Surface, which its children share; so it moves and is uncovered without being
// painted again. All drawing goes through a context (GetDC, GetWindowDC, BeginPaint), whose visible region leaves out
// what other windows of the same surface cover. A context adds what it draws to Surface::changed; when the screen is
// due to show a frame, Composition.cpp copies the changed parts into its picture. Nobody else draws on the picture, and
// nobody waits for it. Controls draw at WM_PAINT; to show a press at once they invalidate and
// update.
//
// Frame parts. DefWindowProcA measures and draws caption and borders, and asks MenuBar.h for the menu bar. The main
// window has no caption and borders of its own: the desktop draws them.
//
// Modal loops. Menus, dialogs, open lists, moving and sizing and drag and drop all run ModalLoop.h, which waits in
// GetMessageA like the program's own loop. Who needs all of the mouse takes the capture.
//
// Input. The queue turns the screen's events into messages when a message is asked for or one of the polling calls
// comes. The keyboard goes to the window with the focus, the mouse to the capture or to the window below the pointer.

struct ClassRecord {
    WindowClass values; // `name` points to the text below
    std::string name;
    uint16_t atom = 0;
    bool isSystem = false;
    int32_t windowCount = 0;
};

// What a system class remembers of a window; derived from by its procedure's file.
struct WindowState {
    virtual ~WindowState() = default;
};

struct WindowRecord {
    WindowHandle handle = nullptr;
    ClassRecord* windowClass = nullptr;
    WindowProcedure procedure = nullptr;
    uint32_t style = 0, exStyle = 0;
    int32_t id = 0;
    std::string text;

    WindowRecord* parent = nullptr; // of a child; the desktop for top-level windows
    WindowRecord* owner = nullptr;
    std::vector<WindowRecord*> children; // the topmost first

    PixelRect frame;    // the whole window, in the parent's client area; on the screen for top-level windows
    PixelRect client;   // its client area, seen from the frame's top left
    PixelRect restored; // the frame to go back to from maximized or minimized

    std::shared_ptr<Surface> surface; // of top-level windows
    PixelRegion update;               // waits to be painted; in client coordinates
    bool erase = false;               // and erased before
    bool frameUpdate = false;         // the frame waits too
    bool redraws = true;              // WM_SETREDRAW
    bool paintIsUnanswered = false;   // WM_PAINT was dispatched, and nothing was painted or validated since

    MenuHandle menu = nullptr;       // the bar of a top-level window
    MenuHandle systemMenu = nullptr; // null until it is asked for
    FontHandle font = nullptr;

    std::map<int32_t, intptr_t> extra; // by offset
    std::map<std::string, void*> properties;
    std::unique_ptr<WindowState> state;

    bool isMain = false;      // takes the native window's place
    bool neverActive = false; // open menus and lists: a press leaves the activation where it is
    bool looksActive = false; // the caption
    bool isBeingDestroyed = false;

    bool Has(uint32_t styleBits) const { return (style & styleBits) == styleBits; }
};

// Null for null and for windows that are gone; the desktop has one too.
WindowRecord* RecordOf(WindowHandle window);

// The state that the window's own class made; null when there is none.
template<class State>
State* StateOf(WindowHandle window)
{
    WindowRecord* record = RecordOf(window);
    return record ? static_cast<State*>(record->state.get()) : nullptr;
}
