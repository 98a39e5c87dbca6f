#pragma once

#include "App/Art/Paint/CCDict.h"

#include <vector>

class OwnerDrawList;

// Has a list box show custom colours, each as a swatch and its name.
class ColorList {
public:
    ColorList(OwnerDrawList& list, const CCDict& colors); // both outlive it
    ColorList(const ColorList&) = delete;
    ColorList& operator=(const ColorList&) = delete;

    void Refill(); // after colours have come or gone; nothing is selected then
    void Redraw();

    int32_t SelectedIndex() const; // negative unless exactly one row is selected
    const std::vector<bool>& SelectedRows() const { return selected; }
    void Select(int32_t index); // only that row, which comes into view; none below 0
    void SelectRows(std::vector<bool> rows);

    // One of them follows each hit. The second lets Ctrl add and remove a row, and Shift select a run of rows.
    void TakeSingleChoice();
    void TakeMultipleChoice();
    bool TakeDoubleClick();

private:
    int32_t ChosenRow() const;
    void DrawRow() const;

    OwnerDrawList& list;
    const CCDict& colors;
    std::vector<bool> selected;
    int32_t anchor = -1; // where a run begins
};
