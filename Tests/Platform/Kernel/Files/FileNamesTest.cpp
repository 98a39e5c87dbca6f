#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/TextCode.h"

#include <gtest/gtest.h>
#include <random>

TEST(TextCode, EveryCharacterComesBackFromUtf8)
{
    for (int i = 0; i < 256; ++i) {
        const std::string character(1, static_cast<char>(i));
        EXPECT_EQ(FromUtf8(ToUtf8(character)), character) << i;
    }
    const struct {
        const char *what, *utf8, *text;
    } cases[] = {
        {"euro and quotes", "\u20AC \u201Ca\u201D",
         "\x80 \x93"
         "a\x94"},
        {"not in Windows-1252", "\u4E2D.\U0001F600.", "?.?."},
        {"bytes that are no UTF-8", "\xE9t\xC3", "?t?"},
        {"longer than needed, surrogate, too large", "\xC0\xAF|\xED\xA0\x80|\xF4\x90\x80\x80", "??|???|????"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FromUtf8(c.utf8), c.text) << c.what;
    EXPECT_EQ(UpperCase("stra\xDF"
                        "e \xE9\xF7\xFF\x9C"),
              "STRA\xDF"
              "E \xC9\xF7\x9F\x8C");
}

TEST(FileNames, AreReadableAndHoldNothingThatReadsAsAPath)
{
    const struct {
        const char *what, *real, *program;
    } cases[] = {
        {"accents", "\u00E9t\u00E9.vsc", "\xE9t\xE9.vsc"},
        {"another script", "\u4E2D.vsc",
         "\xA4"
         "4E2D.vsc"},
        {"beyond 16 bits", "\U0001F600",
         "\xA4"
         "D83D\xA4"
         "DE00"},
        {"no UTF-8", "a\xFF",
         "a\xA4"
         "DCFF"},
        {"a backslash", "a\\b",
         "a\xA4"
         "005Cb"},
        {"a drive", "c:b",
         "c\xA4"
         "003Ab"},
        {"where the command line is cut", "at 9:30 and 12:45",
         "at 9\xA4"
         "003A30 and 12:45"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ProgramFileName(c.real), c.program) << c.what;
        EXPECT_EQ(RealFileName(c.program), c.real) << c.what;
    }
    EXPECT_EQ(RealFileName("\xA4"
                           "002F\xA4"
                           "0041"),
              "\u00A4002F\u00A40041")
        << "somebody typed these";
}

TEST(FileNames, ComeBackWhateverTheyAre)
{
    std::mt19937 random(1);
    const std::string pieces[] = {"\u00A4", "4E2D", "D83D", "DE00", "\xC3", "\xA9",   "\xFF",       ":",
                                  " ",      "a",    "\\",   "005C", "DCFF", "\u20AC", "\U0001F600", "\x81"};
    for (int i = 0; i < 50000; ++i) {
        std::string real;
        for (unsigned length = random() % 9; length > 0; --length)
            real += pieces[random() % std::size(pieces)];
        const std::string program = ProgramFileName(real);
        ASSERT_EQ(RealFileName(program), real) << program;
        ASSERT_EQ(program.find_first_of("\\/"), std::string::npos) << program;
    }
}

TEST(FileNames, MatchPatterns)
{
    const struct {
        const char *name, *pattern;
        bool matches;
    } cases[] = {
        {"README", "*.*", true},
        {"a.vsc", "*.VSC", true},
        {"a.vsc.bak", "*.vsc", false},
        {"a.b.vsc", "a*b*.vsc", true},
        {"ab", "a?", true},
        {"a", "a?", false},
        {"a", "a**", true},
        {"", "*", true},
        {"aaab", "*aab", true},
        {"a.vs", "*.vsc", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(MatchesPattern(c.name, c.pattern), c.matches) << c.name << ' ' << c.pattern;
}
