/*
 * Runs a heap of limited size, whose items are removed by handle, against a sorted multiset that
 * serves as the model. Further tests fix the order in which handles are given out and the
 * behaviour when the heap gets no memory. A handle is never 0: that is the answer for a full heap
 * and for the top of an empty one.
 */
#include "App/System/SweepHeap.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>
#include <map>
#include <random>
#include <set>
#include <vector>

static int Compare(int a, int b)
{
    return a < b ? kComesBefore : a == b ? kComesEqual : kComesAfter;
}

TEST(SweepHeap, TopIsTheFirstItemWhateverWasRemoved)
{
    // In the first pass Heapify meets an empty heap, in the second 200 items appended without
    // order.
    for (const bool bulk : {false, true}) {
        SweepHeap<int> heap(300);
        std::mt19937 random(3);
        std::map<int, int> itemOfHandle;
        std::multiset<int> items;
        const auto add = [&](int handle, int item) {
            // Fails if a handle is given out while another item still has it.
            ASSERT_TRUE(itemOfHandle.emplace(handle, item).second);
            items.insert(item);
        };
        for (int i = 0; bulk && i < 200; ++i) {
            const int item = static_cast<int>(random() % 100);
            add(heap.AppendUnsorted(item), item);
        }
        heap.Heapify(Compare);
        for (int step = 0; step < 5000; ++step) {
            const int item = static_cast<int>(random() % 100);
            if (random() % 2) {
                const int handle = heap.Insert(item, Compare);
                // The heap has 300 places, so an insertion may fail only when the model holds 300
                // items.
                ASSERT_EQ(handle != 0, items.size() < 300);
                if (handle)
                    add(handle, item);
            } else if (!itemOfHandle.empty()) {
                const auto removed = std::next(itemOfHandle.begin(), random() % itemOfHandle.size());
                heap.Remove(removed->first, Compare);
                heap.Remove(removed->first, Compare); // no longer there
                // Erasing by iterator takes out one item; erasing by value would take all its
                // equals too.
                items.erase(items.find(removed->second));
                itemOfHandle.erase(removed);
            }
            ASSERT_EQ(heap.Count(), static_cast<int>(items.size()));
            if (!items.empty()) {
                // Items are compared and not handles, because which of several equal items comes
                // to the top is left open.
                ASSERT_EQ(heap.ItemOf(heap.Top()), *items.begin());
            }
        }
    }
}

TEST(SweepHeap, GivesReleasedHandlesOutAgainInReverse)
{
    SweepHeap<int> heap(3);
    const auto fill = [&] {
        std::vector<int> handles;
        // The fourth insertion finds the three places taken and gets 0.
        for (int item = 0; item < 4; ++item)
            handles.push_back(heap.Insert(item, Compare));
        return handles;
    };
    EXPECT_EQ(fill(), (std::vector<int>{1, 2, 3, 0}));
    // The handle released last is the first to be used again: releasing 2, 1, 3 leads to 3, 1, 2.
    for (const int handle : {2, 1, 3})
        heap.Remove(handle, Compare);
    EXPECT_EQ(heap.Top(), 0);
    EXPECT_EQ(fill(), (std::vector<int>{3, 1, 2, 0}));
}

TEST(SweepHeap, HoldsNothingWithoutMemory)
{
    for (int successes = 0; successes < 2; ++successes) {
        // Declared before the heap, so that the refusals already hold while the heap is
        // constructed.
        AllocationFault fault(successes);
        SweepHeap<int> heap(5);
        EXPECT_EQ(heap.AppendUnsorted(1), 0);
        heap.Heapify(Compare);
        EXPECT_EQ(heap.Insert(1, Compare), 0);
        EXPECT_TRUE(heap.IsEmpty());
    }
}
