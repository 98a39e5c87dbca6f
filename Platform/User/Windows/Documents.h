#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Documents in a frame: where they lie when they are maximized, minimized or new.

WindowHandle MaximizedDocumentIn(const WindowRecord& frame); // null: none
PixelRect MaximizedFrame(const WindowRecord& window);        // its client area fills its parent's
PixelRect MinimizedFrame(const WindowRecord& window);        // the next free place along the bottom
PixelRect NextCascadeFrame(const WindowRecord& parent);      // of a new window that leaves it to the system
