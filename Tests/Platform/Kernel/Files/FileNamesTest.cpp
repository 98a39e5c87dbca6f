/*
 * Checks how text goes between UTF-8 and the program's one-byte Windows-1252, and how file names
 * do. Text may lose characters on the way: FromUtf8 puts a question mark, NearestFromUtf8 first
 * looks for something similar. File names must not, so ProgramFileName spells out what does not
 * fit and RealFileName reads it back. Tables hold the special cases, and random names try the way
 * there and back.
 */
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
    // An unknown character gives one question mark, a broken sequence one for each byte. In the
    // third case \xE9 promises more bytes, but t is not one of them and has to survive.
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
    // Accented capitals mostly lie 0x20 lower, as \xC9 does below \xE9, but \xFF and \x9C have
    // theirs elsewhere, and \xDF and \xF7 stay as they are.
    EXPECT_EQ(UpperCase("stra\xDF"
                        "e \xE9\xF7\xFF\x9C"),
              "STRA\xDF"
              "E \xC9\xF7\x9F\x8C");
}

TEST(TextCode, WhatPeoplePasteKeepsItsLooks)
{
    const struct {
        const char *what, *utf8, *text;
    } cases[] = {
        {"accents after their letters", "Gru\u0308\u00DFe, c\u0327a, n\u030C",
         "Gr\xFC\xDF"
         "e, \xE7"
         "a, n"},
        {"letters of other languages", "\u0141\u00F3d\u017A \u0218i \u010Ce\u0161ka",
         "L\xF3"
         "dz Si Ce\x9A"
         "ka"},
        {"ligatures and invisible characters", "\uFEFFo\uFB03ce\u200B 5\u202F\u20AC", "office 5 \x80"},
        {"other scripts", "\u03A9\u4E2D", "??"},
        {"nothing to put an accent on", "\u0301e", "e"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(NearestFromUtf8(c.utf8), c.text) << c.what;
}

TEST(FileNames, AreReadableAndHoldNothingThatReadsAsAPath)
{
    // What does not fit becomes \xA4 and four hex digits for each UTF-16 unit, so a character
    // beyond 16 bits takes two. A byte that is no UTF-8 is added to DC00: \xFF gives DCFF. A colon
    // is spelled out after a single character, as in 9:30, but not in 12:45.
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
    // ProgramFileName does not spell out a slash or an A, so these are no escapes and stay as
    // typed. Reading 002F back would turn a name into a path.
    EXPECT_EQ(RealFileName("\xA4"
                           "002F\xA4"
                           "0041"),
              "\u00A4002F\u00A40041")
        << "somebody typed these";
}

TEST(FileNames, ComeBackWhateverTheyAre)
{
    std::mt19937 random(1);
    // The sign, loose hex digits and halves of characters, so that names come up which look like
    // escapes already. The fixed seed gives the same names in each run.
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
    // In aaab the star first tries to take nothing, fails at the third letter and has to take one
    // more. *.* also fits a name without a dot.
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
