/*
 * Checks how document and artwork text is split into tokens, how lines are read and how number
 * texts become values. Tokens turns what a scanner yields into one string of codes and texts,
 * which is compared with the expected one. Each text is scanned from a string stream and again
 * from Trickle, and both must give the same, so no result may hang on how much the stream shows
 * ahead.
 */
#include "App/IO/Import/ReadingStatus.h"
#include "App/IO/Import/TextScanner.h"
#include "App/IO/Native/NativeReader.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

// Hands out one byte at a time, and has no view of more.
class Trickle : private std::streambuf, public std::istream {
public:
    // The buffer is the first base, so it is complete when istream receives its address.
    explicit Trickle(std::string text) : std::istream(this), text(std::move(text)) {}

private:
    // Looks at the byte without taking it, while uflow takes it. As no buffer area is ever set,
    // each read comes through these two. The cast keeps byte FF at 255; a signed char would make
    // it -1, the usual end mark.
    int underflow() override { return next < text.size() ? static_cast<uint8_t>(text[next]) : kEndOfInput; }
    int uflow() override { return next < text.size() ? static_cast<uint8_t>(text[next++]) : kEndOfInput; }

    std::string text;
    std::size_t next = 0;
};

// Their codes; behind those of numbers, names and strings their texts.
template<class AnyScanner>
std::string Tokens(AnyScanner&& scanner)
{
    std::string list;
    for (int token = scanner.NextToken(); token != kTokenEnd; token = scanner.NextToken()) {
        list += (list.empty() ? "" : " ") + std::to_string(token);
        // Relies on these codes lying in a row: 101 and 102 for numbers, 103 for names, 104 for
        // strings.
        if (token >= kTokenInteger && token <= kTokenString)
            list += "=" + std::string(scanner.Token());
    }
    return list;
}

TEST(Scanners, SplitDocuments)
{
    // Brackets nest within strings and a backslash is an ordinary character. Both # and % skip to
    // the line's end, be it \r or \n. An exponent with a plus makes a name, 1e+005, but with a
    // minus a real. Of 300 characters 255 are kept and the rest is dropped, not handed out as a
    // further token.
    const std::pair<std::string, std::string> cases[] = {
        {"(a(b)c) (a\\b) ()", "104=a(b)c 104=a\\b 104="},
        {" 5 # nPatches\r% more\n6", "101=5 101=6"},
        {"xform XFORM camera2 end#x diffuse", "9 103=XFORM 22 103=end#x 337"},
        {"- 017 .5 1. 1e-007 1e+005 1.5.2 0x1F 0e1",
         "101=- 101=017 102=.5 102=1. 102=1e-007 103=1e+005 103=1.5.2 103=0x1F 103=0e1"},
        {"1[a/b]<>{})", "101=1 105 103=a 103=/b 106 107 108 109 110 103=)"},
        {"a\x1A\xFF 1", "103=a\x1A\xFF 101=1"},
        {"(" + std::string(300, 's') + ")" + std::string(300, 'n'),
         "104=" + std::string(255, 's') + " 103=" + std::string(255, 'n')},
    };
    for (const auto& [text, tokens] : cases) {
        EXPECT_EQ(Tokens(NativeReader(std::make_unique<std::istringstream>(text))), tokens);
        EXPECT_EQ(Tokens(NativeReader(std::make_unique<Trickle>(text))), tokens);
    }
}

TEST(Scanners, SplitArtwork)
{
    // Here a backslash escapes: \1028 is the octal 102 and then an 8, giving B8, and a backslash
    // before a line end joins the lines. An escaped bracket does not count for the nesting. After
    // %_ and %%+ the rest of the line is scanned, after an unknown comment it is skipped.
    const std::pair<std::string, std::string> cases[] = {
        {"%%BeginSetup\n%%Title: x m\n12 m", "116 101=12 301"},
        {"%_0 g\n%%+ more", "130 101=0 308 130 103=more"},
        {"# a %%EndSetup\n%\nm % m\n%12 m", "117 301"},
        {"(a\\(b\\)c) (a(b)c) (a(\\))) ()", "104=a(b)c 104=a(b)c 104=a()) 104="},
        {"(\\101\\1028) (x\\\ny\\\rz\\\r\n) (\\\\101\\t)", "104=AB8 104=xyz 104=\\101\t"},
        {"/Name a:bb %%Creator:xx", "103=/Name 103=a: 103=bb 138 103=xx"},
        {"~ ) (s)*", "115 113 104=s 114"},
    };
    for (const auto& [text, tokens] : cases) {
        std::istringstream stream(text);
        EXPECT_EQ(Tokens(TextScanner(stream)), tokens);
        Trickle trickle(text);
        EXPECT_EQ(Tokens(TextScanner(trickle)), tokens);
    }
    // Has to be changed along with the keyword table.
    EXPECT_EQ(LMKeywords.size(), 150u);
}

TEST(Scanners, ReadLinesWithAnyEnd)
{
    // Leading blanks go. \r and \n each end a line, so the pair yields an empty one between, and
    // the last line needs no end.
    std::istringstream stream(" \tAB CD\r\nEF");
    TextScanner scanner(stream);
    std::string all;
    for (std::string line; scanner.ReadLine(line);)
        all += line + "|";
    EXPECT_EQ(all, "AB CD||EF|");
}

TEST(NumberText, TakesWhatNumberThereIs)
{
    // A leading 0 means octal, so 017 is 15. Reading stops at the first character that does not
    // fit, and values out of range stop at the limits.
    const std::pair<const char*, int32_t> integers[] = {
        {"017", 15}, {"0x1F", 31}, {" +12x", 12}, {"-", 0}, {"-2147483648", INT32_MIN}, {"99999999999", INT32_MAX}};
    for (const auto& [text, number] : integers)
        EXPECT_EQ(TextToInt(text), number) << text;
    // Reals know no octal or hex: 017 is 17, and 0x1F stops at the x and gives 0. Values are held
    // within 1e9 on both sides.
    const std::pair<const char*, float> reals[] = {{"1e+005", 1e5f}, {"1.5.2", 1.5f},   {"+.5", 0.5f}, {"017", 17},
                                                   {"inf", 0},       {"-nan", 0},       {"0x1F", 0},   {"1,5", 1},
                                                   {"--1", 0},       {"-1e999", -1e9f}, {"2e9", 1e9f}, {"1e-999", 0}};
    for (const auto& [text, number] : reals)
        EXPECT_EQ(TextToFloat(text), number) << text;
}

} // namespace
