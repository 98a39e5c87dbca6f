/*
 * Builds a tool grid from a data resource and turns presses of the mouse into choices of tools.
 * OnCreate reads the layout first, because the size of the window and its port follow from it. A
 * press passes through CountClick and MakeCurrent, then, when it is held on a cell with several
 * tools, through a popup menu of the variants, and ends in ItemHit of the base class. The menu is
 * owner drawn, so its measuring and drawing arrive through WindowProc.
 */
#include "App/Shell/Palettes/ToolPalette.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/DataResource.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "Platform/User/User.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

constexpr uint32_t kTicksUntilVariants = 20;

ToolPalette* CreateToolPalette(Application* owner, int layoutId, int32_t x, int32_t y)
{
    // Owned here until Create succeeds, so a failure deletes the palette.
    std::unique_ptr<ToolPalette> palette(new ToolPalette(owner, layoutId, {x, y}));
    return palette && palette->Create() ? palette.release() : nullptr;
}

ToolPalette::ToolPalette(Application* owner, int layoutId, IntPoint savedPosition)
    : PaletteWindow(owner, layoutId),
      savedPosition(savedPosition)
{
}

// --- The layout

bool ToolPalette::OnCreate()
{
    if (!ReadLayout())
        return false;
    // Only (0, 0) means that no place was saved; a single zero coordinate is kept as it is.
    const IntPoint place = savedPosition.x != 0 || savedPosition.y != 0 ? savedPosition : FirstPosition();
    const PixelSize size = WindowSize();
    // Shown without being activated, so the window the user works in stays active.
    SetWindowPos(handle, nullptr, place.x, place.y, size.width, size.height,
                 SWP_SHOWWINDOW | SWP_NOACTIVATE | SWP_NOZORDER);
    port.reset(NewDrawingPort(handle, size.width, size.height));
    return port != nullptr;
}

// Columns, rows and the size of a cell; then each tool with a word that says whether it shares the cell before it.
bool ToolPalette::ReadLayout()
{
    std::optional<RecordReader> layout = ReadDataResource(owner->resourceModule, layoutId);
    if (!layout)
        return false;
    columns = layout->Word();
    rows = layout->Word();
    // Braces evaluate from left to right, which fixes the order in which the two words are read.
    cellSize = {layout->Word(), layout->Word()};
    // A zero in the place of a tool ends the list, so no layout can hold tool 0. The words 5 0 6 1
    // 7 0 0 give one cell with 5 and its variant 6, and another with 7. A first tool marked as a
    // variant still opens a cell.
    while (const int32_t tool = layout->Word()) {
        if (const bool isVariant = layout->Word(); !isVariant || cells.empty())
            cells.emplace_back();
        cells.back().tools.push_back(tool);
    }
    if (cells.empty() || std::ssize(cells) > int64_t{columns} * rows)
        return false;
    // Filled up with empty cells, so that every index CellAt can return exists.
    cells.resize(size_t{1} * columns * rows);
    return true;
}

// Below the caption and the bar of a document that fills the frame.
IntPoint ToolPalette::FirstPosition() const
{
    constexpr int32_t kClearance = 8;
    PixelPoint corner;
    ClientToScreen(owner->frameWindow, &corner);
    return {corner.x - 1, corner.y + 2 * GetSystemMetrics(SM_CYCAPTION) + kClearance + GetSystemMetrics(SM_CYBORDER)};
}

// The old shell's thin border stands in for the last lines of the grid.
PixelSize ToolPalette::WindowSize() const
{
    // For 2 columns of cells 24 wide and a system border of 1, the width is 50 + 2 * 3 = 56 in the
    // new shell and 50 + 2 - 1 = 51 in the old.
    const int32_t edge = owner->newShell ? 2 : 0, overlap = owner->newShell ? 0 : 1;
    return {(cellSize.width + 1) * columns + 2 * (GetSystemMetrics(SM_CXBORDER) + edge) - overlap,
            (cellSize.height + 1) * rows + 2 * (GetSystemMetrics(SM_CYBORDER) + edge - overlap) +
                PaletteCaptionHeight()};
}

// --- Clicks

void ToolPalette::MouseDown(const EventRecord& event)
{
    const size_t cell = CellAt({event.x, event.y});
    if (cells[cell].tools.empty())
        return;
    // Must come before MakeCurrent, since it compares the cell with the one that was current until
    // now. It also sets the time from which IsHeld measures.
    const bool isDoubleClick = CountClick(cell);
    MakeCurrent(cell);
    owner->ShowToolName(cells[cell].ShownTool());
    if (cells[cell].tools.size() > 1 && IsHeld(cell))
        OfferVariants(cell);
    // OfferVariants may have changed what the cell shows, so the tool is read again here and for
    // its name.
    ItemHit(cells[cell].ShownTool(), event.modifiers, isDoubleClick);
    owner->ShowToolName(cells[cell].ShownTool());
}

bool ToolPalette::CountClick(size_t cell)
{
    const uint32_t now = TickCount();
    // A series needs the same cell and a short enough gap since the last press. A third quick
    // press counts 3 and is no second double click. The unsigned difference stays right when the
    // tick counter wraps around.
    clickCount = cell == currentCell && now - lastClick <= DoubleClickTicks() ? clickCount + 1 : 1;
    lastClick = now;
    return clickCount == 2;
}

bool ToolPalette::IsHeld(size_t cell) const
{
    // Polls until the button is released, the pointer reaches another cell, or the time is up. As
    // CellAt clamps, a pointer that slips off the outer edge of a border cell still counts as on
    // it.
    for (PixelPoint pointer; IsPrimaryButtonDown();) {
        GetCursorPos(&pointer);
        ScreenToClient(handle, &pointer);
        if (CellAt(ToIntPoint(pointer)) != cell)
            return false;
        if (TickCount() - lastClick >= kTicksUntilVariants)
            return true;
    }
    return false;
}

// --- Variants: a menu of one row, whose items carry their tools

void ToolPalette::OfferVariants(size_t cell)
{
    std::vector<int32_t> offered = cells[cell].tools;
    std::erase(offered, cells[cell].ShownTool());
    const MenuHandle menu = CreatePopupMenu();
    // Identifiers start at 1, and each item after the first opens a new column, which puts them
    // all in one row.
    for (size_t i = 0; i < offered.size(); ++i)
        AppendMenuA(menu, MF_OWNERDRAW | (i > 0 ? MF_MENUBREAK : 0), i + 1, FromParam<const void*>(offered[i]));

    PixelPoint corner = ToPixelPoint(CellOrigin(cell)) + PixelPoint{cellSize.width, 0};
    ClientToScreen(handle, &corner);
    TrackPopupMenu(menu, corner.x, corner.y, handle, nullptr);
    DestroyMenu(menu);

    WindowMessage choice;
    // The menu posts its choice to this window. Taking it from the queue here applies it before
    // MouseDown goes on to ItemHit; no message means that the menu was dismissed.
    if (!PeekMessageA(&choice, handle, WM_COMMAND, WM_COMMAND, PM_REMOVE))
        return;
    // Changes only what the cell shows and leaves the choosing to MouseDown. With tools 4, 5 and 6
    // and 5 shown, the menu offers 4 and 6, and identifier 2 gives 6.
    if (const size_t number = LowWord(choice.wParam); number >= 1 && number <= offered.size())
        SelectTool(offered[number - 1], false);
}

// What the menu adds to the width of each item.
static int32_t ToolMenuCheckWidth()
{
    return application->newShell ? GetSystemMetrics(SM_CXMENUCHECK) : LowWord(GetMenuCheckMarkDimensions());
}

void ToolPalette::MeasureVariant(MeasureItemRecord& item) const
{
    // Takes off what the menu will add, so an item ends up as wide as a cell.
    item.width = cellSize.width - ToolMenuCheckWidth();
    item.height = cellSize.height;
}

void ToolPalette::DrawVariant(const DRAWITEMSTRUCT& item) const
{
    const int bitmap = ToolBitmapId(static_cast<int32_t>(item.data), item.state & (ODS_SELECTED | ODS_FOCUS));
    DrawBitmapResource(item.dc, bitmap, item.rect.left, item.rect.top);
}

LRESULT ToolPalette::WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_MEASUREITEM)
        MeasureVariant(*FromParam<MeasureItemRecord*>(lParam));
    else if (message == WM_DRAWITEM)
        DrawVariant(*FromParam<DRAWITEMSTRUCT*>(lParam));
    else
        return PaletteWindow::WindowProc(window, message, wParam, lParam);
    return true;
}

// --- The caption menu

void ToolPalette::SetupWindowMenu(Menu& menu)
{
    constexpr int kUsualItems = 3;
    menu.InsertSeparator(kSubmenuCaption, kUsualItems);
    menu.InsertItemFromString(kSubmenuCaption, kUsualItems + 1, kMenuResetVariants, kItemResetTools);
}

bool ToolPalette::DoWindowMenuCommand(int16_t)
{
    // The identifier isn't looked at, because the reset is the only command SetupWindowMenu adds.
    ResetToolVariants();
    return true;
}
