/*
 * Builds font lists from a fake font library and checks which fonts they offer, in which order and
 * under which names. A test fills the library first and then calls Build, since a list shows the
 * library as it stood at that call. Describe turns the records into one string for comparison,
 * while the lookup tests keep the list and ask it for fonts. The fixture also puts itself behind
 * the user interface, to supply the texts for the start font and to record the splash stages. The
 * last test lets names and memory run out at one point after another.
 */
#include "App/Art/Text/FontList.h"

#include "App/Art/UserInterface.h"
#include "App/System/AllocationFault.h"
#include "App/System/StringList.h"
#include "Platform/Kernel/Files/Directory.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace {

// The texts that name the fonts new text may start with, by their numbers.
class StartFontTexts : public UserInterface {
public:
    // The program reaches its user interface through one global pointer. It refers to this object
    // just as long as the object lives, and nobody takes over afterwards, so two of these must not
    // overlap.
    StartFontTexts() { userInterface = this; }
    ~StartFontTexts() override { userInterface = &nobody; }

    // A number without a text answers an empty string, because the map makes an empty entry for
    // it. That is how the tests stand for texts that are not there.
    std::string LoadUIString(int group, int index) override { return group == 270 ? texts[index] : ""; }
    void SplashStage(int stage, const char* text) override
    {
        // A stage without a text leaves its number alone: stage 7 with null and stage 8 with
        // "kestrel Bold" give "7 8:kestrel Bold ".
        stages += std::to_string(stage) + (text ? std::string(":") + text : "") + " ";
    }

    std::map<int, std::string> texts;
    std::string stages;
};

// A null list gives an empty string, so a build that fails shows up as a plain mismatch and not as
// a crash.
std::string Describe(const FontList* list)
{
    std::string text;
    if (list)
        for (const FontRecord* record : list->Records())
            text += std::string(record->displayFamily) + "/" + record->displayStyle + " ";
    return text;
}

class FontListTest : public testing::Test {
protected:
    // FontList::Build hands over a raw pointer that the caller owns. Where a test uses
    // Build().get(), the list lives until the end of that statement and no longer.
    std::unique_ptr<FontList> Build() { return std::unique_ptr<FontList>(FontList::Build()); }

    FakeFontLibrary library;
    StartFontTexts texts;
};

// Case does not count in the order of families: by bytes, Kestrel and Merlin would both stand
// before kestrel. Within the family the weight decides, so Light, Regular, Bold, Bold Italic and
// Black follow each other although they were added in another order and under two spellings.
TEST_F(FontListTest, SortsFontsByFamilyAndWeight)
{
    for (const char* style : {"Bold", "", "Light", "Bold Italic"})
        library.Add("kestrel", style);
    library.Add("Merlin");
    library.Add("Kestrel", "Black");
    library.Add("Falcon");
    EXPECT_EQ(Describe(Build().get()), "Falcon/Regular kestrel/Light kestrel/Regular kestrel/Bold kestrel/Bold Italic "
                                       "Kestrel/Black Merlin/Regular ");
    // These 17 characters cover stage 7 without a text and stage 8 with the first font. It is
    // Bold, the first one added, so the stages follow the library and not the sorted list.
    EXPECT_EQ(texts.stages.substr(0, 17), "7 8:kestrel Bold ");
    EXPECT_EQ(library.starts, 0);
    EXPECT_EQ(library.contexts, 0);
}

// Four fonts stay: Kestrel, Outline, the one shown as Falcon and the one with the long name. The
// others drop out without making the build fail, and Damaged, which has values but no instance
// names, does not even leave its base design.
TEST_F(FontListTest, PassesOverFontsThatCannotBeOffered)
{
    library.Add("Kestrel");
    library.Add("", "Bold");
    library.Add("Merlin-", "Bold");
    library.Add("Gone")->isGone = true;
    SBFont* const bitmap = library.Add("Bitmap");
    // Bitmap and Outline have the same technology number. Only the one without outlines is left
    // out, so the number alone does not rule a font out.
    library.SetNumber(bitmap, "technology", 3);
    bitmap->hasOutlines = false;
    library.SetNumber(library.Add("Outline"), "technology", 3);
    SBFont* const nameless = library.Add("Nameless");
    nameless->values.clear();
    library.AddMultipleMaster("Damaged", {1, 2}, {});
    // This font is listed as Falcon, which comes from its PostScript name and not from its family
    // of one two-byte character.
    library.SetText(library.Add("\x83\x50"), "fontname", "Falcon");
    // A hundred letters are cut to 63, and the font is still offered.
    library.Add(std::string(100, 'k'));
    EXPECT_EQ(Describe(Build().get()),
              "Falcon/Regular Kestrel/Regular " + std::string(63, 'k') + "/Regular Outline/Regular ");
}

// Names that differ only in case look the same. Technology 0 wins over 1 whichever font comes
// first, and between equal numbers the font added first stays. Merlin shows that the fonts behind
// the pair are not lost.
TEST_F(FontListTest, KeepsOneOfFontsThatLookTheSame)
{
    const struct {
        int32_t first, second;
        const char* kept;
    } cases[] = {{1, 1, "Kestrel"}, {0, 0, "Kestrel"}, {1, 0, "kestrel"}, {0, 1, "Kestrel"}};
    for (const auto& c : cases) {
        // Groups only point to their fonts, which the library's other vector owns. Clearing them
        // hides the fonts of the round before without destroying them.
        library.groups.clear();
        library.SetNumber(library.Add("Kestrel"), "technology", c.first);
        library.SetNumber(library.Add("kestrel"), "technology", c.second);
        library.Add("Merlin");
        EXPECT_EQ(Describe(Build().get()), std::string(c.kept) + "/Regular Merlin/Regular ");
    }
}

TEST_F(FontListTest, OffersTheInstancesOfMultipleMasters)
{
    // Two axes take the values in pairs: 215 and 600 go to the first name, 400 and 500 to the
    // second. The 7 has no partner, so the third name gets no instance.
    library.AddMultipleMaster("KestrelMM", {215, 600, 400, 500, 7}, {"215 LT 600 NO", "400 BD 500 NO", "none"});
    const std::unique_ptr<FontList> list = Build();
    EXPECT_EQ(Describe(list.get()), "Kestrel MM/215 Light 600 Norm Kestrel MM/Regular Kestrel MM/400 Bold 500 Norm ");
    // The reference points into a record of the list, so the list is held in a variable here.
    const TextFont& light = list->Records()[0]->font;
    EXPECT_STREQ(light.GetPostScriptName(), "KestrelMM_215_wt_600_wd");
    EXPECT_EQ(light.GetMatrix()[1], 600);
    // The base design has no matrix and yet counts as set. Code that takes a null matrix for one
    // not set yet would confuse the two.
    EXPECT_FALSE(list->Records()[1]->font.GetMatrix()) << "the base design";
    EXPECT_TRUE(list->Records()[1]->font.IsMatrixSet());
}

TEST_F(FontListTest, CountsFromFontsAreChecked)
{
    SBFont* const font = library.AddMultipleMaster("KestrelMM", {1, 2, 3, 4}, {"1", "2"});
    library.SetNumber(font, "numdesignaxes", 5);
    EXPECT_EQ(Describe(Build().get()), "Kestrel MM/Regular ") << "more axes than a design has";
    library.SetNumber(font, "numdesignaxes", 2);
    // The value begins with its count in four bytes. Exactly four are put in their place, so the
    // values behind them do not move, and both instances that really have values are still
    // offered.
    font->values["installedmminstances"].replace(0, 4, "\xFF\xFF\xFF\x7F", 4);
    EXPECT_EQ(Describe(Build().get()), "Kestrel MM/Regular Kestrel MM/2 Kestrel MM/1 ") << "more values than there are";
}

TEST_F(FontListTest, FindsFontsByTheirNames)
{
    library.SetNumber(library.Add("Kestrel", "W3"), "writingscript", 1);
    library.Add("Kestrel", "Bold");
    library.Add("ITCMerlin");
    const std::unique_ptr<FontList> list = Build();
    // Endings that name an encoding are passed over, so both long names lead to Kestrel-W3. Case
    // counts here, unlike in the sorting, and ITC Merlin with a blank is found as a shown name.
    const struct {
        const char* name;
        FontNaming naming;
        const char* found; // the PostScript name
    } cases[] = {
        {"Kestrel-Bold", kNamesOfFont, "Kestrel-Bold"},
        {"Kestrel-W3-83pv-RKSJ-H", kNamesOfFont, "Kestrel-W3"},
        {"Kestrel-W3-RKSJ-V", kNamesOfFont, "Kestrel-W3"},
        {"ITCMerlin", kNamesOfFont, "ITCMerlin"},
        {"ITC Merlin", kNamesShown, "ITCMerlin"},
        {"kestrel-bold", kNamesOfFont, nullptr},
        {"", kNamesOfFont, nullptr},
    };
    for (const auto& c : cases) {
        // A new font for each case has no PostScript name yet. After a search without a find it
        // must still be null, and EXPECT_STREQ takes two null pointers as equal.
        TextFont font;
        EXPECT_EQ(list->FindByName(c.name, font, c.naming), c.found != nullptr) << c.name;
        EXPECT_STREQ(font.GetPostScriptName(), c.found) << c.name;
    }

    TextFont font;
    EXPECT_TRUE(list->FindByFamilyStyle("Kestrel", "Bold", font, kNamesOfFont));
    EXPECT_STREQ(list->AltNameOf(font), "Kestrel");
    EXPECT_STREQ(list->StyleNameOf(font), "Bold");
    // Without a style, a font of the family is enough.
    EXPECT_TRUE(list->FindByFamilyStyle("ITC Merlin", nullptr, font, kNamesShown));
    EXPECT_FALSE(list->FindByFamilyStyle("Kestrel", "Light", font, kNamesOfFont));
    EXPECT_STREQ(font.GetPostScriptName(), "ITCMerlin") << "stays without a find";
    EXPECT_FALSE(list->AltNameOf(TextFont()));

    // Three fonts make two families, as both Kestrels share one name. The styles are not in
    // alphabetical order: W3 stands before Bold.
    StringList families, styles;
    EXPECT_TRUE(list->CollectFamilyNames(families, kNamesShown));
    EXPECT_EQ(families.Count(), 2);
    EXPECT_TRUE(list->CollectStyleNames("Kestrel", styles, kNamesShown));
    ASSERT_EQ(styles.Count(), 2);
    EXPECT_STREQ(styles[0], "W3");
}

// Slant and width count before weight. Semibold becomes Roman in Falcon, whose only bold is
// condensed, while Light Condensed goes to Bold Condensed in spite of the weight. Oblique finds
// Italic, but Merlin has no slanted style and gives Light.
TEST_F(FontListTest, FindsTheNearestStyleOfAnotherFamily)
{
    for (const char* style :
         {"Hairline", "Thin", "Light", "Regular", "Italic", "Bold", "Bold Italic", "Heavy", "SemiCondensed ExtraBold"})
        library.Add("Lato", style);
    for (const char* style : {"Display", "Display Italic", "Light", "Roman", "Italic", "Bold Condensed"})
        library.Add("Falcon", style);
    library.Add("Merlin", "Light");
    library.Add("Merlin", "Black");
    for (const char* style :
         {"Book", "Oblique", "Book Oblique", "Semibold", "Ultra Light", "Black", "Light Condensed", "Hairline"})
        library.Add("Kestrel", style);
    const std::unique_ptr<FontList> list = Build();
    const struct {
        const char *present, *family, *found;
    } cases[] = {
        {"Book", "Lato", "Regular"},         {"Oblique", "Lato", "Italic"},
        {"Book Oblique", "Lato", "Italic"},  {"Semibold", "Lato", "Bold"},
        {"Ultra Light", "Lato", "Hairline"}, {"Oblique", "Merlin", "Light"},
        {"Black", "Lato", "Heavy"},          {"Hairline", "Lato", "Hairline"},
        {"Book", "Falcon", "Roman"},         {"Oblique", "Falcon", "Italic"},
        {"Semibold", "Falcon", "Roman"},     {"Light Condensed", "Falcon", "Bold Condensed"},
    };
    for (const auto& c : cases) {
        TextFont present, found;
        ASSERT_TRUE(list->FindByFamilyStyle("Kestrel", c.present, present, kNamesShown));
        EXPECT_TRUE(list->FindNearestStyle(c.family, present, found)) << c.present;
        EXPECT_STREQ(list->StyleNameOf(found), c.found) << c.present;
        // A family that the list does not have gives no find, whatever the style.
        EXPECT_FALSE(list->FindNearestStyle("Absent", present, found));
    }
}

TEST_F(FontListTest, FilesKnowEachFaceByAPlainNameOfItsOwn)
{
    // A blank in the PostScript name is dropped for files: Inter Display-Regular becomes
    // InterDisplay-Regular.
    library.SetText(library.Add("Inter Display", "Regular"), "fontname", "Inter Display-Regular");
    // Both families claim the name Falcon-Bold. The first keeps it, and the second gets its family
    // and style added without blanks, which FindByName must lead back to the right face.
    for (const char* family : {"Falcon", "Falcon Mono"})
        library.SetText(library.Add(family, "Bold"), "fontname", "Falcon-Bold");
    const std::unique_ptr<FontList> list = Build();
    const std::pair<const char*, const char*> cases[] = {
        {"Inter Display", "InterDisplay-Regular"},
        {"Falcon", "Falcon-Bold"},
        {"Falcon Mono", "Falcon-Bold_FalconMonoBold"},
    };
    TextFont font;
    for (const auto& [family, name] : cases) {
        ASSERT_TRUE(list->FindByFamilyStyle(family, nullptr, font, kNamesShown));
        EXPECT_STREQ(font.GetNameInFiles(), name);
        EXPECT_STREQ(list->AltNameOf(font), family);
        ASSERT_TRUE(list->FindByName(name, font, kNamesOfFont)) << name;
        EXPECT_STREQ(list->AltNameOf(font), family);
    }

    // The font at 1 is Falcon, the other owner of the name. A file written while both were there
    // must still find Falcon Mono when it alone is left.
    library.fonts[1]->isGone = true;
    ASSERT_TRUE(Build()->FindByName(cases[2].second, font, kNamesOfFont)) << "also where no other face has the name";
    EXPECT_STREQ(font.GetFamily(), "Falcon Mono");
}

TEST_F(FontListTest, ChoosesTheFontThatNewTextStartsWith)
{
    library.Add("Kestrel");
    library.Add("Merlin", "Bold");
    library.Add("Merlin");
    const std::unique_ptr<FontList> list = Build();
    // The texts come in threes: family, size, and a number where 1 picks the bold font. Japanese
    // starts at 19 and goes on to the next three when a family is absent, so Absent at 19 leads to
    // Merlin at 22 with size 10. If no family is there, the first font of the list takes the last
    // size read, 11 in the sixth case.
    const struct {
        const char* language;
        std::map<int, std::string> texts;
        bool isChosen;
        const char* font;
        int size;
    } cases[] = {
        {"en_GB.UTF-8", {{16, "Merlin"}, {17, "18"}, {18, "1"}}, true, "Merlin-Bold", 18},
        {"en_GB.UTF-8", {{16, "Absent"}, {17, "18"}, {18, "1"}}, true, "Kestrel", 18},
        {"en_GB.UTF-8", {{16, "Merlin"}}, false, "Merlin", 12},
        {"en_GB.UTF-8", {}, false, nullptr, 0},
        {"ja_JP.UTF-8",
         {{19, "Absent"}, {20, "9"}, {21, "0"}, {22, "Merlin"}, {23, "10"}, {24, "99"}},
         true,
         "Merlin",
         10},
        {"ja_JP.UTF-8",
         {{19, "A"}, {20, "9"}, {21, "0"}, {22, "B"}, {23, "10"}, {24, "0"}, {25, "C"}, {26, "11"}, {27, "0"}},
         true,
         "Kestrel",
         11},
        {"ja_JP.UTF-8", {{19, "Absent"}, {20, "9"}, {21, "0"}}, false, nullptr, 0},
    };
    for (const auto& c : cases) {
        // The list was built before this, so the language is looked up when the font is chosen.
        // The variable belongs to the whole process and is removed after the loop, or later tests
        // would run as Japanese.
        setenv("LC_ALL", c.language, 1);
        texts.texts = c.texts;
        TextFont font;
        EXPECT_EQ(list->ChooseStartFont(font), c.isChosen) << c.language;
        EXPECT_STREQ(font.GetPostScriptName(), c.font) << c.language;
        EXPECT_EQ(font.GetSize(), c.size) << c.language;
        EXPECT_FALSE(list->SetDefaultFont(7, font)) << "there is no such default";
    }
    unsetenv("LC_ALL");
}

TEST_F(FontListTest, ReadsTheProgramsOwnFontsAndReturns)
{
    library.Add("Kestrel");
    const std::string home = CurrentDirectory();
    // Links in the path are resolved first, since the current directory may be answered in its
    // resolved form and the comparisons below go by the exact string.
    const std::string folder = std::filesystem::canonical(std::filesystem::temp_directory_path()) / "FontListTest";
    std::filesystem::create_directories(folder + "/Fonts");
    SetCurrentDirectory(folder);
    EXPECT_TRUE(Build());
    EXPECT_EQ(library.addedFolder, folder + "/Fonts");
    EXPECT_EQ(CurrentDirectory(), folder);
    // Leaves the folder before it is removed, so that later tests do not run in a directory that
    // is gone.
    SetCurrentDirectory(home);
    std::filesystem::remove_all(folder);
}

TEST_F(FontListTest, IsNoneWithoutFontsOrMemory)
{
    EXPECT_FALSE(Build()) << "no font";
    library.Add("Kestrel");
    library.Add("Merlin");
    library.canStart = false;
    EXPECT_FALSE(Build()) << "no library";
    library.canStart = true;
    // With two fonts, none to four names are too few. One name that cannot be made ends the whole
    // build; it does not give a shorter list.
    for (int atoms = 0; atoms < 5; atoms++) {
        library.atomsLeft = atoms;
        EXPECT_FALSE(Build()) << atoms << " names";
    }
    library.atomsLeft = -1;
    // Each round lets one more allocation succeed, so the failure moves through the whole build.
    // The loop ends with the first list, and until then every failure must leave the library ended
    // and its contexts deleted.
    for (int successes = 1;; successes++) { // the fake library needs the first
        AllocationFault fault(successes);
        const std::unique_ptr<FontList> list = Build();
        EXPECT_EQ(list == nullptr, fault.Struck());
        if (list)
            break;
        EXPECT_EQ(library.starts, 0);
        EXPECT_EQ(library.contexts, 0);
    }
    EXPECT_EQ(library.starts, 0);
}

} // namespace
