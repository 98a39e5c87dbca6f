/*
 * Checks the list in the cache folder through which fonts are known without being read again. The
 * fixture points XDG_CACHE_HOME at one temporary folder and puts a font and a plain text into
 * another. The first List of a test finds no list and writes one; the tests then change the list
 * or the font and call List again to see which of the two it believed.
 */
#include "Fonts/FontListFile.h"

#include "Fonts/FontBytes.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

namespace {

class FontListFile : public testing::Test {
protected:
    FontListFile()
    {
        setenv("XDG_CACHE_HOME", folder.Real("").c_str(), 1);
        fonts.Write("font", ReadFontFile(kNimbusSans, 0, SIZE_MAX));
        fonts.Write("notes", "no font");
    }
    ~FontListFile() override { unsetenv("XDG_CACHE_HOME"); }

    FontFaces List() const
    {
        FontFaces faces;
        ListFonts({fonts.Real("font"), fonts.Real("notes")}, faces);
        return faces;
    }

    const TemporaryFolder folder, fonts;
};

TEST_F(FontListFile, KnowsUnchangedFontsWithoutReadingThem)
{
    const FontFaces read = List();
    ASSERT_EQ(read.size(), 1u);
    std::string list = folder.Read("vertiscape/FontList");
    // Both names have 11 characters, so nothing else in the list moves. The false name can only
    // come from the list.
    folder.Write("vertiscape/FontList", list.replace(list.find("Nimbus Sans"), 11, "Nimbus Song"));
    const FontFaces listed = List();
    ASSERT_EQ(listed.size(), 1u);
    EXPECT_EQ(listed[0]->family, "Nimbus Song");
    EXPECT_EQ(listed[0]->postScriptName, read[0]->postScriptName);
    EXPECT_EQ(listed[0]->style, read[0]->style);
    EXPECT_EQ(listed[0]->technology, read[0]->technology);
    EXPECT_EQ(listed[0]->upperRight.x, read[0]->upperRight.x);

    const SBEncoding& encoding = *SBGetPreDefinedEncoding(3);
    const uint32_t glyph = listed[0]->GlyphOf('A', encoding);
    EXPECT_EQ(glyph, read[0]->GlyphOf('A', encoding));
    EXPECT_EQ(listed[0]->OutlineOf(glyph).segments.size(), read[0]->OutlineOf(glyph).segments.size());
}

TEST_F(FontListFile, ReadsWhatHasChanged)
{
    List();
    fonts.Write("font", ReadFontFile(kLiberationSerif, 0, SIZE_MAX));
    // The first turn must notice that the listed font has changed, the second must find the new
    // one in the list written by the first.
    for (const char* when : {"at once", "from the new list"}) {
        const FontFaces faces = List();
        ASSERT_EQ(faces.size(), 1u) << when;
        EXPECT_EQ(faces[0]->family, "Liberation Serif") << when;
    }
}

TEST_F(FontListFile, DoesWithoutADamagedList)
{
    List();
    const std::string whole = folder.Read("vertiscape/FontList");
    // Cuts at 0, 7, 14 and so on bytes. Each time the fonts must be read again and the same list
    // written back.
    for (size_t length = 0; length < whole.size(); length += 7) {
        folder.Write("vertiscape/FontList", whole.substr(0, length));
        const FontFaces faces = List();
        ASSERT_EQ(faces.size(), 1u) << length;
        EXPECT_EQ(faces[0]->family, "Nimbus Sans") << length;
        EXPECT_EQ(folder.Read("vertiscape/FontList"), whole) << length;
    }
}

TEST_F(FontListFile, LosesAFontThatIsGoneWhenItIsNeeded)
{
    List();
    // These faces come from the list, so the file is first needed after it has been removed.
    const FontFaces faces = List();
    std::filesystem::remove(fonts.Real("font"));
    EXPECT_NE(Trapped([&] { faces[0]->ReadOutline(1); }), kScalerOk);
}

} // namespace
