#pragma once

#include "Graphics/PVX.h"

#include <string>

// A font server with letters of 5 by 7 squares. The size of a square in user space is the first value of the font
// matrix; the letters stand on the origin and follow each other by 6 squares.
class FakeFont {
public:
    FakeFont();
    FakeFont(const FakeFont&) = delete;

    // A record that shows the text from (x, y) in user space; it needs the text and the font.
    PVXShowRecord Text(const std::string& text, double square, double x, double y) const;

    int32_t smoothKind = kPVXGlyphs8; // of the maps when smooth ones are asked for
    int32_t largestSquare = 8;        // in pixels; larger letters are outlines
    int locks = 0;                    // taken and not given back
    uint32_t lastFlags = 0;           // of RasterShow
    bool writesPaths = true;          // in PSShow
    SBFontServer server;
};
