/*
 * Tests the text palette against a text that is being typed: each test begins with the word
 * "Solid" in a new artwork and the editor still open. Choices and numbers go in through mouse and
 * keys, and are then compared with the font, the spacing and the characters that the editor holds.
 * Several tests also check where the keyboard focus is afterwards, since typing has to go on in
 * the text or a wrong number has to be corrected in its field.
 */
#include "App/Dialog/Artwork/TextPalette.h"

#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/FontList.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

class FontPalette : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        Choose(kMenuNewArtwork);
        OpenPalette(kMenuTextPalette, kTextPalette);
        app->SelectPaletteTool(kTextTool, true);
        Click(MiddleOf(Front()->viewHandle));
        Type("Solid");
        ASSERT_TRUE(Editor().textArt);
    }
    TextEditState& Editor() { return *Front()->textEdit; }
    std::string Chosen(int popup)
    {
        return static_cast<Dialog*>(app->FindPalette(kTextPalette))->ItemAs<PopupListControl>(popup).GetSelectedText();
    }
    void ChooseOther(int popup)
    {
        // From the first entry the only way is down; from any other, up leads to a different one.
        // A list of a single entry would not change.
        const bool isFirst = SendMessageA(GetDlgItem(palette, popup), CB_GETCURSEL, 0, 0) == 0;
        // The open list has a loop of its own, so all of it is said beforehand.
        screen->Click(MiddleOf(GetDlgItem(palette, popup))).After(10).Key(isFirst ? "Down" : "Up");
        screen->After(10).Key("Enter");
        // Longer than the time for a double click, so that the next click is not joined to this
        // one.
        Wait(GetDoubleClickTime() + 100);
    }
};

TEST_F(FontPalette, AChosenFontKeepsTheSizeAndIsUndone)
{
    const std::string family = Chosen(kFontFamily), style = Chosen(kFontStyle);
    EXPECT_EQ(family, app->fontList->AltNameOf(Editor().font));
    Enter(kFontSize, "48");
    Press("Enter");
    EXPECT_TRUE(Front()->HasFocus());
    SavePicture("font");

    ChooseOther(kFontStyle);
    EXPECT_NE(Chosen(kFontStyle), style);
    EXPECT_EQ(Chosen(kFontStyle), app->fontList->StyleNameOf(Editor().font));
    ChooseOther(kFontFamily);
    EXPECT_NE(Chosen(kFontFamily), family);
    EXPECT_EQ(Chosen(kFontFamily), app->fontList->AltNameOf(Editor().font));
    EXPECT_EQ(Editor().font.GetSize(), 48);

    // A single undo has to take back both choices, the family as well as the style.
    Choose(kMenuUndo);
    EXPECT_EQ(Chosen(kFontFamily), family);
    EXPECT_EQ(Chosen(kFontStyle), style);
}

TEST_F(FontPalette, TypingGoesOnInTheTextAfterAChoiceWithTheMouse)
{
    for (const int popup : {kFontStyle, kFontDirection, kFontFamily}) {
        const std::string before = Chosen(popup);
        const WindowHandle list = GetDlgItem(palette, popup);
        const PixelPoint face = MiddleOf(list);
        const int32_t row = static_cast<int32_t>(SendMessageA(list, CB_GETITEMHEIGHT, 0, 0));
        const bool isSecond = SendMessageA(list, CB_GETCURSEL, 0, 0) == 1;
        // Measured from the middle of the closed list, one and a half rows down is the first entry
        // and two and a half the second: 24 or 40 pixels for rows of 16. The first is taken if the
        // second is current, otherwise the second, so the choice always changes.
        screen->Click(face).After(100).Click({face.x, face.y + row * (isSecond ? 3 : 5) / 2});
        Wait(GetDoubleClickTime() + 200);
        EXPECT_NE(Chosen(popup), before);
        Type("s");
    }
    // One s for each of the three lists: a letter that went to a palette instead would be missing
    // here.
    EXPECT_STREQ(Editor().textArt->buffer.GetText(false), "Solidsss");
}

TEST_F(FontPalette, EveryFontIsShownUnderItsOwnNames)
{
    for (const FontRecord* const record : app->fontList->Records()) {
        TextPalette::ShowText(record->font);
        EXPECT_EQ(Chosen(kFontFamily), record->displayFamily);
        EXPECT_EQ(Chosen(kFontStyle), record->displayStyle);
    }
}

TEST_F(FontPalette, SpacingIsAppliedAsItIsTypedAndNamedForWhatItActsOn)
{
    EXPECT_EQ(TextIn(kFontSpacingLabel), "Kerning:");
    Choose(kMenuSelectAll);
    EXPECT_EQ(TextIn(kFontSpacingLabel), "Tracking:");
    Choose(kMenuTextSpacing);
    Type("-120");
    // No Enter or Tab follows the number, so the tracking read below must have been set by the
    // typing alone.
    EXPECT_EQ(TextIn(kFontSpacing), "-120");
    float tracking = 0;
    int32_t count = 0;
    Editor().textArt->buffer.GetSelectionTracking(tracking, count);
    EXPECT_EQ(tracking, -120);

    ChooseOther(kFontDirection);
    EXPECT_EQ(TextIn(kFontSpacingLabel), "Spacing:");
    const Rect2D frame = Editor().GetEditFrame();
    // In the other direction the letters stand below each other, which makes the frame higher than
    // wide.
    EXPECT_GT(frame.y1 - frame.y0, frame.x1 - frame.x0);
}

TEST_F(FontPalette, NumbersBeyondTheLimitsAreCorrectedAndKeepTheFocus)
{
    const struct {
        int field;
        std::string typed, after;
    } cases[] = {{kFontSpacing, "20000", "10000"},
                 {kFontSpacing, "\b", "-1000"},
                 {kFontSize, "2000", "1296 " + Units::GetName(kUnitPoints)}};
    for (const auto& c : cases) {
        Enter(c.field, c.typed);
        // Tab is what brings up the alert, so the answer has to be ready before it.
        AnswerAlert(kAlertYes);
        Press("Tab");
        EXPECT_EQ(TextIn(c.field), c.after);
        EXPECT_EQ(GetFocus(), GetDlgItem(palette, c.field));
    }
    // The limit has to reach the font itself and not only the text in the field.
    EXPECT_EQ(Editor().font.GetSize(), 1296);
}

TEST_F(FontPalette, ItStepsAsideForDocumentsAndComesBackInTheNextRun)
{
    ObjectWindow& window = *Front();
    Activate(Doc());
    EXPECT_FALSE(TextPalette::IsShown());
    Press("Tab"); // which hides all palettes
    Activate(window);
    EXPECT_FALSE(TextPalette::IsShown());
    app->TogglePalettes();
    EXPECT_TRUE(TextPalette::IsShown());

    // Ends the typing before the program is closed. The reference window is not used after that.
    window.FinishTextEdit();
    End();
    Start();
    EXPECT_FALSE(TextPalette::IsShown());
    Choose(kMenuNewArtwork);
    EXPECT_TRUE(TextPalette::IsShown());
    // Switches the palette off by its own command, and so a further artwork must not bring it
    // back, unlike the one before.
    Choose(kMenuTextPalette);
    Activate(Doc());
    Choose(kMenuNewArtwork);
    EXPECT_FALSE(TextPalette::IsShown());
}

} // namespace
