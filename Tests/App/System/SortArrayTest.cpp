/*
 * Compares SortArray with the standard stable sort and looks up keys with BinarySearch in a short
 * array. Both are given the same comparison of a leading int, which works for the padded elements
 * as well as for plain integers.
 */
#include "App/System/SortArray.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>
#include <vector>

namespace {

template<std::size_t padding>
struct Element {
    int key;
    int place;
    char rest[padding];
};

int CompareKeys(const void* a, const void* b)
{
    // The difference cannot overflow, as the keys in use lie between 0 and 99999.
    return *static_cast<const int*>(a) - *static_cast<const int*>(b);
}

template<std::size_t padding>
void ExpectSorted(int count, int keys)
{
    std::mt19937 random(count);
    std::vector<Element<padding>> elements(count);
    for (int i = 0; i < count; ++i) {
        elements[i].key = static_cast<int>(random() % keys);
        // The place before sorting tells equal keys apart, so comparing places afterwards also
        // proves their order.
        elements[i].place = i;
    }
    auto expected = elements;
    std::ranges::stable_sort(expected, {}, &Element<padding>::key);
    SortArray(elements.data(), elements.size(), CompareKeys);
    for (int i = 0; i < count; ++i)
        ASSERT_EQ(elements[i].place, expected[i].place) << count << " elements, place " << i;
}

} // namespace

TEST(SortArray, SortsAndKeepsTheOrderOfEqualElements)
{
    // With one key all elements are equal, with five many are, and with 100000 few.
    for (const int count : {0, 1, 2, 8, 9, 17, 100, 5000})
        for (const int keys : {1, 5, 100000}) {
            ExpectSorted<4>(count, keys);
            ExpectSorted<2000>(std::min(count, 100), keys);
        }
}

TEST(BinarySearch, FindsTheLastElementNotBehindTheKey)
{
    const int elements[] = {10, 20, 30};
    const struct {
        int count, key, index, lastSign;
    } cases[] = {
        {0, 5, -1, 1},  {3, 5, -1, 1}, {3, 10, 0, 0},  {3, 15, 0, 1},  {3, 20, 1, 0},
        {3, 25, 1, -1}, {3, 30, 2, 0}, {3, 35, 2, -1}, {1, 35, 0, -1},
    };
    for (const auto& c : cases) {
        // In the empty array this may stay as it is, since 99 already has the expected sign 1.
        int last = 99;
        EXPECT_EQ(BinarySearch(elements, c.count, sizeof(int), CompareKeys, &c.key, last), c.index) << c.key;
        EXPECT_EQ((last > 0) - (last < 0), c.lastSign) << c.key;
    }
}
