/*
 * Plays fast typing, shortcuts and clicks to the windows and checks which of them gets the keys
 * that follow. Input given with screen->After is played later, while the program's own loops run,
 * so it can arrive in the middle of a save or a dialog. What the next key does, such as a
 * Backspace, shows where the keyboard is.
 */
#include "App/Art/Text/ArtText.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

// Users who type fast, and whose keys are not to go elsewhere.
using KeysInUse = ObjectWindowFixture;

TEST_F(KeysInUse, WhoSavesInTheMiddleOfAWordGoesOnTyping)
{
    constexpr int kDontApplyButton = 3;
    SaveAs("a.vsc");
    OpenNewArtwork();
    Use(kTextTool);
    ClickAt({-80, 0});
    Type("D");
    const auto letters = [this] { return std::string(static_cast<ArtText*>(Items()[0])->buffer.GetText(false)); };
    // Cancel and the third button leave the drawing unapplied, yes makes it an object; typing goes
    // on after each, from D to Da, Dac and Dach.
    const struct {
        int answer;
        const char *typed, *letters;
        int objects;
    } steps[] = {{kAlertCancel, "a", "Da", 0}, {kDontApplyButton, "c", "Dac", 0}, {kAlertYes, "h", "Dach", 1}};
    for (const auto& step : steps) {
        AnswerAlert(step.answer);
        Wait();
        const std::vector<uint32_t> before = ViewPixels();
        Press("Ctrl+S");
        RunUntil([&] { return Front().HasFocus(); }); // the program's own loop gives it back
        Wait();
        EXPECT_EQ(PixelsUnlike(before), 0) << "an open text has no marks";
        screen->After(10).Type(step.typed);
        RunUntil([&] { return letters() == step.letters; });
        // A letter that goes elsewhere leaves the condition unmet until the script is over, which
        // HasQuit shows.
        ASSERT_FALSE(HasQuit()) << letters() << " is not " << step.letters;
        EXPECT_TRUE(Front().IsEditingText());
        EXPECT_EQ(ObjectCount(), step.objects);
    }
    EXPECT_EQ(Alerts().size(), std::size(steps));
    EXPECT_TRUE(Front().IsDirty());
    // Yes was answered while the text was Dac, so undoing the h leads back to the applied state.
    Choose(kMenuUndo);
    EXPECT_FALSE(Front().IsDirty()) << "it is what was applied";
    SavePicture("typing-goes-on");
}

TEST_F(KeysInUse, AShortcutInAPalettesFieldLeavesTheKeysThere)
{
    constexpr int kToneField = kPaintGray + 1;
    SaveAs("a.vsc");
    AddBox({});
    Choose(kMenuSelectAll);
    app->ShowPalette(kColorPalette);
    Wait();
    const WindowHandle palette = app->FindPalette(kColorPalette)->handle, field = GetDlgItem(palette, kToneField);
    for (const char* const shortcut : {"Ctrl+S", "Ctrl++", "Ctrl+G", "F7"}) {
        DoubleClick(MiddleOf(field));
        Type("55");
        Press(shortcut);
        // Takes one 5 from the field; with the keyboard in the document it would delete the
        // selected box instead.
        Press("Backspace");
        EXPECT_EQ(ObjectCount(), 1) << shortcut;
        EXPECT_EQ(TextOf(field), "5") << shortcut;
    }

    for (const char* const key : {"Esc", "Enter"}) { // give them back
        DoubleClick(MiddleOf(field));
        Type("55");
        Press(key);
        // Here the key does delete the selected box, and Undo brings it back for the next round.
        Press("Backspace");
        EXPECT_EQ(ObjectCount(), 0) << key;
        Choose(kMenuUndo);
    }
}

TEST_F(KeysInUse, ADoubleClickAnswersOneQuestion)
{
    constexpr int kDontSaveButton = 3;
    for (int documents = 0; documents < 2; ++documents) {
        Choose(kMenuNew);
        AddBox({});
    }
    InNextDialog([this](WindowHandle question) {
        const PixelPoint button = MiddleOf(GetDlgItem(question, kDontSaveButton));
        screen->After(1000).Click(button).After(100).Click(button).After(1000).Key("Esc");
    });
    // Does nothing itself, so that the Esc from the script above answers the second question and
    // its document stays open.
    InNextDialog([](WindowHandle) {}); // the question about the other one
    Choose(kMenuCloseAll);
    EXPECT_GT(app->WindowMenuCount(), 0) << "the second press was for the first question, too";
}

} // namespace
