/*
 * Checks the string table: that the texts exist, that formats take the expected arguments, and
 * that some texts differ or stay short enough. Texts with names are found through the enums in the
 * headers. Those reached by counting are listed here as runs of indexes, which have to be extended
 * by hand when a group grows. Only the check of the formats goes through all strings the module
 * has.
 */
#include "App/Art/ObjectNames.h"
#include "App/Framework/Application/Units.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/Resources/ResourceFixture.h"

namespace {

class ResourceTexts : public ResourceFixture {};

// "sd" for a format that takes a text and an integer.
std::string ArgumentsOf(const std::string& format)
{
    std::string letters;
    for (size_t at = format.find('%'); at != std::string::npos; at = format.find('%', at + 1)) {
        // Skips width and precision to reach the letter: "%.2f of %d%%" gives "fd", as the second
        // sign of "%%" adds nothing and the search goes on behind it. Flags and length letters are
        // not skipped, so "%ld" gives "l". A lone % at the end stops at size(), where reading
        // yields a null character that matches no expected list.
        at = std::min(format.find_first_not_of(".0123456789", at + 1), format.size());
        if (format[at] != '%')
            letters += format[at];
    }
    return letters;
}

TEST_F(ResourceTexts, EveryNamedTextExists)
{
    const std::pair<const char*, int> groups[] = {
        {"PlainString", 0},
        {"QuestionString", kStringsQuestions},
        {"ErrorString", kStringsErrors},
        {"RangeString", kStringsRanges},
        {"FailureString", kStringsFailures},
        {"FileDialogString", kStringsFileDialogs},
        {"MenuItemString", kStringsMenuItems},
        {"CaptionString", kStringsCaptions},
        {"ProgressTitleId", kStringsProgressTitles},
        {"FileNameString", kStringsFileNames},
        {"ColorCaptionString", kStringsColorCaptions},
        {"SelectionString", kStringsSelection},
        {"TextString", kStringsText},
        {"StartStageString", kStringsStartStages},
        {"ViewTypeString", kStringsViewTypes},
    };
    for (const auto& [names, group] : groups)
        for (const auto& [name, index] : MembersOf(names))
            EXPECT_NE(Text(group, index), "") << name;
    for (const auto& [name, index] : MembersOf("MenuItemString")) {
        if (name.starts_with("kItemShow")) {
            // The Hide text must directly follow its Show text: "Show X" at index 5 needs "Hide X"
            // at 6. The first four characters are replaced, so nothing may stand before the word.
            EXPECT_EQ(Text(kStringsMenuItems, index + 1), "Hide" + Text(kStringsMenuItems, index).substr(4));
        }
    }
}

TEST_F(ResourceTexts, EveryCountedTextExists)
{
    // Both ends belong to the run. The undo group has two formats and 68 names; the object names
    // come as two runs.
    const struct {
        int group, first, last;
    } runs[] = {
        {kStringsGeneral, 1, 1},   {kStringsToolStates, 1, 2},    {kStringsToolNames, 1, 40},
        {kStringsUndo, 1, 68 + 2}, {kStringsUnits, 1, 8},         {kStringsProgressMessages, 1, 8},
        {kStringsReadouts, 1, 13}, {kStringsObjectNames, 1, 10},  {kStringsObjectNames, kNameOfText, kNameOfObject},
        {kStringsFonts, 1, 27},    {kStringsMappingStates, 1, 4}, {kStringsAddresses, 1, 1},
    };
    for (const auto& run : runs)
        for (int index = run.first; index <= run.last; ++index)
            EXPECT_NE(Text(run.group, index), "") << run.group << '/' << index;
}

TEST_F(ResourceTexts, FormatsTakeWhatTheyAreGivenAndOthersNothing)
{
    const struct {
        int group, first, last;
        const char* arguments;
    } formats[] = {
        {kStringsRanges, 1, 6, "sss"},   {kStringsRanges, 7, 8, "ss"},    {kStringsRanges, 9, 10, "sss"},
        {kStringsRanges, 11, 12, "ss"},  {kStringsRanges, 13, 13, "ff"},  {kStringsUndo, 1, 2, "s"},
        {kStringsCaptions, 11, 11, "d"}, {kStringsCaptions, 12, 16, "s"}, {kStringsProgressMessages, 1, 1, "dd"},
        {kStringsReadouts, 1, 13, "f"},  {kStringsSelection, 4, 4, "d"},  {kStringsSelection, 6, 7, "d"},
        {kStringsText, 2, 3, "s"},       {kStringsRanges, 14, 14, "ss"},  {kStringsErrors, 30, 30, "s"},
        {kStringsErrors, 1, 1, "s"},
    };
    for (const int number : AllOf(RT_STRING)) {
        // Undoes the numbering of Text: 307 is group 3, index 7.
        const int group = number / 100, index = number % 100;
        // Stays empty for a text that no entry covers, so a new format fails here until it is
        // added to the table. Were entries to overlap, the last would win.
        std::string expected;
        for (const auto& format : formats) {
            if (format.group == group && index >= format.first && index <= format.last)
                expected = format.arguments;
        }
        EXPECT_EQ(ArgumentsOf(Text(group, index)), expected) << number;
        // Text reads up to 1023 characters, so a longer string is seen at its real length and not
        // cut to fit.
        EXPECT_LT(Text(group, index).size(), 256u) << number;
    }
    // Exactly two characters must stand before the number in each readout.
    for (int readout = 1; readout <= 13; ++readout)
        EXPECT_EQ(Text(kStringsReadouts, readout).find('%'), 2u);
}

TEST_F(ResourceTexts, WhatIsComparedDiffers)
{
    const struct {
        int group;
        std::vector<int> indexes;
    } sets[] = {
        {kStringsUnits, {1, 2, 3, 4}},
        {kStringsFileDialogs, {kPromptSaveAs, kPromptExport, kPromptExportColors}},
        {kStringsViewTypes, {1, 2, 3, 4, 5, 6, 7}},
    };
    for (const auto& set : sets) {
        std::set<std::string> texts;
        // Empty texts count as equal, so two that don't exist fail as well.
        for (const int index : set.indexes)
            EXPECT_TRUE(texts.insert(Text(set.group, index)).second) << set.group << '/' << index;
    }
    for (int unit = 0; unit < kUnitCount; ++unit)
        EXPECT_EQ(Text(kStringsUnits, kUnitNameBase + unit).find_first_not_of("abcdefghijklmnopqrstuvwxyz"),
                  std::string::npos);
}

TEST_F(ResourceTexts, NamesLeaveRoomForWhatIsAddedToThem)
{
    for (int kind = 1; kind <= 19; ++kind)
        EXPECT_LE(Text(kStringsObjectNames, kind).size() + std::to_string(INT32_MAX).size(), 31u);
    for (int name = 1; name <= 68; ++name)
        EXPECT_LE(("&Redo " + Text(kStringsUndo, kUndoNameBase + name) + "\tCtrl+Shift+Z").size(), 49u);
}

} // namespace
