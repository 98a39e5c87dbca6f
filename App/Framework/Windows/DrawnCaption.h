#pragma once

#include "Platform/User/Windows/Windows.h"

// The small caption that palettes draw themselves where the system has none: a close box at the left, which opens the
// caption menu, and the title.

LRESULT DrawnCaptionProc(WindowProcedure defaultProc, WindowHandle window, uint32_t message, WPARAM wParam,
                         LPARAM lParam);
void DrawPaletteCaption(WindowHandle window, bool active);
int32_t DrawnCaptionHeight();

// What the caption menus of all palettes end with: Close, Close All, and whatever the palette adds.
void AppendCloseItems(WindowHandle palette, MenuHandle menu);
