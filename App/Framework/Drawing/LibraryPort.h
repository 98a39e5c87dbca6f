#pragma once

#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"
#include "Platform/User/Windows/Windows.h"

class Pattern;

// The GfxPort that paints, through the graphics library: on a window, a bitmap or plain pixels. It is opened once, and
// what it is opened on must outlive it.
class LibraryPort : public GfxPort {
public:
    ~LibraryPort() override;

    bool OpenBitmapPort(PixelMap& bitmap);    // which is open for drawing from then on
    bool OpenWindowPort(WindowHandle window); // a view is drawn on wherever its drawing port draws
    bool OpenHiResMemoryPort(RasterData& pixels);
    void Close();

    int Fill() override { return FillPath(); }
    int FillPath() override;
    int StrokePath() override;
    int DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation) override;
    int FillAndOutline(const IntRect& path, const IntRect& outline) override;
    int FillRect(const IntRect& rect) override;
    int StrokeDiagonal(const IntRect& rect) override;

    void SetMatrix(const Matrix4& matrix) override;
    void ClipRect(const IntRect& rect) override;
    void SetColor(const ColorValue& color) override;
    void SetPattern(const ColorValue& color, PaintAttributeTable& table) override;
    void ClosePatternPort() override {} // the library lets go of it with the next colour
    void ShowText(const TextFont& font, float x, float y, const Matrix4& matrix, int character) override;
    bool HasLackedMemory() const override { return GraphicsMemoryRefusals() != earlierRefusals; }

protected:
    void SetRectPath(const IntRect& rect);
    // False when the cell of the pattern, which this port is to paint with, can't be drawn.
    bool DrawCell(LibraryPort& cell, const Pattern& pattern, PaintAttributeTable& table) const;

private:
    bool IsWithinCellOf(const Pattern& pattern) const;

    const uint32_t earlierRefusals = GraphicsMemoryRefusals();
    PVXImageRecord rasterRecord{};
    PVXRasterDevice* rasterDevice = nullptr;
    PixelMap* bitmap = nullptr;
    const Pattern* cellOf = nullptr;    // when the port records the cell of a pattern,
    const LibraryPort* outer = nullptr; // for this port to paint with
};
