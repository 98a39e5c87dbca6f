/*
 * Checks the engine's random generator against known values, and its sort and search against
 * std::sort. ranset sets a new seed and returns the state before it, so the tests can read the
 * state without advancing it. The search is tried with numbers that are there and with some that
 * are not.
 */
#include "App/PlanarMap/Support/EngineSort.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

TEST(EngineRandom, IsTheMinimalStandardGenerator)
{
    ranset(1);
    EXPECT_EQ(rannxt(), 16807);
    for (int i = 1; i < 10000; ++i)
        rannxt();
    EXPECT_EQ(ranset(-5), 1043618065); // the published 10,000th value
    // The answer 1 is what -5 was turned into. 2147483647 is the generator's modulus; kept as the
    // state, it would make every later number 0.
    EXPECT_EQ(ranset(2147483647), 1);
    EXPECT_NE(rannxt(), rannxt());
}

TEST(EngineSort, SortsAndFindsWhateverTheOrderAtTheStart)
{
    const auto compare = [](int32_t a, int32_t b) { return (a > b) - (a < b); };
    std::mt19937 random(1);
    for (const int32_t n : {0, 1, 2, 3, 10, 1000, 20000}) {
        for (const int32_t values : {1, 5, 1000000}) {
            std::vector<int32_t> numbers(n);
            for (int32_t& number : numbers)
                number = random() % values * 2;
            std::vector<int32_t> expected = numbers;
            std::sort(expected.begin(), expected.end());
            for (int again = 0; again < 2; ++again) { // the second time it is sorted already
                srtran(numbers.data(), n, compare);
                ASSERT_EQ(numbers, expected) << n << " of " << values;
            }
            for (int32_t i = 0; i < n; i += 97) {
                const int32_t* found = srtfin(numbers[i], numbers.data(), n, compare);
                ASSERT_TRUE(found && *found == numbers[i]);
                ASSERT_EQ(srtfin(numbers[i] + 1, numbers.data(), n, compare), nullptr);
            }
            EXPECT_EQ(srtfin(-1, numbers.data(), n, compare), nullptr);
        }
    }
}
