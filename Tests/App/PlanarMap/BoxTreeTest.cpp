/*
 * Checks what a BoxTree reports, pairs of lines and lines below a point, against a plain search
 * through all lines. Hatching makes the lines, Fill numbers them by their index and builds the
 * tree, and the tests use that index to get back from a reported number to its line. The tree may
 * report more than is needed, so the tests ask only that nothing required is missing, that no pair
 * comes twice and that lines side by side yield few pairs.
 */
#include "App/PlanarMap/BoxTree.h"
#include "App/PlanarMap/ParameterValue.h"
#include "App/PlanarMap/PolylineIntersection.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>
#include <vector>

namespace {

struct Line {
    iplpnt p, q;
};

bool Meet(const Line& a, const Line& b)
{
    iplintpvl at[2];
    return iplintseg(&a.p, &a.q, 0, &b.p, &b.q, 0, at) != 0;
}

void Fill(BoxTree& tree, const std::vector<Line>& lines, int32_t settled)
{
    for (std::size_t i = 0; i < lines.size(); ++i)
        tree.AddLine(lines[i].p, lines[i].q, int32_t(i));
    tree.Build(settled);
}

// Lines side by side at an angle, of different lengths and in no order, some of them in pieces; `others` of
// a hundred are any short lines.
std::vector<Line> Hatching(double angle, int32_t count, int32_t others, double distance = 500)
{
    // The seed is fixed, so a test gets the same lines on each run.
    std::mt19937 random(5);
    const double c = std::cos(angle), s = std::sin(angle);
    const auto at = [=](double along, double across) {
        return iplpnt{int32_t(along * c - across * s), int32_t(along * s + across * c)};
    };
    std::vector<Line> lines;
    for (int32_t i = 0; i < count; ++i) {
        // Lines start a whole number of distances off the one through the origin. Two long ones
        // that draw the same number are pieces of one line, which with a distance of 0 goes for
        // all of them.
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

} // namespace

TEST(BoxTree, FindsEveryTwoLinesThatMeetOnce)
{
    const struct {
        const char* what;
        std::vector<Line> lines;
    } cases[] = {
        {"rising", Hatching(0.6, 2500, 0)},           {"falling", Hatching(-1.1, 2500, 30)},
        {"steep", Hatching(1.57, 2500, 10)},          {"nearly level", Hatching(0.001, 2500, 10)},
        {"too few", Hatching(0.6, 500, 10)},          {"on one line", Hatching(0.7, 1500, 10, 0)},
        {"far apart", Hatching(2, 1500, 10, 100000)},
    };
    for (const auto& c : cases) {
        BoxTree tree;
        const int32_t count = int32_t(c.lines.size()), settled = count * 2 / 3;
        Fill(tree, c.lines, settled);
        std::set<std::pair<int32_t, int32_t>> visited;
        tree.ForEachPair([&](int32_t a, int32_t b) {
            EXPECT_TRUE(visited.insert(std::minmax(a, b)).second) << c.what << ": " << a << " and " << b;
        });
        for (int32_t a = 0; a < settled; ++a)
            for (int32_t b = a + 1; b < count; ++b)
                ASSERT_TRUE(visited.count({a, b}) || !Meet(c.lines[a], c.lines[b])) << c.what << ": " << a << ", " << b;
    }
}

TEST(BoxTree, PassesOverLinesSideBySide)
{
    for (const double angle : {0.2, 0.8, -0.5, 2.0}) {
        BoxTree tree;
        Fill(tree, Hatching(angle, 20000, 0), 20000);
        int32_t pairs = 0;
        tree.ForEachPair([&](int32_t, int32_t) { ++pairs; });
        // 20000 lines form 199,990,000 pairs; fewer than 600,000 may be reported.
        EXPECT_LT(pairs, 20000 * 30) << angle;
    }
}

TEST(BoxTree, FindsTheHighestLineBelowAPoint)
{
    for (const double angle : {0.6, -1.1, 1.57, 0.001, 2.5}) {
        const std::vector<Line> lines = Hatching(angle, 2500, 10);
        BoxTree tree;
        Fill(tree, lines, 2500);
        for (std::size_t i = 0; i < lines.size(); i += 7) {
            const iplpnt p = {lines[i].p.x, lines[i].p.y - 1};
            const auto heightOf = [&](int32_t line) { // or the lowest there is
                const auto [from, to] = std::minmax(lines[line].p, lines[line].q,
                                                    [](const iplpnt& a, const iplpnt& b) { return a.x < b.x; });
                // The right end does not count, so an upright line has no height and the division
                // below is never by zero.
                if (p.x < from.x || to.x <= p.x)
                    return -IPLPNTMAXCD;
                // Taken at the middle of the column: for a line from 0,0 to 10,5 and p.x = 4 it is
                // 5 * 4.5 / 10 = 2.25, floored to 2.
                const double y = from.y + (double(to.y) - from.y) * (p.x + 0.5 - from.x) / (to.x - from.x);
                return y <= p.y ? int32_t(std::floor(y)) : -IPLPNTMAXCD;
            };
            int32_t highest = -IPLPNTMAXCD, found = -IPLPNTMAXCD;
            for (std::size_t line = 0; line < lines.size(); ++line)
                highest = std::max(highest, heightOf(int32_t(line)));
            tree.ForEachBelow(p, [&](int32_t line) {
                found = std::max(found, heightOf(line));
                return heightOf(line);
            });
            ASSERT_EQ(found, highest) << angle << ", below " << i;
        }
    }
}
