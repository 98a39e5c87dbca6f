/*
 * Checks how fonts get into the library and what they are called there. The first two tests go
 * through the C interface, from SBInit over contexts, groups and fonts to their values, and end
 * with SBCleanup so that the next one starts afresh. The others write files made with TinyFont, a
 * collection and fonts with chosen name tables, and open them directly as faces.
 */
#include "Fonts/FontBytes.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>

namespace {

TEST(FontLibrary, FindsTheInstalledFamiliesWithTheirStyles)
{
    // With true the installed fonts are taken in, and the null context reaches them. With false,
    // as in the next test, a new context has no groups.
    ASSERT_TRUE(SBInit(nullptr, true));
    std::map<std::string, std::set<std::string>> styles;
    for (int32_t i = 0; i < SBGetNumFontGroups(nullptr, "familyname"); ++i) {
        const char* family = nullptr;
        SBFontGroup* const group = SBGetIndexedFontGroup(nullptr, "familyname", i, &family);
        for (int32_t j = 0; j < SBGetNumFontsInGroup(nullptr, group); ++j) {
            char style[256];
            ASSERT_TRUE(SBGetVal(SBGetIndexedFont(nullptr, group, j), "stylename", style, sizeof style));
            styles[family].insert(style);
        }
    }
    SBCleanup();
    EXPECT_EQ(styles["Liberation Serif"], (std::set<std::string>{"Regular", "Bold", "Italic", "Bold Italic"}));
    EXPECT_EQ(styles["Nimbus Roman"].size(), 4u);
}

TEST(FontLibrary, TheFontsOfAFolderAreSeenOnlyByTheirContext)
{
    const TemporaryFolder folder;
    folder.Write("any name", ReadFontFile(kNimbusSans, 0, SIZE_MAX));
    folder.Write("notes.ttf", "no font");
    ASSERT_TRUE(SBInit(nullptr, false));
    SBFontContext *const own = SBCreateFontContext(), *const other = SBCreateFontContext();
    EXPECT_EQ(SBGetNumFontGroups(own, "familyname"), 0);
    const auto home = std::filesystem::current_path();
    std::filesystem::current_path(folder.Real(""));
    SBAddFontsInCurDirectory(own, 1000, 1);
    // The current folder belongs to the whole process, so it is set back at once, before a failing
    // check can leave the test and while the temporary folder still exists.
    std::filesystem::current_path(home);
    EXPECT_EQ(SBGetNumFontGroups(own, "familyname"), 1);
    EXPECT_EQ(SBGetNumFontGroups(other, "familyname"), 0);

    SBFont* const font = SBGetIndexedFont(own, SBGetIndexedFontGroup(own, "familyname", 0, nullptr), 0);
    // Room for exactly the 11 letters of the family and the final zero. The longer font name must
    // be refused without touching the buffer.
    char name[12] = "untouched";
    EXPECT_FALSE(SBGetVal(font, "fontname", name, sizeof name)) << "it does not fit";
    EXPECT_STREQ(name, "untouched");
    EXPECT_TRUE(SBGetVal(font, "familyname", name, sizeof name));
    EXPECT_STREQ(name, "Nimbus Sans");
    Fixed box[4];
    ASSERT_TRUE(SBGetVal(font, "fontbbox", box, sizeof box));
    EXPECT_NEAR(FixedToDouble(box[3]), 1, 0.1);
    EXPECT_EQ(SBGetValDataLength(font, "designaxes"), 0);
    SBCleanup();
}

TEST(FontLibrary, ReadsEachSoundFaceOfACollection)
{
    // The two files one behind another, and then their directories with the new places of the tables.
    std::string file, directories;
    // In words of 16 bits: the tag ttcf, version 1.0, three faces, and the offset of the first,
    // whose words 1 and 0 make 65536. The offsets of the two sound faces are added in the loop.
    std::vector<int> header = {0x7474, 0x6366, 1, 0, 0, 3, 1, 0}; // the first face lies beyond the end
    constexpr int kRoom = 1000;
    for (const int width : {100, 300}) {
        std::string face = TinyFont{{SimpleGlyphData({{{0, 0}, {0, 64}, {width, 64}, {width, 0}}})}}.File();
        const int start = int(file.size()), tables = face[5];
        // The directories go behind both rooms, the first at 2000 and the second right after it,
        // at 2000 + 12 + 16 for each table.
        header.insert(header.end(), {0, 2 * kRoom + int(directories.size())});
        // Offsets in a collection count from the start of the whole file, so those of the second
        // face grow by 1000. An entry begins at 12 + 16 * i and its offset 8 bytes later; bytes 22
        // and 23 are the low half, which is enough for a file this small.
        for (int i = 0; i < tables; ++i)
            face.replace(22 + 16 * i, 2, Words({FontBytes(face, 22 + 16 * i).U16() + start}));
        directories += face.substr(0, 12 + 16 * tables);
        // A face must fit into its room, or its end would be cut off here.
        face.resize(kRoom);
        file += face;
    }
    const TemporaryFolder folder;
    // The header is 12 words or 24 bytes long and overwrites the start of the first face's own
    // directory, which its copy at the end replaces.
    folder.Write("both", file.replace(0, 2 * header.size(), Words(header)) + directories);

    FontFaces faces;
    OpenFontFile(folder.Real("both"), faces);
    // Three faces are announced, but the one beyond the end must not cost the other two.
    ASSERT_EQ(faces.size(), 2u);
    for (const auto& [face, picture] : {std::pair(0, "##"), std::pair(1, "#####")}) {
        GlyphImage image;
        ASSERT_TRUE(faces[face]->DrawGlyph(0, SizeOf(16), image));
        EXPECT_EQ(PictureOf(image), picture);
    }
}

// Of these ids, each in English or in Japanese.
std::string NameTable(const std::vector<std::tuple<int, int, std::u16string>>& names)
{
    // The texts begin behind the head of 6 bytes and 12 bytes for each record, with three names at
    // 6 + 36 = 42.
    std::vector<int> records = {0, int(names.size()), 6 + 12 * int(names.size())};
    std::string texts;
    for (const auto& [id, language, name] : names) {
        // Length and offset count bytes, not characters: a name of two characters has length 4.
        records.insert(records.end(), {3, 1, language, id, int(2 * name.size()), int(texts.size())});
        texts += Words({name.begin(), name.end()});
    }
    return Words(records) + texts;
}

TEST(FontLibrary, NamesInAnotherScriptGiveWayToThoseThatCanBeWritten)
{
    constexpr int kEnglish = 0x409, kJapanese = 0x411;
    const std::tuple<int, int, std::u16string> postScript = {6, kEnglish, u"Gyosho-Bold"};
    // Id 1 is the family, 2 the style, 16 the whole family. Where these cannot be written in
    // single bytes, the PostScript name stands in, and its part after the hyphen gives the style.
    // A letter such as Ç fits and is kept as C7; its literal is split because the a after it would
    // be read as another hex digit.
    const struct {
        const char* what;
        std::vector<std::tuple<int, int, std::u16string>> names;
        const char *family, *style;
    } cases[] = {
        {"both", {postScript, {1, kJapanese, u"行書"}, {2, kJapanese, u"太字"}}, "Gyosho-Bold", "Bold"},
        {"beside English", {postScript, {1, kJapanese, u"行書"}, {1, kEnglish, u"Gyo Sho"}}, "Gyo Sho", "Bold"},
        {"the whole family", {postScript, {1, kEnglish, u"Gyo"}, {16, kJapanese, u"行書"}}, "Gyo", "Bold"},
        {"Latin letters",
         {postScript, {1, kJapanese, u"Gyō"}, {2, kJapanese, u"Ça"}},
         "Gyosho-Bold",
         "\xC7"
         "a"},
    };
    for (const auto& c : cases) {
        const TemporaryFolder folder;
        folder.Write("font", TinyFont{{SimpleGlyphData({})}, {{"name", NameTable(c.names)}}}.File());
        const auto face = OpenFace(folder.Real("font"));
        ASSERT_TRUE(face) << c.what;
        EXPECT_EQ(face->family, c.family) << c.what;
        EXPECT_EQ(face->style, c.style) << c.what;
    }
}

} // namespace
