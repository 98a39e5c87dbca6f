/*
 * Shows named colours in an owner-drawn list box and keeps its own record of which rows are
 * selected. The list box reports a single current row; the Take methods combine it with the Ctrl
 * and Shift keys and the anchor row, then write the result both to the record and to the control.
 * Drawing reads the row that the list is about to paint. After the dictionary has gained or lost
 * entries, Refill must run so that the record has one flag for each.
 */
#include "App/Dialog/Items/ColorList.h"

#include "App/Dialog/Items/DialogFont.h"
#include "App/Dialog/Items/Swatches.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

#include <algorithm>
#include <utility>

constexpr int32_t kSwatchLeft = 3, kSwatchRight = 20, kNameLeft = 24; // pixels from the row's left

ColorList::ColorList(OwnerDrawList& list, const CCDict& colors) : list(list), colors(colors)
{
    list.callback = [this](DialogItem&) { DrawRow(); };
    list.SetSource(colors.entries);
    selected.resize(colors.entries.Count());
}

void ColorList::Refill()
{
    list.Refill();
    // This resizes the record as well as clearing it. The anchor goes too, since its index may now
    // mean another colour.
    selected.assign(colors.entries.Count(), false);
    anchor = -1;
    Redraw();
}

void ColorList::Redraw()
{
    list.Invalidate();
}

int32_t ColorList::SelectedIndex() const
{
    return list.GetSelectedIndex();
}

void ColorList::Select(int32_t index)
{
    // An index past the end is treated like a negative one: the anchor becomes -1, which clears
    // the list box's current row.
    anchor = index >= 0 && index < std::ssize(selected) ? index : -1;
    selected.assign(selected.size(), false);
    if (anchor >= 0)
        selected[anchor] = true;
    SendMessageA(list.window, LB_SETCURSEL, anchor, 0);
}

void ColorList::SelectRows(std::vector<bool> rows)
{
    selected = std::move(rows);
    for (int32_t row = 0; row < std::ssize(selected); ++row)
        SendMessageA(list.window, LB_SETSEL, selected[row], row);
}

// By itself the list box selects one row at a time.
int32_t ColorList::ChosenRow() const
{
    return static_cast<int32_t>(SendMessageA(list.window, LB_GETCURSEL, 0, 0));
}

void ColorList::TakeSingleChoice()
{
    Select(ChosenRow());
}

void ColorList::TakeMultipleChoice()
{
    const int32_t chosen = ChosenRow();
    std::vector<bool> rows = selected;
    // Ctrl makes the row the anchor even when it was just deselected. Shift leaves the anchor
    // alone: with anchor 5, a hit on 2 selects 2 to 5, and a further hit on 7 selects 5 to 7.
    if (chosen >= 0 && WasKeyDown(VK_CONTROL)) {
        rows[chosen].flip();
        anchor = chosen;
    } else if (chosen >= 0 && anchor >= 0 && WasKeyDown(VK_SHIFT)) {
        for (int32_t row = 0; row < std::ssize(rows); ++row)
            rows[row] = row >= std::min(anchor, chosen) && row <= std::max(anchor, chosen);
    } else {
        return Select(chosen);
    }
    SelectRows(std::move(rows));
}

bool ColorList::TakeDoubleClick()
{
    return std::exchange(list.doubleClicked, false);
}

void ColorList::DrawRow() const
{
    const auto& [dc, rect, index, isSelected] = list.row;
    if (index < 0 || index >= colors.entries.Count() || !colors.entries[index]->GetName())
        return;
    const ColorValue& color = *colors.entries[index];

    PixelRect text = ToPixelRect(rect);
    FillRect(dc, &text, GetSysColorBrush(isSelected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    FillWith(dc, {rect.left + kSwatchLeft, rect.top + 2, rect.left + kSwatchRight, rect.bottom - 1},
             ScreenColorOf(color));

    UseDialogFont(dc);
    SetTextColor(dc, GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    // Moved only after the fill, so that the background covers the row's full width.
    text.left += kNameLeft;
    DrawTextA(dc, color.GetName(), -1, &text, DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}
