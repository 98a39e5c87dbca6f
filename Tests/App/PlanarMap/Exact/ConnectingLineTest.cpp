/*
 * Checks the order of the curves waiting to be inserted and the lines that connect their starts to
 * the frame. WaitingMap hands single segments to a map without having them inserted at once, so
 * their records can be looked at, sorted and rearranged. The connecting lines are drawn from the
 * sorted records, and only then are the curves themselves traced. The map is searched for faults
 * after both steps.
 */
#include "App/PlanarMap/Exact/ConnectingLine.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Tracing.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/ReducedCurve.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "Tests/App/PlanarMap/Engine/MapCheck.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// A map that still waits for its curves, single segments given by their ends.
class WaitingMap {
public:
    explicit WaitingMap(const std::vector<std::pair<iplpnt, iplpnt>>& segments)
    {
        for (const auto& [start, end] : segments) {
            const iplpnt points[] = {start, end};
            curves.push_back(ipminsipl(map, points, 1, 2, 0));
        }
    }
    // The destructor destroys the map, so a copy would destroy it a second time.
    WaitingMap(const WaitingMap&) = delete;
    WaitingMap& operator=(const WaitingMap&) = delete;
    ~WaitingMap() { ipmdes(map); }

    std::vector<ipmcrv*> Order() const
    {
        std::vector<ipmcrv*> order;
        for (int32_t i = 0; i < vtrlen(map->rdc); ++i)
            order.push_back(ipmrdccrv(ipmrdcndx(map->rdc, i)));
        return order;
    }
    void DrawLines() { ipmiptcre(ipmrdcsrt(map->rdc), map->bin, ipmedgfv(map->e), map->ts); }

    ipm* map = ipmcre(0, 1, nullptr, nullptr);
    std::vector<ipmcrv*> curves;
};

} // namespace

TEST(ReducedCurve, CurvesThatContinueEachOtherStayInSequence)
{
    // Curve 1 starts where curve 0 ends, and curve 3 where curve 2 ends; curve 4 stands alone.
    WaitingMap m({{{0, 0}, {5, 5}}, {{5, 5}, {9, 0}}, {{1, 1}, {2, 2}}, {{2, 2}, {3, 3}}, {{7, 7}, {8, 8}}});
    const auto record = [&](int32_t i) { return *ipmrdcndx(m.map->rdc, i); };
    EXPECT_EQ(record(0).chn, record(1).chn);
    EXPECT_EQ(record(0).key, record(1).key);
    EXPECT_EQ(record(1).pos, 1);
    EXPECT_EQ(record(2).pos, 0);
    EXPECT_NE(record(1).chn, record(2).chn);

    ipmrdcsrt(m.map->rdc);
    // Sorting goes by the start points, whose x are 0, 1, 2, 5 and 7, and so pulls curves 0 and 1
    // apart. The call after it must bring each chain together again.
    EXPECT_EQ(m.Order(), (std::vector{m.curves[0], m.curves[2], m.curves[3], m.curves[1], m.curves[4]}));
    ipmrdcran(m.map->rdc);
    const auto order = m.Order();
    // Chains may come in any order, so the test looks only at what follows the first curve of
    // each.
    for (const int32_t first : {0, 2}) {
        const auto at = std::find(order.begin(), order.end(), m.curves[first]);
        // Makes sure there is a next element before at[1] reads it.
        ASSERT_NE(at + 1, order.end());
        EXPECT_EQ(at[1], m.curves[first + 1]);
    }
}

TEST(ConnectingLine, LeansToTheLeftByOneUnit)
{
    const iplpnt p = {100, 7};
    iplpnt line[3];
    ipmiptcaiplcre(line, &p);
    EXPECT_TRUE(line[0].x == 101 && line[0].y == -536870911);
    EXPECT_TRUE(line[1].x == 100 && line[1].y == 7);
    EXPECT_TRUE(line[2].x == 99 && line[2].y == 536870911);
}

TEST(ConnectingLine, EveryStartOfAChainGetsOne)
{
    const struct {
        const char* what;
        std::vector<std::pair<iplpnt, iplpnt>> segments;
        int32_t lines;
        int32_t columns; // which share their ends on the frame
    } cases[] = {
        {"one curve", {{{0, 0}, {9, 0}}}, 1, 1},
        {"one start point", {{{0, 0}, {9, 0}}, {{0, 0}, {9, 9}}}, 1, 1},
        {"one above the other", {{{0, 0}, {9, 0}}, {{0, 5}, {9, 9}}}, 2, 1},
        {"side by side", {{{0, 0}, {9, 0}}, {{5, 5}, {9, 9}}}, 2, 2},
        {"one continues the other", {{{0, 0}, {9, 0}}, {{9, 0}, {0, 5}}}, 1, 1},
    };
    for (const auto& c : cases) {
        WaitingMap m(c.segments);
        m.DrawLines();
        EXPECT_EQ(FindFault(m.map), "") << c.what;
        const MapCounts counts = CountMap(m.map);
        // Each line has two parts, one on either side of its start. Starts above one another share
        // the ends but not the parts: with (0, 0) and (0, 5) that makes 4 edges and 4 + 2 + 2 = 8
        // vertices.
        EXPECT_EQ(counts.edges - counts.ordinaryEdges, 2 * c.lines) << c.what;
        EXPECT_EQ(counts.vertices, 4 + c.lines + 2 * c.columns) << c.what;
        // A curve may have no edge yet, for instance one that continues another and gets no line
        // of its own. Where there is an edge, it must begin at the start of the curve.
        for (std::size_t i = 0; i < c.segments.size(); ++i)
            if (ipmedg* e = ipmcrvedg(m.curves[i])) {
                iplpnt start;
                EXPECT_TRUE(iplpnteq(ipmedgpnt(e, &start), &c.segments[i].first)) << c.what;
            }
        ipmtrcins(m.map, m.curves.data(), int32_t(m.curves.size()));
        EXPECT_EQ(FindFault(m.map), "") << c.what;
    }
}
