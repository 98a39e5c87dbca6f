/*
 * Draws light and dark lines along a bar's upper and lower borders, each one pixel high and as
 * wide as the bar, with the application's brushes. Right and bottom are exclusive, so the lowest
 * row of a bar starts at bottom - 1.
 */
#include "App/Dialog/Items/BarEdges.h"

#include "App/Framework/Application/Application.h"
#include "Platform/Gdi/Drawing.h"

static void PaintRow(DeviceContext dc, const IntRect& bar, int32_t y, BrushHandle brush)
{
    const PixelRect row = {bar.left, y, bar.right, y + 1};
    FillRect(dc, &row, brush);
}

void PaintBarEdges(DeviceContext dc, const IntRect& bar)
{
    const BrushSet& brushes = *application->brushSet;
    PaintRow(dc, bar, bar.top, brushes.highlight);
    PaintRow(dc, bar, bar.bottom - 2, brushes.shadow);
    PaintRow(dc, bar, bar.bottom - 1, brushes.darkShadow);
}

void PaintBottomBarEdges(DeviceContext dc, const IntRect& bar)
{
    const BrushSet& brushes = *application->brushSet;
    PaintRow(dc, bar, bar.top, brushes.darkShadow);
    PaintRow(dc, bar, bar.top + 1, brushes.highlight);
    PaintRow(dc, bar, bar.bottom - 1, brushes.shadow);
}
