#pragma once

#include "Tests/App/Document/DocumentFixture.h"

// The first page that a PostScript interpreter paints of a file, with a pixel to the point.
class PaintedPage {
public:
    PaintedPage(const TemporaryFolder& folder, const std::string& name, int32_t width, int32_t height);
    uint32_t At(int32_t x, int32_t y) const; // 0xRRGGBB; from the top left

    int pages = 0;

private:
    int32_t width;
    std::string pixels;
};

// A view type whose pictures are red above their middle and blue below it; it is active in a new document.
struct TwoColorView {
    static void Open(DocumentFixture& program);

    static constexpr uint32_t kAbove = 0xFF0000, kBelow = 0x0000FF;
    static inline IntPoint lastSize;
    static inline int32_t answer;
};
