#pragma once

#include "App/Framework/Windows/Window.h"

#include <memory>
#include <vector>

class DrawingPort;

// A floating grid of tools. Each cell shows one of its tools; the others are its variants. Choosing a cell makes what
// it shows the program's current tool.
class PaletteWindow : public Window {
public:
    PaletteWindow(Application* owner, int layoutId);
    ~PaletteWindow() override;

    // The cell that has the tool shows it, and with `select` becomes the current one. False when none has it.
    bool SelectTool(int32_t tool, bool select);
    void ResetToolVariants(); // every cell shows its first tool

    uint16_t GetResourceId() const override;
    int PaletteIndex() const override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    void OnRectChanged(const IntRect& rect) override;
    bool Close() override; // hides it
    bool CanTakeFocus() override { return false; }
    bool TakeFocus() override { return false; }
    void EnableMenuCommands(Menu& /*menu*/) override {}

protected:
    struct Cell {
        int32_t ShownTool() const { return tools[shown]; }

        std::vector<int32_t> tools; // the last cells of a grid may have none
        size_t shown = 0;
    };

    IntPoint CellOrigin(size_t cell) const;
    size_t CellAt(IntPoint point) const; // the nearest one
    void MakeCurrent(size_t cell);
    void Redraw();
    void ItemHit(int32_t tool, uint16_t modifiers, bool isDoubleClick);

    int layoutId;
    int32_t columns = 0;
    int32_t rows = 0;
    PixelSize cellSize;      // a line of one pixel lies between cells
    std::vector<Cell> cells; // row by row
    size_t currentCell = 0;
    std::unique_ptr<DrawingPort> port;

private:
    void DrawCell(size_t cell);
    void DrawVariantMark(size_t cell);
    void DrawGridLines();
    void OpenOptions(int32_t tool);
};

int ToolBitmapId(int32_t tool, bool selected);
