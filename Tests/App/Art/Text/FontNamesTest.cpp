/*
 * Checks how the raw family and style of a font become names to show and a key to sort by.
 * ParseFontNames works in place: a test fills a FontNames, calls it once and reads the changed
 * family, style and key from the same object. It answers false when no usable pair of names comes
 * out.
 */
#include "App/Art/Text/FontNames.h"

#include <gtest/gtest.h>

namespace {

TEST(FontNames, AreMadeReadable)
{
    // Condensed or Expert at the start of a style moves to the family, and Regular fills a style
    // left empty; behind Bold, Condensed stays where it is. Parts of the family behind a hyphen
    // become the style. Foundry letters are split off at either end, but LT alone remains a
    // family.
    const struct {
        const char* family;
        const char* style;
        bool isMultipleMaster;
        const char* shown; // the family, a slash and the style
    } cases[] = {
        {"Kestrel", "Condensed Bold", false, "Kestrel Condensed/Bold"},
        {"Kestrel", "Condensed", false, "Kestrel Condensed/Regular"},
        {"Kestrel", "Expert-Bold", false, "Kestrel Expert/Bold"},
        {"Kestrel", "Expert-", false, "Kestrel Expert/Regular"},
        {"Kestrel", "Bold Condensed", false, "Kestrel/Bold Condensed"},
        {"ITCKestrel", "Bold_Italic", false, "ITC Kestrel/Bold Italic"},
        {"VAG Kestrel", "Regular", false, "VAG Kestrel/Regular"},
        {"KestrelLT", "Regular", false, "Kestrel LT/Regular"},
        {"LT", "Regular", false, "LT/Regular"},
        {"KestrelBook", "Regular", false, "Kestrel Book/Regular"},
        {"Kestrel-Bold", "Regular", false, "Kestrel/Bold"},
        {"Kestrel-W3-RKSJ-H", "Regular", false, "Kestrel/W3"},
        {"KestrelMM", "Regular", true, "Kestrel MM/Regular"},
        {"MMKestrel", "Regular", true, "MMKestrel/Regular"},
        {"KestrelMM It", "215 LT 600 NO", true, "Kestrel MM Italic/215 Light 600 Norm"},
        {"KestrelMM Italic SC", "400 wt Q", true, "Kestrel MM Italic Small Caps/400 wt Q"},
    };
    for (const auto& c : cases) {
        FontNames names{c.family, c.style, c.isMultipleMaster};
        EXPECT_TRUE(ParseFontNames(names)) << c.family;
        EXPECT_EQ(names.family + "/" + names.style, c.shown) << c.family << ' ' << c.style;
    }
}

// An empty style is not read as Regular, and a hyphen needs something on both sides.
TEST(FontNames, WithoutAFamilyOrAStyleAreNone)
{
    const struct {
        const char* family;
        const char* style;
    } cases[] = {{"", "Bold"}, {"Kestrel", ""}, {"Kestrel-", "Bold"}, {"-Kestrel", "Bold"}};
    for (const auto& c : cases) {
        FontNames names{c.family, c.style};
        EXPECT_FALSE(ParseFontNames(names)) << c.family << '/' << c.style;
    }
}

TEST(FontNames, StayBounded)
{
    // Splitting off LT makes 63 characters and moving Condensed over makes 73, so the bound must
    // hold after the names have grown.
    FontNames names{std::string(60, 'a') + "LT", "Condensed"};
    EXPECT_TRUE(ParseFontNames(names));
    EXPECT_EQ(names.family.size(), kLongestFontName);
}

TEST(FontNames, OrderStylesFromLightToHeavy)
{
    // Bold has 75, a slant adds 1 and a narrow width 2, in any order of the words: It Bold gives
    // 76 like Bold Italic. Ultra alone is heavy with 90, but before Light it makes lighter, 25.
    const struct {
        const char* style;
        int key;
    } cases[] = {
        {"Regular", 55},     {"Light", 45},        {"Book", 50},        {"Medium", 65},  {"Semibold", 70},
        {"Bold", 75},        {"Heavy", 85},        {"Black", 95},       {"Thin", 35},    {"Bold Italic", 76},
        {"Bold Narrow", 77}, {"Extra Bold", 90},   {"Extra Light", 30}, {"Ultra", 90},   {"Ultra Light", 25},
        {"SemiBold", 70},    {"Ultra Narrow", 77}, {"UB", 115},         {"It Bold", 76}, {"EB", 90},
        {"Hairline", 20},
    };
    for (const auto& c : cases) {
        FontNames names{"Kestrel", c.style};
        ASSERT_TRUE(ParseFontNames(names));
        EXPECT_EQ(names.sortKey, c.key) << c.style;
    }
    // A number counts for the axis named behind it. So 400 wt gets 61, while wt 400 falls back to
    // 55, the key of Regular.
    const struct {
        const char* style;
        int key;
    } instances[] = {{"215 LT 600 NO", 45}, {"400 wt", 61}, {"wt 400", 55}, {"XB", 110}, {"300 wd 400 wt", 51}};
    for (const auto& c : instances) {
        FontNames names{"KestrelMM", c.style, true};
        ASSERT_TRUE(ParseFontNames(names));
        EXPECT_EQ(names.sortKey, c.key) << c.style;
    }
}

} // namespace
