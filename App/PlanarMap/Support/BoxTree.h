#pragma once

#include "App/PlanarMap/Engine/Fan.h"
#include "App/PlanarMap/Exact/IntegerGeometry.h"
#include "App/PlanarMap/Support/EngineArray.h"

#include <utility>

// A fixed set of boxes, halved again and again along the longer side, that answers which of them overlap
// and what lies below a point.
//
// The boxes of slanted lines side by side, or around a point, all overlap although the lines don't. Where many
// of a node's boxes are of that kind, it is divided across their fan, and every node below it knows its band.
class BoxTree {
public:
    void Reserve(int32_t boxes) { items.Reserve(boxes); }
    void Add(const iplbox& box, int32_t i) { items.Append({box, i, Content::kAnything}); }
    void AddLine(const iplpnt& p, const iplpnt& q, int32_t i)
    {
        iplbox box;
        const bool rises = (p.x < q.x) == (p.y < q.y);
        items.Append({*iplpntbox(&box, &p, &q), i, rises ? Content::kRisingLine : Content::kFallingLine});
    }
    // After all are added. Those with a number from `settled` on are not compared with each other.
    void Build(int32_t settled);

    // Calls visit(i, j) for every two boxes that have a point in common, except for lines that have none. Of many
    // lines that end at one point each may be compared with only one of them there, and with that one twice.
    template<class Visit>
    void ForEachPair(Visit&& visit) const
    {
        if (nodes.Count())
            PairsWithin(0, visit);
        for (const PlacedFan& placed : fans)
            if (placed.fan.IsStar())
                PairsAtPoint(placed, visit);
    }

    // Calls visit(i) for boxes that reach below p and from p.x to p.x + 1, higher ones first as far as the
    // tree knows. The answer is a height below which nothing matters any more.
    template<class Visit>
    void ForEachBelow(const iplpnt& p, Visit&& visit) const
    {
        int32_t floor = -IPLPNTMAXCD;
        if (nodes.Count())
            Below(0, p, floor, visit);
    }

private:
    static constexpr int32_t kLeafItems = 6;
    static constexpr int32_t kFewItems = 32; // are sooner compared than divided

    enum class Content : int32_t { kAnything, kRisingLine, kFallingLine };
    struct Item {
        iplbox box;
        int32_t i;
        Content content;
    };
    struct Node {
        iplbox box;
        int32_t first; // of the items in it
        int32_t end;
        int32_t right; // the left half follows its parent; 0 for a leaf
        bool fresh;    // holds boxes that are not settled
        int32_t band;  // in `bands`, or -1
    };
    struct PlacedFan {
        Fan fan;
        int32_t first; // of the items that it divides
        int32_t end;
    };
    struct FanBand {
        int32_t fan; // in `fans`
        Band band;
    };

    int32_t BuildNode(int32_t first, int32_t end, const iplbox& region, int32_t fan);
    int32_t Divide(int32_t first, int32_t end, const iplbox& region, iplbox& lower, iplbox& upper);
    int32_t DivideAcross(int32_t first, int32_t end, const Fan& fan);
    int32_t FindFan(int32_t first, int32_t end);
    static std::pair<iplpnt, iplpnt> EndsOf(const Item& item);
    static Band BandOf(const Item& item, const Fan& fan);
    static bool StartsAt(const Item& item, const Fan& fan);
    static void Enclose(iplbox& box, const iplbox& other);

    bool Overlap(const Node& a, const Node& b) const
    {
        return iplboxovl(&a.box, &b.box) && (a.band < 0 || b.band < 0 || bands[a.band].fan != bands[b.band].fan ||
                                             bands[a.band].band.Overlaps(bands[b.band].band));
    }

    template<class Visit>
    void Pair(const Item& a, const Item& b, Visit&& visit) const
    {
        if ((a.i < settled || b.i < settled) && iplboxovl(&a.box, &b.box))
            visit(a.i, b.i);
    }

    template<class Visit>
    void PairsAtPoint(const PlacedFan& placed, Visit&& visit) const
    {
        const Item *const first = items.begin() + placed.first, *const end = items.begin() + placed.end;
        const Item* const chosen =
            std::find_if(first, end, [&](const Item& item) { return item.i < settled && StartsAt(item, placed.fan); });
        for (const Item* item = first; chosen != end && item != end; ++item)
            if (item != chosen && StartsAt(*item, placed.fan))
                visit(chosen->i, item->i);
    }

    template<class Visit>
    void PairsWithin(int32_t n, Visit&& visit) const
    {
        const Node& node = nodes[n];
        if (!node.fresh)
            return;
        if (node.right) {
            PairsWithin(n + 1, visit);
            PairsWithin(node.right, visit);
            PairsBetween(n + 1, node.right, visit);
            return;
        }
        for (int32_t i = node.first; i < node.end; ++i)
            for (int32_t j = i + 1; j < node.end; ++j)
                Pair(items[i], items[j], visit);
    }

    template<class Visit>
    void PairsBetween(int32_t n0, int32_t n1, Visit&& visit) const
    {
        const Node &a = nodes[n0], &b = nodes[n1];
        if ((!a.fresh && !b.fresh) || !Overlap(a, b))
            return;
        if (a.right && (!b.right || a.end - a.first >= b.end - b.first)) {
            PairsBetween(n0 + 1, n1, visit);
            PairsBetween(a.right, n1, visit);
        } else if (b.right) {
            PairsBetween(n0, n1 + 1, visit);
            PairsBetween(n0, b.right, visit);
        } else {
            for (int32_t i = a.first; i < a.end; ++i)
                if (iplboxovl(&items[i].box, &b.box))
                    for (int32_t j = b.first; j < b.end; ++j)
                        Pair(items[i], items[j], visit);
        }
    }

    template<class Visit>
    void Below(int32_t n, const iplpnt& p, int32_t& floor, Visit&& visit) const
    {
        const auto matters = [&](const iplbox& box) {
            return box.p0.x <= p.x && p.x < box.p1.x && box.p0.y <= p.y && floor <= box.p1.y;
        };
        const Node& node = nodes[n];
        if (!matters(node.box) || (node.band >= 0 && !BandMatters(bands[node.band], p, floor)))
            return;
        if (node.right) {
            int32_t upper = n + 1, lower = node.right;
            if (HeightAt(nodes[upper], p.x) < HeightAt(nodes[lower], p.x))
                std::swap(upper, lower);
            Below(upper, p, floor, visit);
            Below(lower, p, floor, visit);
            return;
        }
        for (int32_t i = node.first; i < node.end; ++i)
            if (matters(items[i].box))
                floor = std::max(floor, visit(items[i].i));
    }

    bool BandMatters(const FanBand& b, const iplpnt& p, int32_t floor) const
    {
        const Fan& fan = fans[b.fan].fan;
        return fan.LowestOver(p.x, b.band) <= p.y && floor <= fan.HighestOver(p.x, b.band);
    }
    int64_t HeightAt(const Node& node, int32_t x) const
    {
        if (node.band < 0)
            return node.box.p1.y;
        return std::min<int64_t>(node.box.p1.y, fans[bands[node.band].fan].fan.HighestOver(x, bands[node.band].band));
    }

    EngineArray<Item> items;
    EngineArray<Node> nodes;
    EngineArray<PlacedFan> fans;
    EngineArray<FanBand> bands;
    int32_t settled = 0;
};
