#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Rect2D.h"

#include <cstdint>
#include <span>
#include <vector>

inline Rect2D RectOf(const BBox3D& box)
{
    return {box.min.x, box.min.y, box.max.x, box.max.y};
}

// Touching does not count.
inline bool ReachIntoEachOther(const Rect2D& a, const Rect2D& b)
{
    return a.x0 < b.x1 && b.x0 < a.x1 && a.y0 < b.y1 && b.y0 < a.y1;
}

// Numbered rectangles, halved again and again, that tell which of them overlap without comparing all.
class OverlapIndex {
public:
    explicit OverlapIndex(std::span<const Rect2D> rects);

    // The numbers from `lowest` on of those that the rectangle reaches into, ascending. Valid until the next call.
    std::span<const int32_t> Find(const Rect2D& rect, int32_t lowest);

private:
    struct Entry {
        Rect2D rect;
        int32_t number;
    };
    struct Node {
        Rect2D bounds;
        int32_t highest; // of the numbers in it
        int32_t first;   // of its entries
        int32_t end;
        int32_t after; // the next node that does not lie in it; its halves follow it
    };

    void Build(int32_t first, int32_t end);

    std::vector<Entry> entries;
    std::vector<Node> nodes;
    std::vector<int32_t> found;
};
