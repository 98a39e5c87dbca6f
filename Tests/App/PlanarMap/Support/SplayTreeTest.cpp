/*
 * Tests a splay tree in its two uses: ordered by key or comparator, and as a sequence or cycle
 * whose order comes from where items are inserted and spliced. A find moves the item it returns to
 * the root, so a root pointer held by a test can go stale, and sptsplay makes that node the root
 * again. An item may carry data behind its node; the size given to sptcre must be given again when
 * the item is destroyed.
 */
#include "App/PlanarMap/Support/SplayTree.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <numeric>
#include <random>
#include <set>
#include <string>
#include <vector>

namespace {

// Any item of the tree will do as the start: sptdd destroys it and returns the rest, which is null
// after the last one.
void Destroy(spt* tree)
{
    while (tree)
        tree = sptdd(tree, 0);
}

std::string Keys(spt* tree)
{
    std::string keys;
    // With false the walk ends in null after the last item; with true it would go round to the
    // first and not end.
    for (spt* i = sptfst(tree); i; i = sptsuc(i, false))
        keys += char(i->k);
    return keys;
}

// The tree of these keys as a sequence; item k is the one with the k-th key.
std::vector<spt*> Sequence(const std::string& keys)
{
    std::vector<spt*> items;
    for (const char key : keys) {
        items.push_back(sptcre(key, 0));
        if (items.size() > 1)
            sptinssuc(items.back(), items[items.size() - 2]);
    }
    return items;
}

// sptins hands the comparator the new node's address as the item, not its key. For item d against
// node b the result is 0 - 1 = -1, so the greater key comes first.
int32_t Backwards(uintptr_t item, const spt* node, void*)
{
    const uint32_t key = reinterpret_cast<const spt*>(item)->k;
    return (key < node->k) - (key > node->k);
}

} // namespace

TEST(SplayTree, BehavesLikeAnOrderedSet)
{
    std::mt19937 random(21);
    std::set<uint32_t> expected;
    spt* tree = nullptr;
    for (int i = 0; i < 50000; ++i) {
        const uint32_t key = random() % 300 * 0x00E00000; // beyond the signed numbers too
        const auto at = expected.lower_bound(key);
        const bool known = at != expected.end() && *at == key;
        const auto after = known ? at : at == expected.end() ? expected.end() : at;
        const auto before = known ? at : at == expected.begin() ? expected.end() : std::prev(at);
        // A found item must also be without a parent, which makes it the root.
        const auto matches = [&](const spt* found, std::set<uint32_t>::const_iterator wanted) {
            return wanted == expected.end() ? !found : found && found->k == *wanted && !found->p;
        };
        // Direction 1 asks for the key or the next one above it, -1 for the key or the next one
        // below, and 0 for the key alone.
        ASSERT_TRUE(matches(sptfin(key, tree, nullptr, 1, nullptr), after)) << i;
        ASSERT_TRUE(matches(sptfin(key, tree, nullptr, -1, nullptr), before)) << i;
        ASSERT_TRUE(matches(sptfin(key, tree, nullptr, 0, nullptr), known ? at : expected.end())) << i;
        if (tree) // a find may have moved the root
            tree = sptsplay(tree);
        if (known) {
            tree = sptfdd(key, tree, nullptr, 0, nullptr);
            expected.erase(at);
        } else {
            // For a missing key sptfdd1 hands the tree back as it was, where sptfdd raises a
            // failure.
            ASSERT_EQ(sptfdd1(key, tree, nullptr, 0, nullptr), tree);
            tree = sptins(sptcre(key, 0), tree, nullptr, nullptr);
            expected.insert(key);
        }
        ASSERT_EQ(sptcnt(tree), int32_t(expected.size()));
    }
    Destroy(tree);
}

TEST(SplayTree, AComparatorDecidesTheOrder)
{
    spt* tree = nullptr;
    for (const char key : {'b', 'd', 'a', 'c'})
        tree = sptins(sptcre(key, 0), tree, Backwards, nullptr);
    EXPECT_EQ(Keys(tree), "dcba");

    spt* again = sptcre('c', 0);
    // The refused item still belongs to the test, which destroys it at the end.
    EXPECT_STREQ(catch1([&] { sptins(again, tree, Backwards, nullptr); }).message, "(\"sptins: duplicate item\", 0)");
    EXPECT_STREQ(catch1([&] { sptfdd('x', tree, nullptr, 0, nullptr); }).message, "(\"sptfdd: no item\", j)");
    // sptdes accepts an item that stands alone and refuses one that is still joined to others.
    EXPECT_STREQ(catch1([&] { sptdes(sptsplay(tree), 0); }).message, "(\"sptdes\", SPTSEEDITEM(i))");
    EXPECT_EQ(Keys(tree), "dcba");
    sptdes(again, 0);
    Destroy(tree);
}

TEST(SplayTree, IsASequence)
{
    const std::vector<spt*> items = Sequence("acd");
    spt* const b = sptcre('b', 0);
    sptinspre(b, items[1]);
    EXPECT_EQ(Keys(b), "abcd");
    EXPECT_EQ(sptsuc(items[2], false), nullptr);
    EXPECT_EQ(sptsuc(items[2], true), items[0]);
    EXPECT_EQ(sptpre(items[0], false), nullptr);
    EXPECT_EQ(sptpre(items[0], true), items[2]);
    // sptdel takes c out without destroying it and returns the remaining tree, so c needs its own
    // Destroy below.
    EXPECT_EQ(Keys(sptdel(items[1])), "abd");
    EXPECT_TRUE(SPTSEEDITEM(items[1]));
    EXPECT_TRUE(sptsam(items[0], b));
    EXPECT_FALSE(sptsam(items[0], items[1]));
    EXPECT_FALSE(sptsam(items[0], nullptr));
    Destroy(b);
    Destroy(items[1]);
}

TEST(SplayTree, WalksBackTowardsAnItemAsLongAsAsked)
{
    const std::vector<spt*> items = Sequence("abcdefg");
    const sptprd upTo = [](const spt* node, void* key) { return int32_t(char(node->k) <= *static_cast<char*>(key)); };
    const sptprd from = [](const spt* node, void* key) { return int32_t(char(node->k) >= *static_cast<char*>(key)); };
    char all = 'g', none = 'c';
    // With g as the bound, e, f and g all pass and the successor e is the answer; with c none of
    // them passes and the answer is null.
    EXPECT_EQ(sptsucwlk(items[3], upTo, &all), items[4]);
    EXPECT_EQ(sptsucwlk(items[3], upTo, &none), nullptr);
    all = 'a', none = 'e';
    EXPECT_EQ(sptprewlk(items[3], from, &all), items[2]);
    EXPECT_EQ(sptprewlk(items[3], from, &none), nullptr);
    Destroy(items[0]);
}

TEST(SplayTree, SplicesExchangeSuccessors)
{
    constexpr int kItems = 12;
    std::mt19937 random(22);
    std::vector<spt*> items;
    std::vector<int> next(kItems);
    std::iota(next.begin(), next.end(), 0);
    for (int i = 0; i < kItems; ++i)
        items.push_back(sptcre(i, 0)); // every item is a cycle of its own

    for (int round = 0; round < 20000; ++round) {
        const int a = random() % kItems, b = random() % kItems;
        int steps = 0;
        // Follows the cycle from a until it meets a or b. In the cycle a, x, b this counts one
        // step, and the two hops of the next loop end at b.
        for (int i = next[a]; i != a && i != b; i = next[i])
            ++steps;
        int at = a;
        for (int i = 0; i <= steps; ++i)
            at = next[at];
        // 1 means that a and b shared a cycle, which the splice splits; -1 means that they were in
        // two, which it joins.
        const int expected = a == b ? 0 : at == b ? 1 : -1;
        ASSERT_EQ(sptsplice(items[a], items[b]), expected);
        std::swap(next[a], next[b]);
        for (int i = 0; i < kItems; ++i) {
            ASSERT_EQ(sptsuc(items[i], true), items[next[i]]) << round;
            ASSERT_EQ(sptpre(items[next[i]], true), items[i]) << round;
        }
    }
    for (int i = 0; i < kItems; ++i)
        sptdd(items[i], 0);
}

TEST(SplayTree, CarriesDataBehindItsNodes)
{
    struct Winding {
        int32_t gc, w;
    };
    spt* const i = sptcre(5, sizeof(Winding));
    *sptdat<Winding>(i) = {3, -1};
    EXPECT_EQ(i->k, 5u);
    EXPECT_EQ(sptdat<Winding>(i)->w, -1);
    sptdes(i, sizeof(Winding));
}

TEST(SplayTree, CountsATreeThatIsAsDeepAsLong)
{
    // The vector owns the nodes, so nothing is destroyed here. A count that recursed once per
    // level could need a stack 500000 calls deep.
    std::vector<spt> nodes(500000);
    spt* tree = nullptr;
    for (spt& node : nodes)
        tree = sptjoin(tree, sptini(&node, 0, 0), nullptr);
    EXPECT_EQ(sptcnt(tree), 500000);
}
