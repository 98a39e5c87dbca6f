/*
 * Gives the mapping tests a port without a window. Seven drawing calls are overridden to leave a
 * text each, which TakeDrawn returns and clears; the remaining overrides do nothing and answer
 * zero, false or null. A test therefore sees which shapes were drawn, where and in what order, but
 * not their colour, pen or clipping.
 */
#pragma once

#include "App/Geometry/View/DrawingPortBase.h"

#include <string>
#include <vector>

// A port that writes down what is drawn on it, one text for each call:
//     line 10,20 30,40
//     curve 0,0 1,2 3,4 5,6
//     anchor 10,20 selected locked corner
//     cross 10,20
//     handle 10,20 30,40              the line from an anchor to the dot at its handle's tip
//     polygon 0,0 1,0 1,1             painted; "frame polygon" when only framed
class RecordingPort : public DrawingPortBase {
public:
    // The size matters although nothing is painted: a mapping can take its extent from its port.
    explicit RecordingPort(int32_t width = 512, int32_t height = 512) : DrawingPortBase(nullptr, width, height) {}

    // What was drawn since the last call.
    std::vector<std::string> TakeDrawn();

    void DrawHandle(int32_t x, int32_t y, int selected, int locked, int corner) override;
    void DrawCross(int32_t x, int32_t y) override;
    void DrawLineWithDot(int32_t x1, int32_t y1, int32_t x2, int32_t y2) override;
    void DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2) override;
    // Takes unrounded points, unlike the other recorded calls, so fractions of a pixel show up in
    // the text.
    void DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3) override;
    void FramePolygon(const IntPoint* points, int count) override;
    // Painting and framing leave different words, so a test can tell them apart even when the
    // points are the same.
    void PaintPolygon(const IntPoint* points, int count) override;

    // The rest leaves no trace.
    void Flush() override {}
    int SetVisibleRect(const IntRect&) override { return 0; }
    void SetContentRect(const IntRect&) override {}
    void SetClipRect(const IntRect&) override {}
    void InvalidateContent(const IntRect&) override {}
    void InvalidateWindowRect(const IntRect&) override {}
    int Resize(const IntRect&) override { return 0; }
    void SetScrollOrigin(int32_t, int32_t) override {}
    void ScrollBuffers(int32_t, int32_t) override {}
    void BeginAlpha() override {}
    void EndAlpha() override {}
    void BeginBeta() override {}
    void EndBeta() override {}
    void BeginScreen() override {}
    void EndScreen() override {}
    void SetExternalDC(void*) override {}
    void ClearExternalDC() override {}
    void BeginDrawing() override {}
    void EndDrawing() override {}
    void CopyAlphaToBeta(const IntRect&) override {}
    void BlitBeta(int, const RgbaColor&, const RgbaColor&, const IntRect&) override {}
    void CopyBetaToScreen(const IntRect&) override {}
    // There are no buffers behind this port, so code that wants to draw into one gets null here.
    OffscreenBitmap* AlphaBuffer() override { return nullptr; }
    OffscreenBitmap* BetaBuffer() override { return nullptr; }
    void* GetDC() override { return nullptr; }
    void SetOrigin(int32_t, int32_t) override {}
    void SetLastMouse(int32_t, int32_t, uint32_t) override {}
    // False goes with a point and modifiers that are left as the caller had them.
    bool GetLastMouseAndModifiers(IntPoint&, uint32_t&) override { return false; }
    bool WaitMouseMoved(IntPoint&) override { return false; }
    bool GetMouseStillDown(IntPoint&) override { return false; }
    // The button is never down, so a loop that tracks the mouse while it is held ends at its first
    // question.
    bool StillDown() override { return false; }
    void GetMouse(IntPoint&) override {}
    // The point stays as it is: view and content share their coordinates here, whatever scroll
    // origin was set.
    void ViewToContent(IntPoint&) override {}
    void ContentToView(IntPoint&) override {}
    void SetColor(const RgbaColor&) override {}
    void SetDrawMode(int) override {}
    void SetPenPattern(int) override {}
    void SetPenWidth(int) override {}
    // Rectangles, ovals, bitmaps and text aren't recorded. An empty result of TakeDrawn doesn't
    // show that none of them were drawn.
    void FrameRect(const IntRect&) override {}
    void PaintRect(const IntRect&) override {}
    void EraseRect(const IntRect&) override {}
    void FrameOval(const IntRect&) override {}
    void PaintOval(const IntRect&) override {}
    void DrawBitmap(int, int32_t, int32_t) override {}
    void DrawMaskedBitmap(int, int, int32_t, int32_t, int) override {}
    void DrawMaskedBitmapCentred(int, int, const IntRect&, int) override {}
    int DrawOffscreen(OffscreenBitmap&, int, const IntRect*, const IntRect*) override { return 0; }
    void SetFontKind(int) override {}
    void SetFont(void*) override {}
    void GetFontMetrics(FontMetrics&) override {}
    void DrawText(int32_t, int32_t, const char*) override {}
    void DrawTextWrapped(const IntRect&, const char*, int) override {}
    // Every string measures zero, so a layout built on this width puts its texts in one place.
    int TextWidth(const char*) override { return 0; }
    // Nothing is written to the state, and RestoreState reads nothing from it.
    void SaveState(DrawingPortState&) override {}
    void RestoreState(const DrawingPortState&) override {}

private:
    // Defined in the .cpp file, which is enough because its callers are members that are defined
    // there too.
    template<class... Points>
    void Record(const char* what, const Points&... points);
    void RecordPolygon(const char* what, const IntPoint* points, int count);

    std::vector<std::string> drawn;
};
