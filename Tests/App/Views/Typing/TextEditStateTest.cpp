/*
 * Tests typing in an artwork window from the first click to the finished outlines. Each test
 * begins with an empty text open at (-80, 0) in 48 points; keys, clicks and menu commands then go
 * through the window to its TextEditState, which changes the buffer of the text object. While the
 * text is edited the buffer is checked, and once editing has ended, by Enter, another tool or a
 * click elsewhere, the letters exist as outline children. Many tests also count undo steps, so an
 * extra click or key can change what they prove.
 */
#include "App/Views/Typing/TextEditState.h"

#include "App/Art/Text/ArtText.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "App/Views/Typing/TextLayout.h"
#include "Tests/App/Art/Text/JapaneseSystem.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class Typing : public ObjectWindowFixture {
public:
    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        ASSERT_TRUE(app->fontList) << "no font is installed";
        OpenNewArtwork();
        TextFont font = Editor().font;
        font.SetSize(48);
        Editor().ApplyFont(font, true, false);
        Use(kTextTool);
        ClickAt({-80, 0});
    }

    // There is an editor only while a text is being edited; after Enter or a change to the
    // selection tool this must not be called.
    TextEditState& Editor() { return *Front().textEdit; }
    // Takes the first item for the text, which holds as long as nothing else is drawn before it.
    ArtText& Text() { return *static_cast<ArtText*>(Items()[0]); }
    std::string Letters() { return Text().buffer.GetText(false); }
    float Tracking(int index) { return Text().buffer.Characters()[index]->tracking; }
};

TEST_F(Typing, TextWithAccentsIsTypedEditedAndTurnedIntoOutlines)
{
    Type("été");
    // The buffer holds the bytes of the system's code page, so the accented letter is one byte
    // here and not the two of UTF-8.
    EXPECT_EQ(Letters(), "\xE9t\xE9");
    Press("Shift+Left");
    EXPECT_STREQ(Text().buffer.GetText(true), "\xE9");
    Press("Enter");
    ASSERT_FALSE(Front().IsEditingText());
    EXPECT_EQ(Text().children.Count(), 3);
    const std::string before = Extent();

    // Just right of the text's start at -80, so the caret lands before the first letter.
    ClickAt({-77, 10});
    Type("L'");
    Use(kSelectionTool);
    EXPECT_EQ(Letters(), "L'\xE9t\xE9");
    for (int step = 0; step < 3; ++step)
        Choose(kMenuUndo);
    EXPECT_FALSE(Front().IsEditingText());
    EXPECT_EQ(Extent(), before) << "the old outlines are back with the old letters";
    for (int step = 0; step < 3; ++step)
        Choose(kMenuRedo);
    // Five outlines for the five letters, the apostrophe included.
    EXPECT_EQ(Text().children.Count(), 5);
    Choose(kMenuCreateOutlines);
    EXPECT_EQ(Items()[0]->GetType(), kTypeArtGroup);
}

TEST_F(Typing, DeleteTakesTheSelectionOrWhatFollowsTheCaret)
{
    const struct {
        const char* what;
        std::vector<const char*> keys;
        const char* left;
    } steps[] = {
        {"at the end", {"Delete"}, "abcdef"},
        {"in the middle", {"Left", "Left", "Left", "Delete", "Backspace"}, "abef"},
        {"a selection", {"Shift+Right", "Delete"}, "abf"},
        {"at the start", {"Home", "Backspace", "Delete"}, "bf"},
    };
    Type("abcdef");
    // The rows build on each other, and the caret stays where the last one left it. In the second
    // it stands behind "abc": Delete takes the d and Backspace the c. In the last, Backspace at
    // the start does nothing and Delete takes the a.
    for (const auto& step : steps) {
        for (const char* const key : step.keys)
            Press(key);
        EXPECT_EQ(Letters(), step.left) << step.what;
    }
    // With the focus in a palette the key must still reach the text, where the caret stands before
    // the b.
    SetFocus(app->objectToolPalette->handle);
    Wait();
    Press("Delete");
    EXPECT_EQ(Letters(), "f") << "from a palette";
    Use(kSelectionTool);
    Press("Delete");
    EXPECT_TRUE(Items().IsEmpty()) << "the text as a whole";
}

TEST_F(Typing, AKeyThatFindsNothingToDeleteIsNoStep)
{
    Type("ab");
    ClickAt({-77, 10}); // what is typed next would be one
    for (const char* const key : {"Home", "Backspace", "End", "Delete"})
        Press(key);
    EXPECT_EQ(Letters(), "ab");
    // One undo removes all that was typed. Had one of the four keys left a step of its own, the
    // letters would still be there.
    Choose(kMenuUndo);
    EXPECT_TRUE(Items().IsEmpty());
}

TEST_F(Typing, TheCtrlInAltGrIsNotForTheTools)
{
    Type("me");
    // Windows reports AltGr as Ctrl and Alt together, so the key could be mistaken for a shortcut
    // with Ctrl.
    screen->Key("AltGr+Q", "@");
    Type("home");
    EXPECT_EQ(Letters(), "me@home");
}

TEST_F(Typing, ArrowsWithCtrlMoveTheCaretAndNotTheText)
{
    Type("ab");
    // Moves by one letter, which puts the hyphen between a and b. With Shift the same key selects
    // that hyphen.
    Press("Ctrl+Left");
    Type("-");
    Press("Shift+Ctrl+Left");
    EXPECT_STREQ(Text().buffer.GetText(true), "-");
    Press("Ctrl+End");
    Type("c");
    EXPECT_EQ(Letters(), "a-bc");
    EXPECT_TRUE(Front().IsEditingText());
}

TEST_F(Typing, TheSelectionShowsInBothViewersAndNothingStaysBehind)
{
    for (const int viewer : {0, 1}) {
        Front().SelectViewType(viewer);
        Type("Wavy");
        const std::vector<uint32_t> unselected = ViewPixels();
        DragOnPage({-80, 10}, {200, 10});
        EXPECT_TRUE(Text().buffer.IsAllSelected());
        SavePicture("typing-" + std::to_string(viewer));
        EXPECT_GT(PixelsUnlike(unselected), 2000) << viewer;
        // A letter narrower than the selected word takes its place, so any remains of the old
        // selection would show as stale pixels. It is then selected, and the second viewer's text
        // replaces it.
        Type("i");
        Choose(kMenuSelectAll);
        EXPECT_EQ(StalePixelsInFront(), 0) << viewer;
    }
}

TEST_F(Typing, NoLetterJumpsByMoreThanAPixelWhenItBecomesAnOutline)
{
    constexpr uint32_t kBright = 0x800000; // as paper and letters are, and the caret is not
    const struct {
        const char* what;
        bool isHorizontal;
        float tracking, turn;
    } cases[] = {{"plain", true, 0, 0}, {"spaced", true, 130, 0}, {"vertical", false, 0, 0}, {"turned", true, 50, 30}};
    const int32_t width = WidthOf(Front().GetClientRect());
    for (const auto& c : cases) {
        Editor().ApplyDirection(c.isHorizontal);
        Type("Wavy");
        Editor().ApplyStyle(0, 4, c.tracking, false);
        Press("Enter");
        Matrix4 turned;
        turned.RotateZ(c.turn);
        Text().Transform(turned, false);
        const Point2D letter = Text().Bounds().GetCenter();
        Choose(kMenuDeselectAll);
        Front().FlushView();
        Wait();
        const std::vector<uint32_t> outlines = ViewPixels();

        ClickAt(letter);
        ASSERT_TRUE(Front().IsEditingText()) << c.what;
        Wait();
        SavePicture(std::string("typing-") + c.what);
        const std::vector<uint32_t> typed = ViewPixels();
        // Counts the bright pixels of one picture whose value is found in none of the nine around
        // the same place in the other. A shift by one pixel is thus forgiven. It is called both
        // ways round, because a stroke that is missing shows only from the side that has it.
        const auto countFar = [width](const std::vector<uint32_t>& ink, const std::vector<uint32_t>& other) {
            int far = 0;
            // Leaves out a row and a pixel at either end, so that all neighbours lie within the
            // picture.
            for (int32_t i = width + 1; i + width + 1 < std::ssize(ink); ++i) {
                bool isNear = ink[i] == other[i];
                for (const int32_t row : {-width, 0, width})
                    for (const int32_t column : {-1, 0, 1})
                        isNear |= other[i + row + column] == ink[i];
                far += !isNear && (ink[i] & kBright);
            }
            return far;
        };
        EXPECT_GT(PixelsUnlike(outlines), 0) << c.what << ": it is not fitted to the pixels";
        EXPECT_LT(countFar(typed, outlines) + countFar(outlines, typed), 10) << c.what;
        // Empties the text but keeps it open, so that the next case can set its direction and type
        // into it.
        Choose(kMenuSelectAll);
        Press("Backspace");
    }
}

TEST_F(Typing, ClicksPlaceTheCaretSelectAndEndTheText)
{
    Type("one two");
    // Turns a caret position into a point to click: the layout counts from the text's start, which
    // lies at -80, and 10 is a height within the letters.
    const auto before = [this](int32_t position) {
        return Point2D(TextLayout(Text()).Between(position, position)[0].x - 80, 10);
    };
    ClickAt(before(2));
    Hold("Shift");
    ClickAt(before(5));
    EXPECT_STREQ(Text().buffer.GetText(true), "e t");
    // The end nearer to the click moves and the other stays: from 2 to 5 it becomes 1 to 5.
    // Measured from the first click it would be a single letter.
    ClickAt(before(1));
    EXPECT_STREQ(Text().buffer.GetText(true), "ne t");
    LetGo("Shift");
    Press("Alt+Right");
    // The key adds 20 to the selected letters 1 to 4; their neighbours 0 and 5 stay as they were.
    EXPECT_EQ(std::vector({Tracking(0), Tracking(1), Tracking(4), Tracking(5)}), std::vector<float>({0, 20, 20, 0}));

    DoubleClick(At(before(5)));
    EXPECT_STREQ(Text().buffer.GetText(true), "two");
    ClickAt({0, 150});
    EXPECT_FALSE(Front().IsEditingText());
    EXPECT_EQ(Items().Count(), 1) << "and begins no other";
}

TEST_F(Typing, GoesOnAfterAChangeOfTheView)
{
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the wheel",
         [this] {
             screen->Wheel(MiddleOf(Front().viewHandle), -1);
             Wait();
         }},
        {"a zoom from the menu", [this] { Choose(kMenuZoomIn); }},
        {"the zoom tool",
         [this] {
             Use(kZoomOutTool);
             ClickAt({0, 0});
         }},
        {"the hand",
         [this] {
             Use(kHandTool);
             DragOnPage({0, 0}, {30, 30});
         }},
        {"another size",
         [this] {
             Front().SetRect({0, 0, 400, 300});
         }},
    };
    Type("abcdefg");
    std::string left = "abcdefg";
    // Each change of the view is followed by a Backspace, with no click and no return to the text
    // tool. The caret must still be at the end, so one letter goes each time.
    for (const auto& [what, change] : changes) {
        change();
        Press("Backspace");
        left.pop_back();
        ASSERT_TRUE(Front().IsEditingText()) << what;
        EXPECT_EQ(Letters(), left) << what;
        EXPECT_EQ(StalePixelsInFront(), 0) << what;
    }
}

TEST_F(Typing, AnEmptyTextIsRemovedAndComesBack)
{
    Press("Enter");
    EXPECT_TRUE(Items().IsEmpty());
    // The first undo brings back the text that was removed for being empty, and with it the
    // editing; the second takes back the click that began it. Two redos run through both again.
    Choose(kMenuUndo);
    EXPECT_TRUE(Front().IsEditingText());
    Choose(kMenuUndo);
    EXPECT_TRUE(Items().IsEmpty());
    Choose(kMenuRedo);
    Choose(kMenuRedo);
    EXPECT_TRUE(Items().IsEmpty());
    EXPECT_FALSE(Front().IsEditingText());
}

TEST_F(Typing, PastingTakesTheFirstLineAsFarAsThereIsRoom)
{
    // The tab becomes a space, and what follows the line break is dropped.
    Editor().PasteText("a\tb\r\nc");
    EXPECT_EQ(Letters(), "a b");
    Editor().PasteText(std::string(200, 'i'));
    EXPECT_EQ(Text().buffer.Count(), TextEditState::kLongestText);
    // Takes back the long paste as one step, so that "a b" is left to be cut and pasted twice.
    Choose(kMenuUndo);
    Choose(kMenuSelectAll);
    Choose(kMenuCut);
    Choose(kMenuPaste);
    Choose(kMenuPaste);
    EXPECT_EQ(Letters(), "a ba b");
}

TEST_F(Typing, ARunOfChangesIsOneStepAndIsUndoneExactly)
{
    Type("ab");
    // The last argument tells whether the value is set or added. Adding 20 twice leaves the first
    // letter at 9990 and takes the second from 0 to 40. The two additions are undone together, the
    // setting before them is not.
    Editor().ApplyStyle(0, 1, 9990, false);
    Editor().ApplyStyle(0, 2, 20, true);
    Editor().ApplyStyle(0, 2, 20, true);
    EXPECT_EQ(Tracking(0), 9990) << "at its limit";
    EXPECT_EQ(Tracking(1), 40);
    Choose(kMenuUndo);
    EXPECT_EQ(Tracking(0), 9990);
    EXPECT_EQ(Tracking(1), 0);

    // These two also make one step, from 48 to 50 and back at once.
    app->DoMenuCommand(kMenuTextLarger);
    app->DoMenuCommand(kMenuTextLarger);
    EXPECT_EQ(Text().textFont.GetSize(), 50);
    Choose(kMenuUndo);
    EXPECT_EQ(Text().textFont.GetSize(), 48);
}

TEST_F(Typing, AFontForTheNextTextIsNoChangeOfTheArtwork)
{
    Type("ab");
    Use(kSelectionTool);
    ASSERT_EQ(Front().ApplyToDocument(), 0);
    // No text is being edited, so the command changes only the size for the next one, from 48 to
    // 49.
    app->DoMenuCommand(kMenuTextLarger);
    EXPECT_FALSE(Front().IsDirty());
    EXPECT_EQ(Text().textFont.GetSize(), 48);
    Use(kTextTool);
    ClickAt({-80, 100});
    EXPECT_EQ(Editor().font.GetSize(), 49);
}

TEST_F(Typing, AnAppliedTextOutlivesItsWindowAndIsEditedInTheNext)
{
    Type("ab");
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    Choose(kMenuEditArtwork);
    Use(kSelectionTool);
    // A double click with the selection tool opens the text again and changes to the text tool by
    // itself.
    DoubleClick(At(Text().Bounds().GetCenter()));
    EXPECT_TRUE(Front().IsEditingText());
    EXPECT_EQ(CurrentTool, kTextTool);
}

TEST_F(Typing, TwoBytesAreOneCharacterWhereTheSystemHasSuch)
{
    const JapaneseSystem system;
    // The first two bytes make one character, the third stands alone and the last two make
    // another, although 0x5C by itself is a backslash. The editor has to keep a first byte until
    // the next call.
    for (const uint8_t byte : {0x82, 0xA0, 0xB1, 0x83, 0x5C}) // the third is a narrow kana
        Editor().TextKeyDown(byte, 0);
    EXPECT_EQ(Text().buffer.Count(), 3);
    Editor().PasteText("\x82\xA2\x82");
    EXPECT_EQ(Letters(), "\x82\xA0\xB1\x83\x5C\x82\xA2") << "half a character is none";
    // The waiting first byte is dropped when Delete follows. Delete is neither taken as its second
    // half nor does it remove a letter, so four characters remain.
    Editor().TextKeyDown(0x82, 0);
    Editor().TextKeyDown(kDeleteKey, 0);
    EXPECT_EQ(Text().buffer.Count(), 4) << "nor is one begun with Delete";
    // Takes both bytes of the last character; one alone would leave a half behind.
    Press("Backspace");
    Choose(kMenuSelectAll);
    Choose(kMenuCut);
    Choose(kMenuPaste);
    EXPECT_EQ(Letters(), "\x82\xA0\xB1\x83\x5C");
}

TEST_F(Typing, VerticalTextRunsDownAndSoDoItsCaretAndItsClicks)
{
    Editor().ApplyDirection(false);
    Type("abc");
    // From the end at 3, Up goes back one letter and Left to the start; Down goes on one letter
    // and Right to the end.
    const std::pair<const char*, int32_t> keys[] = {{"Up", 2}, {"Left", 0}, {"Down", 1}, {"Right", 3}};
    for (const auto& [key, caret] : keys) {
        Press(key);
        EXPECT_EQ(Text().buffer.SelectionStart(), caret) << key;
    }
    const float step = Text().buffer.Characters()[0]->trackedAdvanceY;
    // The text runs towards smaller y, so the second letter lies between one and two advances
    // below the start.
    DragOnPage({-80, -step}, {-80, -2 * step});
    EXPECT_STREQ(Text().buffer.GetText(true), "b");
    SavePicture("typing-vertical");
    EXPECT_EQ(StalePixelsInFront(), 0);

    // Read before Enter, which ends the editor. If the outlines then lie within this frame, the
    // union of both is the frame itself.
    const Rect2D frame = Editor().GetEditFrame();
    Press("Enter");
    Rect2D both = Front().artwork->ExactBounds();
    both.Union(frame);
    EXPECT_EQ(both.MinCorner(), frame.MinCorner()) << "the letters lie where they were typed";
    EXPECT_EQ(both.MaxCorner(), frame.MaxCorner());
}

} // namespace
