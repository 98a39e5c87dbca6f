#pragma once

#include "App/Shell/Palettes/PaletteWindow.h"

struct DRAWITEMSTRUCT;
struct MeasureItemRecord;

// The tools of document windows or of object windows, laid out by data of the resources. Holding the button on a cell
// offers its variants.
class ToolPalette : public PaletteWindow {
public:
    ToolPalette(Application* owner, int layoutId, IntPoint savedPosition);

    bool OnCreate() override;
    void MouseDown(const EventRecord& event) override;
    void SetupWindowMenu(Menu& menu) override;
    bool DoWindowMenuCommand(int16_t id) override;
    LRESULT WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    bool ReadLayout();
    IntPoint FirstPosition() const;
    PixelSize WindowSize() const;

    bool CountClick(size_t cell); // true for the second of a series
    bool IsHeld(size_t cell) const;
    void OfferVariants(size_t cell);
    void MeasureVariant(MeasureItemRecord& item) const;
    void DrawVariant(const DRAWITEMSTRUCT& item) const;

    IntPoint savedPosition;
    int clickCount = 0;
    uint32_t lastClick = 0; // ticks
};

// The caller's, and visible; null after a failure. (0, 0) puts it at the left edge of the main window.
ToolPalette* CreateToolPalette(Application* owner, int layoutId, int32_t x, int32_t y);
