#pragma once

#include "App/Geometry/Contour/Path2D.h"

#include <string>

// A contour written as the operators that its segments write: "0 0 m 10 0 L 10 5 5 10 0 10 c" starts at
// (0, 0), has a line to a corner and a curve. A "z" at the end marks it closed.
class TextContour : public Path2D {
public:
    explicit TextContour(const char* text);
};

std::string ToText(const Path2D& contour);

// The selected points of a contour as a picture: a letter for every anchor, o or * when selected, and
// one for every segment between them, - or = when it takes part: "o-o=*=o". What a short one leaves out
// is not selected.
void SetSelected(Path2D& contour, const char* picture);
std::string GetSelected(const Path2D& contour);

// Elements of segments, contours and selection records in use, for tests that look for leaks.
unsigned CountGeometryObjects();
