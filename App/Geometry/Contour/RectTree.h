#pragma once

#include "App/Geometry/Rect2D.h"
#include "App/System/Allocation.h"

#include <cstdint>

// The bounds of a row of things, halved again and again by their numbers. It suits the segments of contours,
// where what is close in the row is close on the page: nothing is sorted, and searches keep the order of the row.
class RectTree {
public:
    // `boundsOf(i)` answers the bounds of number i. Without memory the tree is empty.
    template<class BoundsOf>
    RectTree(int32_t count, const BoundsOf& boundsOf)
        : nodes(count > 0 ? AllocateArray<Node>(2 * static_cast<std::size_t>(count) - 1) : nullptr),
          count(count)
    {
        if (nodes)
            Build(0, 0, count, boundsOf);
    }

    bool LacksMemory() const { return count > 0 && !nodes; }

    // Asks `isIt(i)`, in ascending order, for those whose bounds pass `matters(rect)`, until it answers true.
    // What a rectangle passes, every rectangle around it must pass.
    template<class Matters, class IsIt>
    bool Find(const Matters& matters, const IsIt& isIt) const
    {
        int32_t i = 0; // of the first thing in the node
        for (const Node* node = nodes.get(); node && i < count;) {
            if (!matters(node->bounds)) {
                i += node->count;
                node += 2 * node->count - 1;
            } else if (node->count > 1) {
                node++; // to its first half
            } else if (isIt(i)) {
                return true;
            } else {
                i++;
                node++;
            }
        }
        return false;
    }

private:
    // Followed by its first half, and that by the second.
    struct Node {
        Rect2D bounds;
        int32_t count; // of the things in it
    };

    template<class BoundsOf>
    const Rect2D& Build(int32_t node, int32_t first, int32_t size, const BoundsOf& boundsOf)
    {
        Rect2D& bounds = nodes[node].bounds;
        nodes[node].count = size;
        if (size == 1)
            return bounds = boundsOf(first);
        const int32_t half = size / 2;
        bounds = Build(node + 1, first, half, boundsOf);
        bounds.Union(Build(node + 2 * half, first + half, size - half, boundsOf));
        return bounds;
    }

    BlockArray<Node> nodes;
    int32_t count;
};
