/*
 * Feeds randomly damaged fonts to the font readers and counts what is drawn and what is refused.
 * The fixture owns the random numbers and both counters, and TearDown wants each above zero, so
 * that damage too weak or too strong to test anything fails the test. One test damages whole files
 * on their way through OpenFace and PVXShow. The others damage chosen tables or charstrings, hand
 * them straight to the glyph readers, and check that a sound glyph beside them still comes out
 * right.
 */
#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/SfntDirectory.h"
#include "Fonts/TrueType/TrueTypeGlyphs.h"
#include "Fonts/Type1/FontProgram.h"
#include "Fonts/Type1/Type1Glyphs.h"
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Fonts/Type1/TinyType1Font.h"
#include "Tests/Graphics/Ports/Page.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <random>

// The sanitizers are the judges here. FONT_MUTATIONS=100000 asks for a longer run, FONT_SEED for another one.

namespace {

int Setting(const char* name, int otherwise)
{
    const char* const value = std::getenv(name);
    // Text that is no number counts as 0, and with 0 rounds TearDown fails, since nothing was
    // drawn.
    return value ? std::atoi(value) : otherwise;
}

class DamagedFonts : public testing::Test {
protected:
    // The length must not be 0, as it divides. One place may be hit more than once.
    void Mutate(std::string& bytes, size_t start, size_t length, size_t changes)
    {
        for (; changes > 0; --changes) {
            char& byte = bytes[start + random() % length];
            // Half of the changes put in a random byte, the others flip a single bit: the shift
            // binds tighter than the xor.
            byte = static_cast<char>(random() % 2 ? random() : byte ^ 1 << random() % 8);
        }
    }

    // Mostly whole sizes from 5 to 19, else 0 to 249.9 in tenths, so that 0 and large sizes occur
    // too. Angles are multiples of 15 degrees. One time in four the stretch lies between 0 and
    // 0.99; at 0 an upright matrix has no width left.
    FontMatrix AnySize()
    {
        const double size = random() % 8 ? 5 + random() % 15 : random() % 2500 / 10.0,
                     angle = random() % 24 * M_PI / 12;
        const double stretch = random() % 4 ? 1 : random() % 100 / 100.0;
        return random() % 2 ? FontMatrix{size * stretch, 0, 0, size}
                            : FontMatrix{size * std::cos(angle), size * std::sin(angle),
                                         -size * std::sin(angle) * stretch, size * std::cos(angle)};
    }

    template<class Glyphs>
    void Try(Glyphs& glyphs, uint32_t glyph, const FontMatrix& size)
    {
        GlyphImage image;
        bool isDrawn = false;
        Trapped([&] { isDrawn = glyphs.DrawGlyph(glyph, size, image); });
        // A glyph counts as drawn only if its map and its outline both came out. The outline is
        // read even when the drawing failed, as it may take another path through the damage.
        ++(Trapped([&] { glyphs.ReadOutline(glyph); }) == kScalerOk && isDrawn ? drawn : refused);
    }

    void TearDown() override
    {
        EXPECT_GT(drawn, 0);
        EXPECT_GT(refused, 0);
    }

    const int rounds = Setting("FONT_MUTATIONS", 150);
    // The fixture is made anew for each test, so each starts from the same seed and a failure can
    // be repeated alone.
    std::mt19937 random{static_cast<unsigned>(Setting("FONT_SEED", 1))};
    int drawn = 0, refused = 0;
};

TEST_F(DamagedFonts, WholeFilesAreShownOrPassedOver)
{
    const TemporaryFolder folder;
    const Page page(100, 100);
    const std::string sound[] = {ReadFontFile(kLiberationSerif, 0, SIZE_MAX), ReadFontFile(kNimbusSans, 0, SIZE_MAX)};
    for (int round = 0; round < rounds; ++round) {
        std::string bytes = sound[round % 2];
        // The damaged range starts at the head of the file and is 400 to 409600 bytes long, or the
        // whole file if that is shorter. Short ranges make hits on the table directory likely.
        Mutate(bytes, 0, std::min<size_t>(bytes.size(), 400 << random() % 11), 1 + random() % 50);
        // Rounds 0, 9, 18 and so on also cut the file at a random length, which may be 0.
        folder.Write("font", bytes.substr(0, round % 9 ? bytes.size() : random() % bytes.size()));
        const auto font = OpenFace(folder.Real("font"));
        ++(font ? drawn : refused);
        for (const char* text : {"Rag", "\xC5", "&\xBD"}) {
            // Every fifth round shows the text at 300, where glyphs are too large for maps and go
            // through their outlines.
            const PVXShowRecord record =
                font ? ShowRecordOf(*font, text, round % 5 ? 12 : 300, 10, 50) : PVXShowRecord();
            if (font)
                PVXShow(page, &record, kPVXShowFill);
        }
    }
}

// One with curves that is read as before when the first half of the glyphs is gone.
uint32_t GlyphOfSecondHalf(const std::string& sound, std::string_view directory, const SfntEntry& glyphs)
{
    std::string halved = sound;
    // The bytes are zeroed and not removed, so that the offsets of the glyphs behind them stay
    // right.
    std::fill_n(halved.begin() + glyphs.offset, glyphs.length / 2, '\0');
    TrueTypeGlyphs before(sound, directory), after(halved, directory);
    // Wanting at least one segment keeps out empty glyphs, which would be alike in both fonts
    // without proving anything.
    const auto isWhole = [&](uint32_t glyph) {
        const size_t segments = after.ReadOutline(glyph).segments.size();
        return segments > 0 && segments == before.ReadOutline(glyph).segments.size();
    };
    uint32_t glyph = 0;
    while (!isWhole(glyph))
        ++glyph;
    return glyph;
}

TEST_F(DamagedFonts, TrueTypeProgramsAndGlyphs)
{
    const std::string sound = ReadFontFile(kLiberationSerif, 0, SIZE_MAX);
    const SfntDirectory directory(kLiberationSerif, 0);
    const auto table = [&](const char* tag) {
        return SfntEntry(directory.Entries().substr(directory.Entries().find(tag)));
    };
    const char* const tags[] = {"fpgm", "prep", "cvt ", "maxp", "head", "loca", "hmtx"};
    const uint32_t spared = GlyphOfSecondHalf(sound, directory.Entries(), table("glyf"));
    const size_t sparedSegments = TrueTypeGlyphs(sound, directory.Entries()).ReadOutline(spared).segments.size();
    for (int round = 0; round < rounds; ++round) {
        std::string bytes = sound;
        // Only odd rounds damage a second table. Even rounds keep the programs and measures whole,
        // without which the spared glyph could not be expected to work below.
        if (const SfntEntry other = table(tags[random() % std::size(tags)]); round % 2)
            Mutate(bytes, other.offset, other.length, 1 + random() % 8);
        // Only the first half is hit, the one that GlyphOfSecondHalf zeroed when it chose the
        // spared glyph.
        Mutate(bytes, table("glyf").offset, table("glyf").length / 2, random() % 1500);
        Trapped([&] {
            TrueTypeGlyphs glyphs(std::move(bytes), directory.Entries());
            const FontMatrix size = AnySize();
            for (int i = 0; i < 20; ++i)
                Try(glyphs, random() % 250, size);
            if (GlyphImage image; round % 2 == 0) {
                EXPECT_TRUE(glyphs.DrawGlyph(spared, SizeOf(12), image));
                // A trap thrown here would end in the enclosing Trapped, whose result is not
                // looked at, so it has to become a failure on the spot.
                EXPECT_NO_THROW(EXPECT_EQ(glyphs.ReadOutline(spared).segments.size(), sparedSegments));
            }
        });
    }
}

// The sound glyph must look the same after any other.
TEST_F(DamagedFonts, Type1Charstrings)
{
    const std::string real = DecryptPrivatePart(JoinSegments(ReadFontFile(kNimbusRoman, 0, SIZE_MAX)));
    const Charstrings source(real);
    std::vector<std::string> codes;
    for (const char* name : {"m", "g", "E", "at", "percent", "W", "Aring", "section"})
        codes.emplace_back(source.Glyph(source.Find(name)));
    // Beside real glyphs, one with counter hints, three stems and a flex. Subroutine 1 opens the
    // flex and subroutine 2 takes each of seven points. Their moves add up to 100 - 70 + 30 + 40 +
    // 40 + 30 + 30 = 200 across and 12 - 12 = 0 up, the end point that subroutine 0 is given.
    codes.push_back(
        AssembleCharstring("0 500 hsbw -100 250 100 150 90 80 100 30 1 -50 300 40 20 1 14 13 callothersubr "
                           "30 100 280 100 530 100 vstem3 1 callsubr 100 0 rmoveto 2 callsubr -70 0 rmoveto "
                           "2 callsubr 30 12 rmoveto 2 callsubr 40 0 rmoveto 2 callsubr 40 0 rmoveto 2 callsubr "
                           "30 -12 rmoveto 2 callsubr 30 0 rmoveto 2 callsubr 50 200 0 0 callsubr 400 vlineto"));
    // Codes 97 and 98 are a and b in the standard encoding, so this accented glyph is put together
    // from /a and /b below, the damaged m and g.
    codes.push_back(AssembleCharstring("0 500 hsbw 20 130 0 97 98 seac"));
    const auto entry = [](const std::string& head, std::string_view code) {
        return head + ' ' + std::to_string(code.size()) + " RD " + std::string(code) + " ND\n";
    };
    std::string subroutines = " /lenIV -1 def /Subrs 9 array\n";
    // An index that traps adds nothing, since its entry must be complete before it is appended. So
    // the loop may run past the last subroutine.
    for (int i = 0; i < 300; ++i)
        Trapped([&] { subroutines += entry("dup " + std::to_string(i), source.Subroutine(i)); });

    for (int round = 0; round < rounds; ++round) {
        std::string hints = real.substr(0, real.find("/Subrs"));
        hints = hints.substr(hints.find("/BlueValues"));
        Mutate(hints, 0, hints.size(), random() % 6);
        std::string part =
            "/lenIV -1 def /LanguageGroup " + std::to_string(round % 2) + ' ' + hints + subroutines + "/CharStrings\n";
        // This one is left undamaged and comes first, as glyph 0. The damaged codes follow as /a,
        // /b and so on, glyphs 1 to 10.
        part += entry("/.notdef", AssembleCharstring("0 500 hsbw 300 hlineto 400 vlineto closepath endchar"));
        for (size_t i = 0; i < codes.size(); ++i) {
            std::string code = codes[i];
            Mutate(code, 0, code.size(), random() % 5);
            part += entry({'/', char('a' + i)}, code);
        }
        Trapped([&] {
            Type1Glyphs glyphs(part, {0.001, 0, 0, 0.001});
            GlyphImage before, after;
            glyphs.DrawGlyph(0, SizeOf(12), before);
            for (uint32_t glyph = 1; glyph <= codes.size(); ++glyph)
                Try(glyphs, glyph, AnySize());
            // Drawn by the same reader as before, so that anything a damaged glyph left behind in
            // it would show.
            glyphs.DrawGlyph(0, SizeOf(12), after);
            EXPECT_EQ(PictureOf(before), PictureOf(after));
        });
    }
}

} // namespace
