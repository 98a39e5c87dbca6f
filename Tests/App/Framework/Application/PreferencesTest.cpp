/*
 * Checks the preferences file as text, one setting to a line, and the way settings survive being
 * written and read. The helpers go in opposite directions, from settings to lines and from lines
 * to settings, so a test can alter single lines and see what becomes of them. Damaged, shortened
 * and older files have to give usable settings as well. Line numbers in the tables start at 1,
 * while the vectors start at 0.
 */
#include "App/Framework/Application/Preferences.h"

#include "App/Framework/Application/DataFiles.h"
#include "Tests/App/Framework/FrameworkFixture.h"

#include <filesystem>
#include <sstream>

namespace {

constexpr char kFile[] = "config/vertiscape/Preferences.txt";

class PreferencesTest : public FrameworkFixture {
protected:
    PreferencesTest() { PreferenceFilePath(); }

    // Works on a copy, so that marking it as changed for the write does not touch the caller's
    // settings.
    std::vector<std::string> Written(Preferences settings)
    {
        settings.changed = true;
        EXPECT_EQ(settings.Write(), 0);
        std::vector<std::string> lines;
        std::istringstream text(folder.Read(kFile));
        for (std::string line; std::getline(text, line);)
            lines.push_back(line.substr(0, line.size() - 1)); // without its CR
        return lines;
    }

    Preferences ReadFrom(const std::vector<std::string>& lines)
    {
        std::string text;
        for (const std::string& line : lines)
            text += line + "\r\n";
        folder.Write(kFile, text);
        Preferences settings;
        settings.Read();
        return settings;
    }
};

TEST_F(PreferencesTest, EveryFieldHasItsLineAndComesBack)
{
    Preferences settings;
    settings.unit = kUnitCentimetres;
    settings.arrowStep = 0.25f;
    settings.SetPalettePosition(kObjectsPalette, -5, 70);
    settings.frameRect = {1, 2, 803, 604};
    settings.folderB = FileSpec("C:\\My Frames\\");
    const std::vector<std::string> lines = Written(settings);

    ASSERT_EQ(lines.size(), 58u);
    const std::pair<int, const char*> expected[] = {
        {1, "6"},   {4, "25"},     {10, "-26.57 24.09"},    {12, "2"},           {13, "0.25"},
        {18, "5"},  {24, "0 0 1"}, {34, "-5 70 0"},         {45, "1 2 803 604"}, {48, "1200"},
        {49, "75"}, {51, "W"},     {58, "C:\\My Frames\\"},
    };
    for (const auto& [number, text] : expected)
        EXPECT_EQ(lines[number - 1], text) << "line " << number;

    const Preferences read = ReadFrom(lines);
    EXPECT_TRUE(read.Equals(settings));
    // Guards against a comparison that finds everything equal.
    EXPECT_FALSE(read.Equals(Preferences()));
    EXPECT_FALSE(read.changed);
    EXPECT_EQ(read.GetUnitName(), Units::GetName(kUnitCentimetres));
    EXPECT_EQ(Written(read), lines);
}

TEST_F(PreferencesTest, WhatCannotBeReadKeepsItsDefault)
{
    const std::vector<std::string> defaults = Written({});
    const std::pair<int, const char*> damages[] = {
        {12, "4"},          {12, "-1"},      {18, "0"},  {49, "0"},   {13, "nan"},
        {4, "99999999999"}, {10, "inf 1e9"}, {2, "yes"}, {48, "12x"}, {45, "0 0 2000000000 0"},
    };
    for (const auto& [number, text] : damages) {
        std::vector<std::string> lines = defaults, expected = defaults;
        lines[number - 1] = text;
        lines[49] = expected[49] = "7"; // what follows is still read
        EXPECT_EQ(Written(ReadFrom(lines)), expected) << "line " << number << ": " << text;
    }
    // A file cut off after any line, even an empty one, gives the defaults for the rest.
    for (size_t count = 0; count < defaults.size(); ++count)
        EXPECT_EQ(Written(ReadFrom({defaults.begin(), defaults.begin() + count})), defaults) << count << " lines";
}

TEST_F(PreferencesTest, OlderVersionsAreConverted)
{
    std::vector<std::string> lines = Written({});
    lines.resize(49);
    // The first line is the version, and it decides how the others are understood.
    lines[0] = "2";
    lines[9] = "3";
    // The same 1 means inches in version 2 but points in version 1, as the last lines of this test
    // show.
    lines[11] = "1";
    lines[19 + kInfoBarPalette] = "0 0 0";
    const Preferences old = ReadFrom(lines);
    EXPECT_EQ(old.GetStandardView(), 4);
    EXPECT_EQ(old.unit, kUnitInches);
    EXPECT_TRUE(old.IsPaletteOpen(kInfoBarPalette));
    EXPECT_EQ(Written(old)[9], "90 0");

    lines[0] = "1";
    EXPECT_EQ(ReadFrom(lines).unit, kUnitPoints);
    EXPECT_TRUE(ReadFrom(lines).changed);
}

TEST_F(PreferencesTest, AWriteThatFailsLeavesTheFileAsItWas)
{
    Written({});
    const std::string before = folder.Read(kFile);
    std::filesystem::permissions(folder.Real(kFile), std::filesystem::perms::owner_read);
    // Makes the settings differ from the file, so that a write that got through would show in the
    // text.
    preferences.SetPaletteOpen(kMovePalette, true);
    EXPECT_EQ(preferences.Write(), 1);
    EXPECT_EQ(folder.Read(kFile), before);
}

TEST(Units, ConvertEachWay)
{
    EXPECT_DOUBLE_EQ(UnitFactor(1, kUnitInches, kUnitCentimetres), 2.54);
    // A point is 1/72 of an inch, so 10 mm are 10 / 25.4 * 72 = 28.3465 points.
    EXPECT_NEAR(UnitFactor(10, kUnitMillimetres, kUnitPoints), 28.3465, 0.00005);
}

} // namespace
