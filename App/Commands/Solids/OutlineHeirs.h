#pragma once

#include "App/Geometry/Rect2D.h"

#include <cstddef>
#include <vector>

// What becomes of outlines that follow one another, such as the letters of a word or the bars of a chart, when they are
// drawn anew. They are known by their bounds, and by how much of those they fill.

struct Outline : Rect2D {
    double area = 0; // below 0 where it runs clockwise; 0: unknown
    int paths = 0;   // with those of holes
};

using Outlines = std::vector<Outline>;
using Heirs = std::vector<std::ptrdiff_t>; // for each old one the number of the new one that stands for it, or -1

bool IsInPlace(const Outline& old, const Outline& now);
bool HasSameSize(const Outline& old, const Outline& now);
bool HasSameFoot(const Outline& old, const Outline& now); // as a bar with another value, on any side of a chart

// What lies in the same place, wherever it comes in the row. Several in one place keep their order, unless fewer were
// redrawn when each stands for one that looks as it did, or as few, and a new hole has brought one to the front.
Heirs FindInPlace(const Outlines& old, const Outlines& now);

// Those on the way through both rows on which least changes. Neither is empty.
Heirs FindHeirs(const Outlines& old, const Outlines& now);
