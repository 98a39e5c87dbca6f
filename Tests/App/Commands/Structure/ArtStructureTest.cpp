/*
 * Runs the commands that group, clip, join, outline and drop artwork, starting from four
 * overlapping squares, and compares the result with a one-line text. The text lists the children
 * from back to front by position, with round brackets for a group, braces for a compound, and *,
 * M, L and H for selected, mask, locked and hidden. Commands go through the window's processor and
 * work on the selection recorded there, so a test selects first. Indices count the children as
 * they lie at that moment, which an earlier command may have changed. One large test samples what
 * a compound paints instead of reading its structure.
 */
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Text/ArtText.h"
#include "App/Commands/Paths/ApplyPathModeCommand.h"
#include "App/Commands/Structure/ClipGroupCommands.h"
#include "App/Commands/Structure/CompoundPathCommands.h"
#include "App/Commands/Structure/CreateOutlinesCommand.h"
#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Scene/Solids/ContourPieces.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"
#include "Tests/App/Commands/TestWindow.h"

#include <gtest/gtest.h>

namespace {

class ArtStructureTest : public testing::Test {
protected:
    ArtStructureTest() { table.AddForColor(ColorValue::Gray(0)); }

    // A non-zero answer takes the place of the description, so one string comparison covers both a
    // refusal and the new order of the artwork.
    std::string After(Command* command)
    {
        const int answer = window.DoCommand(command);
        return answer ? "answer " + std::to_string(answer) : Describe(artwork.children);
    }
    // The last child lies on top, which is where these commands put a new group or compound. It
    // has to be a container here, because the result of the cast is used at once.
    const ArtList& ChildrenOfTop()
    {
        return AsInnerContainer(artwork.children[artwork.children.Count() - 1])->children;
    }

    // The picture begins where its mask begins, so a width of 10 covers the 10 by 10 mask exactly
    // and a width of 0 leaves nothing that could be stretched. The group goes to the back, so it
    // takes index 0 and moves the squares up by one.
    void AddClippedPicture(float width)
    {
        RasterArt* const picture = new RasterArt;
        picture->SetRectangle(50, 0, 50 + width, 10);
        ArtGroup* const clipped = NewGroup({NewSquare(50, 0), picture});
        clipped->SetFlags(kArtMask | kArtMadeCompound);
        artwork.PrependChild(clipped);
    }

    FakeFontLibrary fonts;
    // Declared before the window, so that the global workspace and user interface are in place
    // when the window's processor is created and stay until it is destroyed.
    TestSurroundings surroundings;
    PaintAttributeTable table;
    // The squares are 10 wide and only 1 apart, so neighbours overlap. Each x position equals the
    // starting index, which lets a result be read back as a reordering.
    TestWindow window{NewSquare(0, 0), NewSquare(1, 0), NewSquare(2, 0), NewSquare(3, 0)};
    Artwork& artwork = window.artwork;
};

TEST_F(ArtStructureTest, GroupsAndTheirChildrenComeToLieOnTop)
{
    // Nothing is selected yet, so there is nothing to group.
    EXPECT_EQ(After(new GroupCommand(artwork)), "answer 4");
    window.SelectArt({0, 2});
    EXPECT_EQ(After(new GroupCommand(artwork)), "1,0 3,0 (0,0* 2,0*)*");
    EXPECT_STREQ(artwork.children[2]->GetName(), "n8.1");
    EXPECT_EQ(After(new SendToBackCommand(artwork)), "(0,0* 2,0*)* 1,0 3,0");
    EXPECT_EQ(After(new UngroupCommand(artwork)), "1,0 3,0 0,0* 2,0*");
    // The order is now 1,0 3,0 0,0 2,0, so these indices pick 1,0 and 0,0. Both move to the top
    // and keep their order between themselves.
    window.SelectArt({0, 2});
    EXPECT_EQ(After(new BringToFrontCommand(artwork)), "3,0 2,0 1,0* 0,0*");
}

TEST_F(ArtStructureTest, APartlySelectedGroupIsLeftAlone)
{
    window.SelectArt({0, 1});
    window.DoCommand(new GroupCommand(artwork));
    // Takes one of the two members out of the selection, so the group is no longer selected as a
    // whole. The change is made directly on the art and must be recorded before the next command.
    ChildrenOfTop()[0]->ToggleSelection();
    window.RecordSelection();
    EXPECT_EQ(After(new UngroupCommand(artwork)), "answer 4");
}

TEST_F(ArtStructureTest, TheHolesOfACompoundRunAgainstItsOutline)
{
    // One square starts out reversed, so the directions are mixed. A command that flipped all the
    // holes, or none, would fail the check below, which wants the first contour clockwise and the
    // other two against it.
    static_cast<ArtPath*>(artwork.children[2])->path.Reverse();
    window.SelectArt({0, 1, 2});
    EXPECT_EQ(After(new MakeCompoundPathCommand(artwork, table)), "3,0 {0,0* 1,0* 2,0*}*");
    for (int32_t i = 0; i < 3; i++)
        EXPECT_EQ(static_cast<ArtPath*>(ChildrenOfTop()[i])->path.IsClockwise(), i == 0);

    EXPECT_EQ(After(new ReleaseCompoundPathCommand(artwork)), "3,0 0,0* 1,0* 2,0*");
    // The mark of a compound's member has to be gone at any depth, or the released paths would
    // still count as parts of a compound.
    EXPECT_FALSE(artwork.GetFlagsDeep() & kArtCompoundMember);
}

TEST_F(ArtStructureTest, AClickThatThePenHasLeftBehindIsNotTheOutlineOfACompound)
{
    // A path with a single point and no segments. It lies lowest and so comes first in the
    // compound, where the outline would otherwise be looked for.
    artwork.PrependChild(NewPath("-9 5 m"));
    window.SelectArt({0, 1, 2});
    EXPECT_EQ(After(new MakeCompoundPathCommand(artwork, table)), "2,0 3,0 {-9,5* 0,0* 1,0*}*");
    const auto runsClockwise = [&](int32_t i) { return static_cast<ArtPath*>(ChildrenOfTop()[i])->path.IsClockwise(); };
    // With the click passed over, child 1 is the outline and child 2 its hole, so these two must
    // run in opposite directions. The click itself has no direction worth checking.
    EXPECT_NE(runsClockwise(1), runsClockwise(2));
}

TEST_F(ArtStructureTest, AClippedPictureIsStretchedOverItsNewMask)
{
    AddClippedPicture(10);
    window.SelectArt({0, 1});
    EXPECT_EQ(window.DoCommand(new MakeCompoundPathCommand(artwork, table)), 0);
    EXPECT_TRUE(ChildrenOfTop()[0]->flags & kArtMask);
    // The mask now consists of the squares at 0 to 10 and at 50 to 60, and the picture that
    // covered only the second is widened to span both.
    EXPECT_EQ(ChildrenOfTop()[1]->ExactBounds(), Rect2D(0, 0, 60, 10));

    // The same again with a picture that has no width. The command answers 4 here and makes no
    // compound.
    AddClippedPicture(0);
    window.SelectArt({0, 1});
    EXPECT_EQ(After(new MakeCompoundPathCommand(artwork, table)), "answer 4");
}

TEST_F(ArtStructureTest, TheTopmostObjectBecomesTheMaskAndOrdinaryArtAgain)
{
    window.SelectArt({0, 1, 2});
    // Gives the future mask some paint, so that the check below can show that becoming a mask
    // takes it away.
    artwork.children[2]->SetFlags(kArtPainted);
    // The topmost square becomes the first child of the group, below what it clips. Releasing the
    // group has to put it back on top, hence the reversed order in the two results.
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "3,0 (2,0*M 0,0* 1,0*)*M");
    EXPECT_FALSE(ChildrenOfTop()[0]->flags & kArtPainted);
    EXPECT_EQ(After(new ReleaseClipGroupCommand(artwork)), "3,0 0,0* 1,0* 2,0*");
}

TEST_F(ArtStructureTest, WhatIsHiddenInFrontBecomesNoMask)
{
    window.SelectArt({1, 2, 3});
    // Hidden after it was selected, so the command meets it as part of the selection. It stays
    // outside the group and the next one down, 2,0, becomes the mask.
    artwork.children[3]->SetFlags(kArtHidden);
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 3,0H (2,0*M 1,0*)*M");
}

TEST_F(ArtStructureTest, AClickThatThePenHasLeftInFrontIsNoMask)
{
    artwork.AppendChild(NewPath("70 80 m"));
    window.SelectArt({2, 3, 4});
    // The click does go into the group, but as clipped content. The mask is the topmost path that
    // has an area, 3,0.
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 1,0 (3,0*M 2,0* 70,80*)*M");
}

TEST_F(ArtStructureTest, LockedArtStaysAsItIs)
{
    window.SelectArt({0, 1, 2, 3});
    artwork.children[3]->SetFlags(kArtLocked);
    const std::string before = Describe(artwork.children);
    // The commands are all created before the first one runs. That works because each is undone
    // before the next, which therefore finds the artwork and the selection it was made for.
    const struct {
        Command* command;
        const char* result;
    } cases[] = {
        {new MakeCompoundPathCommand(artwork, table), "3,0L {0,0* 1,0* 2,0*}*"},
        {new MakeClipGroupCommand(artwork), "3,0L (2,0*M 0,0* 1,0*)*M"},
        {new ApplyPathModeCommand(artwork, ApplyPathModeCommand::kSamePlace), "6,5* 6,5* 6,5* 3,0*L"},
    };
    // For the last case, the points of the three free squares gather at their mean: the centres 5,
    // 6 and 7 give x = 6. The locked square, centred at 8, would have moved that to 6.5.
    for (const auto& c : cases) {
        EXPECT_EQ(After(c.command), c.result);
        window.history->Undo();
        EXPECT_EQ(Describe(artwork.children), before);
    }
}

TEST_F(ArtStructureTest, ArtShowsThroughEveryLetterOfAMask)
{
    artwork.AppendChild(NewGroup({NewSquare(0, 0), NewSquare(11, 0)}));
    artwork.children[4]->SetFlagsDeep(kArtPainted);
    window.SelectArt({3, 4});
    // A group on top turns into a compound, with the mask mark on the compound and on each
    // contour, so that both squares clip together.
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 1,0 2,0 ({0,0*M 11,0*M}*M 3,0*)*M");
    EXPECT_FALSE(ChildrenOfTop()[0]->GetFlagsDeep() & kArtPainted);
    // The flattening is done on a clone, because it replaces the art by its visible pieces. The
    // square from 3 to 13 shows from 3 to 10 through the first letter and from 11 to 13 through
    // the second.
    ArtList shown;
    shown.AppendNew(artwork.children[3]->Clone());
    shown.FlattenCollect();
    EXPECT_EQ(Describe(shown), "3,0 11,0");
    // The released mask stays a compound and does not turn back into the group it was made from.
    EXPECT_EQ(After(new ReleaseClipGroupCommand(artwork)), "0,0 1,0 2,0 3,0* {0,0* 11,0*}*");
}

TEST_F(ArtStructureTest, WhatAMaskShowsCanBeAMaskButNoGuide)
{
    // The guide does not count. With squares 2 and 3 selected only one usable object is left,
    // which is too few for a mask and its content, while adding square 1 makes two.
    artwork.children[3]->SetFlags(kArtGuide);
    window.SelectArt({2, 3});
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "answer 4");
    window.SelectArt({1, 2, 3});
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 3,0 (2,0*M 1,0*)*M");
    // Brings back the order in which index 3 is the former guide, which the next lines rely on.
    window.history->Undo();

    artwork.children[3]->ClearFlags(kArtGuide);
    window.SelectArt({2, 3});
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 1,0 (3,0*M 2,0*)*M");
    artwork.AppendChild(artwork.children[2]->Clone());
    window.SelectArt({1, 3});
    EXPECT_EQ(After(new MakeClipGroupCommand(artwork)), "0,0 (3,0M 2,0)M (3,0*M 1,0*)*M");
    // The mask is what the copied clip group showed: its own mask from 3 to 13, cut by its content
    // from 2 to 12, which leaves 3 to 12.
    EXPECT_EQ(ChildrenOfTop()[0]->ExactBounds(), Rect2D(3, 0, 12, 10));
}

TEST_F(ArtStructureTest, AMaskClipsNothingOnceItsGroupIsTakenApart)
{
    window.SelectArt({2, 3});
    const std::string masked = After(new MakeClipGroupCommand(artwork));
    // The mask was first in the group, so it now lies below the square it clipped, and its M is
    // gone. Undo must bring back the mark as well as the group.
    EXPECT_EQ(After(new UngroupCommand(artwork)), "0,0 1,0 3,0* 2,0*");
    window.history->Undo();
    EXPECT_EQ(Describe(artwork.children), masked);
}

TEST_F(ArtStructureTest, EveryLetterIsCutOutOfThePlateBehindIt)
{
    ArtCompound* const ring = new ArtCompound;
    ring->AppendChild(NewSquare(20, 20, 30));
    ring->AppendChild(NewSquare(30, 30, 10));
    // Runs against the outer contour, which makes the inner square the counter of the ring.
    static_cast<ArtPath*>(ring->children[1])->path.Reverse();
    ArtText* const text = new ArtText;
    text->AppendChild(ring);
    text->AppendChild(NewSquare(60, 20, 30));
    artwork.AppendChild(NewSquare(0, 0, 100));
    artwork.AppendChild(text);
    window.SelectArt({4, 5});
    // The text itself disappears from the structure, but the ring stays a compound of its own
    // inside the new one, so its counter keeps its relation to its outline.
    EXPECT_EQ(After(new MakeCompoundPathCommand(artwork, table)), "0,0 1,0 2,0 3,0 {0,0* {20,20* 30,30*}* 60,20*}*");
    ArtList faces;
    faces.AppendNew(artwork.children[4]->Clone());
    faces.FlattenCollect();
    // Flattened, the plate has holes from the outer ring and the plain letter. The ring's counter,
    // 30 to 40, comes out as a separate face because the plate shows again there.
    EXPECT_EQ(Describe(faces), "{0,0 20,20 60,20} 30,30");
}

// Keeps the contours in the order given, so that a test can put a counter ahead of its outline.
// The letter takes over the paths.
ArtCompound* NewLetter(std::initializer_list<ArtPath*> contours)
{
    ArtCompound* const letter = new ArtCompound;
    for (ArtPath* contour : contours)
        letter->AppendChild(contour);
    return letter;
}

// A square that runs the opposite way to those of NewSquare(), as the inner contour of a letter
// does.
ArtPath* NewCounter(float x, float y, float size)
{
    ArtPath* const counter = NewSquare(x, y, size);
    counter->path.Reverse();
    return counter;
}

// Whether the art is painted in the middle of each of ten squares, from (0, 0) to (50, 50).
std::string PaintedOnDiagonal(const Art& art)
{
    // Works on copies throughout, so the art in the window is not flattened by being looked at.
    ArtList drawn;
    drawn.AppendNew(art.Clone());
    const std::unique_ptr<ArtList> faces(drawn.CloneFiltered(false, true));
    faces->FlattenCollect();
    std::string painted;
    // The samples are 2.5, 7.5 and so on up to 47.5. The shapes in the table have their corners on
    // multiples of 5, so no sample falls on an edge.
    for (float at = 2.5f; at < 50; at += 5) {
        int around = 0;
        for (Art* face : *faces)
            for (const ArtPath* contour : PathsOf(*face))
                around += contour->path.Contains({at, at}) == kPointInside;
        // The count runs over the contours of all faces. Inside the plate alone it is 1 and
        // painted, inside a hole as well it is 2 and bare, and an island in that hole makes it 3
        // and painted again.
        painted += around % 2 ? '#' : '.';
    }
    return painted;
}

TEST_F(ArtStructureTest, WhatLiesInAPlateIsAHoleInIt)
{
    // Two letters of one text, at 5 to 20 and 15 to 25, which overlap from 15 to 20. That overlap
    // has to stay bare and not be filled again.
    ArtText* const script = new ArtText;
    for (ArtPath* letter : {NewSquare(5, 5, 15), NewSquare(15, 15, 10)})
        script->AppendChild(letter);
    const auto hide = [](Art* art) {
        art->SetFlags(kArtHidden);
        return art;
    };
    // In the first case the plate spans 0 to 50, the letter 10 to 30 and its counter 15 to 25. The
    // samples 12.5 and 27.5 hit the letter and are bare, while 17.5 and 22.5 lie in the counter
    // and are painted. Nesting alternates in this way, but shapes that cross inside a plate are
    // cut out as one hole. With no plate around them, the overlap of two crossing shapes is bare.
    const struct {
        const char* what;
        std::vector<Art*> drawn;
        const char* painted;
    } cases[] = {
        {"a letter that begins with its counter",
         {NewSquare(0, 0, 50), NewLetter({NewCounter(15, 15, 10), NewSquare(10, 10, 20)})},
         "##.##.####"},
        {"a letter whose parts cross",
         {NewSquare(0, 0, 50), NewLetter({NewSquare(5, 5, 15), NewSquare(15, 15, 10)})},
         "#....#####"},
        {"letters that cross", {NewSquare(0, 0, 50), script}, "#....#####"},
        {"a path that crosses itself",
         {NewSquare(0, 0, 50), NewPath("5 5 m 5 30 L 30 30 L 30 5 L 5 5 L 5 20 L 20 20 L 20 5 L 5 5 L z")},
         "#.....####"},
        {"holes drawn before the plate", {NewSquare(5, 5), NewSquare(30, 30), NewSquare(0, 0, 50)}, "#..###..##"},
        {"rings in any order",
         {NewSquare(20, 20, 10), NewSquare(5, 5, 40), NewSquare(0, 0, 50), NewSquare(10, 10, 30)},
         "#.##..##.#"},
        {"the contours of two letters",
         {NewSquare(0, 0, 20), NewSquare(5, 5, 10), NewSquare(25, 25, 25), NewSquare(30, 30, 15)},
         "#..#.#...#"},
        {"an open path around another",
         {NewSquare(0, 0, 50), NewPath("5 5 m 5 45 L 45 45 L 45 5 L"), NewSquare(20, 20, 10)},
         "#...##...#"},
        {"holes that cross", {NewSquare(0, 0, 50), NewCounter(5, 5, 15), NewSquare(15, 15, 15)}, "#.....####"},
        {"a hole that crosses an earlier one",
         {NewLetter({NewSquare(0, 0, 50), NewCounter(5, 5, 15)}), NewSquare(15, 15, 15)},
         "#.....####"},
        {"a hole around an earlier one",
         {NewLetter({NewSquare(0, 0, 50), NewCounter(20, 20, 10)}), NewSquare(10, 10, 30)},
         "##..##..##"},
        {"a hole that is there twice", {NewSquare(0, 0, 50), NewSquare(10, 10), NewSquare(10, 10)}, "##..######"},
        {"an outline that crosses a letter",
         {NewLetter({NewSquare(0, 0, 30), NewCounter(5, 5, 10)}), NewSquare(20, 20)},
         "#..#......"},
        {"a group of what crosses",
         {NewGroup({NewCounter(0, 0, 15), NewSquare(10, 10, 15)}), NewSquare(40, 40)},
         "#####...##"},
        {"a group with something hidden around the rest",
         {NewSquare(0, 0, 50), NewGroup({hide(NewSquare(5, 5, 40)), NewSquare(10, 10)})},
         "##..######"},
        {"a group with something hidden across the rest",
         {NewSquare(0, 0, 50), NewGroup({NewSquare(10, 10), hide(NewSquare(15, 15, 20))})},
         "##..######"},
        {"two shapes that cross", {NewSquare(0, 0, 30), NewSquare(20, 20, 30)}, "####..####"},
    };
    const auto paintedOnTop = [this] { return PaintedOnDiagonal(*artwork.children[artwork.children.Count() - 1]); };
    // The cases share one artwork. Each leaves its compound behind, and the next case puts its art
    // on top of it.
    for (const auto& c : cases) {
        // Drops the compound of the previous case from the selection, or it would be joined into
        // this one.
        artwork.Select(0, 0);
        for (Art* art : c.drawn) {
            artwork.AppendChild(art);
            art->SetFlags(kArtFilled);
            art->Select(1, 0);
        }
        window.RecordSelection();
        window.DoCommand(new MakeCompoundPathCommand(artwork, table));
        EXPECT_EQ(paintedOnTop(), c.painted) << c.what;
        // Making the compound a second time starts from contours whose directions the first pass
        // may have changed, and must still paint the same.
        window.DoCommand(new ReleaseCompoundPathCommand(artwork));
        window.DoCommand(new MakeCompoundPathCommand(artwork, table));
        EXPECT_EQ(paintedOnTop(), c.painted) << c.what << ", taken apart and made again";
        // The first undo takes back the second compound and the second one the release, which
        // leads to the compound as first made.
        window.history->Undo();
        window.history->Undo();
        EXPECT_EQ(paintedOnTop(), c.painted) << c.what << ", undone";
    }
}

TEST_F(ArtStructureTest, APlateIsPaintedLikeWhatLiesLowest)
{
    const int32_t teal = table.AddForColor(ColorValue::Gray(0.5f));
    artwork.children[0]->SetAttrIndex(&table, teal, false);
    // Encloses the square at 0,0 but lies above it. It becomes the outline and moves to the front
    // of the list, while the paint still comes from the lowest object.
    artwork.AppendChild(NewSquare(-50, -50, 100));
    window.SelectArt({0, 4});
    EXPECT_EQ(After(new MakeCompoundPathCommand(artwork, table)), "1,0 2,0 3,0 {-50,-50* 0,0*}*");
    EXPECT_EQ(artwork.children[3]->GetAttrIndex(), teal);
}

TEST_F(ArtStructureTest, OutlinesAreNamedAfterTheirCharacters)
{
    ArtText* const text = new ArtText;
    text->SetName("title");
    // Three characters but only two outlines, since a space has none. The second outline must
    // therefore be named after the third character, not the second.
    for (const char character : {'A', ' ', 'B'})
        text->buffer.InsertChar(character);
    for (const float x : {7.0f, 8.0f})
        text->AppendChild(NewSquare(x, 0));
    artwork.PrependChild(text);
    window.SelectArt({0, 1});
    EXPECT_EQ(After(new CreateOutlinesCommand(artwork)), "0,0* 1,0 2,0 3,0 (7,0* 8,0*)*");
    EXPECT_STREQ(artwork.children[4]->GetName(), "title");
    EXPECT_STREQ(ChildrenOfTop()[1]->GetName(), "B");
}

TEST_F(ArtStructureTest, DroppedArtMovesBesideATargetThatStays)
{
    window.SelectArt({0, 1});
    // The target is itself selected and would move along, so there is no fixed place beside it.
    EXPECT_EQ(After(new DropCommand(window, artwork.children[1], kPlaceAfter)), "answer 4");
    EXPECT_EQ(After(new DropCommand(window, artwork.children[2], kPlaceAfter)), "2,0 0,0* 1,0* 3,0");
}

TEST_F(ArtStructureTest, DroppedArtIsTheSameAsBeforeAndAMaskNoLongerOneOutsideItsGroup)
{
    window.SelectArt({0, 3});
    window.DoCommand(new MakeClipGroupCommand(artwork));
    Art* const mask = AsInnerContainer(artwork.children[2])->children[0];
    const std::string before = Describe(artwork);
    artwork.Select(0, 0);
    mask->Select(1, 0);
    // Passes the change on to the parents, whose own state depends on what is selected inside
    // them. RecordSelection() then makes it known to the processor.
    mask->ChildSelectionChanged(0, nullptr);
    window.RecordSelection();
    ASSERT_EQ(window.DoCommand(new DropCommand(window, artwork.children[0], kPlaceBefore)), 0);
    // The same object has been moved, not a copy, so the pointer stays good for the checks after
    // undo and redo.
    EXPECT_EQ(artwork.children[0], mask);
    EXPECT_FALSE(mask->flags & kArtMask);
    EXPECT_EQ(window.history->Undo(), 0);
    EXPECT_TRUE(mask->flags & kArtMask);
    window.history->Redo();
    EXPECT_FALSE(mask->flags & kArtMask);
}

TEST_F(ArtStructureTest, AnEmptyGroupIsHiddenAgainOnceWhatCameIntoItIsGone)
{
    ArtGroup* const outer = NewGroup({NewGroup()});
    artwork.PrependChild(outer);
    outer->children[0]->SetFlags(kArtHidden);
    // The flag was set on the inner group alone, so the outer one is brought into line before its
    // description is taken.
    outer->SyncFlags();
    const std::string before = Describe(*outer);
    ArtEdit edit;
    edit.Add(*AsInnerContainer(outer->children[0]), NewSquare(5, 0));
    // Applied without a window or a command. Adding to the empty hidden group makes it visible,
    // and reverting has to restore the flag along with the empty list.
    EXPECT_EQ(edit.Apply(), 0);
    EXPECT_EQ(Describe(*outer), "((5,0))");
    EXPECT_EQ(edit.Revert(), 0);
    EXPECT_EQ(Describe(*outer), before);
}

} // namespace
