#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The small signs on controls, in the system's colours.

enum class ArrowDirection { kUp, kDown, kLeft, kRight };
void DrawArrow(DeviceContext dc, const PixelRect& area, ArrowDirection direction, int32_t color); // in the middle
void DrawCheckMark(DeviceContext dc, const PixelRect& area, int32_t color);                       // likewise

enum class BoxLook { kUsual, kPressed, kDisabled };
constexpr int32_t kCheckBoxSize = 13;
// `check` is 0, 1, or 2 for undecided.
void DrawCheckBox(DeviceContext dc, PixelPoint corner, int32_t check, BoxLook look);
void DrawRadioBox(DeviceContext dc, PixelPoint corner, bool isChecked, BoxLook look);

// A button that rises from the window, or is held down, filled with the face colour.
void DrawRaisedButton(DeviceContext dc, const PixelRect& area, bool isDown);
