/*
 * Checks a table that keeps paint attributes by index: equal attributes share one entry, and an
 * index out of range answers a default. The tests fill tables with colours from Level and compare
 * indexes and counts. The pool of attributes is shared between tables, so its count of elements in
 * use shows what has been left behind, and it is exact only while no other table holds attributes.
 * The later tests make allocations or whole operations fail, through AllocationFault and
 * FailureTrap, and look at what remains.
 */
#include "App/Art/Paint/PaintAttributeTable.h"

#include "App/Art/Paint/CCDict.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>

namespace {

// Dividing by a power of two is exact in a float, so different small numbers give different
// colours; 300 gives 0.0732421875.
ColorValue Level(int number)
{
    return ColorValue::Process(static_cast<float>(number) / 4096, 0, 0, 0);
}

TEST(PaintAttributeTable, KeepsEachAttributeOnce)
{
    PaintAttributeTable table;
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(table.AddForColor(Level(i)), i);
    // The second round must find what the first has added, so both counts stay at 300.
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(table.AddForColor(Level(i)), i);
    EXPECT_EQ(table.Count(), 300);
    EXPECT_EQ(PaintAttribute::Pool().ElementsInUse(), 300u) << "what the table has already is deleted";

    EXPECT_EQ(table[7].strokeColor.kind, kColorNone);
    // The fill is that of entry 7, but the stroke makes it a different attribute, so it goes to
    // the end, at index 300.
    const int32_t stroked = table.AddFillStroke(Level(7), ColorValue::Gray(0), 2.5f);
    EXPECT_EQ(stroked, 300);
    EXPECT_EQ(table[stroked].lineWidth, 2.5f);
    // The colours come from the arguments and the width from the template.
    const int32_t recoloured = table.AddFromTemplate(Level(8), ColorValue::Gray(0), table[stroked]);
    EXPECT_EQ(table[recoloured].lineWidth, 2.5f);
    EXPECT_TRUE(table[recoloured].fillColor.Equals(Level(8)));
}

// The answers are those of a walk from the first attribute on, whatever was changed in place.
TEST(PaintAttributeTable, FindsTheFirstEqualAttribute)
{
    PaintAttributeTable table;
    std::minstd_rand random;
    for (int step = 0; step < 3000; ++step) {
        PaintAttribute wanted;
        wanted.fillColor = Level(static_cast<int>(random() % 150));
        int32_t expected = PaintAttributeTable::kNoIndex;
        // Walking down leaves the lowest equal index in expected, which matters once edits and
        // appends have made duplicates.
        for (int32_t i = table.Count() - 1; i >= 0; --i)
            if (table[i].Equals(wanted))
                expected = i;
        ASSERT_EQ(table.FindEqual(wanted), expected);

        // At step 0 the table is empty, so AppendNew runs instead of an edit; its answer of 0
        // means success and is no index. At step 350 both divisors fit and the edit wins. An edit
        // can remove the first equal attribute or put one in front of it, so a lookup by
        // remembered contents would go wrong.
        const int32_t count = table.Count();
        if (step % 50 == 0 && count > 0)
            table.Edit(step % count) = wanted;
        else if (step % 70 == 0)
            ASSERT_EQ(table.AppendNew(new PaintAttribute(wanted)), 0);
        else
            ASSERT_EQ(table.AddUnique(new PaintAttribute(wanted)),
                      expected == PaintAttributeTable::kNoIndex ? count : expected);
    }
}

TEST(PaintAttributeTable, AnswersADefaultForAnIndexThatItDoesNotHave)
{
    PaintAttributeTable table;
    table.AddForColor(Level(1));
    // The table has one entry, so 1 is the first index past its end.
    for (const int32_t index : {PaintAttributeTable::kNoIndex, 1, INT32_MIN, INT32_MAX})
        EXPECT_TRUE(table[index].Equals(PaintAttribute())) << index;
}

TEST(PaintAttributeTable, IsClonedWithoutItsCustomColours)
{
    PaintAttributeTable table;
    table.dictionary = new CCDict;
    table.currentIndex = 1;
    table.AddForColor(Level(1));
    table.AddForColor(Level(2));
    const std::unique_ptr<PaintAttributeTable> copy(table.Clone());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Count(), 2);
    EXPECT_EQ(copy->currentIndex, 1);
    EXPECT_EQ(copy->dictionary, nullptr);
}

TEST(PaintAttributeTable, StaysUsableWhenMemoryRunsOut)
{
    // Each round allows one more allocation before the fault, until a round goes through without
    // one.
    for (int successes = 0;; ++successes) {
        PaintAttributeTable table;
        for (int i = 0; i < 40; ++i)
            table.AddForColor(Level(i));
        bool struck;
        {
            AllocationFault fault(successes);
            // 30 to 39 are in the table already and 40 to 59 are new, so AddForColor is tried both
            // ways.
            for (int i = 30; i < 60; ++i) {
                const int32_t index = table.AddForColor(Level(i));
                if (index == PaintAttributeTable::kNoIndex)
                    EXPECT_TRUE(fault.Struck());
                else
                    EXPECT_TRUE(table[index].fillColor.Equals(Level(i)));
            }
            // A clone comes whole or not at all, and it must fail too when an addition before it
            // has struck the fault.
            const std::unique_ptr<PaintAttributeTable> copy(table.Clone());
            EXPECT_EQ(copy == nullptr, fault.Struck());
            struck = fault.Struck();
        }
        // With memory back, an old entry is still at its index, and the pool holds nothing beyond
        // the table's entries.
        EXPECT_EQ(table.AddForColor(Level(31)), 31);
        EXPECT_EQ(PaintAttribute::Pool().ElementsInUse(), static_cast<unsigned>(table.Count()));
        if (!struck)
            break;
    }
}

// A document's table is there before and after an operation that fails.
TEST(PaintAttributeTable, KeepsWhatAFailedOperationHasAdded)
{
    PaintAttributeTable table;
    table.AddForColor(Level(0));
    ColorValue custom = Level(500);
    custom.kind = kColorCustom;
    custom.SetName("wood");
    const int code = FailureTrap::Run([&] {
        // Level(0) is there already, so the loop adds 199 entries; custom then gets index 200,
        // which makes 201 entries.
        for (int i = 0; i < 200; ++i)
            table.AddForColor(Level(i));
        table.AddForColor(custom);
        // This table has an entry of its own for custom. A pool count of 201 instead of 202 shows
        // that it went with the failure.
        PaintAttributeTable temporary;
        temporary.AddForColor(custom);
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    EXPECT_EQ(code, kFailUserCancel);
    ASSERT_EQ(table.Count(), 201);
    for (int i = 0; i < 200; ++i)
        ASSERT_TRUE(table[i].fillColor.Equals(Level(i)));
    EXPECT_EQ(table.AddForColor(custom), 200);
    EXPECT_EQ(PaintAttribute::Pool().ElementsInUse(), 201u);
}

TEST(PaintAttributeTable, MadeByAnOperationLeavesNothingWhenItFails)
{
    const int code = FailureTrap::Run([&] {
        PaintAttributeTable* const table = new PaintAttributeTable; // goes with the operation's memory
        for (int i = 0; i < 200; ++i)
            table->AddForColor(Level(i));
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    });
    EXPECT_EQ(code, kFailOutOfMemory);
    EXPECT_EQ(PaintAttribute::Pool().ElementsInUse(), 0u);
}

TEST(PaintAttributeTable, MadeByASuccessfulOperationOutlastsTheNext)
{
    PaintAttributeTable* made = nullptr;
    FailureTrap::Run([&] {
        made = new PaintAttributeTable;
        made->AddForColor(Level(0));
    });
    // The operation that made the table has ended well, so the failing one below must take back
    // neither the table nor the entry that it adds.
    const std::unique_ptr<PaintAttributeTable> table(made);
    FailureTrap::Run([&] {
        table->AddForColor(Level(1));
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    ASSERT_EQ(table->Count(), 2);
    EXPECT_TRUE((*table)[1].fillColor.Equals(Level(1)));
}

} // namespace
