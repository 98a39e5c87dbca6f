/*
 * Draws a grid of tool cells, remembers which cell is current, and turns a choice into the
 * program's current tool. A derived class fills in the columns, rows, cell size, cells and port;
 * until there is a port, painting does nothing. A choice ends in ItemHit, which writes the shared
 * CurrentTool, SavedTool and LastSelectionTool, tells the application, and may open the palette or
 * run the command that goes with the tool. ItemHit doesn't move the current cell, so a caller that
 * changes cells calls MakeCurrent first.
 */
#include "App/Shell/Palettes/PaletteWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>

constexpr RgbaColor kGridColor = {208, 211, 216, 0}, kMarkColor = {90, 98, 110, 0};

int ToolBitmapId(int32_t tool, bool selected)
{
    // The plain and the selected bitmaps form two runs, each numbered by tool from its own base.
    return (selected ? kSelectedToolBitmapBase : kToolBitmapBase) + tool;
}

PaletteWindow::PaletteWindow(Application* owner, int layoutId) : Window(owner, kPlainWindowKind), layoutId(layoutId)
{
}

PaletteWindow::~PaletteWindow() = default;

uint16_t PaletteWindow::GetResourceId() const
{
    return kDataDocumentTools;
}

int PaletteWindow::PaletteIndex() const
{
    // Any layout other than that of the documents counts as the object palette.
    return layoutId == kDataDocumentTools ? kDocumentToolPalette : kObjectToolPalette;
}

void PaletteWindow::OnRectChanged(const IntRect& rect)
{
    // Stored under the palette's index, so the two tool palettes keep separate places.
    preferences.SetPalettePosition(PaletteIndex(), rect.left, rect.top);
}

bool PaletteWindow::Close()
{
    // The window is only hidden, so its cells keep their variants and the current cell stays as it
    // was.
    Hide();
    return true;
}

// --- The grid

IntPoint PaletteWindow::CellOrigin(size_t cell) const
{
    const auto index = static_cast<int32_t>(cell);
    // The added pixel is the grid line. With 2 columns and cells of 24 by 22, cell 5 lies in
    // column 1 of row 2, and its origin is (25, 46).
    return {(cellSize.width + 1) * (index % columns), (cellSize.height + 1) * (index / columns)};
}

size_t PaletteWindow::CellAt(IntPoint point) const
{
    // Clamping gives an existing cell even for a point on the border or outside the grid. With 2
    // columns of cells 24 wide, x = 60 gives 60 / 25 = 2, which is held to 1. Columns and rows
    // must be at least 1 for the limits to be valid.
    const int32_t column = std::clamp(point.x / (cellSize.width + 1), 0, columns - 1);
    const int32_t row = std::clamp(point.y / (cellSize.height + 1), 0, rows - 1);
    return row * columns + column;
}

void PaletteWindow::Redraw()
{
    // The background isn't erased, and UpdateWindow paints at once instead of waiting for the
    // message loop.
    InvalidateRect(handle, nullptr, false);
    UpdateWindow(handle);
}

void PaletteWindow::Paint(const IntRect&, PaintRecord& paint)
{
    if (!port)
        return;
    port->SetExternalDC(&paint);
    {
        // The inner block ends this drawing before the port gives up the borrowed device context.
        const ScreenDrawing drawing(*port);
        for (size_t cell = 0; cell < cells.size(); ++cell)
            DrawCell(cell);
        DrawGridLines();
    }
    port->ClearExternalDC();
}

void PaletteWindow::DrawCell(size_t cell)
{
    // ShownTool would index an empty vector in the cells that only fill up the grid.
    if (cells[cell].tools.empty())
        return;
    const IntPoint origin = CellOrigin(cell);
    port->DrawBitmap(ToolBitmapId(cells[cell].ShownTool(), cell == currentCell), origin.x, origin.y);
    if (cells[cell].tools.size() > 1)
        DrawVariantMark(cell);
}

// A small triangle in the upper right corner.
void PaletteWindow::DrawVariantMark(size_t cell)
{
    constexpr int32_t kFromRight = 5, kFromTop = 2;
    const IntPoint origin = CellOrigin(cell);
    const int32_t left = origin.x + cellSize.width - kFromRight;
    int32_t y = origin.y + kFromTop;
    port->SetColor(kMarkColor);
    port->SetPenPattern(cell == currentCell ? kPenWhite : kPenSolid);
    // Five lines from a common left edge, growing to 3 and shrinking again, make a triangle that
    // points right.
    for (const int32_t length : {1, 2, 3, 2, 1}) {
        port->DrawLine(left, y, left + length, y);
        ++y;
    }
    // The port is shared by all cells, so the white pen of the current one must not reach what is
    // drawn next.
    port->SetPenPattern(kPenSolid);
}

void PaletteWindow::DrawGridLines()
{
    const int32_t across = cellSize.width + 1, down = cellSize.height + 1;
    port->SetColor(kGridColor);
    // Each line takes the last pixel of its row's pitch: with cells 22 high, row 1 covers y = 0 to
    // 21 and its line lies at 22. Counting from 1 through the last row leaves the top edge bare
    // and closes the bottom one.
    for (int32_t row = 1; row <= rows; ++row)
        port->DrawLine(0, row * down - 1, columns * across, row * down - 1);
    for (int32_t column = 1; column <= columns; ++column)
        port->DrawLine(column * across - 1, 0, column * across - 1, rows * down);
}

// --- Choosing

void PaletteWindow::MakeCurrent(size_t cell)
{
    currentCell = cell;
    Redraw();
}

bool PaletteWindow::SelectTool(int32_t tool, bool select)
{
    for (size_t cell = 0; cell < cells.size(); ++cell) {
        const std::vector<int32_t>& tools = cells[cell].tools;
        const auto found = std::ranges::find(tools, tool);
        if (found == tools.end())
            continue;
        // The cell keeps this variant even without `select`; MakeCurrent then gets the cell that
        // is current already, and only the repainting matters.
        cells[cell].shown = found - tools.begin();
        MakeCurrent(select ? cell : currentCell);
        if (select)
            ItemHit(tool, 0, false);
        return true;
    }
    return false;
}

void PaletteWindow::ResetToolVariants()
{
    for (Cell& cell : cells)
        cell.shown = 0;
    Redraw();
    // The current cell may now show a different tool, so that tool is chosen anew. Passing no
    // modifiers and no double click keeps ItemHit from coming back here.
    const int32_t tool = cells[currentCell].ShownTool();
    ItemHit(tool, 0, false);
    owner->ShowToolName(tool);
}

void PaletteWindow::ItemHit(int32_t tool, uint16_t modifiers, bool isDoubleClick)
{
    if (isDoubleClick && (modifiers & kShiftKey) && !owner->helpMode)
        return ResetToolVariants();

    CurrentTool = tool;
    SavedTool = kNoTool;
    if (IsSelectionTool(tool))
        LastSelectionTool = tool;
    owner->BroadcastPreferencesChanged(tool);
    // Help mode is asked first: when it has explained the tool, neither a double click nor Alt
    // opens the options.
    if (!owner->ExplainInHelpMode(kToolTopicBase + tool) && (isDoubleClick || (modifiers & kAltKey)))
        OpenOptions(tool);
    owner->ActivateWindow(nullptr);
}

void PaletteWindow::OpenOptions(int32_t tool)
{
    static constexpr std::pair<ToolNumber, PaletteNumber> kPalettes[] = {
        {kSelectionTool, kMovePalette},      {kDirectSelectionTool, kMovePalette},
        {kGroupSelectionTool, kMovePalette}, {kDepthMoveTool, kMovePalette},
        {kScaleTool, kScalePalette},         {kNumericScaleTool, kScalePalette},
        {kTrackballTool, kRotatePalette},    {kNumericRotateTool, kRotatePalette},
        {kRotate2DTool, kRotatePalette},     {kNumericRotate2DTool, kRotatePalette},
        {kTextTool, kTextPalette},
    };
    static constexpr std::pair<ToolNumber, MenuCommandId> kCommands[] = {
        {kHandTool, kMenuZoomToFit},      {kZoomInTool, kMenuZoomActual}, {kBoxTool, kMenuCreateBox},
        {kSphereTool, kMenuCreateSphere}, {kConeTool, kMenuCreateCone},   {kCylinderTool, kMenuCreateCylinder},
        {kArtworkTool, kMenuNewArtwork},
    };

    // No tool stands in both tables, so at most one palette opens or one command runs, and a tool
    // in neither does nothing. Only the commands need a current window.
    for (const auto& [itsTool, palette] : kPalettes) {
        if (itsTool == tool)
            owner->ShowPalette(palette);
    }
    for (const auto& [itsTool, command] : kCommands) {
        if (itsTool == tool && owner->currentWindow)
            owner->currentWindow->DoMenuCommand(command);
    }
}
