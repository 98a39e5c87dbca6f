/*
 * Checks the pairs and lines a BoxTree visits against a plain search through all of them.
 * Hatchings and stars are drawn as lines and put into a tree, which is then asked for pairs that
 * may meet or for lines below a point. The tree may offer too much but must not miss anything, and
 * a separate test limits how much too much. In a star it may leave out pairs, provided JoinedEnds
 * can link their common end through pairs it did visit. Fixed seeds keep the drawings the same.
 */
#include "App/PlanarMap/Support/BoxTree.h"
#include "App/PlanarMap/Exact/ParameterValue.h"
#include "App/PlanarMap/Exact/PolylineIntersection.h"
#include "App/PlanarMap/Support/DisjointSets.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>
#include <vector>

namespace {

struct Line {
    iplpnt p, q;
};

int32_t CommonPoints(const Line& a, const Line& b) // 2 for those of an overlap
{
    // Room for two points, since an overlap has two ends.
    iplintpvl at[2];
    return iplintseg(&a.p, &a.q, 0, &b.p, &b.q, 0, at);
}

void Fill(BoxTree& tree, const std::vector<Line>& lines, int32_t settled)
{
    for (std::size_t i = 0; i < lines.size(); ++i)
        tree.AddLine(lines[i].p, lines[i].q, int32_t(i));
    // Comes after the last line is added. The index of a line is the number by which the visits
    // name it.
    tree.Build(settled);
}

// Lines side by side at an angle, of different lengths and in no order, some of them in pieces; `others` of
// a hundred are any short lines.
std::vector<Line> Hatching(double angle, int32_t count, int32_t others, double distance = 500)
{
    std::mt19937 random(5);
    const double c = std::cos(angle), s = std::sin(angle);
    const auto at = [=](double along, double across) {
        return iplpnt{int32_t(along * c - across * s), int32_t(along * s + across * c)};
    };
    std::vector<Line> lines;
    for (int32_t i = 0; i < count; ++i) {
        // Tracks are drawn at random, so some lines share one and can overlap. With a distance of
        // 0 all of them lie on the same track.
        const double across = distance * int32_t(random() % count), from = random() % 1000000;
        const double length = 500 * count + random() % 2000000;
        const iplpnt p = at(from, across), q = at(from + length, across);
        if (int32_t(random() % 100) < others)
            lines.push_back({p, {p.x + int32_t(random() % 2000), p.y - int32_t(random() % 2000)}});
        else if (random() % 2)
            lines.push_back({p, q});
        else
            lines.push_back({q, p});
    }
    return lines;
}

// Lines out of one point. `others` of a hundred are any lines, and then some start beyond the point or behind it.
std::vector<Line> Star(int32_t count, int32_t others)
{
    std::mt19937 random(6);
    const iplpnt centre = {1000, -7000};
    std::vector<Line> lines;
    for (int32_t i = 0; i < count; ++i) {
        const iplpnt step = {int32_t(random() % 4001) - 2000, int32_t(random() % 4001) - 2000};
        const auto at = [&](int32_t k) { return iplpnt{centre.x + k * step.x, centre.y + k * step.y}; };
        // Counted in steps from the centre. With other lines among them, about one in eight draws
        // -1, 0 or 1: from -1, a line can run through the centre instead of ending there, and from
        // 1 it never reaches it.
        const int32_t from = others == 0 || random() % 8 ? 0 : int32_t(random() % 3) - 1;
        Line line = {at(from), at(from + 1 + int32_t(random() % 20))};
        // A step of 0,0 gives a line without length, which is left out, so there can be fewer
        // lines than `count`.
        if (iplpnteq(&line.p, &line.q))
            continue;
        if (int32_t(random() % 100) < others)
            line.p = {int32_t(random() % 40000) - 20000, int32_t(random() % 40000) - 20000};
        if (random() % 2)
            std::swap(line.p, line.q);
        lines.push_back(line);
    }
    return lines;
}

// The ends of lines at which visited pairs touch.
class JoinedEnds {
public:
    explicit JoinedEnds(const std::vector<Line>& lines) : lines(lines)
    {
        for (std::size_t i = 0; i < 2 * lines.size(); ++i)
            sets.Add();
    }
    void Join(int32_t a, int32_t b)
    {
        // Only ends in the same place are joined, so a set never holds two different points.
        ForCommonEnds(a, b, [&](int32_t endA, int32_t endB) { sets.Join(endA, endB); });
    }
    bool AreJoined(int32_t a, int32_t b)
    {
        bool joined = false;
        ForCommonEnds(a, b, [&](int32_t endA, int32_t endB) { joined |= sets.Root(endA) == sets.Root(endB); });
        return joined;
    }

private:
    template<class Visit>
    void ForCommonEnds(int32_t a, int32_t b, Visit visit)
    {
        for (int32_t endA = 0; endA < 2; ++endA)
            for (int32_t endB = 0; endB < 2; ++endB)
                if (iplpnteq(endA ? &lines[a].q : &lines[a].p, endB ? &lines[b].q : &lines[b].p))
                    visit(2 * a + endA, 2 * b + endB);
    }

    const std::vector<Line>& lines;
    DisjointSets sets;
};

} // namespace

TEST(BoxTree, FindsEveryTwoLinesThatMeet)
{
    const struct {
        const char* what;
        std::vector<Line> lines;
    } cases[] = {
        {"rising", Hatching(0.6, 2500, 0)},           {"falling", Hatching(-1.1, 2500, 30)},
        {"steep", Hatching(1.57, 2500, 10)},          {"nearly level", Hatching(0.001, 2500, 10)},
        {"too few", Hatching(0.6, 500, 10)},          {"on one line", Hatching(0.7, 1500, 10, 0)},
        {"far apart", Hatching(2, 1500, 10, 100000)}, {"star", Star(2500, 0)},
        {"star and others", Star(2500, 15)},
    };
    for (const auto& c : cases) {
        BoxTree tree;
        // Pairs are only demanded if one of the two lines is below `settled`: of 2500 lines, two
        // that both come after the first 1666 may be passed over.
        const int32_t count = int32_t(c.lines.size()), settled = count * 2 / 3;
        Fill(tree, c.lines, settled);
        std::set<std::pair<int32_t, int32_t>> visited;
        JoinedEnds ends(c.lines);
        int32_t repeated = 0;
        tree.ForEachPair([&](int32_t a, int32_t b) {
            // A pair may come in either order, so the smaller number goes first, as in the search
            // below. Some repeats are allowed, but fewer than there are lines.
            repeated += !visited.insert(std::minmax(a, b)).second;
            ends.Join(a, b);
        });
        EXPECT_LT(repeated, count) << c.what;
        for (int32_t a = 0; a < settled; ++a)
            for (int32_t b = a + 1; b < count; ++b) {
                // Lines that overlap, or cross away from their ends, need a visit of their own.
                // Only a touch of ends may be proved by the joined sets instead.
                const int32_t common = CommonPoints(c.lines[a], c.lines[b]);
                ASSERT_TRUE(common == 0 || visited.count({a, b}) || (common == 1 && ends.AreJoined(a, b)))
                    << c.what << ": " << a << ", " << b;
            }
    }
}

TEST(BoxTree, PassesOverLinesThatOnlyLieCloseTogether)
{
    const std::vector<Line> drawings[] = {Hatching(0.2, 20000, 0), Hatching(0.8, 20000, 0), Hatching(-0.5, 20000, 0),
                                          Hatching(2.0, 20000, 0), Star(20000, 0)};
    for (const std::vector<Line>& lines : drawings) {
        BoxTree tree;
        Fill(tree, lines, 20000);
        int32_t pairs = 0;
        tree.ForEachPair([&](int32_t, int32_t) { ++pairs; });
        // An average of 30 pairs for each line, where visiting all would take about 200 million.
        EXPECT_LT(pairs, 20000 * 30) << &lines - drawings;
    }
}

TEST(BoxTree, FindsTheHighestLineBelowAPoint)
{
    for (const double angle : {0.6, -1.1, 1.57, 0.001, 2.5}) {
        const std::vector<Line> lines = Hatching(angle, 2500, 10);
        BoxTree tree;
        Fill(tree, lines, 2500);
        for (std::size_t i = 0; i < lines.size(); i += 7) {
            // One unit below an end of a line, so the line itself often lies just above the point.
            const iplpnt p = {lines[i].p.x, lines[i].p.y - 1};
            const auto heightOf = [&](int32_t line) { // or the lowest there is
                const auto [from, to] = std::minmax(lines[line].p, lines[line].q,
                                                    [](const iplpnt& a, const iplpnt& b) { return a.x < b.x; });
                // The right end doesn't count, so where two lines join only one of them is over
                // the column. Upright lines never pass, which also keeps the division below from
                // dividing by zero.
                if (p.x < from.x || to.x <= p.x)
                    return -IPLPNTMAXCD;
                // Measured in the middle of the column from p.x to p.x + 1. A line from 0,0 to
                // 10,5 at p.x = 4 has the height 5 * 4.5 / 10 = 2.25: it is below a point at y 3
                // and counts as 2, but isn't below one at y 2.
                const double y = from.y + (double(to.y) - from.y) * (p.x + 0.5 - from.x) / (to.x - from.x);
                return y <= p.y ? int32_t(std::floor(y)) : -IPLPNTMAXCD;
            };
            int32_t highest = -IPLPNTMAXCD, found = -IPLPNTMAXCD;
            for (std::size_t line = 0; line < lines.size(); ++line)
                highest = std::max(highest, heightOf(int32_t(line)));
            // The visit answers with the height of the line. The lines visited may be fewer than
            // all, but the highest has to be among them.
            tree.ForEachBelow(p, [&](int32_t line) {
                found = std::max(found, heightOf(line));
                return heightOf(line);
            });
            ASSERT_EQ(found, highest) << angle << ", below " << i;
        }
    }
}
