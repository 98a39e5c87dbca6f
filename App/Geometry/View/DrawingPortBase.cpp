#include "App/Geometry/View/DrawingPortBase.h"

#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <utility>

namespace {

void Gather(const IntRect& rect, IntRect& area, bool& valid)
{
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
    Gather(rect, invalidA, invalidAValid);
    Gather(rect, invalidB, invalidBValid);
}

bool DrawingPortBase::TakeInvalidRect(IntRect& rect)
{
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
    const int32_t y =
        rect.top + (rect.bottom - rect.top - SaturatingInt(metrics.height)) / 2 + SaturatingInt(metrics.ascent);
    DrawText(std::max(x, rect.left), std::max(y, rect.top), text);
}
