#include "Fonts/FontBytes.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <set>

namespace {

TEST(FontLibrary, FindsTheInstalledFamiliesWithTheirStyles)
{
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

TEST(FontLibrary, ReadsEachFaceOfACollection)
{
    // The two files one behind another, and then their directories with the new places of the tables.
    std::string file, directories;
    std::vector<int> header = {0x7474, 0x6366, 1, 0, 0, 2};
    constexpr int kRoom = 1000;
    for (const int width : {100, 300}) {
        std::string face = TinyFont{{SimpleGlyphData({{{0, 0}, {0, 64}, {width, 64}, {width, 0}}})}}.File();
        const int start = int(file.size()), tables = face[5];
        header.insert(header.end(), {0, 2 * kRoom + int(directories.size())});
        for (int i = 0; i < tables; ++i)
            face.replace(22 + 16 * i, 2, Words({FontBytes(face, 22 + 16 * i).U16() + start}));
        directories += face.substr(0, 12 + 16 * tables);
        face.resize(kRoom);
        file += face;
    }
    const TemporaryFolder folder;
    folder.Write("both", file.replace(0, 2 * header.size(), Words(header)) + directories);

    FontFaces faces;
    OpenFontFile(folder.Real("both"), faces);
    ASSERT_EQ(faces.size(), 2u);
    for (const auto& [face, picture] : {std::pair(0, "##"), std::pair(1, "#####")}) {
        GlyphImage image;
        ASSERT_TRUE(faces[face]->DrawGlyph(0, SizeOf(16), image));
        EXPECT_EQ(PictureOf(image), picture);
    }
}

} // namespace
