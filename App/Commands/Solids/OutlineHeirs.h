#pragma once

#include "App/Geometry/Rect2D.h"

#include <cstddef>
#include <vector>

// What becomes of outlines that follow one another, such as the letters of a word or the bars of a chart, when they are
// drawn anew. They are known by their bounds.

using Outlines = std::vector<Rect2D>;
using Heirs = std::vector<std::ptrdiff_t>; // for each old one the number of the new one that stands for it, or -1

bool IsInPlace(const Rect2D& old, const Rect2D& now);
bool HasSameSize(const Rect2D& old, const Rect2D& now);
bool HasSameFoot(const Rect2D& old, const Rect2D& now); // as a bar with another value, on any side of a chart

// The same outline in the same place, wherever it comes in the row.
Heirs FindInPlace(const Outlines& old, const Outlines& now);

// Those on the way through both rows on which least changes. Neither is empty.
Heirs FindHeirs(const Outlines& old, const Outlines& now);
