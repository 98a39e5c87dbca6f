/*
 * Keeps two records of the area waiting to be redrawn, centres text, and orders the buffer copies
 * that lay marks over the picture. UnionInvalidRect feeds both records, but taking one leaves the
 * other waiting, so two users can each redraw in their own time.
 */
#include "App/Geometry/View/DrawingPortBase.h"

#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <utility>

namespace {

void Gather(const IntRect& rect, IntRect& area, bool& valid)
{
    // While the flag is clear the area holds old coordinates, so the first rectangle replaces it;
    // a union would stretch to them.
    area = valid ? IntRectUnion(area, rect) : rect;
    valid = true;
}

} // namespace

DrawingPortBase::DrawingPortBase(void* window, int32_t width, int32_t height)
    : clipRect{0, 0, width, height},
      portRect{0, 0, width, height},
      window(window)
{
}

void DrawingPortBase::InvalidateAll()
{
    InvalidateWindowRect(portRect);
    invalidA = portRect;
    invalidAValid = true;
}

void DrawingPortBase::InvalidateWindow()
{
    InvalidateWindowRect(portRect);
}

void DrawingPortBase::UnionInvalidRect(const IntRect& rect)
{
    AddToInvalidA(rect);
    AddToInvalidB(rect);
}

void DrawingPortBase::AddToInvalidA(const IntRect& rect)
{
    Gather(rect, invalidA, invalidAValid);
}

void DrawingPortBase::AddToInvalidB(const IntRect& rect)
{
    Gather(rect, invalidB, invalidBValid);
}

bool DrawingPortBase::TakeInvalidRect(IntRect& rect)
{
    // The rectangle is written even when the answer is false, and then means nothing.
    rect = invalidA;
    return std::exchange(invalidAValid, false);
}

bool DrawingPortBase::TakeInvalidRectB(IntRect& rect)
{
    rect = invalidB;
    return std::exchange(invalidBValid, false);
}

void DrawingPortBase::DrawTextCentred(const IntRect& rect, const char* text)
{
    FontMetrics metrics;
    GetFontMetrics(metrics);
    const int32_t x = rect.left + (rect.right - rect.left - TextWidth(text)) / 2;
    // DrawText wants the baseline, hence the ascent: in a height of 40, a font 20 high with ascent
    // 15 gets its baseline 25 below the top.
    const int32_t y =
        rect.top + (rect.bottom - rect.top - SaturatingInt(metrics.height)) / 2 + SaturatingInt(metrics.ascent);
    // Text 120 wide in a rectangle from 0 to 100 would start at -10; it starts at 0 instead, so
    // its beginning stays inside.
    DrawText(std::max(x, rect.left), std::max(y, rect.top), text);
}

// One buffer keeps the picture without marks, the other the picture with them, which is what the screen shows.
void DrawingPortBase::ShowMarks(const IntRect* rect, const std::function<void()>& drawMarks)
{
    const IntRect place = rect ? *rect : portRect;
    if (showMarksInViewType)
        return showMarksInViewType(place);
    if (!BetaBuffer())
        return;
    // Copying the unmarked picture first wipes the earlier marks, and the screen is touched only
    // once the new ones are complete.
    CopyAlphaToBeta(place);
    BeginBeta();
    SetContentRect(place);
    drawMarks();
    SetContentRect(portRect);
    EndBeta();
    BeginScreen();
    CopyBetaToScreen(place);
    EndScreen();
}
