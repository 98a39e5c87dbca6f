#pragma once

#include "App/Geometry/IntPoint.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/View/RgbaColor.h"
#include "App/System/Allocation.h"

#include <functional>

class OffscreenBitmap;
class PixelMap;
class Point2D;
struct DrawingPortState;
struct FontMetrics;

// How a blit combines the pixels. The third shows what is black as marks, which are gone when it is done again.
enum BlitMode { kBlitCopy = 0, kBlitOr = 1, kBlitXor = 2, kBlitInverted = 3 };

enum PenMode { kPenPaints = 0, kPenInverts = 1 }; // an inverting pen has the color of marks

// Of pen and brush. All but the first two pens are dotted.
enum PenPattern {
    kPenSolid = 0,
    kPenWhite = 1,
    kPenGray = 2,    // half way to white
    kPenHatched = 3, // the brush
    kPenLightGray = 4,
    kPenDarkGray = 5,
};

// The port through which the views draw their feedback, marks and texts, in pixels. What needs no
// device is done here: the bookkeeping of the areas waiting to be redrawn, and centred text.
//
// Everything drawn lies between a Begin and its End.
class DrawingPortBase : public Allocated {
public:
    DrawingPortBase(void* window, int32_t width, int32_t height);
    DrawingPortBase(const DrawingPortBase&) = delete;
    DrawingPortBase& operator=(const DrawingPortBase&) = delete;
    virtual ~DrawingPortBase() = default;

    virtual void Flush() = 0;
    virtual int SetVisibleRect(const IntRect& rect) = 0;
    virtual void SetContentRect(const IntRect& rect) = 0;
    virtual void SetClipRect(const IntRect& rect) = 0;

    // The invalid areas: what is waiting to be redrawn, gathered twice and taken separately.
    virtual void InvalidateContent(const IntRect& rect) = 0;
    virtual void InvalidateAll(); // the whole port, which also becomes the first area
    virtual void InvalidateWindowRect(const IntRect& rect) = 0;
    virtual void InvalidateWindow();
    virtual void UnionInvalidRect(const IntRect& rect);
    virtual bool TakeInvalidRect(IntRect& rect); // false when nothing was waiting
    virtual bool TakeInvalidRectB(IntRect& rect);

    virtual int Resize(const IntRect& rect) = 0;
    virtual void SetScrollOrigin(int32_t x, int32_t y) = 0;
    virtual void ScrollBuffers(int32_t dx, int32_t dy) = 0;

    virtual void BeginAlpha() = 0;
    virtual void EndAlpha() = 0;
    virtual void BeginBeta() = 0;
    virtual void EndBeta() = 0;
    virtual void BeginScreen() = 0;
    virtual void EndScreen() = 0;
    virtual void SetExternalDC(void* record) = 0;
    virtual void ClearExternalDC() = 0;
    virtual void BeginDrawing() = 0;
    virtual void EndDrawing() = 0;

    virtual void CopyAlphaToBeta(const IntRect& rect) = 0;
    virtual void BlitBeta(int mode, const RgbaColor& foreground, const RgbaColor& background, const IntRect& rect) = 0;
    virtual void CopyBetaToScreen(const IntRect& rect) = 0;
    virtual OffscreenBitmap* AlphaBuffer() = 0;
    virtual OffscreenBitmap* BetaBuffer() = 0;
    virtual PixelMap* CurrentPixelMap() { return nullptr; } // the buffer being drawn into, if any
    virtual void* GetDC() = 0;
    virtual void SetOrigin(int32_t x, int32_t y) = 0;

    virtual void SetLastMouse(int32_t x, int32_t y, uint32_t modifiers) = 0;
    virtual bool GetLastMouseAndModifiers(IntPoint& point, uint32_t& modifiers) = 0;
    virtual bool WaitMouseMoved(IntPoint& point) = 0; // false when the button went up
    virtual bool GetMouseStillDown(IntPoint& point) = 0;
    virtual bool StillDown() = 0;
    virtual void GetMouse(IntPoint& point) = 0;
    virtual void ViewToContent(IntPoint& point) = 0;
    virtual void ContentToView(IntPoint& point) = 0;

    virtual void SetColor(const RgbaColor& color) = 0;
    virtual void SetDrawMode(int mode) = 0; // 0 paints, 1 inverts
    virtual void SetPenPattern(int pattern) = 0;
    virtual void SetPenWidth(int width) = 0;

    // The marks of editing: an anchor, a small cross, a line that ends in a dot.
    virtual void DrawHandle(int32_t x, int32_t y, int selected, int locked, int corner) = 0;
    virtual void DrawCross(int32_t x, int32_t y) = 0;
    virtual void DrawLineWithDot(int32_t x1, int32_t y1, int32_t x2, int32_t y2) = 0;

    virtual void DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2) = 0;
    virtual void FrameRect(const IntRect& rect) = 0;
    virtual void PaintRect(const IntRect& rect) = 0;
    virtual void EraseRect(const IntRect& rect) = 0;
    virtual void FramePolygon(const IntPoint* points, int count) = 0;
    virtual void PaintPolygon(const IntPoint* points, int count) = 0;
    virtual void DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3) = 0;
    virtual void FrameOval(const IntRect& rect) = 0;
    virtual void PaintOval(const IntRect& rect) = 0;
    virtual void DrawBitmap(int id, int32_t x, int32_t y) = 0;
    virtual void DrawMaskedBitmap(int imageId, int maskId, int32_t x, int32_t y, int useMask) = 0;
    virtual void DrawMaskedBitmapCentred(int imageId, int maskId, const IntRect& rect, int useMask) = 0;
    virtual int DrawOffscreen(OffscreenBitmap& bitmap, int mode, const IntRect* source, const IntRect* destination) = 0;

    virtual void SetFontKind(int kind) = 0;
    virtual void SetFont(void* fontRecord) = 0;
    virtual void GetFontMetrics(FontMetrics& metrics) = 0;
    virtual void DrawText(int32_t x, int32_t y, const char* text) = 0; // y is the baseline
    virtual void DrawTextCentred(const IntRect& rect, const char* text);
    virtual void DrawTextWrapped(const IntRect& rect, const char* text, int alignment) = 0;
    virtual int TextWidth(const char* text) = 0;

    virtual void SaveState(DrawingPortState& state) = 0;
    virtual void RestoreState(const DrawingPortState& state) = 0;

    // Has the marks drawn over the picture as it was drawn last, and shows both. Null is the whole port. Without
    // buffers nothing happens.
    void ShowMarks(const IntRect* rect, const std::function<void()>& drawMarks);
    // Set while a view type keeps the picture in place of the buffers; ShowMarks leaves its work to this.
    std::function<void(const IntRect&)> showMarksInViewType;

    const IntRect& PortRect() const { return portRect; }
    void* GetWindow() const { return window; }

protected:
    void AddToInvalidA(const IntRect& rect);
    void AddToInvalidB(const IntRect& rect);

    IntRect clipRect;
    IntRect portRect;
    void* window;

private:
    IntRect invalidA; // each holds while its flag is set
    IntRect invalidB;
    bool invalidAValid = false;
    bool invalidBValid = false;
};

// Of the port's current font, in pixels.
struct FontMetrics {
    float height = 0;
    float ascent = 0;
    float descent = 0;
    float leading = 0;
    float maximumWidth = 0;
};
