#include "App/PlanarMap/BoxTree.h"

void BoxTree::Build(const EngineArray<iplbox>& boxes, int32_t firstSettled)
{
    settled = firstSettled;
    const int32_t count = boxes.Count();
    items.Resize(count);
    for (int32_t i = 0; i < count; ++i)
        items[i] = {boxes[i], i};
    nodes.Resize(0);
    nodes.Reserve(count / (kLeafItems / 2) + 1);
    if (count)
        BuildNode(0, count);
}

int32_t BoxTree::BuildNode(int32_t first, int32_t end)
{
    Node node = {items[first].box, first, end, 0, false};
    for (int32_t i = first; i < end; ++i) {
        iplboxuni(&node.box, &items[i].box);
        node.fresh |= items[i].i < settled;
    }
    const int32_t n = nodes.Count();
    nodes.Append(node);
    if (end - first <= kLeafItems)
        return n;

    const iplbox& box = node.box;
    const bool wide = box.p1.x - box.p0.x >= box.p1.y - box.p0.y;
    const auto centre = [wide](const Item& item) {
        return wide ? item.box.p0.x + item.box.p1.x : item.box.p0.y + item.box.p1.y;
    };
    Item* const middle = items.begin() + (first + end) / 2;
    std::nth_element(items.begin() + first, middle, items.begin() + end,
                     [centre](const Item& a, const Item& b) { return centre(a) < centre(b); });
    BuildNode(first, (first + end) / 2);
    const int32_t right = BuildNode((first + end) / 2, end);
    nodes[n].right = right;
    return n;
}
