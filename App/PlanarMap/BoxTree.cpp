/*
 * Builds a binary tree over the items by reordering them in place, so that a node covers a range
 * of `items` and its children split that range. Nodes are stored depth first and inner ones get
 * their boxes from their children on the way back up. Where many boxes overlap, as with parallel
 * slanted lines, FindSlant may pick a direction; from that node down each node also gets a band,
 * and items are divided by their place across the slant instead of by region.
 */
#include "App/PlanarMap/BoxTree.h"

namespace {

constexpr int32_t kSamples = 24;
constexpr int32_t kManyItems = 1024; // are worth looking for a slant

} // namespace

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
    BuildNode(0, count, all, -1);
}

// `region` is about the box of the items; it only tells which way to divide them.
int32_t BoxTree::BuildNode(int32_t first, int32_t end, const iplbox& region, int32_t slant)
{
    const int32_t n = nodes.Count();
    Node node = {items[first].box, first, end, 0, false, -1};
    // When there are few items in all, the root is the one leaf. The range must not be empty, as
    // the box starts from its first item.
    if (end - first <= kLeafItems || items.Count() <= kFewItems) {
        for (int32_t i = first; i < end; ++i) {
            Enclose(node.box, items[i].box);
            node.fresh |= items[i].i < settled;
        }
        if (slant >= 0) {
            Band band = BandOf(items[first], slants[slant]);
            for (int32_t i = first + 1; i < end; ++i)
                band.Enclose(BandOf(items[i], slants[slant]));
            node.band = bands.Count();
            bands.Append({slant, band});
        }
        nodes.Append(node);
        return n;
    }
    // Takes place n ahead of the children, so the left child lands at n + 1 and only the right one
    // needs storing. The local copy is filled in and written back at the end, since the list grows
    // meanwhile.
    nodes.Append(node);

    // Once found, a slant is handed to both halves, so every node below has a band and a parent
    // can join those of its children. Without one, each half that is large enough looks again.
    if (slant < 0 && end - first >= kManyItems)
        slant = FindSlant(first, end);
    iplbox lower = region, upper = region;
    const int32_t middle =
        slant < 0 ? Divide(first, end, region, lower, upper) : DivideAcross(first, end, slants[slant]);
    const int32_t left = BuildNode(first, middle, lower, slant);
    const int32_t right = BuildNode(middle, end, upper, slant);
    node.box = nodes[left].box;
    Enclose(node.box, nodes[right].box);
    node.fresh = nodes[left].fresh || nodes[right].fresh;
    node.right = right;
    if (slant >= 0) {
        SlantedBand both = bands[nodes[left].band];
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
    // The sum of both edges stands for twice the centre, which saves the halving; `border` is
    // doubled in the same way.
    const auto centre = [wide](const Item& item) {
        return wide ? item.box.p0.x + item.box.p1.x : item.box.p0.y + item.box.p1.y;
    };
    int32_t border = wide ? region.p0.x + region.p1.x : region.p0.y + region.p1.y;
    int32_t middle = static_cast<int32_t>(std::partition(items.begin() + first, items.begin() + end,
                                                         [=](const Item& item) { return centre(item) < border; }) -
                                          items.begin());
    // Of 64 items, 8 or fewer on one side count as lopsided, and the range is halved at the median
    // instead. This also keeps either side from being empty.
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
int32_t BoxTree::DivideAcross(int32_t first, int32_t end, const Slant& slant)
{
    const int32_t middle = (first + end) / 2;
    const auto isBefore = [&slant](const Item& a, const Item& b) {
        const iplpnt centreA = {a.box.p0.x + a.box.p1.x, a.box.p0.y + a.box.p1.y};
        const iplpnt centreB = {b.box.p0.x + b.box.p1.x, b.box.p0.y + b.box.p1.y};
        const int64_t atA = slant.At(centreA), atB = slant.At(centreB);
        return atA != atB ? atA < atB : centreA.x < centreB.x;
    };
    std::nth_element(items.begin() + first, items.begin() + middle, items.begin() + end, isBefore);
    return middle;
}

// Looks at some of the items: when many of their boxes overlap, and few of their bands in the direction of
// one of them do, that is the slant. Answers its place in `slants`, or -1.
int32_t BoxTree::FindSlant(int32_t first, int32_t end)
{
    const Item* samples[kSamples];
    // For 1024 items the step is 42 and the last sample is 23 * 42 + 22 = 988, still inside the
    // range; a far shorter range could be overrun.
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
    if (overlapping < kSamples * kSamples / 16)
        return -1;

    // A slant may leave at most a quarter of the overlaps: with 40 of them the bound is 11, so 10
    // pairs pass. Each better slant then lowers the bound.
    int32_t fewest = overlapping / 4 + 1;
    int32_t found = -1;
    for (const Item* sample : samples) {
        const int32_t width = sample->box.p1.x - sample->box.p0.x, height = sample->box.p1.y - sample->box.p0.y;
        if (sample->content == Content::kAnything || width == 0 || height == 0)
            continue;
        const Slant slant({width, sample->content == Content::kRisingLine ? height : -height});
        Band bandsOf[kSamples];
        std::transform(samples, samples + kSamples, bandsOf, [&](const Item* item) { return BandOf(*item, slant); });
        const int32_t pairs = countPairs([&](int32_t a, int32_t b) { return bandsOf[a].Overlaps(bandsOf[b]); });
        if (pairs >= fewest)
            continue;
        fewest = pairs;
        // One entry in `slants` serves the whole call; a better direction overwrites it.
        if (found < 0) {
            found = slants.Count();
            slants.Append(slant);
        }
        slants[found] = slant;
    }
    return found;
}

Band BoxTree::BandOf(const Item& item, const Slant& slant)
{
    const iplbox& box = item.box;
    // The braces matter: minmax of a list returns values, while with two arguments it would return
    // references to temporaries that are gone by the next line. A line touches just two opposite
    // corners of its box, so its band spans those; other content needs all four.
    const auto [rising0, rising1] = std::minmax({slant.At(box.p0), slant.At(box.p1)});
    const auto [falling0, falling1] = std::minmax({slant.At({box.p0.x, box.p1.y}), slant.At({box.p1.x, box.p0.y})});
    if (item.content == Content::kRisingLine)
        return {rising0, rising1};
    if (item.content == Content::kFallingLine)
        return {falling0, falling1};
    return {std::min(rising0, falling0), std::max(rising1, falling1)};
}

void BoxTree::Enclose(iplbox& box, const iplbox& other)
{
    box = {{std::min(box.p0.x, other.p0.x), std::min(box.p0.y, other.p0.y)},
           {std::max(box.p1.x, other.p1.x), std::max(box.p1.y, other.p1.y)}};
}
