/*
 * Lists addresses with repeats and expects a, b, c, in order of first appearance; the integers
 * themselves hold no values.
 */
#include "App/System/RemoveDuplicateEntries.h"

#include <gtest/gtest.h>
#include <vector>

TEST(RemoveDuplicateEntries, KeepsTheFirstOfEach)
{
    int a, b, c;
    PtrList<int> list;
    for (int* item : {&a, &b, &a, &a, &c, &b, &a})
        list.Append(item);
    RemoveDuplicateEntries(list);
    EXPECT_EQ(std::vector<int*>(list.begin(), list.end()), std::vector<int*>({&a, &b, &c}));
}
