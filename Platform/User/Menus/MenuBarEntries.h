#pragma once

#include "Platform/User/Menus/Menus.h"

#include <vector>

// What lies in a window's menu bar: its items, and before them the icon of a maximized document, which opens the
// document's system menu.
struct BarEntry {
    int32_t position = 0; // in the bar's menu; kDocumentMenu for the icon
    PixelRect place;      // on the screen
};
constexpr int32_t kDocumentMenu = -1, kNoBarEntry = -2;

std::vector<BarEntry> BarEntriesOf(WindowHandle window);
// Shows the entry at that position as chosen; kNoBarEntry: none.
void MarkBarEntry(WindowHandle window, int32_t position);
