/*
 * Seeds the generator and compares its next five numbers with fixed lists. Seed 1 comes round
 * again after seed 0, so numbers drawn earlier must leave no trace.
 */
#include "App/System/Random.h"

#include <gtest/gtest.h>

TEST(Random, RepeatsASequenceFromItsSeed)
{
    const struct {
        uint32_t seed;
        int32_t numbers[5];
    } cases[] = {
        {1, {41, 18467, 6334, 26500, 19169}},
        {0, {38, 7719, 21238, 2437, 8855}},
        {1, {41, 18467, 6334, 26500, 19169}},
    };
    for (const auto& c : cases) {
        SeedRandom(c.seed);
        for (const int32_t number : c.numbers)
            EXPECT_EQ(NextRandom(), number) << "seed " << c.seed;
    }
}
