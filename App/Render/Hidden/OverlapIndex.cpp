/*
 * Builds a tree over numbered rectangles and searches it for those that a given rectangle
 * overlaps. The constructor leaves out rectangles whose corners are out of order or no number, and
 * Build splits the rest at the median, laying the nodes flat in one vector, each ahead of its
 * halves. Find walks that vector from front to back, skipping whole subtrees, and sorts the
 * numbers it gathered.
 */
#include "App/Render/Hidden/OverlapIndex.h"

#include <algorithm>

constexpr int32_t kLeafEntries = 16;

OverlapIndex::OverlapIndex(std::span<const Rect2D> rects)
{
    entries.reserve(rects.size());
    for (std::size_t number = 0; number < rects.size(); number++) {
        const Rect2D& rect = rects[number];
        if (rect.x0 <= rect.x1 && rect.y0 <= rect.y1) // what is no number overlaps nothing, and can't be sorted
            entries.push_back({rect, static_cast<int32_t>(number)});
    }
    if (!entries.empty())
        Build(0, static_cast<int32_t>(entries.size()));
}

void OverlapIndex::Build(int32_t first, int32_t end)
{
    Node node{entries[first].rect, 0, first, end, 0};
    for (int32_t i = first; i < end; i++) {
        node.bounds.Union(entries[i].rect);
        node.highest = std::max(node.highest, entries[i].number);
    }
    // Kept as an index, since the nodes that the halves push may move the vector's storage.
    const std::size_t place = nodes.size();
    nodes.push_back(node);
    if (end - first > kLeafEntries) {
        const bool isWide = node.bounds.x1 - node.bounds.x0 > node.bounds.y1 - node.bounds.y0;
        const int32_t middle = first + (end - first) / 2;
        std::ranges::nth_element(entries.begin() + first, entries.begin() + middle, entries.begin() + end, {},
                                 [isWide](const Entry& entry) { return isWide ? entry.rect.x0 : entry.rect.y0; });
        Build(first, middle);
        Build(middle, end);
    }
    nodes[place].after = static_cast<int32_t>(nodes.size());
}

std::span<const int32_t> OverlapIndex::Find(const Rect2D& rect, int32_t lowest)
{
    found.clear();
    for (int32_t place = 0; place < static_cast<int32_t>(nodes.size());) {
        const Node& node = nodes[place++];
        // `place` is already one further here. A node whose `after` equals it has no halves, so
        // its entries are tested; otherwise the walk simply goes on into the first half.
        if (node.highest < lowest || !ReachIntoEachOther(node.bounds, rect)) {
            place = node.after;
        } else if (node.after == place) {
            for (int32_t i = node.first; i < node.end; i++)
                if (entries[i].number >= lowest && ReachIntoEachOther(entries[i].rect, rect))
                    found.push_back(entries[i].number);
        }
    }
    std::ranges::sort(found);
    return found;
}
