/*
 * Checks a doubly linked sorted list by turning it into a string of letters after each change. The
 * letters are read from both ends, so that a link which is wrong in one direction only shows up as
 * well. Items that compare as equal differ in case, which makes their order visible.
 */
#include "App/System/SortedList.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace {

// Capital and small letters are equal in order.
int CompareLetters(char a, char b)
{
    // Bit 32 turns a capital letter into its small one: 'D' is 68 and becomes 100, which is 'd'.
    const int difference = (a | 32) - (b | 32);
    return difference < 0 ? kComesBefore : difference == 0 ? kComesEqual : kComesAfter;
}

std::string Letters(const SortedList<char>& list, ListSide from)
{
    std::string letters;
    // The walk starts at one end and goes towards the other until there is no neighbour left.
    const ListSide onward = from == kBefore ? kAfter : kBefore;
    for (auto* node = list.End(from); node; node = list.Neighbour(node, onward))
        letters += list.ItemOf(node);
    return letters;
}

void ExpectLetters(const SortedList<char>& list, const std::string& letters, const char* what)
{
    EXPECT_EQ(Letters(list, kBefore), letters) << what;
    EXPECT_EQ(Letters(list, kAfter), std::string(letters.rbegin(), letters.rend())) << what;
    EXPECT_EQ(list.Count(), static_cast<int>(letters.size())) << what;
}

} // namespace

TEST(SortedList, PutsAnEqualItemBeforeTheOneItFinds)
{
    SortedList<char> list;
    // For example, 'D' put into "bdf" finds 'd' and goes in front of it, which gives "bDdf".
    const struct {
        char letter;
        bool found;
        const char* letters;
    } cases[] = {{'d', false, "d"}, {'b', false, "bd"}, {'f', false, "bdf"}, {'D', true, "bDdf"}, {'B', true, "BbDdf"}};
    for (const auto& c : cases) {
        // Starting with the opposite of the expected value proves that InsertSorted sets it in
        // both cases.
        bool found = !c.found;
        EXPECT_EQ(list.InsertSorted(c.letter, CompareLetters, found)->item, c.letter);
        EXPECT_EQ(found, c.found);
        ExpectLetters(list, c.letters, c.letters);
    }

    // In "BbDdf" the search for 'd' stops at 'D', the first of the two equals. It is the third
    // node from the front, and passed counts it too. For 'z' all five are passed and the last node
    // is given, with the side behind it.
    const auto equal = list.Find('d', CompareLetters);
    EXPECT_TRUE(equal.found && equal.node->item == 'D' && equal.side == kBefore && equal.passed == 3);
    const auto behind = list.Find('z', CompareLetters);
    EXPECT_TRUE(!behind.found && behind.node->item == 'f' && behind.side == kAfter && behind.passed == 5);

    // No request succeeds from here on, so the insertion must answer null and leave both
    // directions of the list as they were.
    AllocationFault fault(0);
    bool found;
    EXPECT_EQ(list.InsertSorted('a', CompareLetters, found), nullptr);
    ExpectLetters(list, "BbDdf", "without memory");
}

TEST(SortedList, SwapsAnyTwoNodesAndRemovesAnyOne)
{
    const std::string letters = "abcd";
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) {
            // A new list for each of the 16 pairs, which include neighbours in either order, both
            // ends, and a node swapped with itself.
            SortedList<char> list;
            std::vector<SortedList<char>::Node*> nodes;
            for (const char letter : letters)
                nodes.push_back(list.InsertAt(letter, list.End(kAfter), kAfter));
            std::string expected = letters;
            std::swap(expected[i], expected[j]);
            list.SwapNodes(nodes[i], nodes[j]);
            ExpectLetters(list, expected, "swapped");
            // After the swap, node i stands at place j and has kept its letter. With i 0 and j 2,
            // "abcd" becomes "cbad", and removing the node of 'a' leaves "cbd".
            expected.erase(j, 1);
            list.Remove(nodes[i]);
            ExpectLetters(list, expected, "removed");
        }
}
