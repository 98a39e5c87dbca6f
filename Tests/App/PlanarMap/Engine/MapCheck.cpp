/*
 * Checks a planar map from the outside: it gathers the half-edges that links reach from one start,
 * then compares links, curves, vertices and faces with exact arithmetic and independent counts.
 * Each public function makes a fresh Checker, whose checks run in a fixed order and stop at the
 * first fault. The order matters: the link check lets later ones follow links without a test, and
 * the arc check fills the curve points and the set of open groups that the geometric checks read.
 * Positions are fractions; floating point serves for sides, ranges and distances.
 */
#include "Tests/App/PlanarMap/Engine/MapCheck.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/PolylineIntersection.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <tuple>
#include <vector>

namespace {

// Coordinates times 64-bit denominators need more than 64 bits. The unsigned type is for products
// that may wrap, which is undefined for the signed one.
__extension__ using Wide = __int128;
__extension__ using UnsignedWide = unsigned __int128;

// The exact point (x / den, y / den).
struct ExactPoint {
    Wide x, y;
    int64_t den;

    long double X() const { return static_cast<long double>(x) / den; }
    long double Y() const { return static_cast<long double>(y) / den; }
};

bool IsSameProduct(Wide a, int64_t b, Wide c, int64_t d)
{
    // Equal in the lowest 128 bits, and too close together to differ above them.
    const long double ab = static_cast<long double>(a) * b, cd = static_cast<long double>(c) * d;
    // If the low 128 bits agree, the true products differ by a multiple of 2^128. The smallest one
    // above zero is four times the bound of 2^126, so rounding can't hide it.
    return UnsignedWide(a) * b == UnsignedWide(c) * d && std::fabs(ab - cd) < 0x1p126L;
}

bool operator==(const ExactPoint& a, const ExactPoint& b)
{
    // Cross-multiplied, so fractions need not be reduced: 1/2 and 2/4 match because 1 * 4 == 2 *
    // 2.
    return IsSameProduct(a.x, b.den, b.x, a.den) && IsSameProduct(a.y, b.den, b.y, a.den);
}

std::vector<iplpnt> PointsOf(ipmcrv* c)
{
    std::vector<iplpnt> points;
    for (int32_t i = 0;;) {
        ipmmonipl run;
        ipmcrvacq(c, ipmmoniplset(&run, nullptr, i, IPLMAX + 1));
        if (run.j == 0)
            return points;
        // The next run begins at index run.j, where this one ends, so its first point is skipped.
        // Runs 0 to 2 and 2 to 4 give three points and then two more.
        points.insert(points.end(), run.p + (i > 0), run.p + (run.j - run.i + 1));
        ipmcrvrel(c, &run);
        i = run.j;
    }
}

class Checker {
public:
    explicit Checker(ipm* m) : map(m) { Gather(); }

    std::string Fault()
    {
        for (const auto check :
             {&Checker::CheckLinks, &Checker::CheckArcs, &Checker::CheckVertices, &Checker::CheckEuler,
              &Checker::CheckCoverage, &Checker::CheckCrossings, &Checker::CheckWinding}) {
            (this->*check)();
            if (!fault.empty())
                return fault;
        }
        return fault;
    }

    MapCounts Counts() const
    {
        MapCounts counts;
        // A vertex is one cycle of v links, a face one cycle of f links.
        counts.vertices = CountCycles([](ipmedg* e) { return e->v; });
        counts.faces = CountCycles([](ipmedg* e) { return e->f; });
        counts.edges = static_cast<int32_t>(edges.size() / 2);
        for (ipmedg* e : edges)
            counts.ordinaryEdges += e->a && e->a->typ == ipmnmlarctyp;
        counts.ordinaryEdges /= 2;
        return counts;
    }

    // Tries vertex, then edge, then face, because a point at a vertex is also on edges, and one on
    // an edge is inside no face. CheckArcs must run only once for each Checker, as its arc counts
    // would add up.
    std::string LocationFault(ipmedg* found, const iplpnt& p)
    {
        CheckArcs();
        if (!known.count(found))
            return "what was found is not in the map";
        const ExactPoint at = {p.x, p.y, 1};
        for (ipmedg* e : edges)
            if (IsAtOrigin(at, e))
                return IsAtOrigin(at, found) ? "" : "the point is a vertex";
        // From the point in a direction that no edge takes: the first edge met borders its face.
        const long double dx = 0.7548776662L, dy = 0.5698402910L;
        long double nearest = INFINITY;
        ipmedg* border = nullptr;
        for (ipmedg* e : edges) {
            const Piece piece = PieceOf(e);
            // PieceOf picks the half that runs along the first curve, so each edge is looked at
            // once, in that direction.
            if (piece.e != e)
                continue;
            const ExactPoint start = OriginOn(e->a), end = OriginOn(ipmedgfv(e)->a);
            const auto onEdge = [&] { return found == e || found == ipmedgfv(e) ? "" : "the point is on an edge"; };
            for (int32_t k = 0; k < piece.n; ++k) {
                if (k > 0 && iplpnteq(&piece.p[k], &p))
                    return onEdge();
                // An edge may begin or end inside a segment, so its exact ends replace the curve
                // points at both tips.
                const long double ax = (k == 0 ? start.X() : piece.p[k].x) - p.x;
                const long double ay = (k == 0 ? start.Y() : piece.p[k].y) - p.y;
                const long double bx = (k == piece.n - 1 ? end.X() : piece.p[k + 1].x) - p.x;
                const long double by = (k == piece.n - 1 ? end.Y() : piece.p[k + 1].y) - p.y;
                const long double sideA = dx * ay - dy * ax, sideB = dx * by - dy * bx;
                // Zero counts as the left side, so a curve that passes the ray exactly in one of
                // its points is met once, not twice.
                if ((sideA < 0) == (sideB < 0))
                    continue;
                const long double t = sideA / (sideA - sideB);
                // With a ray straight to the right, a segment from (3, -1) to (3, 1) relative to
                // the point has the sides -1 and 1, so t is 1/2 and the distance 3. The real
                // direction isn't of length 1, which scales all distances alike.
                const long double distance = (ax + t * (bx - ax)) * dx + (ay + t * (by - ay)) * dy;
                if (std::fabs(distance) < 1e-9L)
                    return onEdge();
                if (distance > 0 && distance < nearest) {
                    nearest = distance;
                    // An edge that goes from the right of the ray to its left has the point on its
                    // own left, where its face lies. Otherwise that holds for the twin.
                    border = sideA < 0 ? e : ipmedgfv(e);
                }
            }
        }
        for (ipmedg* x = border->f; x != border; x = x->f)
            if (x == found)
                return "";
        return found == border ? "" : "the point is in another face";
    }

private:
    void Gather()
    {
        edges.push_back(ipmstaedg(map));
        known.insert(map->e);
        // The vector grows while it is walked, so the loop goes by index. Null links are passed
        // over here and reported by CheckLinks.
        for (std::size_t i = 0; i < edges.size(); ++i)
            for (ipmedg* next : {edges[i]->v, edges[i]->f})
                if (next && known.insert(next).second)
                    edges.push_back(next);
    }

    // Counts the cycles into which a step divides the half-edges, walking from each until a seen
    // one comes up. The links must be set, since a null would be stepped from.
    template<class Step>
    int32_t CountCycles(Step step) const
    {
        std::set<ipmedg*> seen;
        int32_t cycles = 0;
        for (ipmedg* e : edges) {
            cycles += !seen.count(e);
            for (ipmedg* x = e; seen.insert(x).second; x = step(x))
                ;
        }
        return cycles;
    }

    void Report(bool holds, const char* what)
    {
        if (!holds && fault.empty())
            fault = what;
    }

    void CheckLinks()
    {
        std::set<ipmedg*> afterV, afterF;
        for (ipmedg* e : edges) {
            Report(e->v && e->f, "a half-edge lacks a link");
            // The lines below follow both links, so a missing one must end the check here.
            if (!fault.empty())
                return;
            afterV.insert(e->v);
            afterF.insert(e->f);
            Report(ipmedgfv(e) != e && ipmedgfv(ipmedgfv(e)) == e, "twins don't pair up");
            Report(ipmedgts(e, 0) == 0 && e->ts1 == 0, "a stamp word is left behind");
        }
        // Both links lead back into the gathered half-edges, so as many different successors as
        // half-edges means that each has exactly one predecessor, and every chain is a cycle.
        Report(afterV.size() == edges.size() && afterF.size() == edges.size(), "links are no cycles");
    }

    void CheckArcs()
    {
        for (ipmedg* e : edges) {
            ipmedg* const twin = ipmedgfv(e);
            const ipmarc *a0 = e->a, *a1 = twin->a;
            Report(a0 && a1, "a half-edge has no arc");
            for (; a0 && a1; a0 = a0->a, a1 = a1->a) {
                Report(a0->c == a1->c && a0->typ == a1->typ, "the halves of an edge have different curves");
                Report(a0->d != a1->d, "both halves run the same way");
                iplpvl q0, q1;
                ipmarcpvl(a0, e, &q0);
                ipmarcpvl(a1, twin, &q1);
                // With d set the half-edge runs along its curve, so its origin comes before the
                // twin's, otherwise behind it.
                Report(iplpvlcmp(&q0, &q1) == (a0->d ? -1 : 1), "an edge has no extent on its curve");
                Report(a0->cls == uint32_t(iplpvltyp(&q0)), "an arc has the wrong class");
                Report(!a0->a || a0->c->h <= a0->a->c->h, "arcs are out of order");
                Report(a0->typ == ipmnmlarctyp || a0->c->g == 0, "a path is a connecting line");
                // Both halves of an edge pass here, so an edge adds two for each of its curves,
                // and c->a is held against that.
                arcs[a0->c] += 1;
            }
            Report(!a0 && !a1, "the halves of an edge differ in their number of curves");
        }
        for (const auto& [c, count] : arcs)
            Report(c->a == count, "a curve counts its arcs wrongly");
        std::map<std::tuple<int32_t, int32_t, int32_t>, int32_t> ends;
        for (const auto& [c, count] : arcs) {
            const auto& p = points[c] = PointsOf(c);
            // A group is closed when each point starts as many of its curves as it ends. Lines a
            // to b, b to c and c to a balance to 0 everywhere; without the last, a keeps 1 and c
            // keeps -1.
            ++ends[{c->g, p.front().x, p.front().y}];
            --ends[{c->g, p.back().x, p.back().y}];
        }
        open = {0};
        for (const auto& [end, balance] : ends)
            if (balance != 0)
                open.insert(std::get<0>(end));
    }

    bool IsClosed(int32_t group) const { return !open.count(group); }

    // The origin lies num / den of the way along segment a->i. From (0, 0) to (10, 10) with 1 / 2
    // it is (10, 10) over 2, which is (5, 5) without rounding.
    ExactPoint OriginOn(const ipmarc* a) const
    {
        const auto& p = points.at(a->c);
        const iplpnt &from = p[a->i], &to = p[a->i + 1];
        return {Wide(from.x) * a->den + Wide(a->num) * (to.x - from.x),
                Wide(from.y) * a->den + Wide(a->num) * (to.y - from.y), a->den};
    }

    // The segment on which the edge leaves its origin. From inside segment 2 it goes from point 2
    // to 3 with d set, from 3 to 2 without. From the end of that segment (class 1) forward means 3
    // to 4, from its start (class 0) backward means 2 to 1.
    iplpnt DirectionOn(const ipmarc* a) const
    {
        const auto& p = points.at(a->c);
        const int32_t from = a->d ? a->i + (a->cls == 1) : a->i + (a->cls != 0);
        const int32_t to = from + (a->d ? 1 : -1);
        return {p[to].x - p[from].x, p[to].y - p[from].y};
    }

    void CheckVertices()
    {
        for (ipmedg* e : edges) {
            for (const ipmarc* a = e->a; a; a = a->a) {
                // Each half-edge is compared with the next one around the vertex, so the whole
                // ring is tied to one point.
                Report(OriginOn(a) == OriginOn(e->v->a), "a vertex is not one point");
                iplpnt cached;
                ipmarcslp(const_cast<ipmarc*>(a), Other(a, e), &cached);
                const iplpnt direction = DirectionOn(a);
                Report(iplpnteq(&cached, &direction), "an arc caches the wrong direction");
                const iplpnt first = DirectionOn(e->a);
                Report(int64_t(first.x) * direction.y == int64_t(first.y) * direction.x, "the curves of an edge part");
            }
            if (e->v == e)
                continue;
            const int32_t order = ipmedgvocmp(e, e->v);
            Report(order != 0, "two edges leave a vertex in one direction");
        }
        // Around each vertex the order falls exactly once.
        std::set<ipmedg*> seen;
        for (ipmedg* e : edges) {
            int32_t falls = 0, degree = 0;
            for (ipmedg* x = e; seen.insert(x).second; x = x->v) {
                // Right, up and left in a ring compare as -1, -1 and 1, which is one fall. A
                // half-edge alone at its vertex compares as 0 with itself and so falls once too,
                // while a ring that goes round twice falls twice.
                falls += ipmedgvocmp(x, x->v) != -1;
                ++degree;
            }
            Report(degree == 0 || falls == 1, "a vertex is out of order");
        }
    }

    // The twin's arc for the same curve, found by its place in the list. This relies on CheckArcs
    // having found both lists alike.
    static const ipmarc* Other(const ipmarc* a, ipmedg* e)
    {
        const ipmarc* other = ipmedgfv(e)->a;
        for (const ipmarc* x = e->a; x != a; x = x->a)
            other = other->a;
        return other;
    }

    void CheckEuler()
    {
        const MapCounts counts = Counts();
        // The half-edges were gathered along links, so they hang together, and then the sum is 2
        // only if the links describe a drawing in the plane. A single edge gives 2 - 1 + 1.
        Report(counts.vertices - counts.edges + counts.faces == 2, "the map is not one planar part");
    }

    void CheckCoverage()
    {
        std::map<ipmcrv*, std::vector<std::pair<iplpvl, iplpvl>>> pieces;
        // Only arcs that run along their curve are taken, so each stretch is listed once, its
        // start before its end.
        for (ipmedg* e : edges)
            for (const ipmarc* a = e->a; a; a = a->a)
                if (a->d) {
                    iplpvl q0{}, q1{};
                    ipmarcpvl(a, e, &q0);
                    ipmarcpvl(Other(a, e), ipmedgfv(e), &q1);
                    pieces[a->c].push_back({q0, q1});
                }
        for (auto& [c, list] : pieces) {
            std::sort(list.begin(), list.end(),
                      [](const auto& a, const auto& b) { return iplpvlcmp(&a.first, &b.first) < 0; });
            // Each stretch must begin exactly where the one before it ended, which rules out gaps
            // and double cover alike. Curves of group 0 may have holes.
            for (std::size_t i = 1; i < list.size(); ++i)
                Report(iplpvlcmp(&list[i - 1].second, &list[i].first) == 0 || c->g == 0, "a curve has a gap");
            iplpvl start, end;
            iplpvlset(&start, 0, 0);
            iplpvlset(&end, c->n - 1, 1);
            if (c->g != 0)
                Report(iplpvlcmp(&list.front().first, &start) == 0 && iplpvlcmp(&list.back().second, &end) == 0,
                       "a curve is not whole");
            if (c->g > ipminfg)
                Report(c->edg && known.count(c->edg) && ipmedgcrvedg(c->edg, c, &start, 1),
                       "a curve does not know where it starts");
        }
    }

    bool IsAtOrigin(const ExactPoint& p, ipmedg* e) const { return p == OriginOn(e->a); }

    // The points of an edge's first curve around it, and how the edge lies in them.
    struct Piece {
        ipmedg* e;
        const iplpnt* p;
        int32_t i;
        int32_t n;
        iplpvl from;
        iplpvl to;
        iplbox box;
    };

    // Describes the edge along its first curve, whichever half is given. p[0] to p[n] are whole
    // curve points, so the true ends may lie inside the first and last segment. p leads into the
    // points map, which must not change while pieces are in use.
    Piece PieceOf(ipmedg* e) const
    {
        ipmedg* const twin = ipmedgfv(e);
        const ipmarc *a0 = e->a->d ? e->a : twin->a, *a1 = e->a->d ? twin->a : e->a;
        Piece piece = {};
        piece.e = e->a->d ? e : twin;
        ipmarcpvl(a0, e, &piece.from);
        ipmarcpvl(a1, e, &piece.to);
        piece.i = iplpvlflr(&piece.from);
        piece.n = iplpvlcel(&piece.to) - piece.i;
        piece.p = &points.at(a0->c)[piece.i];
        iplpntbox(&piece.box, &piece.p[0], &piece.p[piece.n]);
        return piece;
    }

    void CheckCrossings()
    {
        std::vector<Piece> pieces;
        for (ipmedg* e : edges)
            if (e < ipmedgfv(e))
                pieces.push_back(PieceOf(e));
        iplintlst common;
        for (const Piece& a : pieces)
            for (const Piece& b : pieces) {
                if (&a >= &b || !iplboxovl(&a.box, &b.box))
                    continue;
                common.n = 0;
                iplint(a.p, a.n, a.i, b.p, b.n, b.i, &common);
                // The intersection is taken of whole segments, so it can give points beyond the
                // edges' own ends. CheckCommonPoint drops these.
                for (int32_t k = 0; k < common.n; ++k)
                    CheckCommonPoint(a, common.v[k].a, b, common.v[k].b);
                // Only the ends of the second piece are tried against the first, so both orders
                // are needed.
                CheckOverlap(a, b);
                CheckOverlap(b, a);
            }
        iplintfre(&common);
    }

    void CheckCommonPoint(const Piece& a, const iplpvl& qa, const Piece& b, const iplpvl& qb)
    {
        const auto where = [](const Piece& piece, const iplpvl& q) {
            const int32_t start = iplpvlcmp(&q, &piece.from), end = iplpvlcmp(&q, &piece.to);
            // -1 is off the edge, 0 its start, 1 its end and 2 in between.
            return start < 0 || end > 0 ? -1 : start == 0 ? 0 : end == 0 ? 1 : 2;
        };
        const int32_t inA = where(a, qa), inB = where(b, qb);
        if (inA < 0 || inB < 0)
            return;
        Report(inA != 2 && inB != 2, "edges meet between vertices");
        if (!fault.empty())
            return;
        ipmedg *const ea = inA == 0 ? a.e : ipmedgfv(a.e), *const eb = inB == 0 ? b.e : ipmedgfv(b.e);
        ipmedg* x = ea;
        // Both edges have an end here, so the halves that start in it must share one ring. Coming
        // back to ea without meeting eb means that the point has two vertices.
        while (x != eb && x->v != ea)
            x = x->v;
        Report(x == eb, "two vertices are one point");
    }

    // An end of b inside a segment of a that both lie on.
    void CheckOverlap(const Piece& a, const Piece& b)
    {
        for (ipmedg* e : {b.e, ipmedgfv(b.e)}) {
            const ExactPoint p = OriginOn(e->a);
            if (IsAtOrigin(p, a.e) || IsAtOrigin(p, ipmedgfv(a.e)))
                continue;
            for (int32_t k = 0; k < a.n; ++k) {
                const iplpnt &from = a.p[k], &to = a.p[k + 1];
                const Wide cross =
                    (p.x - Wide(from.x) * p.den) * (to.y - from.y) - (p.y - Wide(from.y) * p.den) * (to.x - from.x);
                if (cross != 0)
                    continue;
                const ExactPoint start = OriginOn(a.e->a), end = OriginOn(ipmedgfv(a.e)->a);
                const auto between = [](long double x0, long double x1, long double x) {
                    return std::min(x0, x1) <= x && x <= std::max(x0, x1);
                };
                // The line goes on past the segment, and the segment may go on past the ends of
                // the edge, so p must be within both.
                const bool onSegment = between(from.x, to.x, p.X()) && between(from.y, to.y, p.Y());
                const bool onEdge = between(start.X(), end.X(), p.X()) && between(start.Y(), end.Y(), p.Y());
                Report(!onSegment || !onEdge, "a vertex lies inside an edge");
            }
        }
    }

    using Windings = std::map<int32_t, int32_t>;

    // Whether machine numbers can tell what lies beside it.
    static bool IsMeasurable(const ExactPoint& p) { return std::fabs(p.X()) + std::fabs(p.Y()) < 1e6L; }

    // How often each group winds around a point close to the left of the half-edge's first segment.
    Windings WindingsBeside(ipmedg* e) const
    {
        const ExactPoint origin = OriginOn(e->a), end = OriginOn(ipmedgfv(e)->a);
        const Piece piece = PieceOf(e);
        long double x1 = end.X(), y1 = end.Y();
        if (piece.n > 1) {
            // A half that runs against the curve meets its points from the back.
            const iplpnt& next = piece.e == e ? piece.p[1] : piece.p[piece.n - 1];
            x1 = next.x;
            y1 = next.y;
        }
        const long double x0 = origin.X(), y0 = origin.Y();
        const long double size = 1 + std::fabs(x0 + x1) + std::fabs(y0 + y1),
                          close = 0x1p-50L * size / std::hypot(x1 - x0, y1 - y0);
        // Half way along the segment and 2^-50 of size to the left, whatever the length. For (0,
        // 0) to (10, 0) size is 11 and the point is (5, 11 * 2^-50).
        const long double x = (x0 + x1) / 2 - (y1 - y0) * close, y = (y0 + y1) / 2 + (x1 - x0) * close;
        Windings windings;
        for (const auto& [c, p] : points)
            for (std::size_t i = 1; i < p.size() && IsClosed(c->g); ++i) {
                // Half-open in y, so a line that passes this height in a curve point counts once,
                // and a level segment doesn't count. Crossings to the right are summed: a
                // counterclockwise ring around the point is crossed once upward, which gives 1.
                const bool up = p[i - 1].y <= y && y < p[i].y, down = p[i].y <= y && y < p[i - 1].y;
                if (!up && !down)
                    continue;
                const long double at =
                    p[i - 1].x + (y - p[i - 1].y) * (p[i].x - p[i - 1].x) / (long double)(p[i].y - p[i - 1].y);
                if (at > x)
                    windings[c->g] += up ? 1 : -1;
            }
        std::erase_if(windings, [](const auto& entry) { return entry.second == 0; });
        return windings;
    }

    void CheckWinding()
    {
        std::map<ipmedg*, Windings> faces; // for every half-edge, of the face on its left
        std::vector<ipmedg*> queue;
        const auto enter = [&](ipmedg* e, const Windings& windings) {
            if (faces.count(e))
                return;
            for (ipmedg* x = e; faces.emplace(x, windings).second; x = x->f)
                queue.push_back(x);
        };
        enter(map->e, {});
        while (!queue.empty()) {
            ipmedg* const e = queue.back();
            queue.pop_back();
            Windings across = faces[e];
            // From the left of e to its right, a curve that runs along e loses one turn and one
            // that runs against it gains one. Leaving a counterclockwise ring turns 1 into 0.
            for (const ipmarc* a = e->a; a; a = a->a)
                if (IsClosed(a->c->g))
                    across[a->c->g] += a->d ? -1 : 1;
            std::erase_if(across, [](const auto& entry) { return entry.second == 0; });
            enter(ipmedgfv(e), across);
            // A face entered before keeps its first windings, so this compares every other way
            // into it.
            Report(faces[ipmedgfv(e)] == across, "the winding around a face depends on the way to it");
        }
        // The windings so far come from links and arc directions alone. Here they are held against
        // the coordinates.
        for (ipmedg* e : edges)
            if (e->a->typ == ipmnmlarctyp && IsMeasurable(OriginOn(e->a)))
                Report(faces[e] == WindingsBeside(e), "a face is not where its curves put it");
    }

    ipm* map;
    std::string fault;
    std::vector<ipmedg*> edges;
    std::set<ipmedg*> known;
    std::map<ipmcrv*, int32_t> arcs;
    std::map<ipmcrv*, std::vector<iplpnt>> points;
    std::set<int32_t> open; // groups with a loose end, around which nothing winds
};

} // namespace

std::string FindFault(ipm* m)
{
    return Checker(m).Fault();
}

std::string FindLocationFault(ipm* m, ipmedg* found, const iplpnt& p)
{
    return Checker(m).LocationFault(found, p);
}

MapCounts CountMap(ipm* m)
{
    return Checker(m).Counts();
}
