#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// The main window inside the native one: its place is the whole screen, its title and icon are the desktop's to show.

// For a main window that is being created: asks for its size and answers what it has.
PixelRect OpenNativeFrame(const WindowRecord& window, const CreationRecord& creation);
void UpdateNativeTitle(); // with the name of a maximized document

// What the desktop did with the native window.
void TakeDesktopEvent(const struct ScreenEvent& event);
