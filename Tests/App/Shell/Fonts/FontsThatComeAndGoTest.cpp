/*
 * Runs the program with a font that can be added or taken away, and checks that texts and solids
 * made with it remember it. The font is a renamed copy of an installed one. Arrive ends a running
 * program and starts a new one with or without the font's file, while PutFont changes the file
 * under a program that is running. The tests make a document with the font, open it without, edit
 * and save it, and look for the font's name in the saved file; one then brings the font back and
 * compares the letters.
 */
#include "App/Art/Text/ArtText.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Workshop.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

// What a saved document must contain for the text: the font's full name and the size of 72 that
// the tests type with.
constexpr const char* kFontInFile = "Q052-BoldItalic 72 fontAttr";

// The program with a font of its own, which the test puts into its folder and takes away.
class FontsThatComeAndGo : public Workshop {
public:
    FontsThatComeAndGo() : home(std::filesystem::current_path())
    {
        std::ostringstream bytes;
        bytes << std::ifstream("/usr/share/fonts/type1/urw-base35/P052-BoldItalic.t1", std::ios::binary).rdbuf();
        font = bytes.str();
        // Changes one letter, so the length of the data and the place of all the rest stay the
        // same. The search can go on from the same position, since the name there no longer
        // matches.
        for (std::size_t at = font.find("P052"); at != std::string::npos; at = font.find("P052", at))
            font[at] = 'Q';
        std::filesystem::create_directory(folder.Real("Fonts"));
    }
    // Puts the working directory back even when a start in Arrive was broken off.
    ~FontsThatComeAndGo() override { std::filesystem::current_path(home); }

    // Keeps the inherited SetUp from running; the tests call Arrive themselves, once they know
    // whether the font is to be there.
    void SetUp() override {}

    void Arrive(bool withFont)
    {
        if (app)
            End();
        PutFont(withFont);
        // The working directory is the test's folder just while the program starts.
        std::filesystem::current_path(folder.Real(""));
        Workshop::Arrive();
        std::filesystem::current_path(home);
    }
    void PutFont(bool isThere)
    {
        // Removing a file that is missing is no error, so this may be called in either state.
        std::filesystem::remove(folder.Real("Fonts/Word.t1"));
        if (isThere)
            folder.Write("Fonts/Word.t1", font);
    }

    // For documents whose font is missing: a dialog with warnings follows the choice of the file
    // and has to be confirmed.
    void OpenTellingOfFont()
    {
        AnswerFileDialog("Word.vsc");
        InNextDialog([this](WindowHandle warnings) { ClickItem(warnings, kOkButton); });
        Choose(kMenuOpen);
    }
    std::string Saved()
    {
        Choose(kMenuSave);
        return folder.Read("Word.vsc");
    }
    // The casts are unchecked: the object must hold artwork whose first piece is a text. The
    // reference is not to be kept across Arrive, which ends the program that owns it.
    ArtText& TextOf(int object)
    {
        return static_cast<ArtText&>(*(*static_cast<ArtGObject&>(Object(object)).GetEffectiveArt())[0]);
    }

private:
    const std::filesystem::path home;
    std::string font;
};

TEST_F(FontsThatComeAndGo, TextKeepsTheOneThatItIsMeantFor)
{
    Arrive(true);
    OpenNewArtwork();
    TypeText({-100, 0}, "Word", "Q052", "Bold Italic", 72);
    ApplyAndClose();
    SaveAs("Word.vsc");
    ASSERT_NE(folder.Read("Word.vsc").find(kFontInFile), std::string::npos);
    const Rect2D atHome = TextOf(0).ExactBounds();

    // The font is missing from the start in the first round; in the second the program starts with
    // it and loses the file before the document is opened.
    for (const bool wasThereAtTheStart : {false, true}) {
        Arrive(wasThereAtTheStart);
        PutFont(false);
        OpenTellingOfFont();
        ASSERT_EQ(ObjectCount(), 1);
        // The four letters of the word, drawn although their font is missing.
        EXPECT_EQ(TextOf(0).children.Count(), 4);
        EXPECT_NE(TextOf(0).ExactBounds().x1, atHome.x1) << "the letters of another font";
        Choose(kMenuSelectAll);
        // Moved, undone and moved again, so the text has been through a change and an undo before
        // it is saved.
        Press("Right");
        Choose(kMenuUndo);
        Press("Up");
        EXPECT_NE(Saved().find(kFontInFile), std::string::npos);
    }

    // Chosen anew, and that undone.
    Choose(kMenuEditArtwork);
    Use(kTextTool);
    ClickAt(Front().artwork->ExactBounds().GetCenter());
    InPalette(kMenuTextPalette, kTextPalette, [&](WindowHandle palette) { PickNamed(palette, kFontFamily, "P052"); });
    EXPECT_STREQ(Front().textEdit->font.GetNameInFiles(), "P052-Bold");
    // Undo has to bring back the name of a font that cannot be loaded at this moment.
    Choose(kMenuUndo);
    EXPECT_STREQ(Front().textEdit->font.GetNameInFiles(), "Q052-BoldItalic");
    Use(kSelectionTool);
    ApplyAndClose();
    EXPECT_NE(Saved().find(kFontInFile), std::string::npos);

    Arrive(true);
    Open("Word.vsc");
    EXPECT_STREQ(TextOf(0).textFont.GetFamily(), "Q052");
    // With the font back, the letters reach as far as they did when the document was made.
    EXPECT_NEAR(TextOf(0).ExactBounds().x1, atHome.x1, 0.01);
}

TEST_F(FontsThatComeAndGo, OneThatCannotBeReadIsRefusedByItsName)
{
    Arrive(true);
    // Removed after the start: the palette can still offer the font, but reading it fails.
    PutFont(false);
    OpenNewArtwork();
    Use(kTextTool);
    ClickAt({-100, 0});
    Type("Word");
    const std::string before = Front().textEdit->font.GetNameInFiles();
    AnswerAlert(kAlertYes);
    InPalette(kMenuTextPalette, kTextPalette, [&](WindowHandle palette) { PickNamed(palette, kFontFamily, "Q052"); });
    ASSERT_EQ(Alerts().size(), 1u);
    EXPECT_NE(Alerts()[0].find("Q052 Bold Italic"), std::string::npos) << Alerts()[0];
    EXPECT_EQ(Front().textEdit->font.GetNameInFiles(), before);

    // Leaving the text tool ends the typing and leaves one item with four letters. The undo opens
    // the text for editing again, and Enter closes it.
    Use(kSelectionTool);
    ASSERT_EQ(Items().Count(), 1);
    EXPECT_EQ(static_cast<ArtText&>(*Items()[0]).children.Count(), 4);
    Choose(kMenuUndo);
    EXPECT_TRUE(Front().textEdit->textArt) << "open again";
    Press("Enter");
    EXPECT_FALSE(Front().textEdit->textArt);
    EXPECT_EQ(Items().Count(), 1);
    ApplyAndClose();
    EXPECT_EQ(ObjectCount(), 1);
}

TEST_F(FontsThatComeAndGo, TheLettersOfASolidStayWhenItIsBuiltAgain)
{
    const auto extrude = [this](const char* depth) {
        InPalette(kMenuExtrudePalette, kExtrudePalette, [=, this](WindowHandle palette) {
            FillIn(palette, kExtrudeDepth, depth);
            // With a selection the new depth goes to the solid; without one the button for the
            // profile starts a new solid, whose text is typed next.
            ClickItem(palette, Doc().HasSelection() ? kExtrudeApply : kExtrudeProfileButton);
        });
    };
    // One width for each letter in the group, rounded to whole points so that small differences in
    // the arithmetic do not count.
    const auto widths = [this] {
        std::vector<long> widths;
        for (const Object3D* letter : static_cast<GGroup&>(Object(0)).children)
            widths.push_back(std::lround(letter->Bounds().max.x - letter->Bounds().min.x));
        return widths;
    };
    Arrive(true);
    extrude("20 pt");
    TypeText({-100, 0}, "Word", "Q052", "Bold Italic", 72);
    ApplyAndClose();
    SaveAs("Word.vsc");
    const std::vector<long> atHome = widths();
    ASSERT_EQ(atHome.size(), 4u);

    Arrive(false);
    OpenTellingOfFont();
    Choose(kMenuSelectAll);
    // Built again twice, the second time from the result of the first. Letters taken from a
    // replacement font would show in the widths.
    for (const char* depth : {"40 pt", "60 pt"}) {
        extrude(depth);
        EXPECT_EQ(widths(), atHome) << depth;
    }
    // The depth is the last one given, which proves that the solid was really built anew.
    EXPECT_NEAR(Object(0).Bounds().max.z - Object(0).Bounds().min.z, 60, 0.01);
    EXPECT_NE(Saved().find(kFontInFile), std::string::npos);
}

} // namespace
