/*
 * Builds the tree by reordering the items in place, so that each node stands for one unbroken
 * range of them. A node is divided by position until its samples show a fan that separates lines
 * better than their boxes do; from there down the division follows that fan, and each node also
 * records its band. Boxes, bands and the fresh flag are put together from the leaves upward. The
 * pair and height queries then use them to skip whole subtrees, so building has to come after the
 * last item is added.
 */
#include "App/PlanarMap/Support/BoxTree.h"

namespace {

// Enough for 24 * 23 / 2 = 276 pairs.
constexpr int32_t kSamples = 24;
constexpr int32_t kManyItems = 1024; // are worth looking for a fan

} // namespace

void BoxTree::Build(int32_t firstSettled)
{
    // Items numbered below this one are the fresh ones; a pair needs at least one of them to be
    // reported.
    settled = firstSettled;
    const int32_t count = items.Count();
    if (count == 0)
        return;
    iplbox all = items[0].box;
    for (const Item& item : items)
        Enclose(all, item.box);
    nodes.Reserve(4 * count / kLeafItems + 1); // leaves are at least half full
    BuildNode(0, count, all, -1);
}

// `region` is about the box of the items; it only tells which way to divide them.
int32_t BoxTree::BuildNode(int32_t first, int32_t end, const iplbox& region, int32_t fan)
{
    // The range must hold at least one item, since the box starts from the first. `fan` is the one
    // an ancestor has chosen, or -1.
    const int32_t n = nodes.Count();
    Node node = {items[first].box, first, end, 0, false, -1};
    // A small tree stays a single leaf, however many items of its few it holds.
    if (end - first <= kLeafItems || items.Count() <= kFewItems) {
        for (int32_t i = first; i < end; ++i) {
            Enclose(node.box, items[i].box);
            node.fresh |= items[i].i < settled;
        }
        if (fan >= 0) {
            Band band = BandOf(items[first], fans[fan].fan);
            for (int32_t i = first + 1; i < end; ++i)
                band.Enclose(BandOf(items[i], fans[fan].fan));
            node.band = bands.Count();
            bands.Append({fan, band});
        }
        nodes.Append(node);
        return n;
    }
    // Takes the place in the array before the children are built, so that the left child lands at
    // n + 1. The finished node is written there at the end.
    nodes.Append(node);

    // A fan is looked for only where none is in force yet, so all nodes below one that has found a
    // fan share it and their bands can be compared.
    if (fan < 0 && end - first >= kManyItems)
        fan = FindFan(first, end);
    iplbox lower = region, upper = region;
    const int32_t middle = fan < 0 ? Divide(first, end, region, lower, upper) : DivideAcross(first, end, fans[fan].fan);
    const int32_t left = BuildNode(first, middle, lower, fan);
    const int32_t right = BuildNode(middle, end, upper, fan);
    node.box = nodes[left].box;
    Enclose(node.box, nodes[right].box);
    node.fresh = nodes[left].fresh || nodes[right].fresh;
    node.right = right;
    if (fan >= 0) {
        // A copy, because the left child's own band has to stay as narrow as it is.
        FanBand both = bands[nodes[left].band];
        both.band.Enclose(bands[nodes[right].band].band);
        node.band = bands.Count();
        bands.Append(both);
    }
    nodes[n] = node;
    return n;
}

// At the middle of the region, or where half of the items are if these lie all to one side.
int32_t BoxTree::Divide(int32_t first, int32_t end, const iplbox& region, iplbox& lower, iplbox& upper)
{
    const bool wide = region.p1.x - region.p0.x >= region.p1.y - region.p0.y;
    const auto centre = [wide](const Item& item) {
        return wide ? item.box.p0.x + item.box.p1.x : item.box.p0.y + item.box.p1.y;
    };
    // Centres and border are both kept doubled, which avoids halves; only the new edge of the
    // regions is divided by 2.
    int32_t border = wide ? region.p0.x + region.p1.x : region.p0.y + region.p1.y;
    int32_t middle = static_cast<int32_t>(std::partition(items.begin() + first, items.begin() + end,
                                                         [=](const Item& item) { return centre(item) < border; }) -
                                          items.begin());
    // Of 100 items, a side with 12 or fewer makes it divide at the median instead. This also
    // catches an empty side, without which the recursion might not end.
    if (std::min(middle - first, end - middle) <= (end - first) / 8) {
        middle = (first + end) / 2;
        std::nth_element(items.begin() + first, items.begin() + middle, items.begin() + end,
                         [centre](const Item& a, const Item& b) { return centre(a) < centre(b); });
        border = centre(items[middle]);
    }
    (wide ? lower.p1.x : lower.p1.y) = (wide ? upper.p0.x : upper.p0.y) = border / 2;
    return middle;
}

// In halves; pieces of one line stay in their order along it.
int32_t BoxTree::DivideAcross(int32_t first, int32_t end, const Fan& fan)
{
    // Half the count, whatever the positions, so neither side is empty. Band middles and centres
    // are compared doubled.
    const int32_t middle = (first + end) / 2;
    const auto isBefore = [&fan](const Item& a, const Item& b) {
        const Band bandA = BandOf(a, fan), bandB = BandOf(b, fan);
        const int64_t atA = bandA.low + bandA.high, atB = bandB.low + bandB.high;
        return atA != atB ? atA < atB : a.box.p0.x + a.box.p1.x < b.box.p0.x + b.box.p1.x;
    };
    std::nth_element(items.begin() + first, items.begin() + middle, items.begin() + end, isBefore);
    return middle;
}

// Looks at some of the items: when many of their boxes overlap, and few of their bands in a fan to which one
// of them belongs, the fan is worth it. Answers its place in `fans`, or -1.
int32_t BoxTree::FindFan(int32_t first, int32_t end)
{
    const Item* samples[kSamples];
    // For 1024 items the places are 42 * k + k * k / 24, from 0 to 988, so they stay within the
    // range.
    for (int32_t k = 0; k < kSamples; ++k) // at changing distances, as shapes repeat
        samples[k] = &items[first + (end - first) / kSamples * k + k * k / kSamples];
    const auto countPairs = [&](auto&& overlap) {
        int32_t pairs = 0;
        for (int32_t a = 0; a < kSamples; ++a)
            for (int32_t b = 0; b < a; ++b)
                pairs += iplboxovl(&samples[a]->box, &samples[b]->box) && overlap(a, b);
        return pairs;
    };
    const int32_t overlapping = countPairs([](int32_t, int32_t) { return true; });
    // Fewer than 36 overlapping pairs of the 276 mean that the boxes already separate the items
    // well enough.
    if (overlapping < kSamples * kSamples / 16)
        return -1;

    // A fan must bring the pairs down to a quarter: with 276 overlapping, only 69 or fewer will
    // do. Each better one lowers the limit for the next.
    int32_t fewest = overlapping / 4 + 1;
    int32_t found = -1;
    const auto consider = [&](const Fan& fan) {
        Band bandsOf[kSamples];
        std::transform(samples, samples + kSamples, bandsOf, [&](const Item* item) { return BandOf(*item, fan); });
        const int32_t pairs = countPairs([&](int32_t a, int32_t b) { return bandsOf[a].Overlaps(bandsOf[b]); });
        if (pairs >= fewest)
            return;
        fewest = pairs;
        // The first fan that qualifies gets an entry and better ones replace it there, so a node
        // adds at most one. The range stays valid later, as deeper divisions only reorder items
        // inside it.
        if (found < 0) {
            found = fans.Count();
            fans.Append({fan, first, end});
        }
        fans[found].fan = fan;
    };
    for (const Item* sample : samples) {
        if (sample->content == Content::kAnything)
            continue;
        const auto [left, right] = EndsOf(*sample);
        // Upright and level lines propose no direction, only the fans out of their two ends.
        if (left.x != right.x && left.y != right.y)
            consider(Fan::Along({right.x - left.x, right.y - left.y}));
        consider(Fan::OutOf(left));
        consider(Fan::OutOf(right));
    }
    return found;
}

// Of a line, from left to right.
std::pair<iplpnt, iplpnt> BoxTree::EndsOf(const Item& item)
{
    const iplbox& box = item.box;
    // The box and the kind of line are enough to restore the ends: a falling line in the box from
    // (0, 0) to (4, 2) runs from (0, 2) to (4, 0).
    if (item.content == Content::kRisingLine)
        return {box.p0, box.p1};
    return {{box.p0.x, box.p1.y}, {box.p1.x, box.p0.y}};
}

Band BoxTree::BandOf(const Item& item, const Fan& fan)
{
    if (item.content == Content::kAnything)
        return fan.OfBox(item.box);
    const auto [left, right] = EndsOf(item);
    return fan.OfLine(left, right);
}

bool BoxTree::StartsAt(const Item& item, const Fan& fan)
{
    // For other content these are just two corners of the box, which the test of the content rules
    // out.
    const auto [left, right] = EndsOf(item);
    return item.content != Content::kAnything && (fan.StartsAt(left) || fan.StartsAt(right));
}

void BoxTree::Enclose(iplbox& box, const iplbox& other)
{
    box = {{std::min(box.p0.x, other.p0.x), std::min(box.p0.y, other.p0.y)},
           {std::max(box.p1.x, other.p1.x), std::max(box.p1.y, other.p1.y)}};
}
