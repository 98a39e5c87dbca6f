/*
 * Checks that a pixel map takes its place and size from a rectangle and copes without a port, and
 * that a named list finds the first record of a name.
 */
#include "App/Art/Picture/PixelMap.h"

#include "App/Art/Paint/NamedList.h"

#include <gtest/gtest.h>

namespace {

class EmptyMap : public PixelMap {
public:
    using PixelMap::PixelMap;

    // The map has no memory behind it, so that its geometry can be tried alone.
    void SetPixel(int, int) override {}
    uint8_t* GetBits() override { return nullptr; }
    int32_t GetRowBytes() const override { return 0; }
};

TEST(PixelMap, LiesWhereItIsPut)
{
    EmptyMap map(32, 7, 5);
    EXPECT_EQ(map.GetRect(), (IntRect{0, 0, 7, 5}));
    EXPECT_EQ(map.SetRect({10, -20, 110, 30}), 0);
    EXPECT_EQ(map.GetOrigin(), (IntPoint{10, -20}));
    // The size follows from the corners: 110 - 10 = 100 and 30 + 20 = 50.
    EXPECT_EQ(map.GetSize(), (IntPoint{100, 50}));
    EXPECT_EQ(map.GetRect(), (IntRect{10, -20, 110, 30}));
}

TEST(PixelMap, HasNoPortWhereNoneCanBeOpened)
{
    EmptyMap map;
    EXPECT_EQ(map.CreatePort(), nullptr);
    map.DeletePort();
    EXPECT_EQ(map.port, nullptr);
}

TEST(NamedList, FindsTheFirstOfAName)
{
    struct Record {
        int value;
        const char* name;
    };
    // The nameless record comes first, so every search has to get past it. The name "ab" guards
    // against matching by the beginning.
    Record records[] = {{0, nullptr}, {1, "a"}, {2, "ab"}, {3, "a"}};
    NamedList<Record> list;
    EXPECT_EQ(list.Find("a"), nullptr);
    for (Record& record : records)
        list.Append(&record);
    EXPECT_EQ(list.Find("a"), &records[1]);
    EXPECT_EQ(list.Find("ab"), &records[2]);
    EXPECT_EQ(list.Find("abc"), nullptr);
}

} // namespace
