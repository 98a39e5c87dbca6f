#pragma once

#include "Platform/User/Windows/Windows.h"

// The window class of the program's own sliders, which have up to four thumbs. Values have 16 bits.
//
// The parent gets WM_COMMAND with the slider's id: with lParam 0 after each move of a drag, and at its end with
// kSliderReleased and the value as halves.
constexpr char kSliderClass[] = "ZentuCustomSlider";
constexpr uint16_t kSliderReleased = 1;

bool RegisterSliderClass();

enum SliderStyle : uint32_t {
    kSliderThumbMask = 0x0FFF, // the first thumb's entry in the bitmap table
    kSliderVertical = 0x1000,
    kSliderTrackInMiddle = 0x2000, // else along the top or left edge
    kSliderDrawsTrack = 0x4000,
    kSliderReportsRest = 0x8000, // the parent also hears of a drag while the pointer rests
};

using SliderBackground = void (*)(WindowHandle slider, DeviceContext dc);

// wParam; lParam; the answer. A thumb's index counts from 0, its number from 1.
enum SliderMessage : uint32_t {
    kSliderGetValue = 0x80D8,      // index
    kSliderSetValue = 0x80DA,      // value; number (0: the first) and "don't tell the parent" as halves
    kSliderGetBackground = 0x80DC, // -; -; SliderBackground or null
    kSliderSetBackground = 0x80DE, // SliderBackground or null
    kSliderSetBitmap = 0x80E2,     // entry of the bitmap table; index
    kSliderGetRange = 0x80E4,      // -; -; minimum and maximum as halves
    kSliderSetRange = 0x80E6,      // minimum and maximum as halves
    kSliderIsApart = 0x80E8,       // number; -; kSliderThumbApart when its partner has another value
    kSliderAddThumb = 0x80EA,      // entry of the bitmap table; the partner's number or 0
};
constexpr LRESULT kSliderThumbApart = 4;
