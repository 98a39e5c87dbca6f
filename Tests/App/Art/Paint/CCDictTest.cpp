/*
 * Adds custom colours to a CCDict and checks their order, how colours of one name are merged, and
 * how a change reaches the colours of a PaintAttributeTable. Add takes a colour over when it
 * answers 0, and the caller keeps it otherwise. A replaced entry is flagged as changed,
 * UpdateColors copies flagged entries to their users, and ClearFlags ends that.
 */
#include "App/Art/Paint/CCDict.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace {

ColorValue* NewCustom(const char* name, float c = 0, float tint = 0.5f)
{
    auto* const color = new ColorValue(ColorValue::Process(c, 0, 0, 0));
    color->kind = kColorCustom;
    // The flag and the tint of one half are there to be reset: Add stores a colour unflagged and
    // at full tint.
    color->flags = kColorChanged;
    color->tint = tint;
    color->SetName(name);
    return color;
}

std::string Names(const CCDict& colors)
{
    std::string names;
    for (const ColorValue* color : colors.entries)
        names += color->GetName();
    return names;
}

TEST(CCDict, IsInTheOrderOfItsNames)
{
    CCDict colors;
    for (const char* name : {"m", "c", "x", "a", "d"})
        EXPECT_EQ(colors.Add(NewCustom(name), false), 0);
    EXPECT_EQ(Names(colors), "acdmx");
    for (const ColorValue* color : colors.entries) {
        EXPECT_EQ(color->tint, 1);
        EXPECT_EQ(color->flags, 0);
    }
    colors.InsertSorted(NewCustom("d", 0.5f));
    colors.InsertSorted(NewCustom("0"));
    EXPECT_EQ(Names(colors), "0acddmx");
    // The order is now 0, a, c, d, d, m, x, which puts the new d at index 4 and m at 5.
    EXPECT_EQ(colors.entries[4]->c, 0.5f) << "behind the entry of the same name";

    const std::unique_ptr<ColorValue> wanted(NewCustom("m"));
    EXPECT_EQ(colors.Find(*wanted), 5);
    wanted->SetName("n");
    EXPECT_EQ(colors.Find(*wanted), -1);
    wanted->SetName(nullptr);
    EXPECT_EQ(colors.Find(*wanted), -1);
    EXPECT_EQ(CCDict().Find(*wanted), -1);
}

TEST(CCDict, MergesColoursOfOneName)
{
    const struct {
        const char* what;
        float c;
        bool replace;
        int answer;
        float kept;
        uint16_t flags;
    } cases[] = {
        {"the same", 0.25f, false, 0, 0.25f, 0},
        {"the same, to replace", 0.25f, true, 0, 0.25f, 0},
        {"another one is refused", 0.5f, false, 1, 0.25f, 0},
        {"another one replaces it", 0.5f, true, 0, 0.5f, kColorChanged},
    };
    for (const auto& c : cases) {
        CCDict colors;
        colors.Add(NewCustom("oak", 0.25f), false);
        ColorValue* const added = NewCustom("oak", c.c);
        EXPECT_EQ(colors.Add(added, c.replace), c.answer) << c.what;
        // A refused colour still belongs to the caller. In the other cases the dictionary has
        // taken it, even where it already had an equal one.
        if (c.answer)
            delete added;
        ASSERT_EQ(colors.entries.Count(), 1) << c.what;
        EXPECT_EQ(colors.entries[0]->c, c.kept) << c.what;
        EXPECT_EQ(colors.entries[0]->flags, c.flags) << c.what;
    }
    // The dictionaries are gone by now, so a colour still in use would have been left behind by a
    // merge.
    EXPECT_EQ(ColorValue::Pool().ElementsInUse(), 0u);
}

// Outside the test because the function assigned to ShowChangedColors is a plain pointer, and a
// lambda that captures cannot become one.
int timesShown = 0;

TEST(CCDict, HasEveryUserOfAChangedColourFollow)
{
    ShowChangedColors = [](DocumentWindow*, const CCDict&) { ++timesShown; };
    CCDict colors;
    colors.Add(NewCustom("oak", 0.25f), false);
    colors.Add(NewCustom("ash", 0.25f), false);
    const std::unique_ptr<ColorValue> oak(NewCustom("oak", 0.25f, 0.5f));
    // Differs from the entry of the same name on purpose. It keeps its 0.75 as long as that entry
    // is not flagged.
    const std::unique_ptr<ColorValue> ash(NewCustom("ash", 0.75f, 0.5f));
    PaintAttributeTable table;
    table.AddFillStroke(*oak, *ash, 1);

    colors.UpdateColors(nullptr, table);
    EXPECT_EQ(timesShown, 0);
    EXPECT_EQ(table[0].fillColor.c, 0.25f);

    colors.Add(NewCustom("oak", 1), true);
    colors.UpdateColors(nullptr, table);
    EXPECT_EQ(timesShown, 1);
    EXPECT_EQ(table[0].fillColor.c, 1);
    // The user takes over the inks of the entry but keeps its own tint.
    EXPECT_EQ(table[0].fillColor.tint, 0.5f);
    EXPECT_EQ(table[0].strokeColor.c, 0.75f) << "its entry has not changed";

    colors.ClearFlags(kColorChanged);
    colors.UpdateColors(nullptr, table);
    EXPECT_EQ(timesShown, 1);
    // The pointer is shared by the whole program and would otherwise go on counting in other
    // tests.
    ShowChangedColors = nullptr;
}

TEST(CCDict, DropsAColourThatItHasNoMemoryFor)
{
    for (int successes = 0;; ++successes) {
        CCDict colors;
        for (const char* name : {"a", "b", "c", "d", "e"}) // which fill the list's first array
            colors.Add(NewCustom(name), false);
        ColorValue* const added = NewCustom("bb");
        bool struck;
        {
            AllocationFault fault(successes);
            // Answers 0 even when the list cannot grow. The colour is deleted then, so the caller
            // must not use it in either case.
            EXPECT_EQ(colors.Add(added, false), 0);
            const std::unique_ptr<CCDict> copy(colors.Clone());
            struck = fault.Struck();
            EXPECT_EQ(copy == nullptr, struck);
            EXPECT_TRUE(!copy || Names(*copy) == "abbbcde");
        }
        // Only the first allocation serves the list. If a later one fails, the colour is already
        // in and just the clone is missing.
        EXPECT_EQ(Names(colors), successes == 0 ? "abcde" : "abbbcde");
        EXPECT_EQ(ColorValue::Pool().ElementsInUse(), static_cast<unsigned>(colors.entries.Count()));
        if (!struck)
            break;
    }
}

// Colour files are read by an operation that may fail half-way.
TEST(CCDict, KeepsWhatAFailedOperationHasAdded)
{
    CCDict colors;
    FailureTrap::Run([&] {
        for (const char* name : {"d", "a", "f", "c", "e", "b", "g"})
            colors.Add(NewCustom(name), true);
        // Raised after the colours have been added. Run catches it, and the test goes on below.
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    });
    EXPECT_EQ(Names(colors), "abcdefg");
}

} // namespace
