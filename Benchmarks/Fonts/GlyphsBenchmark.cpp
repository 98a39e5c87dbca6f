/*
 * Compares the making of glyphs with FreeType, and times a line of cached glyphs and the reading
 * of many font files. Ours and FreeType each hand Repeat two functions, one that finds the glyph
 * of a code and one that makes it, so both libraries go through the same loop. The later
 * benchmarks call the font server and the font list directly.
 */
#include "Fonts/FontListFile.h"
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Fonts/Witness.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// Each iteration makes 20,000 glyphs, none from a cache, beside FreeType doing the same.

namespace {

// The codes from '!' to '~' are 94, so each glyph is made 212 or 213 times in a round.
constexpr int kGlyphs = 20000, kFirstCode = '!', kCodes = '~' - '!' + 1;

template<class GlyphOf, class Make>
void Repeat(benchmark::State& state, GlyphOf glyphOf, Make make)
{
    // Codes are turned into glyphs before the clock runs, so only the making is measured.
    std::array<uint32_t, kCodes> glyphs;
    for (int i = 0; i < kCodes; ++i)
        glyphs[i] = glyphOf(kFirstCode + i);
    for (auto _ : state) {
        for (int i = 0; i < kGlyphs; ++i)
            benchmark::DoNotOptimize(make(glyphs[i % kCodes]));
    }
}

// At 0 pixels, outlines.
void Ours(benchmark::State& state, const std::string& path, int pixels)
{
    const auto font = OpenFace(path);
    Repeat(
        state, [&](uint8_t code) { return GlyphOfCode(*font, code); },
        [&](uint32_t glyph) -> size_t {
            // A new image for each glyph, so its memory is part of the time.
            GlyphImage image;
            return pixels ? font->DrawGlyph(glyph, SizeOf(pixels), image) : font->ReadOutline(glyph).segments.size();
        });
}

void FreeType(benchmark::State& state, const std::string& path, int pixels)
{
    // FT_Outline_Decompose stops at the first function that returns something other than 0, so
    // these return 0 to let it walk the whole outline.
    constexpr auto ignore = [](auto...) { return 0; };
    const FT_Outline_Funcs steps = {ignore, ignore, ignore, ignore, 0, 0};
    // For outlines the face still gets a size, 2048, as 0 only selects the kind of work.
    Witness witness(path, pixels ? pixels : 2048);
    Repeat(
        state, [&](uint8_t code) { return FT_Get_Char_Index(witness.face, code); },
        [&](uint32_t glyph) -> size_t {
            return pixels ? witness.Load(glyph, Witness::kHintedBits | FT_LOAD_RENDER)->bitmap.rows
                          : FT_Outline_Decompose(&witness.Load(glyph, Witness::kUnhinted)->outline, &steps, nullptr);
        });
}

// Registers both libraries under the same name and arguments. The last semicolon comes from the
// line that uses the macro.
#define BESIDE_FREETYPE(name, path, pixels)                                                                            \
    BENCHMARK_CAPTURE(Ours, name, path, pixels)->Unit(benchmark::kMillisecond);                                        \
    BENCHMARK_CAPTURE(FreeType, name, path, pixels)->Unit(benchmark::kMillisecond)

BESIDE_FREETYPE(TrueTypeSansAt12, kDejaVuSans, 12);
BESIDE_FREETYPE(TrueTypeSerifAt12, kLiberationSerif, 12);
BESIDE_FREETYPE(Type1At16, kNimbusRoman, 16);
BESIDE_FREETYPE(Type1At100, kNimbusRoman, 100);
BESIDE_FREETYPE(TrueTypeOutlines, kLiberationSerif, 0);
BESIDE_FREETYPE(Type1Outlines, kNimbusRoman, 0);

void CachedLineOf40(benchmark::State& state)
{
    const auto font = OpenFace(kDejaVuSans);
    const PVXShowRecord record = ShowRecordOf(*font, "The quick brown fox jumps over a lazy do", 12);
    PVXMatrix identity;
    PVXSetPVXMatrix(identity, kIdentityFixedMatrix);
    // Has room to spare for the 40 characters of the line.
    PVXGlyphEntry entries[64];
    for (auto _ : state) {
        // The call receives the addresses of these three, so each round sets them afresh. The lock
        // it hands out is given back below before the next round.
        void* lock = nullptr;
        int32_t count = std::size(entries);
        PVXPoint position = {};
        record.fontServer->RasterShow(&lock, &record, &identity, &kWholePlane, &count, entries, &position, 0, 1, 0, 0);
        record.fontServer->ReleaseShowGlyphMaps(lock, &record);
    }
}
BENCHMARK(CachedLineOf40);

void Scan1000Fonts(benchmark::State& state)
{
    const std::string paths[] = {kDejaVuSans, kLiberationSerif, kNimbusSans};
    for (auto _ : state) {
        // A new list in each round, so no round finds the fonts of the one before.
        FontFaces faces;
        for (int i = 0; i < 1000; ++i)
            OpenFontFile(paths[i % std::size(paths)], faces);
    }
}
BENCHMARK(Scan1000Fonts)->Unit(benchmark::kMillisecond);

// As every start but the first does.
void List1000KnownFonts(benchmark::State& state)
{
    const TemporaryFolder folder;
    // Must come before the first listing, so that what is cached goes to the temporary folder and
    // not to that of the user.
    setenv("XDG_CACHE_HOME", folder.Real("").c_str(), true);
    const std::string files[] = {kDejaVuSans, kLiberationSerif, kNimbusSans};
    std::vector<std::string> paths;
    for (int i = 0; i < 1000; ++i) {
        paths.push_back(folder.Real(std::to_string(i)));
        // Links give 1000 different paths to three files, without copying any.
        std::filesystem::create_symlink(files[i % std::size(files)], paths.back());
    }
    const auto list = [&paths] {
        FontFaces faces;
        ListFonts(paths, faces);
    };
    // Fills the cache off the clock, so the rounds meet only fonts that are known.
    list();
    for (auto _ : state)
        list();
}
BENCHMARK(List1000KnownFonts)->Unit(benchmark::kMillisecond);

} // namespace
