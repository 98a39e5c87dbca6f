/*
 * Draws three rows of one pixel: for a bar from 0 to 30, the highlight at 0, the shadow at 28 and
 * the dark shadow at 29.
 */
#include "App/Dialog/BarEdges.h"

#include "App/Framework/Application/Application.h"
#include "Platform/Gdi/Drawing.h"

void PaintBarEdges(DeviceContext dc, const IntRect& bar)
{
    const auto paintRow = [&](int32_t y, BrushHandle brush) {
        const PixelRect row = {bar.left, y, bar.right, y + 1};
        FillRect(dc, &row, brush);
    };
    const BrushSet& brushes = *application->brushSet;
    paintRow(bar.top, brushes.highlight);
    paintRow(bar.bottom - 2, brushes.shadow);
    paintRow(bar.bottom - 1, brushes.darkShadow);
}
