#pragma once

#include "Platform/Gdi/Gdi.h"
#include "Platform/Gdi/Surface.h"

#include <functional>
#include <string>
#include <vector>

// A small picture to draw on and to read as text.
class Canvas {
public:
    explicit Canvas(int32_t width, int32_t height, int32_t depth = 32); // white
    Canvas(const Canvas&) = delete;
    ~Canvas();

    std::vector<uint32_t> Pixels() const; // 0x00rrggbb, from the top
    uint32_t PixelAt(int32_t x, int32_t y) const { return Pixels()[y * size.width + x]; }
    // A character for each pixel: "#" is black, "." white, "+" another colour; each row ends with a newline.
    std::string Text() const;
    // Colours without an order, the same for the same seed.
    void Scatter(uint32_t seed);

    const PixelSize size;
    DeviceContext dc;
    BitmapHandle bitmap;
};

constexpr GdiColor kWhite = MakeColor(255, 255, 255);

// What the calls draw, for tests of what holds for all of them.
struct Drawing {
    const char* name;
    std::function<void(DeviceContext dc)> draw;
    bool inverts = true; // mixed as SetROP2 says
};
const std::vector<Drawing>& AllDrawings();
