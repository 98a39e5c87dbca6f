#pragma once

#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "Platform/User/Windows/Windows.h"

enum TextAlignment { kAlignRight = -1, kAlignLeft = 0, kAlignCentre = 1 };

// Where a port draws. SaveState takes it away for a while, so that others can paint in the middle of a phase.
struct DrawingPortState {
    struct Phase {
        int depth = 0; // more than 1 only by mistake
        DeviceContext dcBefore = nullptr;
        OffscreenBitmap* bufferBefore = nullptr;
    };

    DeviceContext currentDC = nullptr;
    OffscreenBitmap* currentBuffer = nullptr;
    DeviceContext screenDC = nullptr;
    bool ownsScreenDC = false;
    const PaintRecord* externalDC = nullptr;
    Phase alpha, beta, screen, drawing;
};

// The drawing port on a window. It draws into the window itself or into one of two buffers that cover the visible
// part of a view: alpha keeps the picture, beta the picture with what moves on top of it.
//
// Each phase begins with the context's own black pen and white brush.
class DrawingPort : public DrawingPortBase {
public:
    DrawingPort(WindowHandle window, int32_t width, int32_t height); // 0 by 0: the window's client area
    ~DrawingPort() override;

    WindowHandle Handle() const { return static_cast<WindowHandle>(window); }

    // --- Geometry. Both that answer do so with 1 for success.

    int SetVisibleRect(const IntRect& rect) override;
    int Resize(const IntRect& rect) override; // which also makes the buffers
    void SetContentRect(const IntRect& rect) override;
    void SetClipRect(const IntRect& rect) override;
    void SetOrigin(int32_t x, int32_t y) override;
    void SetScrollOrigin(int32_t, int32_t) override {}
    void ViewToContent(IntPoint& point) override;
    void ContentToView(IntPoint& point) override;
    void InvalidateContent(const IntRect& rect) override;
    void InvalidateWindowRect(const IntRect& rect) override;

    // --- Phases and buffers (DrawingPortPhases.cpp)

    void BeginAlpha() override;
    void EndAlpha() override;
    void BeginBeta() override;
    void EndBeta() override;
    void BeginScreen() override;
    void EndScreen() override;
    void BeginDrawing() override; // into the current buffer, or without one into the window
    void EndDrawing() override;
    void SetExternalDC(void* paintRecord) override; // whose context serves in place of the window's
    void ClearExternalDC() override { state.externalDC = nullptr; }
    void* GetDC() override { return state.currentDC; }
    DeviceContext Context() const { return state.currentDC; }
    void SaveState(DrawingPortState& saved) override;
    void RestoreState(const DrawingPortState& saved) override;

    OffscreenBitmap* AlphaBuffer() override { return &alpha; }
    OffscreenBitmap* BetaBuffer() override { return &beta; }
    PixelMap* CurrentPixelMap() override { return state.currentBuffer; }
    OffscreenBitmap* GetDrawTarget() const { return state.currentBuffer; } // of BeginDrawing; null is the window
    void SetDrawTarget(OffscreenBitmap* buffer) { state.currentBuffer = buffer; }
    bool IsInScreenPhase() const { return state.screen.depth > 0; }
    const IntRect& GetClipRect() const { return clipRect; }
    void ScrollBuffers(int32_t dx, int32_t dy) override;
    void CopyAlphaToBeta(const IntRect& rect) override;
    void BlitBeta(int mode, const RgbaColor& foreground, const RgbaColor& background, const IntRect& rect) override;
    void CopyBetaToScreen(const IntRect& rect) override;
    int DrawOffscreen(OffscreenBitmap& bitmap, int mode, const IntRect* source, const IntRect* destination) override;

    // --- The mouse (DrawingPortMouse.cpp)

    void SetLastMouse(int32_t x, int32_t y, uint32_t modifiers) override;
    bool GetLastMouseAndModifiers(IntPoint& point, uint32_t& modifiers) override;
    bool WaitMouseMoved(IntPoint& point) override;
    bool GetMouseStillDown(IntPoint& point) override;
    bool StillDown() override;
    void GetMouse(IntPoint& point) override;

    // --- Shapes (DrawingPortShapes.cpp)

    void SetColor(const RgbaColor& color) override;
    void SetDrawMode(int mode) override; // a PenMode
    void SetPenPattern(int pattern) override;
    void SetPenWidth(int width) override;

    void Flush() override; // erases all of it
    void DrawHandle(int32_t x, int32_t y, int selected, int locked, int corner) override;
    void DrawCross(int32_t x, int32_t y) override;
    void DrawLineWithDot(int32_t x1, int32_t y1, int32_t x2, int32_t y2) override;
    void DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2) override;
    void FrameRect(const IntRect& rect) override;
    void InvertFrame(const IntRect& rect); // dotted, in the window; the same again takes it away
    void PaintRect(const IntRect& rect) override;
    void EraseRect(const IntRect& rect) override;
    void FramePolygon(const IntPoint* points, int count) override;
    void PaintPolygon(const IntPoint* points, int count) override;
    void DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3) override;
    void FrameOval(const IntRect& rect) override;
    void PaintOval(const IntRect& rect) override;
    void DrawBitmap(int id, int32_t x, int32_t y) override;
    void DrawMaskedBitmap(int imageId, int maskId, int32_t x, int32_t y, int useMask) override;
    void DrawMaskedBitmapCentred(int imageId, int maskId, const IntRect& rect, int useMask) override;

    // --- Text (DrawingPortText.cpp)

    void SetFontKind(int kind) override;
    void SetFont(void* font) override; // a FontHandle, or null
    void GetFontMetrics(FontMetrics& metrics) override;
    void DrawText(int32_t x, int32_t y, const char* text) override;
    void DrawTextWrapped(const IntRect& rect, const char* text, int alignment) override;
    int TextWidth(const char* text) override;

private:
    using Phase = DrawingPortState::Phase;

    bool Begin(Phase& phase, const char* complaint); // false when it is open already
    bool End(Phase& phase, const char* complaint);   // true when that has closed it
    void DrawInto(OffscreenBitmap& buffer);
    DeviceContext Canvas() const; // the current context; complains when there is none
    void ApplyOriginAndClip();
    void MakePenAndBrush();
    bool IsPenDotted() const { return penPattern != kPenSolid && penPattern != kPenWhite; }

    DrawingPortState state;
    OffscreenBitmap alpha, beta;

    RgbaColor color;
    int penMode = kPenPaints;
    int penPattern = kPenSolid;
    int penWidth = 1;
    PenHandle pen = nullptr;
    BrushHandle brush = nullptr;
};

DrawingPort* NewDrawingPort(WindowHandle window, int32_t width, int32_t height); // the caller's; null on failure

// While it exists, the port draws into its window.
class ScreenDrawing {
public:
    explicit ScreenDrawing(DrawingPortBase& port) : port(port) { port.BeginScreen(); }
    ~ScreenDrawing() { port.EndScreen(); }
    ScreenDrawing(const ScreenDrawing&) = delete;
    ScreenDrawing& operator=(const ScreenDrawing&) = delete;

private:
    DrawingPortBase& port;
};
