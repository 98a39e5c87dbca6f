/*
 * Runs TextFont and the functions that turn text into outlines against a fake font library owned
 * by the fixture. Tests shape that library by setting values on its fonts or naming glyphs as
 * missing or damaged, then check what the font answers. The library's counts of encodings and
 * iterators must be back at zero once the fonts or calls that used them are done. The later tests
 * go from font to text buffer to outline list, and the last one paints that list into a small
 * pixel port.
 */
#include "App/Art/Text/TextFont.h"

#include "App/Art/Paint/PaintAttribute.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/Text/TextBuffer.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/System/AllocationFault.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"
#include "Tests/App/Art/Text/JapaneseSystem.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

class TextFontTest : public testing::Test {
protected:
    // Adds another font named Kestrel to the library on each call. The list of maps is set only
    // when it has entries, so by default the font has no availableCMaps value at all, which
    // differs from a list holding just an empty string.
    TextFont NewFont(int32_t technology = 1, int32_t script = 0, std::initializer_list<const char*> maps = {})
    {
        SBFont* const font = library.Add("Kestrel");
        library.SetNumber(font, "technology", technology);
        library.SetNumber(font, "writingscript", script);
        if (maps.size() > 0)
            library.SetTexts(font, "availableCMaps", maps);
        return TextFont::TextFontFrom(font, "Kestrel", "Kestrel", "Regular");
    }

    FakeFontLibrary library;
};

// Leaves the font in the mode asked for. A font without an encoding reads as an empty string, so
// an empty string in the table below means that no encoding was made.
std::string MapOf(TextFont& font, bool vertical)
{
    font.SetMode(vertical);
    return font.GetEncoding() ? font.GetEncoding()->map : "";
}

TEST_F(TextFontTest, EncodesCharactersByItsTechnologyAndScript)
{
    constexpr const char* kH = "90ms-RKSJ-H";
    constexpr const char* kV = "90ms-RKSJ-V";
    // Technology 2 takes its map from what the font offers: with only the horizontal map on offer,
    // vertical text uses that one too, and in script 0 even an offered map is passed over. Whether
    // two bytes are taken does not follow from the encoding: technology 1 is Western in both
    // scripts but takes two bytes only in script 1.
    const struct {
        int32_t technology, script;
        std::initializer_list<const char*> maps;
        const char* horizontal;
        const char* vertical;
        bool takesTwoBytes;
    } cases[] = {
        {0, 0, {}, "Western", "Western", false},     {0, 1, {}, "Type1", "Type1", true},
        {1, 0, {}, "Western", "Western", false},     {1, 1, {}, "Western", "Western", true},
        {2, 1, {"Other", kH, kV, ""}, kH, kV, true}, {2, 1, {kH, ""}, kH, kH, true},
        {2, 1, {"Other", ""}, "", "", false},        {2, 0, {kH, ""}, "", "", false},
        {4, 0, {}, "Western", "Western", true},      {7, 0, {}, "Western", "Western", false},
    };
    for (const auto& c : cases) {
        TextFont font = NewFont(c.technology, c.script, c.maps);
        const std::string what = std::to_string(c.technology) + " in script " + std::to_string(c.script);
        EXPECT_EQ(MapOf(font, false), c.horizontal) << what;
        EXPECT_EQ(MapOf(font, true), c.vertical) << what;
        EXPECT_EQ(font.TakesTwoBytes(), c.takesTwoBytes) << what;
        TextFont copy;
        copy = font;
        // Assigning a font to itself must leave its encoding usable. Copies and originals all end
        // with the pass of the loop, so the count after it shows both whether assignment released
        // the old encoding and whether each font released its own.
        copy = copy;
        EXPECT_EQ(MapOf(copy, true), c.vertical) << what;
    }
    EXPECT_EQ(library.encodings, 0) << "each deletes what it made";
}

TEST_F(TextFontTest, KeepsItsInstanceAsLongAsItsSize)
{
    TextFont font = NewFont();
    int instance;
    // The address of a local variable stands for an instance, as the test only asks whether one is
    // held. Setting size 12 keeps it because that is the size the font starts with; 13 is a real
    // change and drops it.
    font.SetInstance(reinterpret_cast<SBFontInstance*>(&instance));
    font.SetSize(12);
    EXPECT_TRUE(font.GetInstance());
    font.SetSize(13);
    EXPECT_FALSE(font.GetInstance());
    EXPECT_EQ(library.instances, 1);
}

TEST_F(TextFontTest, MeasuresItsBoxAndItsGlyphs)
{
    TextFont font = NewFont();
    FontBBox box;
    EXPECT_FALSE(font.GetFontBBox(box));
    // As parts of the size, the box reaches from -0.5 to 1 across and from -0.25 to 1 upwards. At
    // size 12 that gives a width of 1.5 * 12 = 18, a descent of 3, an ascent of 12 and a height of
    // 15.
    const Fixed corners[] = {-kFixedHalf, -kFixedOne / 4, kFixedOne, kFixedOne};
    // The length is passed because the bytes of these numbers may be zero, and a plain C string
    // would end at the first of them.
    library.fonts[0]->values["fontbbox"].assign(reinterpret_cast<const char*>(corners), sizeof corners);
    EXPECT_TRUE(font.GetFontBBox(box));
    EXPECT_EQ(box.descent, 3);
    EXPECT_EQ(box.ascent, 12);
    EXPECT_EQ(box.height, 15);
    EXPECT_EQ(box.width, 18);

    float x = -1, y = -1;
    // The last argument runs opposite to the mode: true leaves GetMode() false, and false leaves
    // it true.
    font.GlyphAdvances('A', x, y, true);
    EXPECT_EQ(x, 6);
    EXPECT_EQ(y, 12);
    EXPECT_FALSE(font.GetMode());
    library.missingGlyphs = {'B'};
    font.GlyphAdvances('B', x, y, false);
    EXPECT_EQ(x, 6) << "nothing is written";
    EXPECT_TRUE(font.GetMode()) << "but the mode is the text's";

    // Holds more weights than the first call announces, so the design that reaches the library
    // shows that only the announced two are read.
    const int32_t weights[] = {215, 600, 1, 2, 3};
    font.SetMatrix(2, weights);
    font.GlyphAdvances('A', x, y, true);
    EXPECT_EQ(library.lastDesign, std::vector<int32_t>({215, 600}));
    // Without weights the matrix still counts as set, but the library is handed an empty design.
    font.SetMatrix(2, nullptr);
    EXPECT_TRUE(font.IsMatrixSet());
    font.GlyphAdvances('A', x, y, true);
    EXPECT_TRUE(library.lastDesign.empty()) << "the base design";
    // The count stays the number passed in, so it does not tell how many weights are stored.
    font.SetMatrix(5, weights);
    EXPECT_EQ(font.GetMatrixCount(), 5) << "of which four are kept";
}

// --- Text as outlines

std::string PlacesOf(const ArtList& outlines)
{
    // Rounding to tenths makes the places comparable as text: a left edge at 0.5 reads as 5.
    std::string places;
    for (const Art* outline : outlines) {
        const Rect2D bounds = outline->Bounds();
        places += std::to_string(std::lround(bounds.x0 * 10)) + "," + std::to_string(std::lround(bounds.y0 * 10)) + " ";
    }
    return places;
}

TEST_F(TextFontTest, PlacesOutlinesByTheLayoutOfTheText)
{
    const JapaneseSystem system;
    // At size 10 an x advances by 5 and the blank by 2.5, so the second x goes from 0.5 to 8.
    // Tracking of 100 adds a tenth of the size, 1 point, which gives 0.5 + 5 + 1 = 6.5. Downwards
    // each glyph takes 10, or 11 with tracking, and moves left by half its width: 0.5 - 2.5 = -2.
    const struct {
        const char* what;
        const char* text;
        bool isHorizontal;
        float tracking;
        const char* places; // of the lower left corners, in tenths of a point
    } cases[] = {
        {"the blank only moves the pen", "x x", true, 0, "5,0 80,0 "},
        {"tracking", "xx", true, 100, "5,0 65,0 "},
        {"downwards, centred", "xx", false, 0, "-20,-100 -20,-200 "},
        {"downwards with tracking", "xx", false, 100, "-20,-100 -20,-210 "},
        {"Japanese fills the column", "\x82\xA0", false, 0, "-45,-100 "},
    };
    // Script 1 makes the font take two bytes, which the last row needs so that its two bytes are
    // read as one character with one outline.
    TextFont font = NewFont(1, 1);
    font.SetSize(10);
    for (const auto& c : cases) {
        TextBuffer text(c.isHorizontal);
        text.InsertText(c.text);
        // Tracking is given to the selection, so the text has to be selected first.
        text.SelectAll();
        text.SetSelectionTracking(c.tracking);
        const std::unique_ptr<ArtList> outlines(TextToOutlines(font, PaintAttribute(), text));
        ASSERT_TRUE(outlines);
        EXPECT_EQ(PlacesOf(*outlines), c.places) << c.what;
    }
}

TEST_F(TextFontTest, GlyphsBecomeClosedContoursWithThePaintOfTheText)
{
    TextFont font = NewFont();
    PaintAttribute paint;
    paint.strokeColor = ColorValue();
    bool failed = false;
    const std::unique_ptr<ArtCompound> glyph(font.GlyphToOutline(paint, 'A', failed));
    ASSERT_TRUE(glyph);
    ASSERT_EQ(glyph->children.Count(), 2);
    const Path2D& outer = static_cast<ArtPath*>(glyph->children[0])->path;
    EXPECT_EQ(outer.segments.Count(), 8) << "the missing line back to the start is added";
    EXPECT_EQ(outer.GetEndPoint(), outer.start);
    EXPECT_TRUE(outer.flags & kPathClosed);
    EXPECT_EQ(glyph->children[0]->flags & kArtPainted, kArtFilled);
    EXPECT_FALSE(failed);

    // Both glyphs yield null, and only the flag tells a glyph the font lacks from one that could
    // not be read. The missing one is tried first, while the flag is still false.
    library.missingGlyphs = {'B'};
    EXPECT_FALSE(font.GlyphToOutline(paint, 'B', failed));
    EXPECT_FALSE(failed) << "the font lacks it";
    library.damagedGlyphs = {'C'};
    EXPECT_FALSE(font.GlyphToOutline(paint, 'C', failed));
    EXPECT_TRUE(failed);
    EXPECT_EQ(library.iterators, 0);
}

TEST_F(TextFontTest, AnotherFontStandsInForOneThatCannotBeRead)
{
    SBFont* const gone = library.Add("Gone", "Bold");
    library.Add("Sound");
    const std::unique_ptr<FontList> fonts(FontList::Build());
    // Declared after the list, so the old value is back in place before the list is deleted.
    const ScopedValue<const FontList*> ofProgram(programFonts, fonts.get());
    // Changed only after the list was built, so the font is still found by name and its lack of
    // outlines shows up when the text needs them.
    gone->hasOutlines = false;
    TextBuffer text;
    text.InsertText("AO");
    TextFont font;
    ASSERT_TRUE(fonts->FindByName("Gone-Bold", font, kNamesOfFont));
    font.SetSize(30);
    EXPECT_FALSE(CanShow(font, text));
    const std::unique_ptr<ArtList> outlines(TextToOutlines(font, PaintAttribute(), text));
    EXPECT_EQ(outlines->Count(), 2);
    EXPECT_STREQ(font.GetFamily(), "Sound");
    EXPECT_STREQ(font.GetNameInFiles(), "Gone-Bold");
    EXPECT_TRUE(TextFont(font).IsStandIn());
    EXPECT_EQ(font.GetSize(), 30);

    TextFont chosen;
    ASSERT_TRUE(fonts->FindByName("Sound", chosen, kNamesOfFont));
    font = chosen;
    EXPECT_FALSE(font.IsStandIn());
    EXPECT_STREQ(font.GetNameInFiles(), "Sound");
}

TEST_F(TextFontTest, OnlyTextThatIsMeantToShowNothingIsEmpty)
{
    TextFont font = NewFont(), standIn = font;
    standIn.StandInFor("Gone");
    library.missingGlyphs = {'B'};
    for (const auto& [text, isEmpty, isEmptyWithoutItsFont] :
         {std::tuple("B B", false, false), {"A", true, false}, {"  ", true, true}, {"", true, true}}) {
        TextBuffer buffer;
        buffer.InsertText(text);
        EXPECT_EQ(IsEmptyText(font, buffer), isEmpty) << text;
        EXPECT_EQ(IsEmptyText(standIn, buffer), isEmptyWithoutItsFont) << text;
        // Text that shows nothing still gives a list. Null is kept for failure, as the next test
        // shows.
        EXPECT_TRUE(std::unique_ptr<ArtList>(TextToOutlines(font, PaintAttribute(), buffer))) << text;
    }
}

TEST_F(TextFontTest, TextWithoutMemoryForItsOutlinesLeavesNothing)
{
    TextFont font = NewFont();
    TextBuffer text;
    text.InsertText("AO");
    const unsigned before = CountArtObjects();
    // Each pass lets one more allocation succeed before one fails, so every step that allocates
    // gets its turn to fail. The loop ends with the first pass that finishes before the fault
    // strikes, and only that one may give outlines.
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes);
        const std::unique_ptr<ArtList> outlines(TextToOutlines(font, PaintAttribute(), text));
        if (!fault.Struck()) {
            ASSERT_TRUE(outlines);
            EXPECT_EQ(outlines->Count(), 2);
            break;
        }
        EXPECT_FALSE(outlines);
        EXPECT_EQ(CountArtObjects(), before);
        EXPECT_EQ(library.iterators, 0);
    }
}

TEST_F(TextFontTest, TextStandsUprightOnThePage)
{
    TextFont font = NewFont();
    font.SetSize(20);
    TextBuffer text;
    text.InsertText("LOT");
    PagePort port(32, 16);
    PaintAttribute* const black = new PaintAttribute;
    black->fillColor = ColorValue::Gray(0);
    black->strokeColor = ColorValue();
    const int32_t index = port.table.AddUnique(black);
    const std::unique_ptr<ArtList> outlines(TextToOutlines(font, port.table[index], text));
    for (Art* glyph : *outlines) {
        EXPECT_EQ(glyph->flags & kArtPainted, kArtFilled);
        // The glyphs must be tied to the table entry before drawing, since DrawAll is handed the
        // table and not the paint itself.
        glyph->SetAttrIndex(&port.table, index, false);
    }
    outlines->DrawAll(port, port.table, nullptr);
    // One string for each row of pixels, top row first. The foot of the L lies in the last two
    // rows, so a page drawn upside down would fail here.
    EXPECT_EQ(port.Painted(), "................................\n"
                              "................................\n"
                              ".###.........####...##########..\n"
                              ".###........######..##########..\n"
                              ".###.......###..###.....##......\n"
                              ".###.......##....##.....##......\n"
                              ".###.......##....##.....##......\n"
                              ".###......###....###....##......\n"
                              ".###......###....###....##......\n"
                              ".###......###....###....##......\n"
                              ".###......###....###....##......\n"
                              ".###.......##....##.....##......\n"
                              ".###.......##....##.....##......\n"
                              ".###.......###..###.....##......\n"
                              ".########...######......##......\n"
                              ".########....####.......##......\n");
}

} // namespace
