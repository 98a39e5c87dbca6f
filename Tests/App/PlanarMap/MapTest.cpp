/*
 * Feeds thousands of random arrangements of lines and cubics to the map engine and checks that
 * each comes out planar. Closed and open rings are made as plain point lists, inserted one by one
 * into a fresh map and worked through by ipminc before FindFault looks at the result. One
 * generator with a fixed seed serves all rounds, so the arrangements repeat from run to run, and a
 * failing one is printed in full.
 */
#include "App/PlanarMap/Map.h"

#include "App/PlanarMap/Curve.h"
#include "App/PlanarMap/EngineFailure.h"
#include "App/PlanarMap/EngineMemory.h"
#include "Tests/App/PlanarMap/MapCheck.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

namespace {

struct TestCurve {
    std::vector<iplpnt> points;
    int32_t group;
    bool cubic;
};

ipmcrv* Insert(ipm* m, const TestCurve& curve)
{
    // A cubic hands over its four points; lines also pass one less than the number of points, so
    // four points count as 3.
    return curve.cubic ? ipminsbc3(m, curve.points.data(), curve.group, 0)
                       : ipminsipl(m, curve.points.data(), int32_t(curve.points.size()) - 1, curve.group, 0);
}

std::string Text(const std::vector<TestCurve>& curves)
{
    std::string text;
    for (const TestCurve& curve : curves) {
        text += curve.cubic ? "cubic" : "line";
        for (const iplpnt& p : curve.points)
            text += " " + std::to_string(p.x) + "," + std::to_string(p.y);
        text += " group " + std::to_string(curve.group) + "\n";
    }
    return text;
}

// Closed rings of lines and cubics, now and then an open piece, all on a small grid.
std::vector<TestCurve> RandomCurves(std::mt19937& random, int32_t grid, int32_t unit)
{
    const auto pick = [&random](int32_t n) { return int32_t(random() % n); };
    const auto point = [&] { return iplpnt{pick(grid) * unit, pick(grid) * unit}; };
    std::vector<TestCurve> curves;
    const int32_t groups = 1 + pick(4);
    for (int32_t g = 2; g < 2 + groups; ++g) {
        const iplpnt start = point();
        iplpnt current = start;
        const int32_t pieces = 1 + pick(5);
        const bool open = pick(8) == 0;
        for (int32_t i = 0; i < pieces; ++i) {
            // The last piece of a closed ring returns to the start. A ring of one piece thus
            // begins and ends in the same point, as a line of no length or as a loop.
            const iplpnt end = i == pieces - 1 && !open ? start : point();
            switch (pick(3)) {
            case 0:
                curves.push_back({{current, end}, g, false});
                break;
            case 1:
                curves.push_back({{current, point(), point(), end}, g, true});
                break;
            case 2:
                curves.push_back({{current, point(), point(), end}, g, false});
                break;
            }
            current = end;
        }
    }
    return curves;
}

} // namespace

TEST(Map, IsPlanarForEveryArrangement)
{
    std::mt19937 random(1);
    for (int32_t round = 0; round < 4000; ++round) {
        // Grids of 2 to 8 places each way make points coincide and lines overlap often. Round 10,
        // for example, has 5 places, 5 units apart.
        const auto curves = RandomCurves(random, 2 + round % 7, 1 + round % 3 * 4);
        ipm* m = nullptr;
        const EngineFailure failure = catch1([&] {
            m = ipmcre(0, 1, nullptr, nullptr);
            for (const TestCurve& curve : curves)
                Insert(m, curve);
            ipminc(m);
        });
        ASSERT_FALSE(failure) << failure.message << "\n" << round << "\n" << Text(curves);
        ASSERT_EQ(FindFault(m), "") << round << "\n" << Text(curves);
        ipmdes(m);
    }
}
