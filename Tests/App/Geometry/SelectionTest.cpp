/*
 * Builds selections from short texts and checks comparing, visiting and freeing them. Read turns
 * digits into entries and brackets into nested selections; Visit logs the digits again and steers
 * the walk by the Walk it gets as data. The last test counts geometry objects to see that a whole
 * tree goes with its last holder.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/CountedSelection.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// Digits in the texts are indexes into this array, so they run from 0 to 7.
LineSegment2D objects[8];

// Entries for the objects whose digits are given; the parts of one follow it in brackets: "1(23(4))5".
const char* Read(Selection& selection, const char* text)
{
    while (*text && *text != ')') {
        SelectionState* const entry = new SelectionState(&objects[*text++ - '0']);
        selection.AppendNew(entry);
        if (*text == '(') {
            entry->children = new Selection;
            // The inner call stops at its closing bracket and + 1 steps over it, so brackets must
            // be balanced.
            text = Read(*entry->children, text + 1) + 1;
        }
    }
    return text;
}

struct TextSelection : Selection {
    explicit TextSelection(const char* text) { Read(*this, text); }
};

struct Walk {
    std::string visited;
    int skipPartsOf = -1;
    int stopAt = -1;
};

int Visit(const SelectionState& entry, void* data)
{
    Walk& walk = *static_cast<Walk*>(data);
    const int object = static_cast<int>(static_cast<LineSegment2D*>(entry.object) - objects);
    walk.visited += std::to_string(object);
    // The object is logged before this choice, so a stopped or skipped one still appears in
    // visited. The default of -1 matches no object.
    return object == walk.stopAt ? kVisitStop : object == walk.skipPartsOf ? kVisitNext : kVisitParts;
}

} // namespace

TEST(Selection, ComparesObjectsAndPartsInOrder)
{
    const struct {
        const char *a, *b;
        bool equal;
    } cases[] = {
        {"", "", true},        {"12", "12", true},       {"12", "21", false},       {"12", "123", false},
        {"1(23)", "1", false}, {"1(23)", "1(23)", true}, {"1(23)", "1(32)", false}, {"1(2(3))", "1(2(4))", false},
    };
    for (const auto& c : cases) {
        const TextSelection a(c.a), b(c.b);
        EXPECT_EQ(a.Equals(b), c.equal) << c.a << ' ' << c.b;
        EXPECT_EQ(a.EqualsWithBounds(b), c.equal) << c.a << ' ' << c.b;
    }
    const TextSelection a("1(23)"), moved("1(23)");
    // Only the bounds of a nested entry change, so EqualsWithBounds has to go down into the parts
    // to notice.
    moved.entries[0]->children->entries[1]->bounds.SetPoint({1, 2, 3});
    EXPECT_TRUE(a.Equals(moved));
    EXPECT_FALSE(a.EqualsWithBounds(moved));
}

TEST(Selection, VisitsPartsBeforeTheNextObject)
{
    // In these cases the answer is that of the last visit, or kVisitStop where there was nothing
    // to visit. An empty list of parts therefore reads as a stop, and in 1()2 the 2 is not
    // reached.
    const struct {
        const char* what;
        const char* selection;
        int skipPartsOf, stopAt;
        const char* visited;
        int answer;
    } cases[] = {
        {"all", "1(23(4))5", -1, -1, "12345", kVisitParts},
        {"without some parts", "1(23(4))5", 3, -1, "1235", kVisitParts},
        {"stopped inside", "1(23(4))5", -1, 2, "12", kVisitStop},
        {"nothing", "", -1, -1, "", kVisitStop},
        {"an empty list of parts ends the walk", "1()2", -1, -1, "1", kVisitStop},
    };
    for (const auto& c : cases) {
        Walk walk{"", c.skipPartsOf, c.stopAt};
        const TextSelection selection(c.selection);
        EXPECT_EQ(selection.ForEach(Visit, &walk), c.answer) << c.what;
        EXPECT_EQ(walk.visited, c.visited) << c.what;
        EXPECT_EQ(selection.ForEach(nullptr, nullptr), kVisitStop);
    }
}

TEST(Selection, GoesWithItsLastHolderAndAllItsParts)
{
    const unsigned before = CountGeometryObjects();
    CountedSelection* const selection = new CountedSelection;
    Read(*selection, "1(23(45))");
    selection->AddReference();
    selection->AddReference();
    // Eight are five entries and three selections: the root, the parts of 1 and the parts of 3.
    EXPECT_EQ(CountGeometryObjects(), before + 8);
    selection->Release();
    EXPECT_EQ(CountGeometryObjects(), before + 8);
    selection->Release();
    EXPECT_EQ(CountGeometryObjects(), before);
}
