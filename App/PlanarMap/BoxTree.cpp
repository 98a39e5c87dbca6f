#include "App/PlanarMap/BoxTree.h"

void BoxTree::Build(int32_t firstSettled)
{
    settled = firstSettled;
    const int32_t count = items.Count();
    if (count == 0)
        return;
    iplbox all = items[0].box;
    for (const Item& item : items)
        Enclose(all, item.box);
    nodes.Reserve(4 * count / kLeafItems + 1); // leaves are at least half full
    BuildNode(0, count, all);
}

// `region` is about the box of the items; it only tells which way to divide them.
int32_t BoxTree::BuildNode(int32_t first, int32_t end, const iplbox& region)
{
    const int32_t n = nodes.Count();
    Node node = {items[first].box, first, end, 0, false};
    if (end - first <= kLeafItems || items.Count() <= kFewItems) {
        for (int32_t i = first; i < end; ++i) {
            Enclose(node.box, items[i].box);
            node.fresh |= items[i].i < settled;
        }
        nodes.Append(node);
        return n;
    }
    nodes.Append(node);

    // At the middle of the region, or where half of the items are if these lie all to one side.
    const bool wide = region.p1.x - region.p0.x >= region.p1.y - region.p0.y;
    const auto centre = [wide](const Item& item) {
        return wide ? item.box.p0.x + item.box.p1.x : item.box.p0.y + item.box.p1.y;
    };
    int32_t border = wide ? region.p0.x + region.p1.x : region.p0.y + region.p1.y;
    int32_t middle = static_cast<int32_t>(std::partition(items.begin() + first, items.begin() + end,
                                                         [=](const Item& item) { return centre(item) < border; }) -
                                          items.begin());
    if (std::min(middle - first, end - middle) <= (end - first) / 8) {
        middle = (first + end) / 2;
        std::nth_element(items.begin() + first, items.begin() + middle, items.begin() + end,
                         [centre](const Item& a, const Item& b) { return centre(a) < centre(b); });
        border = centre(items[middle]);
    }
    iplbox lower = region, upper = region;
    (wide ? lower.p1.x : lower.p1.y) = (wide ? upper.p0.x : upper.p0.y) = border / 2;
    const int32_t left = BuildNode(first, middle, lower);
    const int32_t right = BuildNode(middle, end, upper);
    node.box = nodes[left].box;
    Enclose(node.box, nodes[right].box);
    node.fresh = nodes[left].fresh || nodes[right].fresh;
    node.right = right;
    nodes[n] = node;
    return n;
}

void BoxTree::Enclose(iplbox& box, const iplbox& other)
{
    box = {{std::min(box.p0.x, other.p0.x), std::min(box.p0.y, other.p0.y)},
           {std::max(box.p1.x, other.p1.x), std::max(box.p1.y, other.p1.y)}};
}
