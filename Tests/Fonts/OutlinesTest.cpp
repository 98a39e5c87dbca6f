/*
 * Compares the outlines of installed fonts, glyph by glyph, with those that FreeType reads from
 * the same files. Both are reduced to Moments in ems, so the two may be made of different
 * segments, and Agrees looks at the largest difference and at the advance. The TrueType and Type 1
 * tests also compare names and the way from a code to its glyph. The last test follows a short run
 * through the functions that place glyphs and list their segments.
 */
#include "Fonts/FontTrap.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/Witness.h"

#include <gtest/gtest.h>

namespace {

constexpr int kWitnessSize = 2048; // pixels: its rounding does not count there

// The integrals of 1, x and y over the area of an outline: any point that is wrong changes them.
struct Moments {
    // Adds the triangle between the origin, the pen and the new point. Half the cross product is
    // its signed area, and its centre is a third of the sum of the corners, hence the sixth. From
    // (1, 0) to (1, 1) the area grows by 1/2 and the first moment by (1/3, 1/6). Over a closed
    // contour the parts outside cancel out.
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
        // Eight chords stand for a curve, on both sides alike, so their error hardly counts in the
        // comparison. Eighths are exact in binary, so the last step has t = 1 and the pen ends on
        // d.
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
        // A move only sets the pen and adds no area. Whatever is neither move, curve nor line
        // closes the contour, back to the start.
        if (kind == kSBMoveTo)
            moments.pen = start = p[0];
        else if (kind == kSBCurveTo)
            moments.Curve(p[0], p[1], p[2]);
        else
            moments.Line(kind == kSBLineTo ? p[0] : start);
    }
    return moments;
}

Moments MomentsOf(FT_Outline& outline)
{
    using P = const FT_Vector*;
    // FreeType gives 64ths of a pixel, and an em has 2048 pixels, so 131072 is one em. This and
    // the next helper are static because the steps below must be plain function pointers and
    // cannot capture them.
    static constexpr auto ems = [](P p) { return FontPoint{double(p->x), double(p->y)} * (1.0 / 64 / kWitnessSize); };
    static constexpr auto of = [](void* moments) -> Moments& { return *static_cast<Moments*>(moments); };
    const FT_Outline_Funcs steps = {
        [](P to, void* m) { return of(m).pen = ems(to), 0; },
        [](P to, void* m) { return of(m).Line(ems(to)), 0; },
        [](P control, P to, void* m) {
            // A quadratic curve becomes a cubic one whose inner points are (from + 2 control) / 3
            // and (to + 2 control) / 3: with 0, 3 and 6 on one axis they are 2 and 4. The 0 after
            // each comma tells FreeType to go on.
            const FontPoint pull = ems(control) * 2;
            return of(m).Curve((of(m).pen + pull) * (1 / 3.0), (ems(to) + pull) * (1 / 3.0), ems(to)), 0;
        },
        [](P b, P c, P d, void* m) { return of(m).Curve(ems(b), ems(c), ems(d)), 0; },
        0,
        0,
    };
    Moments moments;
    FT_Outline_Decompose(&outline, &steps, &moments);
    return moments;
}

testing::AssertionResult Agrees(const Outline& outline, Witness& witness, uint32_t glyph)
{
    const FT_GlyphSlot slot = witness.Load(glyph, Witness::kUnhinted);
    const Moments ours = MomentsOf(outline), theirs = MomentsOf(slot->outline);
    // The advance comes in 16.16 pixels, so it is divided by 65536 and then by the pixels of an
    // em.
    const double miss = std::max({std::abs(ours.area - theirs.area), std::abs(ours.first.x - theirs.first.x),
                                  std::abs(ours.first.y - theirs.first.y),
                                  std::abs(outline.advance - slot->linearHoriAdvance / 65536.0 / kWitnessSize)});
    return miss < 0.001 ? testing::AssertionSuccess()
                        : testing::AssertionFailure() << "glyph " << glyph << " by " << miss;
}

TEST(FontOutlines, EveryTrueTypeGlyphIsTheWitnesss)
{
    const SBEncoding& western = *SBGetPreDefinedEncoding(3);
    std::vector<std::string> paths = FontFilesIn("truetype/dejavu", ".ttf");
    std::ranges::copy(FontFilesIn("truetype/liberation", ".ttf"), std::back_inserter(paths));
    // Without this a machine that lacks the fonts would pass with nothing compared.
    ASSERT_GE(paths.size(), 18u);
    for (const std::string& path : paths) {
        FontFaces faces;
        OpenFontFile(path, faces);
        ASSERT_EQ(faces.size(), 1u) << path;
        Witness witness(path, kWitnessSize);
        EXPECT_EQ(faces[0]->postScriptName, FT_Get_Postscript_Name(witness.face));
        EXPECT_EQ(faces[0]->family, witness.face->family_name);
        for (int glyph = 0; glyph < witness.face->num_glyphs; ++glyph)
            EXPECT_TRUE(Agrees(faces[0]->OutlineOf(glyph), witness, glyph)) << path;
        for (int code = ' '; code <= 0xFF; ++code)
            ASSERT_EQ(faces[0]->GlyphOf(code, western), FT_Get_Char_Index(witness.face, western.characters[code]));
        // The number of glyphs is itself the first number that is out of range.
        EXPECT_THROW(faces[0]->OutlineOf(witness.face->num_glyphs), FontTrap);
    }
}

TEST(FontOutlines, EveryType1GlyphIsTheWitnesss)
{
    std::vector<std::string> paths = FontFilesIn("type1/urw-base35", ".t1");
    std::ranges::copy(FontFilesIn("X11/Type1", "Bold.pfb"), std::back_inserter(paths));
    ASSERT_GT(paths.size(), 35u);
    for (const std::string& path : paths) {
        FontFaces faces;
        OpenFontFile(path, faces);
        ASSERT_EQ(faces.size(), 1u) << path;
        Witness witness(path, kWitnessSize);
        EXPECT_EQ(faces[0]->postScriptName, FT_Get_Postscript_Name(witness.face));
        // FreeType answers 0 for a name that the font lacks. A font without an a is taken for a
        // symbol font and checked only by the codes below 0x7F of its own encoding; in others i is
        // the glyph number itself.
        const bool hasSymbols = FT_Get_Name_Index(witness.face, "a") == 0;
        FT_Select_Charmap(witness.face, FT_ENCODING_ADOBE_CUSTOM);
        SBEncoding encoding;
        for (int i = 0; i < (hasSymbols ? 0x7F : witness.face->num_glyphs); ++i) {
            const uint32_t glyph = hasSymbols ? FT_Get_Char_Index(witness.face, i) : i;
            char name[64];
            FT_Get_Glyph_Name(witness.face, glyph, name, sizeof name);
            // Type 1 glyphs are found by name, so each name is put into a slot of the encoding and
            // looked up through it at once. Slots are used again after 256 glyphs.
            encoding.names[i % 256] = name;
            ASSERT_TRUE(Agrees(faces[0]->OutlineOf(faces[0]->GlyphOf(i % 256, encoding)), witness, glyph))
                << path << name;
        }
    }
}

TEST(FontOutlines, ARunIsPlacedThroughTheMatrix)
{
    FontFaces faces;
    OpenFontFile(kDejaVuSans, faces);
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

} // namespace
