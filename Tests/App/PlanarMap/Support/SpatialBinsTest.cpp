/*
 * Tests a grid of cells that finds an item near a point. The bins reach the items through the
 * three callbacks given to iplbincre, which read the point, read the link to the next item and set
 * that link. iplbinbld lays the grid over the items inserted so far; while no grid is laid, a
 * search answers with base. The items belong to the tests and are linked by address, so a vector
 * must not grow once its items are inserted.
 */
#include "App/PlanarMap/Support/SpatialBins.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

namespace {

struct Item {
    iplpnt point;
    void* next = nullptr;
};

class SpatialBins : public testing::Test {
protected:
    SpatialBins()
        : bins(iplbincre(
              &base, [](void* item, iplpnt* p) { *p = static_cast<Item*>(item)->point; },
              [](void* item) { return static_cast<Item*>(item)->next; },
              [](void* item, void* next) { static_cast<Item*>(item)->next = next; }))
    {
    }
    ~SpatialBins() override { iplbindes(bins); }

    void Insert(std::vector<Item>& items)
    {
        for (Item& item : items)
            iplbinins(bins, &item);
    }
    void* Find(iplpnt p) { return iplbinfin(bins, &p); }

    Item base{};
    iplbin* bins;
};

} // namespace

TEST_F(SpatialBins, KeepAboutOneItemToACell)
{
    // m is the square root of the count, rounded down: 8 gives 2, 9 and 10 give 3, 100 gives 10.
    const struct {
        int32_t count, cells;
    } cases[] = {{0, 0}, {1, 1}, {8, 2}, {9, 3}, {10, 3}, {100, 10}};
    for (const auto& c : cases) {
        std::vector<Item> items(c.count, Item{{0, 0}});
        for (int32_t i = 0; i < c.count; ++i)
            items[i].point = {i % 11, 0};
        Insert(items);
        iplbinbld(bins);
        EXPECT_EQ(bins->m, c.cells) << c.count;
        EXPECT_TRUE(c.count != 10 || (bins->w == 3 && bins->h == 1));
        for (Item& item : items)
            iplbindel(bins, &item);
    }
}

TEST_F(SpatialBins, RebuildOnlyWhenTheCountLeavesItsRange)
{
    std::vector<Item> items(19, Item{{0, 0}});
    for (int32_t i = 0; i < 19; ++i)
        items[i].point = {i, i};
    for (int32_t i = 0; i < 9; ++i)
        iplbinins(bins, &items[i]);
    iplbinrebld(bins);
    ASSERT_EQ(bins->m, 3);
    // With m at 3 the grid lasts down to 5 items and is laid anew at 4; with m at 2 it lasts up to
    // 8 and changes at 9. The gap keeps a count that swings by one or two from forcing a rebuild
    // each time.
    for (int32_t i = 8; i >= 5; --i)
        iplbindel(bins, &items[i]);
    EXPECT_EQ(iplbinrebld(bins)->m, 3); // 5 items
    iplbindel(bins, &items[4]);
    EXPECT_EQ(iplbinrebld(bins)->m, 2); // 4 items
    for (int32_t i = 4; i < 8; ++i)
        iplbinins(bins, &items[i]);
    EXPECT_EQ(iplbinrebld(bins)->m, 2); // 8 items
    iplbinins(bins, &items[8]);
    EXPECT_EQ(iplbinrebld(bins)->m, 3); // 9 items
}

TEST_F(SpatialBins, FindAnItemNearby)
{
    EXPECT_EQ(Find({3, 3}), &base);
    std::vector<Item> items;
    for (int32_t x = 0; x < 20; ++x)
        for (int32_t y = 0; y < 20; ++y)
            items.push_back({{x * 10, y * 10}});
    Insert(items);
    iplbinbld(bins);
    std::mt19937 random(1);
    for (int i = 0; i < 1000; ++i) {
        const iplpnt p{int32_t(random() % 191), int32_t(random() % 191)};
        const iplpnt found = static_cast<Item*>(Find(p))->point;
        EXPECT_TRUE(std::abs(found.x - p.x) <= 10 && std::abs(found.y - p.y) <= 10);
    }
    // The items were added column by column, so index 19 is the point 0, 190, the corner nearest
    // to this one.
    EXPECT_EQ(Find({-1000, 536870911}), &items[19]); // beyond a corner
}

TEST_F(SpatialBins, SearchOnFromAnEmptyCell)
{
    std::vector<Item> items{{{0, 0}}, {{9, 9}}, {{9, 9}}, {{0, 9}}};
    Insert(items);
    iplbinbld(bins);
    ASSERT_EQ(bins->m, 2);
    iplbindel(bins, &items[3]);
    iplbindel(bins, &items[0]);
    // Either item at 9, 9 would do, so the coordinate is compared and not the address.
    EXPECT_EQ(static_cast<Item*>(Find({0, 0}))->point.x, 9);
    iplbinins(bins, &items[0]);
    EXPECT_EQ(Find({9, 0}), &items[1]) << "as far away as the first, and behind it";
}

TEST_F(SpatialBins, FindWhatLiesOutsideTheGridWhenNothingElseIsLeft)
{
    Item first{{0, 0}}, outside{{50, 50}};
    iplbinins(bins, &first);
    iplbinbld(bins);
    iplbinins(bins, &outside);
    // The grid was laid over the first item alone. An item outside it is passed over, even at its
    // exact point, until the grid holds none.
    EXPECT_EQ(Find({50, 50}), &first);
    iplbindel(bins, &first);
    EXPECT_EQ(Find({0, 0}), &outside);
    iplbindel(bins, &outside);
    EXPECT_EQ(catch1([&] { Find({0, 0}); }).code, kEngineCheck);
    EXPECT_STREQ(catch1([&] { iplbindel(bins, &outside); }).message, "(\"iplbindel\", r0)");
}

TEST_F(SpatialBins, AGridThatCannotBeLaidLeavesTheItemsInPlace)
{
    std::vector<Item> items(100, Item{{0, 0}});
    for (int32_t i = 0; i < 100; ++i)
        items[i].point = {i, -i};
    Insert(items);
    iplbinbld(bins);
    alloc1smax = alloc1s;
    const EngineFailure failure = catch1([&] { iplbinbld(bins); });
    // The limit is global, so it must be lifted before the next build. That build and the 100
    // removals after it show that the failure lost no item, as iplbindel fails for one it cannot
    // find.
    alloc1smax = 0;
    EXPECT_EQ(failure.code, kEngineExhausted);
    EXPECT_EQ(Find({5, -5}), &base);
    iplbinbld(bins);
    for (Item& item : items)
        iplbindel(bins, &item);
    EXPECT_EQ(bins->count, 0);
}
