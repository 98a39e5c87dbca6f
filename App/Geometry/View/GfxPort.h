#pragma once

#include "App/Geometry/IntRect.h"
#include "App/System/Allocation.h"

class ColorValue;
class Hasher;
class Matrix4;
class PaintAttributeTable;
class PixelMap;
class TextFont;
class PVXPort;
struct PVXFixedMatrix;
struct RasterData;

// The port on which 2D artwork paints itself: a port of the 2D graphics library with the few
// operations that windows use directly. Art puts paths, clips and line settings straight into `port`.
//
// The operations answer 0; only a port that tests for a hit answers anything else.
class GfxPort : public Allocated {
public:
    GfxPort() = default;
    GfxPort(const GfxPort&) = delete;
    GfxPort& operator=(const GfxPort&) = delete;
    virtual ~GfxPort() = default;

    virtual int Fill() = 0;
    virtual int FillPath() = 0;
    virtual int StrokePath() = 0;
    virtual int DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation) = 0;
    virtual int FillAndOutline(const IntRect& path, const IntRect& outline) = 0;
    virtual int FillRect(const IntRect& rect) = 0;
    virtual int StrokeDiagonal(const IntRect& rect) = 0;

    virtual void SetMatrix(const Matrix4& matrix) = 0; // its 2D part
    virtual void ClipRect(const IntRect& rect) = 0;
    virtual void SetColor(const ColorValue& color) = 0;
    // Paints with the colour's pattern, whose art takes its paint from the table, until ClosePatternPort.
    virtual void SetPattern(const ColorValue& color, PaintAttributeTable& table) = 0;
    virtual void ClosePatternPort() = 0;
    virtual void ShowText(const TextFont& font, float x, float y, const Matrix4& matrix, int character) = 0;

    // Whether memory has been lacking since the port was made, so that something may not have been painted.
    virtual bool HasLackedMemory() const { return false; }

    PVXPort* port = nullptr;   // null when closed
    bool selectedOnly = false; // art draws only what is selected

    // The size of a pixel in units of the art, in pictures to be looked at: what was drawn shows there however thin it
    // is. 0 where art is painted exactly.
    float pixelSize = 0;
};

// Open a port on a window, a bitmap or plain pixels; null on failure. The program sets them at its start.
inline GfxPort* (*NewGfxPort)(void* window) = nullptr;
inline GfxPort* (*NewGfxPortForBitmap)(PixelMap& bitmap) = nullptr;
inline GfxPort* (*NewGfxPortForRaster)(RasterData& raster) = nullptr;
// A port that paints nothing: what is drawn on it is added to the hash.
inline GfxPort* (*NewGfxPortForHash)(Hasher& hasher) = nullptr;
