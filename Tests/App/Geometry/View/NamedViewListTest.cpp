/*
 * Checks named views and the list that holds them, above all that copies are independent of their
 * source. Fill creates views on the heap and hands them to the list, and NamesOf reads the names
 * back, so contents and order can be compared at once. The last test makes allocations fail one
 * after another during a copy.
 */
#include "App/Geometry/View/NamedViewList.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

namespace {

std::string NameOf(const NamedView& view)
{
    // Names are at most 31 characters long, and the buffer also has room for the closing zero.
    char name[NamedView::kNameSize];
    view.GetName(name);
    return name;
}

std::vector<std::string> NamesOf(const NamedViewList& list)
{
    std::vector<std::string> names;
    for (const NamedView* view : list)
        names.push_back(NameOf(*view));
    return names;
}

void Fill(NamedViewList& list, std::initializer_list<const char*> names)
{
    for (const char* name : names) {
        NamedView* view = new NamedView;
        view->SetName(name);
        list.Append(view);
    }
}

using Names = std::vector<std::string>;

} // namespace

TEST(NamedView, HoldsAViewUnderAName)
{
    NamedView view;
    EXPECT_EQ(view.GetA(), 57);
    EXPECT_EQ(NameOf(view), "");
    view.SetB(1);
    view.SetC(2);
    view.SetD(3);
    view.SetName("from above");
    // Clone returns a new object that belongs to the caller. Renaming the original afterwards
    // shows that the clone keeps its own name.
    const std::unique_ptr<NamedView> clone(view.Clone());
    view.SetName("changed");
    EXPECT_EQ(NameOf(*clone), "from above");
    EXPECT_EQ(clone->GetB(), 1);
    EXPECT_EQ(clone->GetC(), 2);
    EXPECT_EQ(clone->GetD(), 3);
}

TEST(NamedView, CutsOffANameThatIsTooLong)
{
    NamedView view;
    // A name of 31 characters just fits and stays whole.
    view.SetName(std::string(31, 'x').c_str());
    EXPECT_EQ(NameOf(view), std::string(31, 'x'));
    view.SetName(std::string(500, 'y').c_str());
    EXPECT_EQ(NameOf(view), std::string(31, 'y'));
}

TEST(NamedViewList, ReplacesItsViewsByCopies)
{
    NamedViewList source, target;
    Fill(source, {"one", "two", "three"});
    Fill(target, {"old"});
    target.Assign(source);
    source[0]->SetName("changed");
    EXPECT_EQ(NamesOf(target), Names({"one", "two", "three"}));
    // Assigning a list to itself must keep its views; clearing the target before copying would
    // lose them.
    target.Assign(target);
    EXPECT_EQ(target.Count(), 3);
    NamedViewList().CopyTo(target);
    EXPECT_TRUE(target.IsEmpty());
}

TEST(NamedViewList, SortsByNameInByteOrder)
{
    NamedViewList list;
    // Bytes compare as unsigned values: "B" is 66 and comes before "a" with 97, and \xC4 is 196
    // and comes last. As a signed char it would be negative and come first.
    Fill(list, {"b", "\xC4", "a", "B", "b", "ab"});
    list.Sort();
    EXPECT_EQ(NamesOf(list), Names({"B", "a", "ab", "b", "b", "\xC4"}));
}

TEST(NamedViewList, KeepsTheCopiesThatFoundMemory)
{
    NamedViewList source;
    Fill(source, {"one", "two", "three"});
    for (int successes = 0;; successes++) {
        // The fault lets the given number of allocations succeed before one fails. With 0 or 1 the
        // copy is empty, with 2 it holds one view and with 3 two. Four are enough for the array
        // and the three views, so nothing fails and the loop ends.
        AllocationFault fault(successes);
        const NamedViewList copy = source;
        if (!fault.Struck())
            break;
        EXPECT_EQ(copy.Count(), std::max(0, successes - 1)); // the list's array comes first
    }
}
