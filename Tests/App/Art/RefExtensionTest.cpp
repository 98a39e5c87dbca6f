/*
 * Checks an extension that carries three separate pieces of art: a list, a single object, and a
 * second list that only index shifts reach. NewExtension gives them the attribute indexes 1, 2 and
 * 3, and IndexesOf reads these back as one string of digits. The tests compare that string after
 * cloning, shifting and replacing, so a piece that was missed or touched by mistake shows as a
 * wrong digit.
 */
#include "App/Art/RefExtension.h"

#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

namespace {

std::unique_ptr<ArtList> NewList(int32_t attrIndex)
{
    std::unique_ptr<ArtList> list(new ArtList);
    list->Append(NewSquare(0, 0));
    list->SetAttrIndex(nullptr, attrIndex, false);
    return list;
}

std::unique_ptr<RefExtension> NewExtension()
{
    std::unique_ptr<RefExtension> extension(new RefExtension(3));
    extension->depth = 12;
    extension->artList = NewList(1);
    extension->art.reset(NewSquare(20, 0));
    extension->art->SetAttrIndex(nullptr, 2, false);
    extension->memoryList = NewList(3);
    return extension;
}

std::string IndexesOf(const RefExtension& extension)
{
    return std::to_string((*extension.artList)[0]->GetAttrIndex()) + std::to_string(extension.art->GetAttrIndex()) +
           std::to_string((*extension.memoryList)[0]->GetAttrIndex());
}

TEST(RefExtension, ItsCopyHasArtOfItsOwn)
{
    std::unique_ptr<RefExtension> extension = NewExtension();
    const unsigned before = CountArtObjects();
    // Each round lets one more allocation succeed before the fault, so the failure moves through
    // Clone step by step until a round passes without it.
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes, 1);
        std::unique_ptr<RefExtension> copy(extension->Clone());
        if (!fault.Struck()) {
            // The source goes before the copy is read, so that the copy has to stand on its own
            // art.
            extension.reset();
            ASSERT_TRUE(copy);
            EXPECT_EQ(copy->kind, kGeneratorExtrude);
            EXPECT_EQ(copy->setting1, 3);
            EXPECT_EQ(copy->depth, 12);
            EXPECT_EQ(IndexesOf(*copy), "123");
            break;
        }
        EXPECT_FALSE(copy);
        EXPECT_EQ(CountArtObjects(), before);
    }
    const std::unique_ptr<RefExtension> empty(RefExtension().Clone());
    ASSERT_TRUE(empty);
    EXPECT_FALSE(empty->artList || empty->art || empty->memoryList);
}

TEST(RefExtension, OnlyAShiftReachesTheArtThatIsNotPartOfTheDocument)
{
    const std::unique_ptr<RefExtension> extension = NewExtension();
    extension->ShiftAttrIndexes(1);
    EXPECT_EQ(IndexesOf(*extension), "234");
    IntList indexes;
    EXPECT_EQ(extension->CollectAttrIndexes(indexes), 0);
    ASSERT_EQ(indexes.Count(), 2);
    // Only the first collected index is changed, and the cursor returns to the start for reading:
    // 234 becomes 734.
    indexes[0] = 7;
    indexes.SetCursor(0);
    extension->TakeAttrIndexes(nullptr, indexes);
    EXPECT_EQ(IndexesOf(*extension), "734");
    extension->SetAttrIndex(nullptr, 5);
    EXPECT_EQ(IndexesOf(*extension), "554");
}

} // namespace
