/*
 * Checks how winding records are ordered by their groups and how chosen groups are taken out of
 * them, on small records that carry their elements with them on the stack.
 */
#include "App/PlanarMap/Engine/RulePrimitives.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <initializer_list>

namespace {

struct Record : WindingRecord {
    WindingElement room[4];

    Record(std::initializer_list<WindingElement> list) : WindingRecord{int32_t(list.size()), 1}
    {
        std::copy(list.begin(), list.end(), elements());
    }
};

Record Groups(std::initializer_list<int32_t> groups)
{
    Record r{};
    for (const int32_t g : groups)
        r.elements()[r.n++] = {g, 0, 1};
    return r;
}

} // namespace

TEST(RulePrimitives, OrderByTheTopmostDifference)
{
    // Listed in ascending order. {1, 3} comes before {1, 2, 3}: both end in 3, and below that 1 is
    // less than 2, though from the front 3 would exceed 2.
    const Record order[] = {Groups({}), Groups({1}), Groups({1, 2}), Groups({1, 3}), Groups({1, 2, 3})};
    for (int i = 0; i < 5; ++i)
        for (int k = 0; k < 5; ++k)
            EXPECT_EQ(ipmprmfmtcmp(&order[i], &order[k]), (i > k) - (i < k)) << i << ", " << k;
}

TEST(RulePrimitives, TakeOutChosenPathsThatWindEvenly)
{
    Record r{{1, 0, 2}, {2, 1, 2}, {3, 1, -1}, {4, 1, -4}};
    ipmprmrem notTheFrame{[](int32_t g, void*) { return g > 1; }, nullptr};
    EXPECT_EQ(ipmprmeorul(&r, &notTheFrame), 1);
    const int32_t left[] = {2, 0, -1, 0};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(r.elements()[i].w, left[i]) << i;
    // Zero is even too, so elements already cleared still give 1.
    EXPECT_EQ(ipmprmeorul(&r, &notTheFrame), 1);
    Record odd{{1, 0, 1}, {2, 1, 3}};
    EXPECT_EQ(ipmprmeorul(&odd, &notTheFrame), 0);
}
