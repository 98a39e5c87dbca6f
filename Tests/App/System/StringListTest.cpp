/*
 * Checks a list that owns copies of its strings and can tell whether a string is new to it, and
 * then the functions that allocate and copy single strings. Strings taken out of the list belong
 * to the caller, who has to release them.
 */
#include "App/System/StringList.h"
#include "App/System/Allocation.h"
#include "App/System/AllocationFault.h"
#include "App/System/Strings.h"

#include <gtest/gtest.h>
#include <string>

TEST(StringList, KeepsCopiesOfStringsThatAreNew)
{
    StringList list;
    // A string that is already there also gives 0 but leaves the count alone. Case matters, so
    // "times" is new beside "Times", and an empty string is refused with 1.
    const struct {
        const char* string;
        int answer, count;
    } cases[] = {
        {"Times", 0, 1}, {"Times", 0, 1}, {"Arial", 0, 2}, {"Times", 0, 2}, {"times", 0, 3}, {"", 1, 3},
    };
    for (const auto& c : cases) {
        std::string passing = c.string;
        EXPECT_EQ(list.AddUnique(passing.c_str()), c.answer) << c.string;
        // Overwrites the caller's string, so a list that had kept only the pointer would no longer
        // know "Times" in the next case.
        passing.assign(passing.size(), '#');
        EXPECT_EQ(list.Count(), c.count) << c.string;
    }
    EXPECT_FALSE(list.IsNew("Arial"));
    EXPECT_STREQ(list.Current(), "Arial");
}

TEST(StringList, ForgetsTheStringAddedLastWithItsOwner)
{
    StringList list;
    list.Add("one");
    // The same string is added again after each way of emptying the list; a remembered last string
    // would make IsNew answer false.
    list.DeleteAll();
    EXPECT_TRUE(list.IsNew("one"));
    list.Add("one");
    list.SetCursor(0);
    ReleaseBlock(list.RemoveAtCursor());
    EXPECT_TRUE(list.IsNew("one"));
    list.Add("one");
    ReleaseBlock(list.PopFront());
    EXPECT_TRUE(list.IsNew("one"));
}

TEST(StringList, IsUnchangedWhenMemoryRunsOut)
{
    // Neither no nor one granted request is enough for an addition, which must then answer 1 and
    // leave nothing behind.
    for (int successes = 0; successes < 2; ++successes) {
        StringList list;
        AllocationFault fault(successes);
        EXPECT_EQ(list.Add("one"), 1);
        EXPECT_TRUE(list.IsEmpty());
        EXPECT_TRUE(list.IsNew("one"));
    }
}

TEST(Strings, AreCopiedWithTheirClosingZero)
{
    EXPECT_EQ(AllocString(0), nullptr);
    EXPECT_EQ(DupString(""), nullptr);
    char* copy = DupString("ab");
    EXPECT_STREQ(copy, "ab");
    EXPECT_EQ(GetBlockSize(copy), 3u);
    char buffer[] = "xxxx";
    EXPECT_EQ(CopyString(copy, buffer), 1);
    // Three bytes are written, the closing zero included, and the fourth keeps its 'x'.
    EXPECT_EQ(std::string(buffer, 4), std::string("ab\0x", 4));
    ReleaseBlock(copy);
}
