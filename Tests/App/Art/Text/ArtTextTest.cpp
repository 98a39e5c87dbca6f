/*
 * Tests text objects, which hold their characters, a font, a matrix and the outlines made from
 * them, and which must keep all of these in step. The fixture supplies a fake font library whose
 * simple outlines give known bounds, and a port that records painting; NewText builds a text from
 * them as a tree of outlines. The tests then copy, move, select, hit, clip, convert and paint such
 * texts. The window class plays the owner that is told of attached texts and that answers for a
 * text while it is edited.
 */
#include "App/Art/Text/ArtText.h"

#include "App/Art/Artwork.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/PointMapping.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Art/Text/TextWindow.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

namespace {

// A window with texts, one of which may be edited.
class Window : public TextWindow {
public:
    // A result other than 0 refuses the text and leaves the list as it was.
    int AddText(ArtText& text) override
    {
        if (isFull)
            return 1;
        texts.push_back(&text);
        return 0;
    }
    // The list does not own its texts, so each has to be taken out before it is destroyed.
    void RemoveText(ArtText& text) override { std::erase(texts, &text); }
    const ArtText* GetEditedText() const override { return edited; }
    // Four different numbers that no outline here yields, so a test can tell the frame from the
    // bounds of the outlines.
    Rect2D GetEditFrame() const override { return {1, 2, 3, 4}; }
    // Element 12 is the horizontal shift of the matrix, which is enough to tell a dragged text
    // from one at rest.
    void DrawEditedText(ViewMapping&, const Matrix4& matrix) override { drawnAt.push_back(matrix.m[12]); }
    ViewMapping& GetMapping() override { return mapping; }

    std::vector<ArtText*> texts;
    const ArtText* edited = nullptr;
    bool isFull = false;
    std::vector<float> drawnAt;
    ViewMapping mapping{nullptr};
};

// Texts in a font of 10 points, filled with black.
class ArtTextTest : public testing::Test {
protected:
    ArtTextTest() : font(TextFont::TextFontFrom(library.Add("Kestrel"), "Kestrel", "Kestrel", "Regular"))
    {
        font.SetSize(10);
        PaintAttribute* const paint = new PaintAttribute;
        paint->fillColor = ColorValue::Gray(0);
        paint->strokeColor = ColorValue();
        black = port.table.AddUnique(paint);
    }

    ArtText* NewText(const char* characters, const Point2D& place = {0, 0})
    {
        ArtText* const text = new ArtText;
        text->buffer.InsertText(characters);
        text->SetFont(font);
        const std::unique_ptr<ArtList> outlines(TextToOutlines(font, port.table[black], text->buffer));
        // The outlines change owner one by one, so the emptied list deletes none of them.
        // Characters with an outline become one child each; a space has none.
        while (Art* outline = outlines->PopFront())
            text->AppendChild(outline);
        text->SetAttrIndex(&port.table, black, false);
        // The outlines are made at the origin and moved only now, so that text matrix and outlines
        // take the same path.
        text->Translate(place, false);
        return text;
    }

    // Declared before the font because the font is created from it, and for the same reason
    // destroyed after it.
    FakeFontLibrary library;
    PagePort port{32, 16};
    TextFont font;
    int32_t black;
};

TEST_F(ArtTextTest, IsCopiedWithAllThatItIsMadeOf)
{
    Window window;
    const std::unique_ptr<ArtText> text(NewText("xx", {3, 4}));
    text->SetName("Title");
    text->AttachWindow(&window);
    std::unique_ptr<ArtText> copy(static_cast<ArtText*>(text->Clone()));
    ASSERT_TRUE(copy);
    EXPECT_EQ(Describe(*copy), Describe(*text));
    EXPECT_STREQ(copy->GetName(), "Title");
    EXPECT_STREQ(copy->buffer.GetText(false), "xx");
    EXPECT_EQ(copy->textFont.GetSize(), 10);
    EXPECT_EQ(copy->GetTextOrigin(), Point2D(3, 4));
    EXPECT_EQ(copy->GetAttrIndex(), black);
    // The copy has signed on with the window of its source by itself, and signs off when it is
    // destroyed.
    EXPECT_EQ(window.texts.size(), 2u);
    copy.reset();
    EXPECT_EQ(window.texts.size(), 1u);

    FailureTrap::Run([&] {
        // The result is dropped on purpose: the failure raised next has to dispose of the copy,
        // and the window's list shows whether it did.
        text->Clone();
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    EXPECT_EQ(window.texts, std::vector{text.get()}) << "the copy of an operation that failed is gone";
}

TEST_F(ArtTextTest, ItsMatrixFollowsTheOutlines)
{
    // Doubles x and lifts y by 1, so both the size and the place of a text change: 1,1 becomes
    // 2,2.
    class Doubling : public PointMapping {
    public:
        Point2D Map(const Point2D& p) override { return {2 * p.x, p.y + 1}; }
        Point2D MapBack(const Point2D& p) override { return {p.x / 2, p.y - 1}; }
    } doubling;
    Matrix4 turn;
    turn.RotateZ(90);
    const struct {
        const char* what;
        std::function<void(ArtText&)> move;
    } cases[] = {
        {"moved",
         [](ArtText& t) {
             t.Translate({5, 6}, false);
         }},
        {"turned", [&](ArtText& t) { t.Transform(turn, false); }},
        {"scaled",
         [](ArtText& t) {
             t.Scale({2, 3});
         }},
        {"mapped", [&](ArtText& t) { t.MapPoints(doubling); }},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtText> text(NewText("xx", {1, 1}));
        c.move(*text);
        const std::unique_ptr<ArtText> anew(NewText("xx"));
        // A fresh text at the origin, put through the matrix of the moved one, must land where the
        // moved outlines are. Moved by 5,6 from 1,1, the matrix shifts by 6,7 and the first box
        // starts at 6.5 instead of 0.5. The tolerance absorbs the rounding of the turn.
        anew->children.TransformSelected(text->textMatrix, false);
        const Rect2D is = text->Bounds(), expected = anew->Bounds();
        EXPECT_NEAR(is.x0, expected.x0, 1e-4) << c.what;
        EXPECT_NEAR(is.y1, expected.y1, 1e-4) << c.what;
    }
    const std::unique_ptr<ArtText> locked(NewText("x"));
    locked->SetFlags(kArtLocked);
    locked->Select(1, 0);
    locked->Translate({5, 6}, true);
    EXPECT_EQ(locked->GetTextOrigin(), Point2D(0, 0));
    locked->ClearFlags(kArtLocked);
    // The lock is now on the outlines and no longer on the text. If the matrix moved without them
    // the two would part, so the text must not move either.
    locked->children.SetFlagsAll(kArtLocked);
    locked->Translate({5, 6}, true);
    EXPECT_EQ(locked->GetTextOrigin(), Point2D(0, 0)) << "its outlines are locked";
    const Rect2D before = locked->Bounds();
    // With false the locks do not count, and origin and outlines move together.
    locked->Translate({5, 6}, false);
    EXPECT_EQ(locked->GetTextOrigin(), Point2D(5, 6));
    EXPECT_EQ(locked->Bounds().x0, before.x0 + 5);
    const std::unique_ptr<ArtText> empty(NewText(""));
    empty->MapPoints(doubling);
    EXPECT_EQ(empty->textMatrix, Matrix4()) << "it has no size that could change";
}

TEST_F(ArtTextTest, IsSelectedAsAWhole)
{
    // The first box covers 0.5 to 4.5 across, so the rectangle up to 1 overlaps it, while the last
    // box ends at 14.5, well before 20.
    const Rect2D overX(0, 0, 1, 1), apart(20, 0, 21, 1);
    // The number is the mode of selection: 0 only answers whether something is hit, 1 and 2
    // select, 5 and 6 toggle. A hit on one character has to change the whole text, so being
    // selected and being fully selected give the same answer.
    const struct {
        const char* what;
        bool wasSelected;
        std::function<void(ArtText&)> select;
        bool isSelected;
    } cases[] = {
        {"a test", false, [&](ArtText& t) { EXPECT_TRUE(t.SelectInRect(overX, 0)); }, false},
        {"a marquee", false, [&](ArtText& t) { EXPECT_TRUE(t.SelectInRect(overX, 1)); }, true},
        {"a marquee for points", false, [&](ArtText& t) { t.SelectInRect(overX, 2); }, true},
        {"a marquee elsewhere", false, [&](ArtText& t) { EXPECT_FALSE(t.SelectInRect(apart, 1)); }, false},
        {"a toggle", true, [&](ArtText& t) { t.SelectInRect(overX, 6); }, false},
        {"a toggle on", false, [&](ArtText& t) { t.SelectInRect(overX, 6); }, true},
        {"a toggle through the port", true, [&](ArtText& t) { t.SelectInRectWithPort(port, overX, 5); }, false},
        {"a toggle on through the port", false, [&](ArtText& t) { t.SelectInRectWithPort(port, overX, 5); }, true},
        {"one of its contours", false,
         [](ArtText& t) {
             // The second child is the compound of the second character and its first child is a
             // contour. The notice climbs from that compound to the text, which then selects all
             // of its parts.
             Art* const contour = static_cast<ArtComplex*>(t.children[1])->children[0];
             contour->Select(1, 0);
             contour->parent->ChildSelectionChanged(1, contour);
         },
         true},
        {"one of its contours toggled", true,
         [](ArtText& t) {
             Art* const contour = static_cast<ArtComplex*>(t.children[1])->children[0];
             contour->Select(1, 1);
             // The notice with mode 5 makes the text as a whole turn over, here from selected to
             // not selected, although the contour itself has just been selected.
             contour->parent->ChildSelectionChanged(5, contour);
         },
         false},
    };
    for (const auto& c : cases) {
        Artwork artwork;
        ArtText* const text = NewText("xxx");
        artwork.AppendChild(text);
        text->Select(c.wasSelected, 0);
        // Selecting the text directly does not reach the artwork, so its count is brought up to
        // date by hand, here and again after the change.
        artwork.ChildSelectionChanged(0, text);
        c.select(*text);
        EXPECT_EQ(text->IsSelected(), c.isSelected) << c.what;
        EXPECT_EQ(text->IsFullySelected(), c.isSelected) << c.what;
        artwork.ChildSelectionChanged(0, text);
        EXPECT_EQ(artwork.SelectedCount(), c.isSelected) << c.what;
    }
}

TEST_F(ArtTextTest, AnswersFromItsWindowWhileItIsEdited)
{
    Window window;
    const std::unique_ptr<ArtText> text(NewText("xx", {7, 0}));
    text->AttachWindow(&window);
    window.edited = text.get();
    EXPECT_EQ(text->Bounds(), Rect2D(1, 2, 3, 4));
    // While it is edited, a text does not count as selected until Select is called, and until then
    // there is no selection to save either.
    EXPECT_FALSE(text->IsSelected());
    Selection selection;
    EXPECT_EQ(text->SaveSelection(selection), 0);
    EXPECT_TRUE(selection.entries.IsEmpty());
    text->Select(1, 1);
    EXPECT_TRUE(text->IsSelected() && text->IsFullySelected());
    EXPECT_EQ(text->SaveSelection(selection), 0);
    ASSERT_EQ(selection.entries.Count(), 1);
    EXPECT_EQ(selection.entries[0]->object, text.get());
    // The saved bounds end at 3, which is the right edge of the edit frame and not that of the
    // outlines.
    EXPECT_EQ(selection.entries[0]->bounds.max.x, 3);

    RecordingPort marks;
    ViewMapping mapping(&marks);
    Matrix4 drag;
    drag.Translate(10, 0, 0);
    DrawMode mode = kDrawPaint;
    text->DrawFiltered(mapping, kDrawAll, &drag);
    text->DrawToPort(port, port.table, mode, nullptr);
    text->OutlineToPort(port);
    // The window draws in place of the outlines in all three calls. The text stands at 7, and only
    // the first call adds the drag of 10, which makes 17.
    EXPECT_EQ(window.drawnAt, std::vector<float>({17, 7, 7}));
    EXPECT_EQ(text->DrawSelectionMarks(mapping, false), 0);
    EXPECT_TRUE(marks.TakeDrawn().empty());

    window.edited = nullptr;
    // Neither the selection made during editing nor the edit frame lasts: the bounds come from the
    // outlines again, at 7 plus 0.5.
    EXPECT_FALSE(text->IsSelected());
    EXPECT_EQ(text->Bounds().x0, 7.5f);
}

TEST_F(ArtTextTest, IsHitAndMarkedByItsBounds)
{
    RecordingPort marks;
    ViewMapping mapping(&marks);
    mapping.SetPageRect({0, 0}, {64, 64});
    const std::unique_ptr<ArtText> text(NewText("xx"));
    BaseObject* hit = nullptr;
    // The first box ends at 4.5 and the second starts at 5.5, so 4.8 lies in the gap and is hit
    // only because the bounds count.
    EXPECT_TRUE(text->HitTestTopmost(mapping, {4.8f, 3}, &hit)) << "between the characters";
    EXPECT_EQ(hit, text.get());
    EXPECT_FALSE(text->HitTestTopmost(mapping, {30, 3}, &hit));
    // The pointer still held the text from the hit before, so a miss has to clear it.
    EXPECT_FALSE(hit);

    text->DrawSelectionMarks(mapping, false);
    EXPECT_TRUE(marks.TakeDrawn().empty()) << "not selected";
    text->Select(1, 0);
    text->DrawSelectionMarks(mapping, false);
    // The bounds run from 0.5,0 to 9.5,7. At 8 units to the point that makes 4 and 76 across; y
    // runs downwards from 511, so the top is at 511 - 56 = 455.
    const std::vector<std::string> corners = {"anchor 76,455 selected", "anchor 4,511 selected",
                                              "anchor 4,455 selected", "anchor 76,511 selected"};
    EXPECT_EQ(marks.TakeDrawn(), corners);
}

TEST_F(ArtTextTest, NeverBecomesAGuide)
{
    const std::unique_ptr<ArtText> text(NewText("x"));
    text->SetFlagsDeep(kArtGuide | kArtLocked);
    // Both flags are asked for, but only the lock may arrive.
    EXPECT_EQ(text->GetFlagsDeep() & (kArtGuide | kArtLocked), kArtLocked);
}

TEST_F(ArtTextTest, IsVisitedWithItsOutlines)
{
    const std::unique_ptr<ArtText> text(NewText("AO"));
    const auto count = [&](int type, int answer) {
        int visits = 0;
        text->ForEachOfType(
            [&](Art&) {
                visits++;
                return answer;
            },
            type);
        return visits;
    };
    // Both letters have an outer and an inner contour, which makes 4 paths. With the 2 compounds
    // and the text itself that is 7 objects, and type 0 visits them all.
    EXPECT_EQ(count(kTypeArtPath, 0), 4);
    EXPECT_EQ(count(kTypeArtText, 0), 1);
    EXPECT_EQ(count(0, 0), 7);
    EXPECT_EQ(count(0, 1), 1) << "an answer spares the parts";
}

TEST_F(ArtTextTest, ClippedItIsAGroupOfOutlines)
{
    // Three boxes, from 0.5 to 4.5, from 5.5 to 9.5 and from 10.5 to 14.5
    const struct {
        const char* what;
        const char* text;
        Rect2D region;
        uint32_t flags;
        const char* clipped;
    } cases[] = {
        {"inside", "xxx", {-1, -1, 20, 20}, kPathRect, "\"{0.5,0} {5.5,0} {10.5,0}\""},
        {"apart", "xxx", {30, 0, 40, 10}, kPathRect, ""},
        {"across", "xxx", {2, -1, 8, 20}, kPathRect, "(2,0 5.5,0 ())"},
        {"across another region", "xxx", {2, -1, 8, 20}, 0, "(2,0 5.5,0 ())"},
        {"no outlines", "", {2, -1, 8, 20}, kPathRect, "\"\""},
        {"no outlines in another region", "", {2, -1, 8, 20}, 0, "()"},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtText> text(NewText(c.text));
        ArtPath region;
        region.SetRectangle(c.region.x0, c.region.y0, c.region.x1, c.region.y1);
        region.path.flags |= c.flags;
        int32_t crossings = -1;
        const std::unique_ptr<Art> clipped(text->ClipToRegion(region.path, nullptr, &crossings, false));
        EXPECT_EQ(clipped ? Describe(*clipped) : "", c.clipped) << c.what;
        // Clipping works on a copy, so the source keeps its three outlines.
        EXPECT_EQ(text->children.Count(), c.text[0] ? 3 : 0) << "the text stays";
    }
}

TEST_F(ArtTextTest, GivesItsOutlinesAwayAsOneCompound)
{
    class Names : public UserInterface {
    public:
        // Installs itself for as long as it exists; the destructor puts the neutral interface
        // back, so that no pointer to a dead object remains.
        Names() { userInterface = this; }
        ~Names() override { userInterface = &nobody; }
        std::string LoadUIString(int group, int index) override { return group == 269 && index == 13 ? "Path" : ""; }
    } names;
    const std::unique_ptr<ArtText> text(NewText("A I"));
    // The compound is taken over before its slot is overwritten with its only contour, so it has
    // one owner throughout and is deleted when the test ends.
    text->SetName("Title");
    // The last character becomes a path by itself.
    const std::unique_ptr<ArtComplex> last(static_cast<ArtComplex*>(text->children[1]));
    text->children[1] = last->children.PopFront();
    ArtList leaves;
    EXPECT_EQ(text->CollectLeaves(leaves), 0);
    ASSERT_EQ(leaves.Count(), 1);
    EXPECT_STREQ(leaves[0]->GetName(), "Title");
    EXPECT_EQ(leaves[0]->GetAttrIndex(), black);
    const ArtList& contours = static_cast<ArtComplex*>(leaves[0])->children;
    // Two contours come from the A and one from the I; the space adds nothing. The single path
    // therefore joins the compound beside contours that came out of another one.
    ASSERT_EQ(contours.Count(), 3);
    EXPECT_STREQ(contours[0]->GetName(), "Path");
    EXPECT_STREQ(contours[2]->GetName(), "I");
    // The outlines were moved and not copied, so the text is left without any.
    EXPECT_TRUE(text->children.IsEmpty());
}

TEST_F(ArtTextTest, ItsStrokesBecomeOutlinesAndItsPatternTiles)
{
    PaintAttribute* const stroked = new PaintAttribute;
    stroked->strokeColor = ColorValue::Gray(0.5f);
    stroked->fillColor = ColorValue::Gray(0);
    const int32_t index = port.table.AddUnique(stroked);
    const std::unique_ptr<ArtText> text(NewText("II"));
    text->SetAttrIndex(&port.table, index, false);
    EXPECT_EQ(text->flags & kArtPainted, kArtPainted);
    text->SetFlags(kArtLocked);
    bool changed = false;
    const std::unique_ptr<Art> strokes(text->MakeStrokeOutline(port.table, changed, false));
    ASSERT_TRUE(strokes);
    EXPECT_EQ(strokes->TestFlagsDeep(kArtLocked), kFlagsEverywhere);
    EXPECT_EQ(static_cast<ArtGroup&>(*strokes).children.Count(), 2);
    EXPECT_TRUE(changed);
    // The stroke now exists as art of its own, so the text must keep only its fill; otherwise the
    // stroke would be painted twice.
    EXPECT_EQ(text->GetFlagsDeep() & kArtPainted, kArtFilled);
    EXPECT_FALSE(text->MakeStrokeOutline(port.table, changed, false)) << "there are none left";

    Pattern* const pattern = new Pattern("Squares");
    pattern->tileBounds = {0, 0, 4, 10};
    pattern->CreateArt();
    pattern->artwork->AppendChild(NewSquare(0, 0, 2));
    PaintAttribute* const tiled = new PaintAttribute;
    tiled->fillColor = ColorValue::Gray(0);
    tiled->fillColor.SetPattern(pattern);
    tiled->strokeColor = ColorValue();
    text->SetAttrIndex(&port.table, port.table.AddUnique(tiled), false);
    changed = false;
    const std::unique_ptr<Art> tiles(text->Expand(port.table, changed));
    ASSERT_TRUE(tiles);
    EXPECT_TRUE(changed);
    // The bars of the two letters reach from 1.9 to 3.1 and from 6.9 to 8.1, hence 6.2 in all.
    // That takes two tiles of width 4, and a height of 7 fits into one tile of 10. The mask is the
    // third child.
    EXPECT_EQ(static_cast<ArtGroup&>(*tiles).children.Count(), 1 + 2) << "6.2 by 7 points behind the mask";
    EXPECT_EQ(text->children.Count(), 2);
    // Released only after Expand, which needs the art of the tile.
    pattern->Release();
}

TEST_F(ArtTextTest, WithoutMemoryItStaysAsItWas)
{
    Window window;
    std::unique_ptr<ArtText> text(NewText("AxO"));
    text->SetName("Title");
    text->AttachWindow(&window);
    PaintAttribute* const stroked = new PaintAttribute;
    stroked->fillColor = ColorValue::Gray(0);
    text->SetAttrIndex(&port.table, port.table.AddUnique(stroked), false);
    const std::string before = Describe(*text);
    ArtPath region;
    region.SetRectangle(2, -1, 8, 20);
    bool changed = false;
    ArtList list;

    // The order matters: collecting the leaves takes the outlines out of the text when it
    // succeeds, so it comes last.
    const struct {
        const char* what;
        std::function<bool()> run; // whether it worked
    } cases[] = {
        {"copy", [&] { return std::unique_ptr<Art>(text->Clone()) != nullptr; }},
        {"mask", [&] { return std::unique_ptr<Art>(text->CloneAsMask()) != nullptr; }},
        {"clip",
         [&] { return std::unique_ptr<Art>(text->ClipToRegion(region.path, nullptr, nullptr, false)) != nullptr; }},
        {"stroke",
         [&] { return std::unique_ptr<Art>(text->MakeStrokeOutline(port.table, changed, false)) != nullptr; }},
        {"leaves", [&] { return text->CollectLeaves(list) == 0; }},
    };
    for (const auto& c : cases)
        for (int successes = 0;; successes++) {
            const unsigned objects = CountArtObjects();
            AllocationFault fault(successes, 1);
            const bool worked = c.run();
            const bool struck = fault.Struck();
            // Leaves already collected belong to the list and would otherwise be counted as lost
            // objects.
            list.DeleteAll();
            if (!struck) {
                EXPECT_TRUE(worked) << c.what;
                break;
            }
            EXPECT_FALSE(worked) << c.what << ' ' << successes;
            EXPECT_EQ(CountArtObjects(), objects) << c.what << ' ' << successes;
            EXPECT_EQ(Describe(*text), before) << c.what << ' ' << successes;
            EXPECT_EQ(window.texts.size(), 1u) << c.what << ' ' << successes;
        }
}

TEST_F(ArtTextTest, IsPaintedLikeAGroup)
{
    const std::unique_ptr<ArtText> text(NewText("A", {1, 1}));
    DrawMode mode = kDrawPaint;
    text->DrawToPort(port, port.table, mode, nullptr);
    EXPECT_NE(port.Painted().find('#'), std::string::npos);
    // One fill paints both contours of the letter together, which keeps its hole open; hiding the
    // text then adds no further fill.
    EXPECT_EQ(port.fills, 1);
    text->SetFlags(kArtHidden);
    text->DrawToPort(port, port.table, mode, nullptr);
    EXPECT_EQ(port.fills, 1);
}

} // namespace
