/*
 * Sets the areas that the arrangement engine finds against areas worked out here in another way,
 * for many seeds and rules. RandomPaths describes each path twice, as text for the engine and as
 * straight edges for the count. CountAreas turns the edges into an area for each combination of
 * windings, IsCovered tells which combinations a rule keeps, and CompareAreas adds those up and
 * compares. Text and edges must describe the same shape, so a change to one needs the same change
 * to the other.
 */
#include "Tests/App/PlanarMap/ArrangementRun.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <random>

// Random paths, and an independent count of what they cover: the plane is cut into slabs in which no two
// edges cross, and the windings are added up along each slab.
namespace {

struct Point {
    double x, y;
};
using Windings = std::vector<int>; // of each path

// A line with low.y below high.y; level lines are never stored, so At cannot divide by zero. The
// direction is -1 if the path runs towards greater y, else 1.
struct Edge {
    Point low, high;
    int path;
    int direction;

    double At(double y) const { return low.x + (high.x - low.x) * (y - low.y) / (high.y - low.y); }
};

double Cross(Point a, Point b)
{
    return a.x * b.y - a.y * b.x;
}

// Tests only whether the crossing lies within a, not within b. A height too many does no harm, as
// it merely cuts a slab in two. Crossings at the ends of a are left out because CountAreas adds
// those heights itself.
void AddCrossing(const Edge& a, const Edge& b, std::vector<double>& heights)
{
    const Point da{a.high.x - a.low.x, a.high.y - a.low.y}, db{b.high.x - b.low.x, b.high.y - b.low.y};
    const double d = Cross(da, db);
    // Parallel edges have no single crossing, and where they coincide the strip between them has
    // no width.
    if (d == 0)
        return;
    const double t = Cross({b.low.x - a.low.x, b.low.y - a.low.y}, db) / d;
    if (t > 0 && t < 1)
        heights.push_back(a.low.y + t * da.y);
}

std::map<Windings, double> CountAreas(const std::vector<Edge>& edges, int paths)
{
    std::vector<double> heights;
    for (std::size_t i = 0; i < edges.size(); ++i) {
        heights.insert(heights.end(), {edges[i].low.y, edges[i].high.y});
        for (std::size_t k = 0; k < i; ++k)
            AddCrossing(edges[i], edges[k], heights);
    }
    std::sort(heights.begin(), heights.end());

    std::map<Windings, double> areas;
    std::vector<std::pair<double, const Edge*>> row;
    for (std::size_t i = 0; i + 1 < heights.size(); ++i) {
        // No edges cross within a slab, so each strip is a trapezoid, and its width at the middle
        // times the height is its exact area.
        const double height = heights[i + 1] - heights[i], middle = heights[i] + height / 2;
        // Rounding gives one crossing several heights that hardly differ. Across a width of
        // 10000000 such a slab holds less than 10 of area.
        if (height < 1e-6)
            continue;
        row.clear();
        for (const Edge& e : edges)
            if (e.low.y < middle && middle < e.high.y)
                row.push_back({e.At(middle), &e});
        // Edges at the same place may come in either order, since the strip between them adds
        // nothing.
        std::sort(row.begin(), row.end());
        // All zero to the left of the first edge. Each edge then changes the winding of its own
        // path: if the first has direction -1 and the next lies 10 further, the combination with
        // -1 gains 10 times the height. Nothing lies beyond the last edge, so it only closes a
        // strip.
        Windings w(paths);
        for (std::size_t k = 0; k + 1 < row.size(); ++k) {
            w[row[k].second->path] += row[k].second->direction;
            areas[w] += (row[k + 1].first - row[k].first) * height;
        }
    }
    return areas;
}

bool IsCovered(int32_t rule, const Windings& w)
{
    // Counts the paths that wind around the place at all. For windings of 2 and 0 it is 1 and odd
    // is false, so the union covers the place and the even-odd union does not.
    const auto covering = std::count_if(w.begin(), w.end(), [](int n) { return n != 0; });
    // Compared with 0 and not with 1, because -1 % 2 is -1.
    const bool odd = std::any_of(w.begin(), w.end(), [](int n) { return n % 2 != 0; });
    const bool first = covering == 1 && w.front() != 0, last = covering == 1 && w.back() != 0;
    switch (rule) {
    case kRuleFaces:
    case kRuleUnion:
        return covering > 0;
    case kRuleEvenOddUnion:
        return odd;
    case kRuleNotEvenOddUnion:
        return covering > 0 && !odd;
    case kRuleIntersection:
        return covering == std::ssize(w);
    case kRuleNotIntersection:
        return covering > 0 && covering < std::ssize(w);
    case kRuleFirst:
        return first;
    case kRuleNotFirst:
        return covering > 0 && !first;
    case kRuleLast:
        return last;
    case kRuleNotLast:
        return covering > 0 && !last;
    case kRuleExclusion:
        return covering % 2 == 1;
    default:
        // Left for kRuleNotExclusion; CompareAreas does not ask about the rules that have no case
        // here.
        return covering > 0 && covering % 2 == 0;
    }
}

// Paths on a grid: a coarse one makes points, edges and corners coincide.
class RandomPaths {
public:
    // The grid is drawn from random, which must therefore stay declared before it. One seed in
    // three or so gets the fine grid, the others 2 to 9 steps.
    RandomPaths(unsigned seed, bool curves) : random(seed), grid(Pick(3) == 0 ? 1000 : 2 + Pick(8))
    {
        for (int path = 0, n = 1 + Pick(4); path < n; ++path) {
            text.emplace_back();
            for (int subpath = 0, m = 1 + Pick(2); subpath < m; ++subpath)
                AddSubpath(subpath > 0, curves);
        }
    }

    std::vector<std::string> text;
    std::vector<Edge> edges;
    double length = 0;

private:
    static constexpr int kSize = 10000000;

    int Pick(int n) { return int(random() % n); }
    // The division drops the remainder, so coordinates are whole numbers and lose nothing when
    // Write turns them into int. Braces fix the order, x before y, so a seed gives the same
    // points.
    Point RandomPoint() { return {double(Pick(grid + 1) * (kSize / grid)), double(Pick(grid + 1) * (kSize / grid))}; }

    void Write(Point p) { text.back() += std::to_string(int(p.x)) + ',' + std::to_string(int(p.y)) + ' '; }

    void AddSubpath(bool further, bool curves)
    {
        text.back() += further ? "/ " : "";
        const Point start = RandomPoint();
        Point current = start;
        Write(start);
        for (int i = 0, n = 2 + Pick(4); i < n; ++i) {
            if (curves && Pick(2)) {
                const Point b[] = {current, RandomPoint(), RandomPoint(), RandomPoint()};
                text.back() += "c ";
                for (int k = 1; k < 4; ++k)
                    Write(b[k]);
                AddCurve(b);
                current = b[3];
            } else {
                const Point next = RandomPoint();
                Write(next);
                AddEdge(current, next);
                current = next;
            }
        }
        // The text has no closing line, as the engine closes subpaths itself; the count needs the
        // edge.
        AddEdge(current, start);
    }

    void AddCurve(const Point (&b)[4])
    {
        constexpr int kSteps = 32;
        Point last = b[0];
        // The last step has t = 1 and s = 0, which gives b[3] exactly, so the next segment joins
        // without a gap.
        for (int i = 1; i <= kSteps; ++i) {
            const double t = double(i) / kSteps, s = 1 - t;
            const double f[] = {s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t};
            Point p{0, 0};
            for (int k = 0; k < 4; ++k)
                p = {p.x + f[k] * b[k].x, p.y + f[k] * b[k].y};
            AddEdge(last, p);
            last = p;
        }
    }

    void AddEdge(Point a, Point b)
    {
        // Level lines count here although they are not stored, because the allowed deviation grows
        // with the whole outline.
        length += std::hypot(b.x - a.x, b.y - a.y);
        if (a.y < b.y)
            edges.push_back({a, b, int(text.size()) - 1, -1});
        else if (a.y > b.y)
            edges.push_back({b, a, int(text.size()) - 1, 1});
    }

    std::mt19937 random;
    int grid;
};

void CompareAreas(unsigned seed, bool curves, const RunOptions& options, double deviation)
{
    const RandomPaths paths(seed, curves);
    const std::map<Windings, double> areas = CountAreas(paths.edges, int(paths.text.size()));
    for (int32_t rule = kRuleFaces; rule <= kRuleNotExclusion; ++rule) {
        const ArrangementRun run(rule, paths.text, options);
        // Each rule has to run without failure, also those whose areas are not compared below.
        ASSERT_FALSE(run.failure) << "seed " << seed << ", rule " << rule << ": " << run.failure.message;
        if (kRuleFaces < rule && rule < kRuleUnion)
            continue;
        double expected = 0, found = 0;
        for (const auto& [windings, area] : areas)
            expected += IsCovered(rule, windings) ? area : 0;
        for (const RunPath& path : run.paths)
            if (rule != kRuleFaces || path.groups.size() > 1) // the others are enclosed but not covered
                found += path.Area();
        // An outline shifted by some distance changes the area by about that distance times its
        // length, so the tolerance is given per unit of length.
        ASSERT_NEAR(found, expected, deviation * paths.length) << "seed " << seed << ", rule " << rule;
    }
}

} // namespace

TEST(ArrangementArea, IsWhatTheLinesEnclose)
{
    for (unsigned seed = 0; seed < 250; ++seed)
        CompareAreas(seed, false, {1, int32_t(seed % 2), 1}, 1);
}

// The engine's segments stay within the flatness, ours within a few thousandths of a curve.
TEST(ArrangementArea, IsWhatTheCurvesEnclose)
{
    for (unsigned seed = 0; seed < 60; ++seed)
        CompareAreas(seed, true, {1000, int32_t(seed % 2), 1}, 3000);
}
