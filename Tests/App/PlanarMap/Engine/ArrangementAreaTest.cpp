/*
 * Runs the engine on random paths and compares the areas that come out with areas worked out
 * independently. RandomPaths writes each path in two forms at once, as text for ArrangementRun and
 * as straight edges for CountAreas, and both must describe the same outline. CountAreas sums areas
 * by the windings of all paths, clips included, and RandomPaths turns those windings into the
 * groups or coverings that the rules go by. CompareAreas subtracts what came out from what was
 * expected, and the rest has to be near zero.
 */
#include "Tests/App/PlanarMap/Engine/ArrangementRun.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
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

// low.y is less than high.y, because AddEdge leaves out level edges, so At does not divide by
// zero. The direction is 1 for an edge that its path takes downwards and -1 for one taken upwards,
// which gives the square 0,0 10,0 10,10 0,10 the winding 1.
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

// Only the position along a is tested, so a height may also come from where a meets the line of b
// beyond its ends; that merely cuts a slab in two. For 0,0 to 10,10 and 10,0 to 0,10, d is 200 and
// t is 100 / 200, which gives the height 5.
void AddCrossing(const Edge& a, const Edge& b, std::vector<double>& heights)
{
    const Point da{a.high.x - a.low.x, a.high.y - a.low.y}, db{b.high.x - b.low.x, b.high.y - b.low.y};
    const double d = Cross(da, db);
    if (d == 0)
        return;
    const double t = Cross({b.low.x - a.low.x, b.low.y - a.low.y}, db) / d;
    if (t > 0 && t < 1)
        heights.push_back(a.low.y + t * da.y);
}

std::map<Windings, double> CountAreas(const std::vector<Edge>& edges, std::size_t paths)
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
        const double height = heights[i + 1] - heights[i], middle = heights[i] + height / 2;
        if (height < 1e-6)
            continue;
        row.clear();
        for (const Edge& e : edges)
            if (e.low.y < middle && middle < e.high.y)
                row.push_back({e.At(middle), &e});
        std::sort(row.begin(), row.end());
        Windings w(paths);
        for (std::size_t k = 0; k + 1 < row.size(); ++k) {
            w[row[k].second->path] += row[k].second->direction;
            // Within a slab the edges are straight and do not cross, so the width at the middle
            // times the height is the area between two neighbours. Windings add up from the left;
            // right of the last edge they are back at zero, as every subpath is closed.
            areas[w] += (row[k + 1].first - row[k].first) * height;
        }
    }
    return areas;
}

bool IsCovered(int32_t rule, const Windings& w)
{
    const auto covering = std::count_if(w.begin(), w.end(), [](int n) { return n != 0; });
    const bool odd = std::any_of(w.begin(), w.end(), [](int n) { return n % 2 != 0; });
    const bool first = covering == 1 && w.front() != 0, last = covering == 1 && w.back() != 0;
    if (covering == 0)
        return false;
    switch (rule) {
    case kRuleUnion:
        return true;
    case kRuleEvenOddUnion:
        return odd;
    case kRuleNotEvenOddUnion:
        return !odd;
    case kRuleIntersection:
        return covering == std::ssize(w);
    case kRuleNotIntersection:
        return covering < std::ssize(w);
    case kRuleFirst:
        return first;
    case kRuleNotFirst:
        return !first;
    case kRuleLast:
        return last;
    case kRuleNotLast:
        return !last;
    case kRuleExclusion:
        return covering % 2 == 1;
    default:
        return covering % 2 == 0;
    }
}

struct Kind {
    bool curves;
    int size;   // of the square that holds everything
    int jitter; // how far points miss the grid
    int32_t flatness;
};

// Paths on a grid, a coarse one making points, edges and corners coincide; some clip those behind them.
class RandomPaths {
public:
    // random is declared before grid, which already draws from it here. kind is kept as a
    // reference and has to outlive the object.
    RandomPaths(unsigned seed, const Kind& kind) : random(seed), kind(kind), grid(Pick(3) == 0 ? 1000 : 2 + Pick(8))
    {
        for (int path = 0, n = 1 + Pick(4); path < n; ++path) {
            text.emplace_back();
            clippedBy.push_back(openClips.empty() ? -1 : openClips.back());
            for (int subpath = 0, m = 1 + Pick(2); subpath < m; ++subpath)
                AddSubpath(subpath > 0);
            // Only now does isClip grow: up to here its size is the index of the current path,
            // which AddEdge relies on.
            isClip.push_back(Pick(6) == 0);
            if (isClip[path]) {
                text.back() += "clip";
                openClips.push_back(path);
            } else if (!openClips.empty() && Pick(3) == 0) {
                // This entry of text is no path, which is why Count goes by isClip and not by
                // text.
                text.push_back("endclip");
                openClips.pop_back();
            }
        }
    }

    // What is left of the paths that are no clips where their clips are taken into account.
    Windings Clipped(const Windings& w) const
    {
        Windings covering;
        // A path that is clipped away stays in the list as 0, since the intersection rules compare
        // with the number of paths, and first and last go by position.
        for (std::size_t path = 0; path < w.size(); ++path)
            if (!isClip[path])
                covering.push_back(IsClippedAway(w, int(path)) ? 0 : w[path]);
        return covering;
    }
    // The groups by which the engine tells them.
    std::vector<int32_t> Groups(const Windings& w) const
    {
        // Group 1 belongs to every face, and path i has the group i + 2. Clips use up a number
        // too, so with a clip in front the next path is 3.
        std::vector<int32_t> groups = {1};
        for (std::size_t path = 0; path < w.size(); ++path)
            if (!isClip[path] && w[path] != 0 && !IsClippedAway(w, int(path)))
                groups.push_back(int32_t(path) + 2);
        return groups;
    }
    std::size_t Count() const { return isClip.size(); }

    std::vector<std::string> text;
    std::vector<Edge> edges;
    double length = 0;

private:
    using Cubic = std::array<Point, 4>;

    bool IsClippedAway(const Windings& w, int path) const
    {
        const int clip = clippedBy[path];
        // A path is also hidden where its clip is itself clipped away. clippedBy refers to an
        // earlier path, so the recursion ends.
        return clip >= 0 && (w[clip] == 0 || IsClippedAway(w, clip));
    }

    int Pick(int n) { return int(random() % n); }
    double RandomCoordinate()
    {
        const int at = Pick(grid + 1) * (kind.size / grid) + Pick(2 * kind.jitter + 1) - kind.jitter;
        return std::clamp(at, 0, kind.size) - kind.size / 2;
    }
    Point RandomPoint()
    {
        const double x = RandomCoordinate();
        return {x, RandomCoordinate()};
    }

    void Write(Point p) { text.back() += std::to_string(int(p.x)) + ',' + std::to_string(int(p.y)) + ' '; }

    void AddSubpath(bool further)
    {
        text.back() += further ? "/ " : "";
        const Point start = RandomPoint();
        Point current = start;
        Write(start);
        for (int i = 0, n = 2 + Pick(4); i < n; ++i) {
            if (kind.curves && Pick(2)) {
                AddCurve(current);
            } else {
                const Point next = RandomPoint();
                Write(next);
                AddEdge(current, next);
                current = next;
            }
        }
        // The text needs no closing line, as FeedPath closes each subpath, but the edges do.
        AddEdge(current, start);
    }

    // A new one or, at the end of a line, an earlier one again in either direction.
    void AddCurve(Point& current)
    {
        Cubic b = {current, RandomPoint(), RandomPoint(), RandomPoint()};
        if (!cubics.empty() && Pick(3) == 0) {
            b = cubics[Pick(int(cubics.size()))];
            if (Pick(2))
                std::reverse(b.begin(), b.end());
            Write(b[0]);
            AddEdge(current, b[0]);
        }
        cubics.push_back(b);
        text.back() += "c ";
        for (int k = 1; k < 4; ++k)
            Write(b[k]);
        AddEdges(b);
        current = b[3];
    }

    void AddEdges(const Cubic& b)
    {
        constexpr int kSteps = 32;
        Point last = b[0];
        for (int i = 1; i <= kSteps; ++i) {
            // At the last step t is 1 and the weights are 0, 0, 0 and 1, so the polyline ends
            // exactly on b[3], where the next piece starts.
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
        length += std::hypot(b.x - a.x, b.y - a.y);
        const int path = int(isClip.size());
        if (a.y < b.y)
            edges.push_back({a, b, path, -1});
        else if (a.y > b.y)
            edges.push_back({b, a, path, 1});
    }

    std::mt19937 random;
    const Kind& kind;
    int grid;
    std::vector<Cubic> cubics;
    std::vector<int> openClips;
    std::vector<int> clippedBy; // for each path, or -1
    std::vector<bool> isClip;
};

// `deviation` is how far off an edge may be.
void CompareAreas(unsigned seed, const Kind& kind, double deviation)
{
    const RandomPaths paths(seed, kind);
    const std::map<Windings, double> areas = CountAreas(paths.edges, paths.Count());
    const RunOptions options = {kind.flatness, int32_t(seed % 2), 1};
    for (int32_t rule = kRuleFaces; rule <= kRuleNotExclusion; ++rule) {
        const ArrangementRun run(rule, paths.text, options);
        ASSERT_FALSE(run.failure) << "seed " << seed << ", rule " << rule << ": " << run.failure.message;
        // The rules between these two only have to run without a failure.
        if (kRuleFaces < rule && rule < kRuleUnion)
            continue;
        // By the paths that cover it; the boolean rules don't tell them.
        std::map<std::vector<int32_t>, double> missing;
        for (const auto& [windings, area] : areas) {
            if (rule == kRuleFaces)
                missing[paths.Groups(windings)] += area;
            else if (IsCovered(rule, paths.Clipped(windings)))
                missing[{1}] += area;
        }
        // A face that was not expected makes a new entry with a negative area and so fails as
        // well.
        for (const RunPath& path : run.paths)
            missing[path.groups] -= path.Area();
        if (rule == kRuleFaces)
            missing.erase({1}); // enclosed but not covered
        for (const auto& [groups, area] : missing)
            ASSERT_NEAR(area, 0, deviation * paths.length)
                << "seed " << seed << ", rule " << rule << ", covered by " << testing::PrintToString(groups);
    }
}

constexpr int kUsualSize = 10000000;
// Half of it, 536870909, is the largest coordinate the engine takes; ArrangementTest has 536870910
// refused.
constexpr int kLargestSize = 2 * 536870909;

} // namespace

TEST(ArrangementArea, IsWhatTheLinesEnclose)
{
    const Kind kinds[] = {{false, kUsualSize, 0, 1}, {false, kUsualSize, 2, 1}, {false, kLargestSize, 1, 1}};
    // CompareAreas builds the map incrementally for odd seeds, so the kind changes only with every
    // second seed and meets both ways, 40 seeds for each pairing.
    for (unsigned seed = 0; seed < 240; ++seed)
        CompareAreas(seed, kinds[seed / 2 % 3], 1);
}

// The engine's segments stay within the flatness, ours within a few thousandths of a curve.
TEST(ArrangementArea, IsWhatTheCurvesEnclose)
{
    const Kind kinds[] = {{true, kUsualSize, 0, 1000}, {true, kUsualSize, 2, 5000}};
    for (unsigned seed = 0; seed < 60; ++seed)
        CompareAreas(seed, kinds[seed / 2 % 2], kUsualSize * 0.0005);
}
