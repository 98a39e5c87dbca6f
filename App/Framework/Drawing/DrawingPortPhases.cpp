/*
 * Decides which device context the port draws in. Phases for the two offscreen buffers, the screen
 * and a drawing can nest: Begin notes the current context and buffer, the phase installs its own,
 * and End puts the noted ones back. They have to be closed in reverse order, since each restores
 * what it found.
 */
#include "App/Framework/Drawing/DrawingPort.h"

#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/System/Failure.h"
#include "Platform/Gdi/Gdi.h"

#include <utility>

static void SelectStockObjects(DeviceContext dc)
{
    // A pen or brush of the port must not stay selected in a context that is given up, since GDI
    // does not let a selected object be deleted.
    for (const int32_t object : {SYSTEM_FONT, BLACK_PEN, WHITE_BRUSH})
        SelectObject(dc, GetStockObject(object));
}

bool DrawingPort::Begin(Phase& phase, const char* complaint)
{
    // A repeated begin complains but is counted, so that its own end has a match: after two begins
    // only the second end restores.
    if (phase.depth++ > 0) {
        DebugAlert(complaint);
        return false;
    }
    phase.dcBefore = state.currentDC;
    phase.bufferBefore = state.currentBuffer;
    return true;
}

bool DrawingPort::End(Phase& phase, const char* complaint)
{
    if (phase.depth == 0) {
        DebugAlert(complaint);
        return false;
    }
    if (--phase.depth > 0)
        return false;
    // If the context has not changed, the outer phase still draws with it and keeps its pen and
    // brush.
    if (state.currentDC != phase.dcBefore)
        SelectStockObjects(state.currentDC);
    state.currentDC = phase.dcBefore;
    state.currentBuffer = phase.bufferBefore;
    return true;
}

DeviceContext DrawingPort::Canvas() const
{
    if (!state.currentDC)
        DebugAlert("no buffer set");
    return state.currentDC;
}

void DrawingPort::DrawInto(OffscreenBitmap& buffer)
{
    // Selects neither pen nor brush: a setter such as SetColor has to follow before shapes get the
    // port's own.
    state.currentDC = static_cast<DeviceContext>(buffer.BeginDraw());
    state.currentBuffer = &buffer;
}

void DrawingPort::BeginAlpha()
{
    if (Begin(state.alpha, "missing endAlpha"))
        DrawInto(alpha);
}

void DrawingPort::EndAlpha()
{
    // End comes before EndDraw because it may still select stock objects into the buffer's
    // context.
    if (End(state.alpha, "end alpha with no begin"))
        alpha.EndDraw();
}

void DrawingPort::BeginBeta()
{
    if (Begin(state.beta, "missing endBeta"))
        DrawInto(beta);
}

void DrawingPort::EndBeta()
{
    if (End(state.beta, "end beta with no begin"))
        beta.EndDraw();
}

void DrawingPort::BeginScreen()
{
    if (!Begin(state.screen, "missing endScreen"))
        return;
    // A context handed in by SetExternalDC is borrowed, so EndScreen releases only what GetDC
    // gave.
    state.ownsScreenDC = !state.externalDC;
    state.currentDC = state.screenDC = state.externalDC ? state.externalDC->dc : ::GetDC(Handle());
    state.currentBuffer = nullptr;
    ApplyOriginAndClip();
}

void DrawingPort::EndScreen()
{
    if (!End(state.screen, "end screen with no begin"))
        return;
    if (std::exchange(state.ownsScreenDC, false))
        ReleaseDC(Handle(), state.screenDC);
    state.screenDC = nullptr;
}

void DrawingPort::BeginDrawing()
{
    if (!Begin(state.drawing, "missing endDrawing"))
        return;
    OffscreenBitmap* const buffer = state.currentBuffer;
    if (!buffer)
        return BeginScreen();
    buffer->SetOrigin(static_cast<int16_t>(portRect.left), static_cast<int16_t>(portRect.top));
    buffer->SetClipRect(clipRect);
    DrawInto(*buffer);
}

void DrawingPort::EndDrawing()
{
    OffscreenBitmap* const buffer = state.drawing.bufferBefore;
    // The screen phase was opened inside this one and so closes first, and only at the outermost
    // end.
    if (state.drawing.depth == 1 && !buffer)
        EndScreen();
    if (End(state.drawing, "end drawing with no begin") && buffer)
        buffer->EndDraw();
}

void DrawingPort::SetExternalDC(void* paintRecord)
{
    state.externalDC = static_cast<const PaintRecord*>(paintRecord);
}

void DrawingPort::SaveState(DrawingPortState& saved)
{
    saved = std::exchange(state, {});
}

void DrawingPort::RestoreState(const DrawingPortState& saved)
{
    state = saved;
    ApplyOriginAndClip(); // the view may have scrolled meanwhile
}

void DrawingPort::ScrollBuffers(int32_t dx, int32_t dy)
{
    const PixelRect all = ToPixelRect(portRect);
    for (OffscreenBitmap* buffer : {&alpha, &beta}) {
        if (void* const dc = buffer->BeginDraw())
            ScrollDC(static_cast<DeviceContext>(dc), dx, dy, &all, nullptr);
        buffer->EndDraw();
    }
}

void DrawingPort::CopyAlphaToBeta(const IntRect& rect)
{
    alpha.BlitToMap(beta, kBlitCopy, &rect, &rect);
}

void DrawingPort::BlitBeta(int mode, const RgbaColor& foreground, const RgbaColor& background, const IntRect& rect)
{
    const bool opensScreen = state.screen.depth == 0;
    if (opensScreen)
        BeginScreen();
    // Not Canvas(): a buffer's phase begun within the screen's makes the buffer's context current,
    // while screenDC stays.
    const DeviceContext dc = state.screenDC;
    const GdiColor textBefore = SetTextColor(dc, ToGdiColor(foreground));
    const GdiColor backgroundBefore = SetBkColor(dc, ToGdiColor(background));
    beta.BlitTo(dc, mode, &rect, &rect);
    SetTextColor(dc, textBefore);
    SetBkColor(dc, backgroundBefore);
    if (opensScreen)
        EndScreen();
}

void DrawingPort::CopyBetaToScreen(const IntRect& rect)
{
    // GDI turns the 0 bits of a one-bit source into the text colour and the 1 bits into the
    // background colour, so black and white keep such a picture as it is.
    BlitBeta(kBlitCopy, {0, 0, 0}, {255, 255, 255}, rect);
}

int DrawingPort::DrawOffscreen(OffscreenBitmap& bitmap, int mode, const IntRect* source, const IntRect* destination)
{
    return bitmap.BlitTo(Canvas(), mode, source, destination);
}
