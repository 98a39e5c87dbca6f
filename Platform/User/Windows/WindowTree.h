#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// The records of all windows and where they lie. For the files of the window core only.

WindowRecord& DesktopRecord(); // the parent of all top-level windows; covers the screen
WindowRecord* MainWindow();    // takes the native window's place; null before there is one
bool IsTopLevel(const WindowRecord& window);
WindowRecord& TopLevelOf(WindowRecord& window);
const WindowRecord& TopLevelOf(const WindowRecord& window);

// Windows come into the tree as the lowest of their parent's children, or as the topmost.
WindowRecord& AddWindowRecord(WindowRecord* parent, bool onTop);
// Its handle fails from now on. The record itself stays in memory until no message is under way, so that a procedure
// whose window went away while it told others something still finds its state.
void RemoveWindowRecord(WindowRecord& window);
void FreeRemovedRecords();

bool IsShown(const WindowRecord& window);            // with all its parents
bool IsUsable(const WindowRecord& window);           // neither it nor any of its parents is disabled
PixelPoint ClientOrigin(const WindowRecord& window); // on the screen
PixelRect FrameOnScreen(const WindowRecord& window);

// The handles of the children as they are now; messages sent on the way may change the tree.
std::vector<WindowHandle> HandlesOf(const std::vector<WindowRecord*>& windows);
std::vector<WindowHandle> WindowsOwnedBy(const WindowRecord& owner); // the topmost first
