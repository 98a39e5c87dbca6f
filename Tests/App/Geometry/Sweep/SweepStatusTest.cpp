/*
 * Tests SweepStatus against a plain vector kept in the same order from the bottom up. Each of
 * 20000 steps inserts, swaps or deletes edges in both, or gives one a new end, and then searches
 * both for the first edge that does not lie above a random point. The edge found and the number
 * passed must agree.
 */
#include "App/Geometry/Sweep/SweepStatus.h"

#include "Tests/App/Geometry/Sweep/SweepOutlines.h"

#include <gtest/gtest.h>
#include <vector>

namespace {

struct TestEdge : StatusEdge<TestEdge>, Allocated {
    using StatusEdge::StatusEdge;
};

// The edges lie higher the further up they are, but only roughly: the answers do not rest on their order.
TEST(SweepStatus, PassesTheSameEdgesAsAWalkFromTheBottom)
{
    Draw draw(1);
    // A list, because edges hold on to the addresses of their vertices and later additions must
    // not move them.
    std::list<SweepVertex> points;
    SweepStatus<TestEdge> status;
    std::vector<TestEdge*> order;
    for (int step = 0; step < 20000; ++step) {
        const int place = order.empty() ? 0 : draw.Below(static_cast<int>(order.size()));
        const auto newEnd = [&](double x) -> const SweepVertex& {
            return points.emplace_back(x, place + 10.0 * draw.Below(11));
        };
        // The first 5000 steps delete nothing, so the order grows; after that an insertion is
        // still likelier than a deletion.
        const int action = draw.Below(step < 5000 ? 4 : 6);
        if (action < 3 || order.empty()) {
            const SweepVertex& start = newEnd(draw.Below(5));
            TestEdge* const edge = new TestEdge(start, newEnd(start.x + draw.Below(40) * 5));
            status.InsertBelow(edge, order.empty() ? nullptr : order[place]);
            order.insert(order.begin() + place, edge);
        } else if (action == 3 && place > 0) {
            status.Swap(order[place - 1], order[place]);
            std::swap(order[place - 1], order[place]);
        } else if (action == 3) {
            // Only the lowest edge gets here, and the status is told after its end has changed.
            order[place]->end = &newEnd(order[place]->start->x + 100);
            status.NoteNewEnds(order[place]);
        } else {
            status.Delete(order[place]);
            order.erase(order.begin() + place);
        }

        const SweepVertex point(draw.Below(8), draw.Between(0, order.size() + 120.0));
        const auto liesAbove = [&point](const TestEdge& edge) { return Orient(point, *edge.start, *edge.end) < 0; };
        std::size_t expected = 0;
        // Stops at the first edge that fails, even if higher ones would pass.
        while (expected < order.size() && liesAbove(*order[expected]))
            ++expected;
        int32_t passed = 0;
        const TestEdge* const found = status.FirstNotPassed(point, liesAbove, passed);
        ASSERT_EQ(found, expected < order.size() ? order[expected] : nullptr) << "step " << step;
        ASSERT_EQ(passed, static_cast<int32_t>(expected));
    }
}

} // namespace
