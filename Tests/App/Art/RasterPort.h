#pragma once

#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

// A port of the graphics library on the pixels of a picture: what is drawn can be looked at.
class RasterPort : public GfxPort {
public:
    explicit RasterPort(RasterData& pixels);
    ~RasterPort() override;

    int Fill() override { return FillPath(); }
    int FillPath() override;
    int StrokePath() override;
    int DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation) override;
    int FillAndOutline(const IntRect&, const IntRect&) override { return 0; }
    int FillRect(const IntRect& rect) override;
    int StrokeDiagonal(const IntRect&) override { return 0; }
    void SetMatrix(const Matrix4& matrix) override;
    void ClipRect(const IntRect&) override {}
    void SetColor(const ColorValue& color) override;
    void SetPattern(const ColorValue&, PaintAttributeTable&) override {}
    void ClosePatternPort() override {}
    void ShowText(const TextFont&, float, float, const Matrix4&, int) override {}

private:
    PVXImageRecord record;
    PVXRasterDevice* device;
};

// While it exists, art opens such ports.
class RasterPorts {
public:
    RasterPorts();
    ~RasterPorts();
};
