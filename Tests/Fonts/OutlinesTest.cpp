#include "Fonts/FontBytes.h"
#include "Fonts/SBFont.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <filesystem>
#include <gtest/gtest.h>
#include <random>

namespace {

const std::string kFonts = "/usr/share/fonts/";

// The integrals of 1, x and y over the area of an outline: any point that is wrong changes them.
struct Moments {
    void Line(FontPoint to)
    {
        const double cross = pen.x * to.y - to.x * pen.y;
        area += cross / 2;
        first = first + (pen + to) * (cross / 6);
        pen = to;
    }

    void Curve(FontPoint b, FontPoint c, FontPoint d)
    {
        const FontPoint a = pen;
        for (double t = 1 / 8.0; t <= 1; t += 1 / 8.0) {
            const double s = 1 - t;
            Line(a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t));
        }
    }

    FontPoint pen, first;
    double area = 0;
};

Moments MomentsOf(const Outline& outline)
{
    Moments moments;
    FontPoint start;
    for (const auto& [kind, p] : outline.segments) {
        if (kind == kSBMoveTo)
            moments.pen = start = p[0];
        else if (kind == kSBCurveTo)
            moments.Curve(p[0], p[1], p[2]);
        else
            moments.Line(kind == kSBLineTo ? p[0] : start);
    }
    return moments;
}

// FreeType, at a size where its rounding does not count.
class Witness {
public:
    explicit Witness(const std::string& path)
    {
        FT_Init_FreeType(&library);
        FT_New_Face(library, path.c_str(), 0, &face);
        FT_Set_Pixel_Sizes(face, kPixels, kPixels);
    }
    ~Witness() { FT_Done_FreeType(library); }

    Moments Load(uint32_t glyph)
    {
        static constexpr auto ems = [](const FT_Vector* p) {
            return FontPoint{double(p->x), double(p->y)} * (1 / kUnits);
        };
        static constexpr auto of = [](void* moments) -> Moments& { return *static_cast<Moments*>(moments); };
        using P = const FT_Vector*;
        const FT_Outline_Funcs steps = {
            [](P to, void* m) { return of(m).pen = ems(to), 0; },
            [](P to, void* m) { return of(m).Line(ems(to)), 0; },
            [](P control, P to, void* m) {
                return of(m).Curve((of(m).pen + ems(control) * 2) * (1 / 3.0), (ems(to) + ems(control) * 2) * (1 / 3.0),
                                   ems(to)),
                       0;
            },
            [](P b, P c, P d, void* m) { return of(m).Curve(ems(b), ems(c), ems(d)), 0; },
            0,
            0,
        };
        Moments moments;
        FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
        FT_Outline_Decompose(&face->glyph->outline, &steps, &moments);
        return moments;
    }

    double Advance() const { return face->glyph->linearHoriAdvance / 65536.0 / kPixels; }

    FT_Face face = nullptr;

private:
    static constexpr int kPixels = 2048;
    static constexpr double kUnits = 64 * kPixels;

    FT_Library library = nullptr;
};

testing::AssertionResult Agrees(const Outline& outline, Witness& witness, uint32_t glyph)
{
    const Moments ours = MomentsOf(outline), theirs = witness.Load(glyph);
    const double miss =
        std::max({std::abs(ours.area - theirs.area), std::abs(ours.first.x - theirs.first.x),
                  std::abs(ours.first.y - theirs.first.y), std::abs(outline.advance - witness.Advance())});
    return miss < 0.001 ? testing::AssertionSuccess()
                        : testing::AssertionFailure() << "glyph " << glyph << " by " << miss;
}

std::vector<std::string> FilesIn(const std::string& folder, const std::string& ending)
{
    std::vector<std::string> paths;
    for (const auto& entry : std::filesystem::directory_iterator(kFonts + folder)) {
        if (entry.path().string().ends_with(ending))
            paths.push_back(entry.path());
    }
    EXPECT_FALSE(paths.empty()) << folder;
    return paths;
}

TEST(FontOutlines, EveryTrueTypeGlyphIsTheWitnesss)
{
    const SBEncoding& western = *SBGetPreDefinedEncoding(3);
    for (const std::string& path : FilesIn("truetype/dejavu", ".ttf")) {
        FontFaces faces;
        OpenFontFile(path, faces);
        ASSERT_EQ(faces.size(), 1u) << path;
        Witness witness(path);
        EXPECT_EQ(faces[0]->postScriptName, FT_Get_Postscript_Name(witness.face));
        EXPECT_EQ(faces[0]->family, witness.face->family_name);
        for (int glyph = 0; glyph < witness.face->num_glyphs; ++glyph)
            ASSERT_TRUE(Agrees(faces[0]->OutlineOf(glyph), witness, glyph)) << path;
        for (int code = ' '; code <= 0xFF; ++code)
            ASSERT_EQ(faces[0]->GlyphOf(code, western), FT_Get_Char_Index(witness.face, western.characters[code]));
        EXPECT_THROW(faces[0]->OutlineOf(witness.face->num_glyphs), FontTrap);
    }
}

TEST(FontOutlines, EveryType1GlyphIsTheWitnesss)
{
    std::vector<std::string> paths = FilesIn("type1/urw-base35", ".t1");
    std::ranges::copy(FilesIn("X11/Type1", "Bold.pfb"), std::back_inserter(paths));
    for (const std::string& path : paths) {
        FontFaces faces;
        OpenFontFile(path, faces);
        ASSERT_EQ(faces.size(), 1u) << path;
        Witness witness(path);
        EXPECT_EQ(faces[0]->postScriptName, FT_Get_Postscript_Name(witness.face));
        const bool hasSymbols = FT_Get_Name_Index(witness.face, "a") == 0;
        FT_Select_Charmap(witness.face, FT_ENCODING_ADOBE_CUSTOM);
        SBEncoding encoding;
        for (int i = 0; i < (hasSymbols ? 0x7F : witness.face->num_glyphs); ++i) {
            const uint32_t glyph = hasSymbols ? FT_Get_Char_Index(witness.face, i) : i;
            char name[64];
            FT_Get_Glyph_Name(witness.face, glyph, name, sizeof name);
            encoding.names[i % 256] = name;
            ASSERT_TRUE(Agrees(faces[0]->OutlineOf(faces[0]->GlyphOf(i % 256, encoding)), witness, glyph))
                << path << name;
        }
    }
}

TEST(FontOutlines, ARunIsPlacedThroughTheMatrix)
{
    FontFaces faces;
    OpenFontFile(kFonts + "truetype/dejavu/DejaVuSans.ttf", faces);
    const Fixed onDevice[] = {100 * kFixedOne, 0, 0, 100 * kFixedOne};
    SBGlyph glyphs[2];
    int32_t count = 2;
    ASSERT_EQ(SBGetGlyphIDs(faces[0].get(), reinterpret_cast<const uint8_t*>(" I"), 2, SBGetPreDefinedEncoding(3),
                            false, glyphs, &count),
              0);
    ASSERT_EQ(SBGetGlyphLocations(faces[0].get(), glyphs, count, onDevice, nullptr), 0);
    SBOutlineIter* const segments = SBCreateOutlineIter(faces[0].get(), onDevice, nullptr, glyphs, count, 0);
    PVXPoint points[3];
    EXPECT_EQ(SBNextOutlineSegment(segments, points), kSBMoveTo);
    EXPECT_NEAR(FixedToDouble(points[0].x), 31.8 + 9.8, 0.1); // behind the blank, the top left corner of the stem
    EXPECT_NEAR(FixedToDouble(points[0].y), -72.9, 0.1);
    SBDeleteOutlineIter(segments);
}

TEST(FontOutlines, DamagedFontsGiveGlyphsOrFailures)
{
    const TemporaryFolder folder;
    const char* const rounds = std::getenv("FONT_MUTATIONS"); // for a longer run
    std::mt19937 random(1);
    const Fixed matrix[] = {12 * kFixedOne, 0, 0, 12 * kFixedOne};
    for (const char* name : {"truetype/dejavu/DejaVuSansMono.ttf", "type1/urw-base35/NimbusSans-Regular.t1"}) {
        const std::string sound = ReadFontFile(kFonts + name, 0, SIZE_MAX);
        int drawn = 0, refused = 0;
        for (int round = 0; round < (rounds ? std::atoi(rounds) : 150); ++round) {
            std::string bytes = sound;
            for (int change = 0; change < 1 + round % 200; ++change)
                bytes[random() % std::min<size_t>(bytes.size(), 400 << random() % 11)] = static_cast<char>(random());
            folder.Write("font", bytes.substr(0, round % 9 ? bytes.size() : random() % bytes.size()));
            FontFaces faces;
            OpenFontFile(folder.Real("font"), faces);
            for (uint8_t code = ' '; code != 0 && !faces.empty() && code < 0xF8; code += 8) {
                SBGlyph glyph;
                int32_t count = 1;
                const bool isKnown =
                    SBGetGlyphIDs(faces[0].get(), &code, 1, SBGetPreDefinedEncoding(3), false, &glyph, &count) == 0;
                SBOutlineIter* const segments =
                    isKnown ? SBCreateOutlineIter(faces[0].get(), matrix, nullptr, &glyph, 1, 0) : nullptr;
                ++(segments ? drawn : refused);
                SBDeleteOutlineIter(segments);
            }
        }
        EXPECT_GT(drawn, 0) << name;
        EXPECT_GT(refused, 0) << name;
    }
}

} // namespace
