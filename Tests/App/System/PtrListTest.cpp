/*
 * Tests lists that carry their own cursor, and the lists built on them that own their items. A
 * walk calls SetCursor(0), then Current and StepCursor while Remaining is not 0; the tests change
 * the list at various points of it. Others look at how the array grows and moves, what a failed
 * call leaves intact, and who deletes the items.
 */
#include "App/System/PtrList.h"
#include "App/System/AllocationFault.h"
#include "App/System/OwningList.h"
#include "App/System/RecordList.h"

#include <gtest/gtest.h>
#include <vector>

namespace {

std::vector<int> Items(const IntList& list)
{
    return {list.begin(), list.end()};
}

void Fill(IntList& list, int count)
{
    // The values 1 to count show where each item stood at first.
    for (int i = 1; i <= count; ++i)
        ASSERT_EQ(list.Append(i), 0);
}

} // namespace

TEST(PtrList, MovesToALargerArrayAtTheseCounts)
{
    IntList list;
    std::vector<int> growths;
    for (int i = 1; i <= 220; ++i) {
        const int32_t* const array = list.begin();
        list.Append(i);
        if (list.begin() != array)
            growths.push_back(i);
    }
    // Each number is the first item that no longer fitted: the first array holds 5 items, so the
    // sixth moves to one of 10, and the eleventh to one of 25.
    EXPECT_EQ(growths, (std::vector<int>{1, 6, 11, 26, 41, 71, 91, 141, 176, 219}));
    for (int i = 0; i < 220; ++i)
        ASSERT_EQ(list[i], i + 1);
}

TEST(PtrList, AWalkSeesWhatItsBodyChanges)
{
    // After a removal, the next step must land on the item that moved up: with 1 removed, 2 is at
    // index 0 and is visited next. An insertion puts the cursor on the new item, so the step
    // passes it by and 4 is not visited.
    const struct {
        const char* what;
        int at; // the item whose visit changes the list
        void (*change)(IntList&);
        std::vector<int> visited, left;
    } cases[] = {
        {"nothing", 9, [](IntList&) {}, {1, 2, 3}, {1, 2, 3}},
        {"removes the first", 1, [](IntList& l) { l.RemoveAtCursor(); }, {1, 2, 3}, {2, 3}},
        {"removes the second", 2, [](IntList& l) { l.RemoveAtCursor(); }, {1, 2, 3}, {1, 3}},
        {"removes the last", 3, [](IntList& l) { l.RemoveAtCursor(); }, {1, 2, 3}, {1, 2}},
        {"appends at the last", 3, [](IntList& l) { l.Append(4); }, {1, 2, 3, 4}, {1, 2, 3, 4}},
        {"inserts", 2, [](IntList& l) { l.InsertAfterCursor(4); }, {1, 2, 3}, {1, 2, 4, 3}},
        {"walks within the walk",
         2,
         [](IntList& l) {
             // The inner walk runs the list's one cursor to the end. Without the guard to restore
             // it, the outer walk would stop after item 2.
             CursorGuard guard(l);
             for (l.SetCursor(0); l.Remaining(); l.StepCursor())
                 l.Current();
         },
         {1, 2, 3},
         {1, 2, 3}},
    };
    for (const auto& c : cases) {
        IntList list;
        Fill(list, 3);
        std::vector<int> visited;
        for (list.SetCursor(0); list.Remaining(); list.StepCursor()) {
            visited.push_back(list.Current());
            if (list.Current() == c.at)
                c.change(list);
        }
        EXPECT_EQ(visited, c.visited) << c.what;
        EXPECT_EQ(Items(list), c.left) << c.what;
    }
}

TEST(PtrList, InsertsBehindTheCursorAndMovesOntoTheItem)
{
    // The item normally goes to the cursor's index plus one, but not past the end. In the last
    // case two pops leave one item while the cursor was set to 2, so 9 goes to index 1.
    const struct {
        const char* what;
        int count, pops, cursor;
        std::vector<int> items;
        int cursorAfter;
    } cases[] = {
        {"empty, cursor on the first place", 0, 0, 0, {9}, 0},
        {"empty, cursor before the first", 0, 0, -1, {9}, 0},
        {"before the first", 2, 0, -1, {9, 1, 2}, 0},
        {"in the middle", 2, 0, 0, {1, 9, 2}, 1},
        {"at the end", 2, 0, 1, {1, 2, 9}, 2},
        {"with the cursor left behind the end", 3, 2, 2, {3, 9}, 1},
    };
    for (const auto& c : cases) {
        IntList list;
        Fill(list, c.count);
        list.SetCursor(c.cursor);
        for (int i = 0; i < c.pops; ++i)
            list.PopFront();
        EXPECT_EQ(list.InsertAfterCursor(9), 0) << c.what;
        EXPECT_EQ(Items(list), c.items) << c.what;
        EXPECT_EQ(list.Cursor(), c.cursorAfter) << c.what;
    }
}

TEST(PtrList, ThePlaceOfAPoppedItemServesPrependOnly)
{
    IntList list;
    Fill(list, 5);
    EXPECT_EQ(list.PopFront(), 1);
    const int32_t* array = list.begin();
    list.Prepend(7);
    EXPECT_EQ(list.begin(), array - 1);
    EXPECT_EQ(list.PopFront(), 7);
    // Four items lie in an array for five, but the free place is in front. Append does not shift
    // them to use it and moves to a new array instead.
    list.Append(6);
    EXPECT_NE(list.begin(), array);
    list.Prepend(8);
    EXPECT_EQ(Items(list), (std::vector<int>{8, 2, 3, 4, 5, 6}));
}

TEST(PtrList, AnEmptiedListHasNothingToGive)
{
    int item = 0;
    PtrList<int> list;
    list.Append(&item);
    list.SetCursor(0);
    EXPECT_EQ(list.RemoveAtCursor(), &item);
    list.SetCursor(0);
    EXPECT_EQ(list.Current(), nullptr);
    EXPECT_EQ(list.RemoveAtCursor(), nullptr);
    EXPECT_EQ(list.PopFront(), nullptr);
    EXPECT_EQ(list.Count(), 0);
    EXPECT_EQ(list.Append(&item), 0);
    EXPECT_EQ(list.PopFront(), &item);
}

TEST(PtrList, IsUnchangedWhenItCannotGrow)
{
    IntList list;
    // Five items fill the first array, so every call below has to grow it. Reserve(1) fails as
    // well, which shows that it counts places beyond the items present.
    Fill(list, 5);
    list.SetCursor(2);
    AllocationFault fault(0);
    EXPECT_EQ(list.Append(9), 1);
    EXPECT_EQ(list.Prepend(9), 1);
    EXPECT_EQ(list.InsertAfterCursor(9), 1);
    EXPECT_EQ(list.Reserve(1), 1);
    EXPECT_EQ(list.Reserve(INT32_MAX), 1);
    EXPECT_EQ(Items(list), (std::vector<int>{1, 2, 3, 4, 5}));
    EXPECT_EQ(list.Cursor(), 2);
    // Remaining counts up to 0: cursor 2 minus 5 items is -3.
    EXPECT_EQ(list.Remaining(), -3);
}

TEST(PtrList, SortsItsItemsAndResetsTheCursor)
{
    IntList list;
    for (const int item : {31, 12, 32, 11, 22})
        list.Append(item);
    list.SetCursor(3);
    // Comparing tens alone makes 12 and 11 equal, as well as 31 and 32, so their order in the
    // result shows that the sort is stable.
    list.Sort([](const void* a, const void* b) {
        return *static_cast<const int32_t*>(a) / 10 - *static_cast<const int32_t*>(b) / 10;
    });
    EXPECT_EQ(Items(list), (std::vector<int>{12, 11, 22, 31, 32}));
    EXPECT_EQ(list.Cursor(), 0);
    // Five items are there, yet nothing remains to be walked until SetCursor is called again.
    EXPECT_EQ(list.Remaining(), 0);
}

TEST(PtrList, HandsItsArrayOver)
{
    IntList from, to, copy;
    Fill(from, 3);
    from.SetCursor(1);
    to.TakeOver(from);
    // The array and the cursor are now with the other list, so this one lets go of them.
    from.Detach();
    EXPECT_TRUE(from.IsEmpty());
    EXPECT_EQ(to.Current(), 2);
    copy.CopyFrom(to);
    EXPECT_EQ(to.Cursor(), 1);
    EXPECT_EQ(Items(copy), Items(to));
}

namespace {

struct Counted {
    explicit Counted(int& alive) : alive(alive) { ++alive; }
    virtual ~Counted() { --alive; }
    int& alive;
};

} // namespace

TEST(OwningList, DeletesItsItemsAndSkipsNull)
{
    int alive = 0;
    {
        OwningList<Counted> list;
        for (int i = 0; i < 3; ++i)
            list.Append(new Counted(alive));
        list.Append(nullptr);
        list.DeleteAll();
        EXPECT_EQ(alive, 0);
        list.Append(new Counted(alive));
    }
    EXPECT_EQ(alive, 0);
}

TEST(RecordList, OwnsWhatLiesBelowItsRecords)
{
    const void* deepest;
    {
        RecordList list;
        list.Append(new IndexRecord(3, new RecordList));
        list[0]->sub->Append(new IndexRecord(7));
        // Kept as an address to compare, not to follow, since the record is gone after this scope.
        deepest = (*list[0]->sub)[0];
    }
    // Its place is handed out again before the pool grows.
    bool isFree = false;
    RecordList next;
    // The new records stay in the list, so no place can come up twice and the free ones are used
    // up in turn. A record that was still held would not turn up among them.
    for (int i = 0; i < 1000; ++i) {
        next.Append(new IndexRecord);
        isFree |= next[i] == deepest;
    }
    EXPECT_TRUE(isFree);
}
