/*
 * Checks how an Artwork treats the tree of art that it holds: copying it, selecting and moving its
 * children, giving names, and restoring a saved selection. The tests build small trees from
 * NewSquare and NewGroup, call one operation and compare names, rectangles or the text from
 * Describe. In that text a star marks what is selected, and a plus marks a parent of which just a
 * part is selected. Tests that need default names put a Texts object into the global userInterface
 * for as long as they run. The redraw test reads the invalidated rectangle from a port of its own.
 */
#include "App/Art/Artwork.h"

#include "App/Art/UserInterface.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// The tests never delete what they pass here; the children are left to the artwork.
void Fill(Artwork& artwork, std::initializer_list<Art*> children)
{
    for (Art* child : children)
        artwork.AppendChild(child);
}

TEST(Artwork, ItsCopiesAreGroups)
{
    Artwork artwork;
    Fill(artwork, {NewSquare(0, 0)});
    Matrix4 matrix;
    matrix.Translate(1, 2, 3);
    artwork.SetTransform(matrix, 7);
    EXPECT_TRUE(artwork.transformPresent && artwork.transformTag == 7 && artwork.transform == matrix);
    // The caller owns the clone, and its type is that of a plain group, not of an artwork.
    const std::unique_ptr<Art> copy(artwork.Clone());
    EXPECT_EQ(copy->GetType(), kTypeArtGroup);
    EXPECT_EQ(Describe(*copy), "(0,0)");
}

TEST(Artwork, SelectsItsChildrenOneByOne)
{
    const struct {
        const char* what;
        int mode;
        const char* after;
    } cases[] = {{"selected", 1, "(0,0* 20,0)+"}, {"alone", 3, "(0,0* 20,0)+"}, {"toggled", 5, "(0,0* 20,0*)*"}};
    for (const auto& c : cases) {
        ArtPath* const first = NewSquare(0, 0);
        ArtPath* const second = NewSquare(20, 0);
        Artwork artwork;
        Fill(artwork, {first, second});
        // The second square is selected beforehand, so the outcome shows what a mode does to the
        // rest of the selection: 1 and 3 drop it, 5 keeps it.
        second->Select(1, 0);
        first->Select(1, 0);
        first->ChildSelectionChanged(c.mode, nullptr);
        EXPECT_EQ(Describe(artwork), c.after) << c.what;
    }
}

TEST(Artwork, WorksOnItsChildrenThoughItIsLocked)
{
    Artwork artwork;
    Fill(artwork, {NewSquare(0, 0)});
    artwork.Select(1, 0);
    artwork.SetFlags(kArtLocked);
    // The lock on the artwork itself must not stop its children from moving: the square from 0 to
    // 10 ends up at 5 to 15.
    artwork.Translate({5, 0}, true);
    EXPECT_EQ(artwork.Bounds(), Rect2D(5, 0, 15, 10));
    ArtList selected;
    // The result is not a count, for it is 0 although one object was put into the list.
    EXPECT_EQ(artwork.CollectSelected(selected), 0);
    EXPECT_EQ(selected.Count(), 1);
    selected.Clear();
}

// Names things after the number of their text.
class Texts : public UserInterface {
public:
    Texts() { userInterface = this; }
    // The object lives on the stack of a test, so the global pointer must be set back before it
    // dangles.
    ~Texts() override { userInterface = &nobody; }
    std::string LoadUIString(int group, int index) override
    {
        // Index 13 gives "textn", as 'a' + 13 is 'n'. Index 20 gives 30 characters, which leaves
        // room for just one digit in a name of 31. A request to another group shows up as "?".
        return group != 269 ? "?" : index == 20 ? std::string(30, 'x') : "text" + std::string(1, char('a' + index));
    }
};

TEST(Artwork, GivesNamesThatNoOtherObjectHas)
{
    const Texts texts;
    // A taken name gets a number, or its number counts on, as from Tree9 to Tree10. A name that is
    // nothing but a digit is text, so 7 becomes 71. The long name has 32 characters and is cut to
    // 30 before the 1 is added. A path without a name keeps the default text without a number,
    // even though the other square is called the same.
    const struct {
        const char* what;
        const char *name, *other;
        const char* unique;
    } cases[] = {
        {"free", "Tree", "Bush", "Tree"},
        {"taken", "Tree", "Tree", "Tree1"},
        {"with a number", "Tree9", "Tree9", "Tree10"},
        {"only a digit", "7", "7", "71"},
        {"as long as can be", "1234567890123456789012345678 end", "1234567890123456789012345678 end",
         "1234567890123456789012345678 e1"},
        {"without one", nullptr, "textn", "textn"},
    };
    for (const auto& c : cases) {
        ArtPath* const path = NewSquare(0, 0);
        ArtPath* const other = NewSquare(0, 0);
        Artwork artwork;
        // The artwork bears the same name as the path, yet "Tree" counts as free in the first case
        // and FindByName returns the path, not the root.
        artwork.SetName(c.name);
        // The rival sits in a nested group, so a search of the direct children alone would miss
        // it.
        Fill(artwork, {path, NewGroup({other})});
        path->SetName(c.name);
        other->SetName(c.other);
        EXPECT_EQ(artwork.MakeUniqueName(path, 0), c.unique) << c.what;
        EXPECT_STREQ(path->GetName(), c.unique) << c.what;
        EXPECT_EQ(artwork.FindByName(c.unique), path) << c.what;
    }
}

TEST(Artwork, KnowsFreeNamesForNewObjects)
{
    const Texts texts;
    Artwork artwork;
    EXPECT_EQ(artwork.MakeUniqueName(nullptr, 13), "textn1");
    for (const char* name : {"textn1", "textn2", "textn4"}) {
        ArtPath* const path = NewSquare(0, 0);
        path->SetName(name);
        Fill(artwork, {path});
    }
    // With 1, 2 and 4 in use the lowest free number is taken, not the one after the highest.
    EXPECT_EQ(artwork.MakeUniqueName(nullptr, 13), "textn3");
    EXPECT_EQ(artwork.MakeUniqueName(nullptr, 20), std::string(30, 'x') + "1");
    // The root gets no name at all.
    EXPECT_EQ(artwork.MakeUniqueName(&artwork, 13), "");
}

TEST(Artwork, NamesAllThatIsSelected)
{
    const Texts texts;
    // Names are settled in tree order against the names at that moment. In the second case the
    // first Tree becomes Tree1, the next two skip Tree2, which is in use, and become Tree3 and
    // Tree4, and the last stays Tree because no other is left. Names of unselected objects stay
    // but still count as taken.
    const struct {
        const char* what;
        const char* names[5];
        bool selected[5];
        const char* expected[5];
    } cases[] = {
        {"some",
         {"Tree", "Tree", nullptr, "Tree", "Tree1"},
         {false, true, true, true, false},
         {"Tree", "Tree2", "textn", "Tree3", "Tree1"}},
        {"all, of which the last keeps its name",
         {"Tree", "Tree", "Tree", "Tree2", "Tree"},
         {true, true, true, true, true},
         {"Tree1", "Tree3", "Tree4", "Tree2", "Tree"}},
    };
    for (const auto& c : cases) {
        ArtPath* const paths[] = {NewSquare(0, 0), NewSquare(0, 0), NewSquare(0, 0), NewSquare(0, 0), NewSquare(0, 0)};
        Artwork artwork;
        Fill(artwork, {paths[0], NewGroup({paths[1], paths[2]}), paths[3], paths[4]});
        for (int i = 0; i < 5; i++) {
            paths[i]->SetName(c.names[i]);
            paths[i]->Select(c.selected[i], 0);
        }
        artwork.NameSelectedArt();
        for (int i = 0; i < 5; i++)
            EXPECT_STREQ(paths[i]->GetName(), c.expected[i]) << c.what << i;
    }
}

// Remembers what is to be drawn again.
class InvalidPort : public RecordingPort {
public:
    // Holds the last rectangle alone, so the old and the new place must arrive as one union for
    // the test to pass.
    void InvalidateContent(const IntRect& rect) override { area = rect; }
    IntRect area;
};

TEST(Artwork, ARestoredSelectionRedrawsWhatWasAndWhatIsSelected)
{
    ArtPath* const left = NewSquare(0, 0);
    ArtPath* const right = NewSquare(100, 0);
    Artwork artwork;
    Fill(artwork, {left, right});
    // Clears the whole selection first, then reports the change from the path, so that its
    // parent's state agrees with it.
    const auto select = [&](ArtPath* path) {
        artwork.Select(0, 0);
        path->Select(1, 0);
        path->ChildSelectionChanged(0, nullptr);
    };
    Selection empty, leftSelected;
    select(left);
    artwork.SaveSelection(leftSelected);

    InvalidPort port;
    ViewMapping mapping(&port);
    // The mapping needs its page before the expected device rectangles are worked out below.
    mapping.SetPageRect({0, 0}, {512, 512});
    const IntRect leftPlace = mapping.PageRectToDevice(left->Bounds());
    const IntRect rightPlace = mapping.PageRectToDevice(right->Bounds());
    const struct {
        const char* what;
        bool wasSelected;
        Selection& selection;
        const char* after;
        IntRect area;
    } cases[] = {
        {"another object", true, leftSelected, "(0,0* 100,0)+", IntRectUnion(leftPlace, rightPlace)},
        {"after none", false, leftSelected, "(0,0* 100,0)+", leftPlace},
        {"nothing", true, empty, "(0,0 100,0)", rightPlace},
    };
    for (const auto& c : cases) {
        select(right);
        if (!c.wasSelected)
            artwork.Select(0, 0);
        // Without this reset a case that invalidates nothing could pass on the rectangle of the
        // case before.
        port.area = IntRect();
        artwork.RestoreSelectionAndRedraw(&mapping, c.selection);
        EXPECT_EQ(Describe(artwork), c.after) << c.what;
        EXPECT_EQ(port.area, c.area) << c.what;
    }
}

} // namespace
