/*
 * Selects fonts and draws or measures text in the context of the current phase. A font stays
 * selected until another is set, and measurements are those of the font selected at the time. Text
 * goes on top of whatever is there, and the former background mode is put back afterwards.
 */
#include "App/Framework/Drawing/DrawingPort.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/Gdi/Gdi.h"

static TextMetrics MetricsOf(DeviceContext dc)
{
    TextMetrics metrics;
    GetTextMetricsA(dc, &metrics);
    return metrics;
}

void DrawingPort::SetFontKind(int kind)
{
    FontHandle font;
    GetUIFont(kind, font);
    SetFont(font);
}

void DrawingPort::SetFont(void* font)
{
    if (font)
        SelectObject(Canvas(), static_cast<FontHandle>(font));
}

void DrawingPort::GetFontMetrics(FontMetrics& metrics)
{
    const TextMetrics text = MetricsOf(Canvas());
    metrics = {static_cast<float>(text.height), static_cast<float>(text.ascent), static_cast<float>(text.descent),
               static_cast<float>(text.internalLeading + text.externalLeading),
               static_cast<float>(text.maximumCharWidth)};
}

void DrawingPort::DrawText(int32_t x, int32_t y, const char* text)
{
    const DeviceContext dc = Canvas();
    const int32_t modeBefore = SetBkMode(dc, TRANSPARENT);
    // y is the baseline, while TextOut by default takes the top of the cell: with y at 100 and an
    // ascent of 12 the text starts at 88.
    TextOutA(dc, x, y - MetricsOf(dc).ascent, text, -1);
    SetBkMode(dc, modeBefore);
}

void DrawingPort::DrawTextWrapped(const IntRect& rect, const char* text, int alignment)
{
    SetFontKind(kTextFont);
    const uint32_t side = alignment == kAlignRight ? DT_RIGHT : alignment == kAlignCentre ? DT_CENTER : DT_LEFT;
    PixelRect area = ToPixelRect(rect);
    const int32_t modeBefore = SetBkMode(state.currentDC, TRANSPARENT);
    // DT_NOPREFIX shows an ampersand as it is instead of underlining the next character.
    DrawTextA(state.currentDC, text, -1, &area, side | DT_WORDBREAK | DT_NOPREFIX);
    SetBkMode(state.currentDC, modeBefore);
}

int DrawingPort::TextWidth(const char* text)
{
    PixelSize size;
    return GetTextExtentPoint32A(Canvas(), text, -1, &size) ? size.width : 0;
}
