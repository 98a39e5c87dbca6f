/*
 * Puts the dialog font into a device context and measures text with it. The measuring functions
 * need no window, as they make a memory context for the one call.
 */
#include "App/Dialog/Items/DialogFont.h"

#include "App/Framework/Services/UIStrings.h"
#include "Platform/Gdi/Gdi.h"

namespace {

struct MeasuringContext {
    MeasuringContext() { UseDialogFont(dc); }
    ~MeasuringContext() { DeleteDC(dc); }

    const DeviceContext dc = CreateCompatibleDC(nullptr);
};

} // namespace

void UseDialogFont(DeviceContext dc)
{
    FontHandle font = nullptr;
    GetUIFont(kDialogFont, font);
    SelectObject(dc, font);
    SetBkMode(dc, TRANSPARENT);
}

void DrawTextAt(DeviceContext dc, std::string_view text, PixelPoint topLeft)
{
    TextOutA(dc, topLeft.x, topLeft.y, text.data(), static_cast<int32_t>(text.size()));
}

TextMetrics DialogFontMetrics()
{
    TextMetrics metrics;
    // The temporary lives until the end of this full expression, so its context is still there
    // while the call measures.
    GetTextMetricsA(MeasuringContext().dc, &metrics);
    return metrics;
}

int32_t DialogTextWidth(std::string_view text)
{
    PixelSize size;
    GetTextExtentPoint32A(MeasuringContext().dc, text.data(), static_cast<int32_t>(text.size()), &size);
    return size.width;
}
