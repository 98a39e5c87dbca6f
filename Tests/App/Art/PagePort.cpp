/*
 * Paints paths on a page through the graphics library or, once Test has chosen a pixel, answers
 * whether painting would cover it, while the counters go on in both cases.
 */
#include "Tests/App/Art/PagePort.h"

PagePort::PagePort(int16_t width, int16_t height) : HitPort(table), page(width, height)
{
    port = page;
    // Turns the page upside down, so that y grows upwards from the lower edge.
    page.Matrix(MatrixOf(1, 0, 0, -1, 0, height));
}

void PagePort::Test(int x, int y)
{
    // Rows are counted from the top, y from the bottom: with a height of 40, y = 0 is row 39.
    const int row = page.pixels.record.bounds.y1 - 1 - y;
    tested = {int16_t(x), int16_t(row), int16_t(x + 1), int16_t(row + 1)};
    isTesting = true;
}

std::string PagePort::Painted() const
{
    return page.Painted(page.pixels.record.bounds);
}

uint32_t PagePort::At(int x, int y) const
{
    return page.At(x, page.pixels.record.bounds.y1 - 1 - y);
}

int PagePort::FillPath()
{
    fills++;
    if (isTesting)
        return PVXInFill(port, &tested);
    PVXFill(port);
    return 0;
}

int PagePort::StrokePath()
{
    strokes++;
    if (isTesting)
        return PVXInStroke(port, &tested);
    PVXStroke(port);
    return 0;
}

void PagePort::SetColor(const ColorValue& color)
{
    const RgbaColor rgb = color.ToRGB8();
    page.Color(uint32_t(rgb.r) << 16 | uint32_t(rgb.g) << 8 | rgb.b);
}

void PagePort::SetPattern(const ColorValue&, PaintAttributeTable&)
{
    openPatterns++;
    page.Color(0x808080);
}
