#pragma once

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/HitPort.h"
#include "Tests/Graphics/Ports/Page.h"

#include <string>

// A white page that art is painted on by the graphics library, or tested against it. The origin lies in the lower
// left corner. Patterns paint like gray.
class PagePort : public HitPort {
public:
    explicit PagePort(int16_t width = 40, int16_t height = 40);

    // From now on nothing is painted, and painting tells whether it covers the pixel.
    void Test(int x, int y);
    // A line for each row: '.' where the page is white, '#' where it is not.
    std::string Painted() const;
    uint32_t At(int x, int y) const; // 0xRRGGBB

    int Fill() override { return 0; }
    int FillPath() override;
    int StrokePath() override;
    int DrawImage(const RasterData&, const PVXFixedMatrix&, int) override { return 0; }
    int FillAndOutline(const IntRect&, const IntRect&) override { return 0; }
    int FillRect(const IntRect&) override { return 0; }
    int StrokeDiagonal(const IntRect&) override { return 0; }
    void SetMatrix(const Matrix4&) override {}
    void ClipRect(const IntRect&) override {}
    void SetColor(const ColorValue& color) override;
    void SetPattern(const ColorValue&, PaintAttributeTable&) override;
    void ClosePatternPort() override { openPatterns--; }
    void ShowText(const TextFont&, float, float, const Matrix4&, int) override {}

    PaintAttributeTable table;
    Page page;
    int fills = 0;
    int strokes = 0;
    int openPatterns = 0;

private:
    PVXRect16 tested = {};
    bool isTesting = false;
};
