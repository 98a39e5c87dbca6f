#include "App/Views/Typing/TextEditState.h"

#include "App/Art/Text/ArtText.h"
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

    TextEditState& Editor() { return *Front().textEdit; }
    ArtText& Text() { return *static_cast<ArtText*>(Items()[0]); }
    std::string Letters() { return Text().buffer.GetText(false); }
    float Tracking(int index) { return Text().buffer.Characters()[index]->tracking; }
};

TEST_F(Typing, TextWithAccentsIsTypedEditedAndTurnedIntoOutlines)
{
    Type("été");
    EXPECT_EQ(Letters(), "\xE9t\xE9");
    Press("Shift+Left");
    EXPECT_STREQ(Text().buffer.GetText(true), "\xE9");
    Press("Enter");
    ASSERT_FALSE(Front().IsEditingText());
    EXPECT_EQ(Text().children.Count(), 3);
    const std::string before = Extent();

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
    EXPECT_EQ(Text().children.Count(), 5);
    Choose(kMenuCreateOutlines);
    EXPECT_EQ(Items()[0]->GetType(), kTypeArtGroup);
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
        Type("i");
        Choose(kMenuSelectAll);
        EXPECT_EQ(StalePixelsInFront(), 0) << viewer;
    }
}

TEST_F(Typing, AnEmptyTextIsRemovedAndComesBack)
{
    Press("Enter");
    EXPECT_TRUE(Items().IsEmpty());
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
    Editor().PasteText("a\tb\r\nc");
    EXPECT_EQ(Letters(), "a b");
    Editor().PasteText(std::string(200, 'i'));
    EXPECT_EQ(Text().buffer.Count(), TextEditState::kLongestText);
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
    Editor().ApplyStyle(0, 1, 9990, false);
    Editor().ApplyStyle(0, 2, 20, true);
    Editor().ApplyStyle(0, 2, 20, true);
    EXPECT_EQ(Tracking(0), 9990) << "at its limit";
    EXPECT_EQ(Tracking(1), 40);
    Choose(kMenuUndo);
    EXPECT_EQ(Tracking(0), 9990);
    EXPECT_EQ(Tracking(1), 0);

    app->DoMenuCommand(kMenuTextLarger);
    app->DoMenuCommand(kMenuTextLarger);
    EXPECT_EQ(Text().textFont.GetSize(), 50);
    Choose(kMenuUndo);
    EXPECT_EQ(Text().textFont.GetSize(), 48);
}

TEST_F(Typing, AnAppliedTextOutlivesItsWindowAndIsEditedInTheNext)
{
    Type("ab");
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    Choose(kMenuEditArtwork);
    Use(kSelectionTool);
    DoubleClick(At(Text().Bounds().GetCenter()));
    EXPECT_TRUE(Front().IsEditingText());
    EXPECT_EQ(CurrentTool, kTextTool);
}

} // namespace
