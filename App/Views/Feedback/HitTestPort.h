#pragma once

#include "App/Art/Paths/HitPort.h"
#include "App/Art/SavedGState.h"
#include "App/PlugIn/Views/WorldDrawing.h"

class ViewWindow;

// Tests whether art covers a small square of a view. It works on the view's own port, with that one's matrix and clip,
// and so only while the view is open for drawing.
class HitTestPort : public HitPort {
public:
    HitTestPort(GfxPort& view, PaintAttributeTable& attributes);

    void SetTestRect(const IntPoint& point); // two pixels to each side of it

    int Fill() override { return FillPath(); }
    int FillPath() override;
    int StrokePath() override;
    int DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation) override; // as its outline
    int FillAndOutline(const IntRect&, const IntRect&) override { return 0; }
    int FillRect(const IntRect&) override { return 0; }
    int StrokeDiagonal(const IntRect&) override { return 0; }

    void SetMatrix(const Matrix4& matrix) override { view.SetMatrix(matrix); }
    void ClipRect(const IntRect& rect) override { view.ClipRect(rect); }
    void SetColor(const ColorValue&) override {}
    void SetPattern(const ColorValue&, PaintAttributeTable&) override {}
    void ClosePatternPort() override {}
    void ShowText(const TextFont&, float, float, const Matrix4&, int) override {}

private:
    GfxPort& view;
    IntRect testRect;
};

// A test at a point of the window's view, which is open for drawing as long as this exists.
class ViewHitTest {
public:
    ViewHitTest(ViewWindow& window, const IntPoint& point);

private:
    const OnScreen open;

public:
    HitTestPort port;

private:
    const SavedGState saved;
};
