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
        : nodes(count > 0 ? AllocateArray<Rect2D>(2 * static_cast<std::size_t>(count) - 1) : nullptr),
          count(count)
    {
        if (nodes)
            Build(Root(), boundsOf);
    }

    bool LacksMemory() const { return count > 0 && !nodes; }

    // Asks `isIt(i)`, in ascending order, for those whose bounds pass `matters(rect)`, until it answers true.
    // What a rectangle passes, every rectangle around it must pass.
    template<class Matters, class IsIt>
    bool Find(const Matters& matters, const IsIt& isIt) const
    {
        return nodes && Find(Root(), matters, isIt);
    }

private:
    // A node is followed by its first half, and that by the second.
    struct Range {
        bool IsLeaf() const { return count == 1; }
        Range FirstHalf() const { return {node + 1, first, count / 2}; }
        Range SecondHalf() const { return {node + 2 * (count / 2), first + count / 2, count - count / 2}; }

        int32_t node;
        int32_t first;
        int32_t count;
    };

    Range Root() const { return {0, 0, count}; }

    template<class BoundsOf>
    const Rect2D& Build(const Range& range, const BoundsOf& boundsOf)
    {
        Rect2D& bounds = nodes[range.node];
        if (range.IsLeaf())
            return bounds = boundsOf(range.first);
        bounds = Build(range.FirstHalf(), boundsOf);
        bounds.Union(Build(range.SecondHalf(), boundsOf));
        return bounds;
    }

    template<class Matters, class IsIt>
    bool Find(const Range& range, const Matters& matters, const IsIt& isIt) const
    {
        if (!matters(nodes[range.node]))
            return false;
        if (range.IsLeaf())
            return isIt(range.first);
        return Find(range.FirstHalf(), matters, isIt) || Find(range.SecondHalf(), matters, isIt);
    }

    BlockArray<Rect2D> nodes;
    int32_t count;
};
