#pragma once

#include "Platform/User/Windows/WindowRecord.h"

// Caption, borders and boxes, as DefWindowProcA measures, paints and hits them. The main window has only its menu bar,
// at whose end the boxes of a maximized document lie.

int32_t BorderWidth(const WindowRecord& window);
int32_t CaptionHeight(const WindowRecord& window);
PixelRect MeasureFrame(WindowHandle window, const PixelRect& frame); // the client area that it leaves
PixelRect FrameAround(const WindowRecord& window, const PixelRect& client);

PixelRect MenuBarOf(const WindowRecord& window); // seen from the top left of the frame
constexpr int32_t kDocumentBoxesWidth = 57;      // at the bar's end, while a document is maximized
constexpr int32_t kSmallIcon = 16;
IconHandle SmallIcon(IconHandle icon); // the same picture, no larger than that

void PaintFrame(WindowHandle window);
int32_t HitFrame(WindowHandle window, PixelPoint point); // HT...; the point is on the screen

// Follows a press on one of the boxes; true when it was let go there.
bool TrackCaptionBox(WindowHandle window, int32_t hit);
