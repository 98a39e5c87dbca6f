/*
 * Starts the program and asks its font list for fonts by family and style, checking the outline
 * that a glyph gives and the font that new text begins with.
 */
#include "App/Art/Paint/PaintAttribute.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/FontList.h"
#include "Tests/App/Shell/ProgramFixture.h"

namespace {

using ProgramFonts = ProgramFixture;

TEST_F(ProgramFonts, InstalledFamiliesOfBothKindsAreListedAndGiveLettersWithHoles)
{
    Start();
    ASSERT_NE(programFonts, nullptr);
    for (const auto& [family, style] : {std::pair("DejaVu Sans", "Bold"), {"Nimbus Sans", "Italic"}}) {
        TextFont font;
        ASSERT_TRUE(programFonts->FindByFamilyStyle(family, style, font, kNamesOfFont)) << family;
        font.SetSize(100);
        bool failed = false;
        const std::unique_ptr<ArtCompound> letter(
            font.GlyphToOutline(PaintAttribute(), 0xC4, failed)); // A with two dots
        ASSERT_NE(letter, nullptr) << family;
        // Four parts: the contour of the A, the hole in it and one for each dot.
        EXPECT_EQ(letter->children.Count(), 4) << family;
        // The letter stands on the base line, and at size 100 its dots end between 85 and 95.
        EXPECT_NEAR(letter->Bounds().y0, 0, 0.01) << family;
        EXPECT_NEAR(letter->Bounds().y1, 90, 5) << family;
    }
}

TEST_F(ProgramFonts, NewTextStartsWithAFontThatIsInstalledWithTheProgram)
{
    Start();
    TextFont first, wanted;
    ASSERT_TRUE(programFonts->ChooseStartFont(first));
    ASSERT_TRUE(programFonts->FindByFamilyStyle("DejaVu Sans", "Bold", wanted, kNamesOfFont));
    EXPECT_STREQ(first.GetPostScriptName(), wanted.GetPostScriptName());
}

} // namespace
