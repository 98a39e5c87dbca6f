#pragma once

// What the comparisons of SortedList and SweepHeap answer about their first item.
enum ItemOrder {
    kComesBefore = 0,
    kComesEqual = 1,
    kComesAfter = 2,
};
