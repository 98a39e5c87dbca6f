/*
 * Turns path notation into operator calls on an arrangement and records the operators that the
 * engine calls in return. The constructor creates the arrangement with a Recorder as its client,
 * feeds it, runs it and destroys it, after a failure too. Text then writes the recorded points in
 * one settled form, so that results which differ only in where a ring starts, or in which way an
 * edge runs, read the same. Area works on the points themselves.
 */
#include "Tests/App/PlanarMap/Engine/ArrangementRun.h"

#include "App/PlanarMap/Support/EngineMemory.h"

#include <algorithm>
#include <sstream>

namespace {

// The client's side of a run: the operators that the engine calls.
struct Recorder : PathOperatorTable {
    ArrangementRun& run;

    explicit Recorder(ArrangementRun& run) : PathOperatorTable{}, run(run)
    {
        // moveto and extension add to the last path, lineto and curveto to the last subpath, so
        // newpath and moveto have to come before them.
        newpath = [](PathOperatorTable* t) { Run(t).paths.emplace_back(); };
        moveto = [](PathOperatorTable* t, int32_t x, int32_t y) { Run(t).paths.back().subpaths.push_back({{{x, y}}}); };
        lineto = [](PathOperatorTable* t, int32_t x, int32_t y) { Points(t).push_back({x, y}); };
        curveto = [](PathOperatorTable* t, int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3) {
            Points(t).push_back({x1, y1, true});
            Points(t).push_back({x2, y2, true});
            Points(t).push_back({x3, y3});
        };
        closepath = [](PathOperatorTable* t) {
            // The start is kept only once. If a curve closes the ring, its end goes and its two
            // handles stay last; TextFrom and AreaOf then go round to the first point.
            std::vector<RunPoint>& points = Points(t);
            if (points.size() > 1 && points.front().x == points.back().x && points.front().y == points.back().y)
                points.pop_back();
        };
        openpath = [](PathOperatorTable* t) { Run(t).paths.back().subpaths.back().closed = false; };
        endpath = beginclip = endclip = [](PathOperatorTable*) {};
        extension = [](PathOperatorTable* t, const int32_t* args, int32_t, const char* op) {
            Run(t).paths.back().groups.push_back(*args);
            Run(t).paths.back().edge = op == std::string("edgepath");
        };
        comment = [](PathOperatorTable* t, const char* line) { Run(t).comments.push_back(line); };
    }

    static ArrangementRun& Run(PathOperatorTable* t) { return static_cast<Recorder*>(t)->run; }
    static std::vector<RunPoint>& Points(PathOperatorTable* t) { return Run(t).paths.back().subpaths.back().points; }
};

// Needs a start that is no handle. A closed ring of 0,0 and the handles 1,1 and 2,2 reads "0,0 c
// 1,1 2,2 0,0".
std::string TextFrom(const RunSubpath& subpath, std::size_t start)
{
    const std::size_t n = subpath.points.size();
    std::ostringstream text;
    for (std::size_t i = 0; i < n; ++i) {
        const RunPoint& p = subpath.points[(start + i) % n];
        const bool curve = p.handle && !subpath.points[(start + i + n - 1) % n].handle;
        text << (i ? " " : "") << (curve ? "c " : "") << p.x << ',' << p.y;
    }
    // A curve that closes the ring leads back to the first point.
    if (subpath.closed && subpath.points[(start + n - 1) % n].handle)
        text << ' ' << subpath.points[start].x << ',' << subpath.points[start].y;
    return text.str();
}

// Tries every point that is no handle as the start and compares as text, not as numbers: the
// square 5,5 10,5 10,10 5,10 starts at 10,10, as "10,1" sorts before "10,5" and "5". An open
// subpath has its start given.
std::string SmallestText(const RunSubpath& subpath)
{
    if (!subpath.closed)
        return TextFrom(subpath, 0) + " ~";
    std::string smallest;
    for (std::size_t i = 0; i < subpath.points.size(); ++i) {
        const std::string text = subpath.points[i].handle ? "" : TextFrom(subpath, i);
        if (!text.empty() && (smallest.empty() || text < smallest))
            smallest = text;
    }
    return smallest;
}

// Reversing the points turns curves round correctly too, as their two handles stay between their
// ends.
std::string TextOf(const RunSubpath& subpath, bool eitherWay)
{
    if (!eitherWay)
        return SmallestText(subpath);
    RunSubpath reversed = subpath;
    std::reverse(reversed.points.begin(), reversed.points.end());
    return std::min(SmallestText(subpath), SmallestText(reversed));
}

double Cross(const RunPoint& a, const RunPoint& b)
{
    return double(a.x) * b.y - double(a.y) * b.x;
}

// Adds up x dy - y dx along the outline, which is twice the area: a cross product for a line, the
// weighted sum for a cubic. A curve that is really a line, from 30,0 by 20,10 and 10,20 to 0,30,
// gives 0.6 * 600 + 0.3 * 1500 + 0.1 * 900 = 900, the same as the line. Indices wrap, so an open
// subpath counts as if it were closed. The first point must not be a handle.
double AreaOf(const std::vector<RunPoint>& points)
{
    const std::size_t n = points.size();
    const auto at = [&](std::size_t i) { return points[i % n]; };
    double twice = 0;
    for (std::size_t i = 0; i < n;) {
        if (!at(i + 1).handle) {
            twice += Cross(at(i), at(i + 1));
            i += 1;
            continue;
        }
        const RunPoint p0 = at(i), p1 = at(i + 1), p2 = at(i + 2), p3 = at(i + 3);
        twice += 0.6 * (Cross(p0, p1) + Cross(p2, p3)) + 0.3 * (Cross(p0, p2) + Cross(p1, p2) + Cross(p1, p3)) +
                 0.1 * Cross(p0, p3);
        i += 3;
    }
    return twice / 2;
}

} // namespace

double RunPath::Area() const
{
    double area = 0;
    for (const RunSubpath& subpath : subpaths)
        area += AreaOf(subpath.points);
    return area;
}

void FeedPath(PathOperatorTable* in, const std::string& path)
{
    std::istringstream words(path);
    in->newpath(in);
    // Set again after a slash, so that the next point becomes a moveto.
    bool first = true;
    const auto point = [&](const std::string& word) {
        iplpnt p;
        char comma;
        std::istringstream(word) >> p.x >> comma >> p.y;
        return p;
    };
    for (std::string word; words >> word;) {
        if (word == "clip") {
            in->closepath(in);
            in->beginclip(in);
        } else if (word == "/") {
            in->closepath(in);
            first = true;
        } else if (word == "c") {
            std::string w1, w2, w3;
            words >> w1 >> w2 >> w3;
            const iplpnt p1 = point(w1), p2 = point(w2), p3 = point(w3);
            in->curveto(in, p1.x, p1.y, p2.x, p2.y, p3.x, p3.y);
        } else {
            const iplpnt p = point(word);
            (first ? in->moveto : in->lineto)(in, p.x, p.y);
            first = false;
        }
    }
    in->closepath(in);
    in->endpath(in);
}

ArrangementRun::ArrangementRun(int32_t rule, const std::vector<std::string>& input, const RunOptions& options)
    : ArrangementRun(
          rule,
          [&](PathOperatorTable* in) {
              for (const std::string& path : input)
                  path == "endclip" ? in->endclip(in) : FeedPath(in, path);
          },
          options)
{
}

ArrangementRun::ArrangementRun(int32_t rule, const std::function<void(PathOperatorTable*)>& feed,
                               const RunOptions& options)
    : rule(rule)
{
    Recorder out(*this);
    // Declared outside the guarded call: it stays null if the creation fails, and can still be
    // destroyed if the feeding or the run does.
    PlanarArrangement* in = nullptr;
    failure = catch1([&] {
        in = ipmarrcre(&out, 20480, options.flatness, options.incremental, options.statistics, rule);
        feed(in);
        ipmarrrun(in);
    });
    if (in)
        ipmarrdes(in);
    alloc1flush();
}

std::vector<std::string> ArrangementRun::Text() const
{
    std::vector<std::string> lines;
    for (const RunPath& path : paths) {
        std::string line;
        std::vector<int32_t> groups = path.groups;
        if (rule == kRuleVertices) // which edge comes first around a vertex is open
            std::sort(groups.begin(), groups.end());
        for (const int32_t group : groups)
            line += std::to_string(group) + ' ';
        // From kRuleUnion on the groups are left out, and a line is the outline alone.
        if (rule >= kRuleUnion)
            line.clear();
        // "1 2 " becomes "1 2:", and the blank behind it comes with the first subpath.
        if (!line.empty())
            line.back() = ':';
        // The direction of an edge is left open, but under kRuleCurves it has to be that of the
        // path.
        for (const RunSubpath& subpath : path.subpaths)
            line += (&subpath != &path.subpaths[0] ? " / "
                     : line.empty()                ? ""
                                                   : " ") +
                    TextOf(subpath, path.edge && rule != kRuleCurves);
        lines.push_back(line);
    }
    return lines;
}

std::vector<std::string> ArrangementRun::SortedText() const
{
    std::vector<std::string> lines = Text();
    std::sort(lines.begin(), lines.end());
    return lines;
}

double ArrangementRun::Area() const
{
    double area = 0;
    for (const RunPath& path : paths)
        area += path.Area();
    return area;
}
