/*
 * Loads named colours from files into a drawing's dictionary and checks which come out, what the
 * reader answers and which alerts the user gets. Each test writes its files into a temporary
 * folder, lets the dictionary read them and takes the names out again. Taking them also empties
 * the dictionary, so the next reading in the same test starts afresh.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/IO/Native/NativeFormat.h"
#include "App/IO/Streams/FileSpec.h"
#include "Tests/App/IO/FileFixtures.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

class ColorFiles : public testing::Test {
protected:
    ColorFiles()
    {
        // Only the paths are set here; neither file exists until a test writes it.
        surroundings.userColors = folder.Program("user");
        surroundings.factoryColors = folder.Program("factory");
    }

    // And empties the dictionary.
    std::string TakeNames()
    {
        std::string names;
        for (const ColorValue* color : colors.entries)
            names += color->GetName() + std::string(" ");
        colors.DeleteAll();
        return names;
    }

    ColorReading ReadFrom(const std::string& content)
    {
        folder.Write("chosen", content);
        return colors.ReadFromDocument(FileSpec(folder.Program("chosen").c_str()), 0);
    }

    FileSurroundings surroundings;
    TemporaryFolder folder;
    Drawing2D drawing;
    // Refers into the drawing, so it must be declared after it.
    CCDict& colors = *drawing.attributes.dictionary;
};

TEST_F(ColorFiles, TheUsersOwnComeBeforeTheProgramsUnlessTheseAreAskedFor)
{
    // A missing file of the user's is no failure, but a missing factory file that was asked for
    // is.
    EXPECT_EQ(CCDict::LoadArtworkColors(drawing.attributes, false), 0);
    EXPECT_EQ(CCDict::LoadArtworkColors(drawing.attributes, true), 1);

    // Art is used by the artwork but not listed in the comment, so it is not loaded. Gold comes
    // out before Sky although the file lists them the other way round.
    folder.Write("factory", "%!PS-3\n%%CMYKCustomColor: 1 0 0 0 (Sky)\n%%+ 0 0 1 0 (Gold)\n0 0 0 1 (Art) 0 x");
    EXPECT_EQ(CCDict::LoadArtworkColors(drawing.attributes, false), 0);
    EXPECT_EQ(TakeNames(), "Gold Sky ");
    folder.Write("user", "%!PS-3\n%%CMYKCustomColor: 1 0 0 0 (Mine)\n");
    CCDict::LoadArtworkColors(drawing.attributes, false);
    EXPECT_EQ(TakeNames(), "Mine ");
    CCDict::LoadArtworkColors(drawing.attributes, true);
    EXPECT_EQ(TakeNames(), "Gold Sky ");
}

TEST_F(ColorFiles, AnyDocumentOrArtworkGivesItsColours)
{
    Document3D document;
    document.attributes.AppendNew(new PaintAttribute);
    document.attributes.AddForColor(CustomColor("Gold", 0, 0, 1, 0, 0.5f));
    for (const int32_t version : {kVersionZV3D, kVersionZV3E, kVersionZV3F}) {
        // The same name with other values is there first, and the file's values must replace it.
        // The document uses Gold at half tint, yet the dictionary gets it at full tint.
        colors.Add(CustomColor("Gold", 1, 1, 1, 1).Clone(), true);
        EXPECT_EQ(ReadFrom(document.Write(version)), kColorsRead);
        EXPECT_TRUE(colors.entries[0]->Equals(CustomColor("Gold", 0, 0, 1, 0))) << version;
        EXPECT_EQ(TakeNames(), "Gold ");
    }
    EXPECT_EQ(ReadFrom("%!PS-3\n%%CMYKCustomColor: 1 0 0 0 (Sky)\n"), kColorsRead);
    EXPECT_EQ(TakeNames(), "Sky ");
    EXPECT_EQ(surroundings.alerts, "");
}

TEST_F(ColorFiles, TheUserIsToldOfAFileThatHasNone)
{
    EXPECT_EQ(ReadFrom("%!PS-3\n%%EndComments\n"), kColorsFailed);
    EXPECT_EQ(ReadFrom("3DMetafile"), kColorsOfUnknownFile);
    EXPECT_EQ(colors.ReadFromDocument(FileSpec(folder.Program("missing").c_str()), 0), kColorsFileNotOpened);
    EXPECT_EQ(surroundings.alerts, "error 78;error 31;failure 1;");
}

} // namespace
