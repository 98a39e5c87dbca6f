/*
 * Feeds short pieces of artwork to the reader and compares what it builds: the tree of art, the
 * status bits, contours, paint, texts, pictures and gradients. A test reads text into the
 * fixture's drawing, which replaces its art, and then looks at single objects or at the described
 * tree. The drawing's paint table and colour dictionary carry over from one reading to the next
 * within a test, and some expected indexes and counts rely on this. Warnings about fonts are
 * collected outside the drawing and have to be taken separately.
 */
#include "App/IO/Import/LineamIO.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Picture/RasterData.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/IO/FileFixtures.h"
#include "Tests/App/IO/ForeignArtwork.h"

#include <gtest/gtest.h>

namespace {

std::string Repeated(const std::string& text, int count)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

class ArtworkReader : public testing::Test {
protected:
    // Also sets the status, so a test must call this before it looks at the status.
    std::string Tree(const std::string& text, uint32_t options = 0)
    {
        status = drawing.Read(text, options);
        return Describe(*drawing.art);
    }

    // Nothing is checked here: the index must exist, Kind must fit the object, and with a child
    // given the object must be a complex one. A child of -1 means the object itself.
    template<class Kind = Art>
    Kind& At(int index, int child = -1)
    {
        Art* const art = (*drawing.art)[index];
        return static_cast<Kind&>(child < 0 ? *art : *static_cast<ArtComplex*>(art)->children[child]);
    }
    const PaintAttribute& PaintOf(const Art& art) { return drawing.attributes[art.GetAttrIndex()]; }
    std::string TextAt(int index) { return At<ArtText>(index).buffer.GetText(false); }

    FileSurroundings surroundings;
    Drawing2D drawing;
    uint32_t status = 0;
};

TEST_F(ArtworkReader, KnowsPostScriptByItsHeader)
{
    // 4 + 24 + 2 bytes make up the 30 of a DOS EPS header; the percent signs only fill the places
    // of its positions and lengths.
    const std::string dos = "\xC5\xD0\xD3\xC6" + std::string(24, '%') + "\xFF\xFF";
    // The header may begin at offset 99 but not at 100. After a DOS header it has to follow more
    // closely than 80 blanks, and its absence there has a status of its own.
    const std::pair<std::string, uint32_t> cases[] = {
        {std::string(99, ' ') + "%!PS-3\n", 0},
        {std::string(100, ' ') + "%!PS-3\n", kReadNoPostScript},
        {"%!ps\n", 0},
        {"%PDF-1.2\n", kReadNoPostScript},
        {"", kReadNoPostScript},
        {dos + "%!PS-3\n", 0},
        {dos + std::string(80, ' ') + "%!PS-3\n", kReadEpsWithoutPostScript},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(drawing.Read(text, kImportCheckHeader) & ~kReadForeign, expected) << text;
    // The word end stops the reading in a file of version 3, but not in one of version 2.
    EXPECT_EQ(Tree("%!PS-3\n1 1 m 9 9 l S end 2 2 m 9 9 l S", kImportCheckHeader), "1,1");
    EXPECT_EQ(Tree("%!PS-2\n1 1 m 9 9 l S end 2 2 m 9 9 l S", kImportCheckHeader), "1,1 2,2");
}

TEST_F(ArtworkReader, NestsArtAndSaysWhatItMet)
{
    // In the trees a path shows as its first point, u gives round brackets, *u gives braces, and M
    // follows what clips. The first case holds a start without a line, a line without a start and
    // a path of one point, none of which leaves any art. Empty groups vanish too, a closing word
    // of the wrong kind is passed over, and groups still open at the end are kept but reported as
    // cut short.
    const std::string a = " 1 1 m 9 9 l S ", b = " 2 2 m 9 9 l S ";
    const struct {
        std::string text;
        const char* tree;
        uint32_t status;
    } cases[] = {
        {"5 5 m" + a + "7 7 l S 3 3 m S", "1,1", 0},
        {"u U u u" + a + "U" + b + "U U", "((1,1) 2,2)", 0},
        {"q 1 1 m 9 9 l h W n" + b + "Q", "(1,1M 2,2)M", 0},
        {"*u 1 1 m 9 9 l h W n" + b + "*U", "{1,1M 2,2}M", 0},
        {"*u u *u" + a + "*U U" + b + "*U" + a, "{({1,1}) 2,2} 1,1", 0},
        {"u" + a + "*U" + b + "U", "(1,1 2,2)", 0},
        {a + "u" + b, "1,1 (2,2)", kReadCutShort},
        {"*u u *u" + a + "*U" + b + "*u", "{({1,1} 2,2)}", kReadCutShort},
        {a + "%%Trailer\n" + b + "%%EOF\n" + a, "1,1 2,2", 0},
        {"%%BeginProcSet: x\n" + a + "%%EndProcSet\n" + b, "2,2", 0},
        {"%%BeginDocument: x\n" + a + "%%EOF\n%%EndDocument\n" + b, "2,2", kReadSkippedPlacedFiles},
        {b + "%%BeginProlog\n" + a, "2,2", kReadCutShort},
        {"%_1 1 m 9 9 l S\n1 w [] 0 d", "1,1", 0},
        {"2 w [1] 0 d (none) p", "", kReadWideStrokes | kReadPatterns},
        {"[1 2 3 4 5 6] 0 d", "", 0},
        {"[1 2 3 4 5 6 7] 0 d", "", kReadDashes},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Tree(c.text), c.tree) << c.text;
        EXPECT_EQ(status, c.status) << c.text;
    }
    EXPECT_EQ(Tree("u" + a + "q" + b + "Q U", kImportFlattenGroups), "1,1 2,2");
}

TEST_F(ArtworkReader, TakesNoArtFromAProgramThatUsesTheSameWordsInItsOwnWay)
{
    // The header names another program, so words such as m and f count as the format's only while
    // nothing speaks against it. Calling a procedure that sets a colour costs the file all its
    // art; merely defining one does not.
    const std::string header = "%!PS-Another-3.0 EPSF-3.0\n", square = "1 1 m 9 1 l 9 9 l f\n";
    const std::string words =
        "%%BeginProlog\n/m { moveto } bind def /l /lineto load def /f { fill } def\n%%EndProlog\n";
    // In the case of hidden data the open bracket starts a string that swallows the end of the
    // prolog. The last two cases hold the same foreign setgray as the fourth, but a comment of the
    // format or its own header saves the art, and the status only says partly foreign.
    const struct {
        const char* what;
        std::string text;
        const char* tree;
        uint32_t status;
    } cases[] = {
        {"words of the format that nobody explains", header + square, "1,1", 0},
        {"words of the format alone", header + words + square, "1,1", 0},
        {"a color of its own", header + "/red { 1 0 0 setrgbcolor } def\n" + words + "red " + square, "", kReadForeign},
        {"a color of PostScript", header + words + "1 0 0 setrgbcolor " + square, "", kReadForeign},
        {"a procedure that waits", header + words + "/red { 1 0 0 setrgbcolor } def " + square, "1,1", 0},
        {"PostScript beside the format", header + square + "2 2 moveto 9 2 lineto stroke", "1,1", kReadPartlyForeign},
        {"PostScript alone", header + "2 2 moveto 9 2 lineto stroke", "", kReadForeign},
        {"data that hides its end", header + "%%BeginProlog\n(\n%%EndProlog\n2 2 moveto", "", kReadForeign},
        {"a file of the format without its end", "%!PS-Zentu-3.0\n%%BeginProlog\n", "", kReadCutShort},
        {"a comment of the format", header + "%LM5_FileFormat 3.0\n" + words + "0 setgray " + square, "1,1",
         kReadPartlyForeign},
        {"the format's own procedures", "%!PS-Zentu-3.0\n" + words + "0 setgray " + square, "1,1", kReadPartlyForeign},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Tree(c.text, kImportCheckHeader), c.tree) << c.what;
        EXPECT_EQ(status, c.status) << c.what;
    }
}

TEST_F(ArtworkReader, KeepsTheArtOfGroupsThatLieTooDeep)
{
    // Of 100000 levels only kDeepestNesting remain, with the innermost path still inside them. The
    // closing words of the dropped levels must be counted as well, or they would close the kept
    // ones too early and the second path would not land at the top.
    for (const auto& [begin, end, marks] : {std::tuple("u ", "U ", "()"), {"*u ", "*U ", "{}"}}) {
        drawing.Read(Repeated(begin, 100000) + "1 1 m 9 9 l S " + Repeated(end, 100000) + "2 2 m 9 9 l S");
        EXPECT_EQ(Describe(*drawing.art),
                  std::string(kDeepestNesting, marks[0]) + "1,1" + std::string(kDeepestNesting, marks[1]) + " 2,2");
    }
}

TEST_F(ArtworkReader, BuildsAndClosesContours)
{
    // A line to the point where the path already stands is dropped. A return to the start closes a
    // path that ends with N, but not a guide that ends with (n)*, while s adds the missing line
    // itself. The guide's 5000 and -5000 are cut to 1000 and -1000.
    const std::pair<const char*, const char*> cases[] = {
        {"0 0 m 1 2 3 0 v 4 2 5 0 Y S", "0 0 m 0 0 1 2 3 0 c 4 2 5 0 5 0 C"},
        {"0 0 m 0 0 L 1 0 l 0 0 l N", "0 0 m 1 0 l 0 0 L z"},
        {"0 0 m 1 0 l 1 1 l n", "0 0 m 1 0 l 1 1 l"},
        {"0 0 m 1 0 l 1 1 l s", "0 0 m 1 0 l 1 1 l 0 0 L z"},
        {"0 0 m 5000 -5000 l 0 0 l (s)*", "0 0 m 1000 -1000 l 0 0 L z"},
        {"0 0 m 1 0 l 0 0 l (n)*", "0 0 m 1 0 l 0 0 l"},
    };
    for (const auto& [text, contour] : cases) {
        drawing.Read(text);
        EXPECT_EQ(ToText(At<ArtPath>(0).path), ToText(TextContour(contour))) << text;
    }
    drawing.Read("%!PS-3\n%%Creator: another\n0 0 m 1 0 l 1 1 l S", kImportCheckHeader);
    EXPECT_TRUE(At<ArtPath>(0).path.segments[0]->flags & kSegCorner) << "other programs' corners are found anew";
}

TEST_F(ArtworkReader, KeepsDistantGuidesOfItsOwnFiles)
{
    // The distance is kept when the options say that the text lies in a document, or when the
    // creator comment names the program itself. For any other creator 5000 is cut to 1000, and the
    // end becomes a corner, as L shows.
    const std::string guide = "0 0 m 5000 9 l (S)*";
    const struct {
        std::string text;
        uint32_t options;
        const char* contour;
    } cases[] = {
        {guide, kImportInDocument, "0 0 m 5000 9 l"},
        {"%!PS-3\n%%Creator: Zentu Vertiscape 3.0\n" + guide, kImportCheckHeader, "0 0 m 5000 9 l"},
        {"%!PS-3\n%%Creator: another\n" + guide, kImportCheckHeader, "0 0 m 1000 9 L"},
    };
    for (const auto& c : cases) {
        drawing.Read(c.text, c.options);
        EXPECT_EQ(ToText(At<ArtPath>(0).path), ToText(TextContour(c.contour))) << c.text;
    }
}

TEST_F(ArtworkReader, TakesACompoundOfGuidesForAGuide)
{
    // Both compounds hold closed strokes; only the first is made of guides alone.
    drawing.Read("*u 0 0 m 9 0 l 9 9 l (s)* 2 2 m 3 2 l 3 3 l (s)* *U *u 0 0 m 9 0 l 9 9 l s *U");
    EXPECT_TRUE(At(0).flags & kArtGuide) << "or its strokes would be painted";
    EXPECT_FALSE(At(1).flags & kArtGuide);
}

TEST_F(ArtworkReader, GivesEachPathThePaintOfItsOperator)
{
    drawing.Read("0 0 m 1 1 l F 0 0 m 1 1 l B 0 0 m 1 1 l S 0 0 m 1 1 l B 3 w 0 0 m 1 1 l B");
    std::string paints;
    for (const Art* path : *drawing.art)
        paints += std::to_string(path->flags & kArtPainted) + ":" + std::to_string(path->GetAttrIndex()) + " ";
    // Each entry is the paint flags, 1 for stroke and 2 for fill, and the attribute's index. Equal
    // paint shares an attribute: both B before the change of width use the default at 0, and 3 w
    // then needs a new one at 3.
    EXPECT_EQ(paints, "2:1 3:0 1:2 3:0 3:3 ");

    // The first reading used the indexes 0 to 3. So 3 lm finds its attribute, while 4 lm lies one
    // past the end and its path falls back to 0.
    drawing.Read("3 lm 0.5 g 0 0 m 1 1 l B 4 lm 0 0 m 1 1 l B");
    EXPECT_EQ(At(0).GetAttrIndex(), 3);
    EXPECT_EQ(At(1).GetAttrIndex(), 0);
    EXPECT_EQ(drawing.attributes.Count(), 4);
}

TEST_F(ArtworkReader, ReadsEveryFormOfColour)
{
    // The number after a name counts down from full colour: 0.25 gives a tint of 0.75. Red, green
    // and blue turn into their complements, so 1 0 0.5 becomes 0 1 0.5 0, but 1 1 1 becomes a
    // gray. An operator with too few numbers takes them as its last ones, which makes 1 k plain
    // black.
    const std::pair<const char*, ColorValue> cases[] = {
        {"0 0 0 1 (Black) 0.25 x", CustomColor("Black", 0, 0, 0, 1, 0.75f)},
        {"1 1 1 Xa", ColorValue::Gray(1)},
        {"1 0 0.5 Xa", ColorValue::Process(0, 1, 0.5f, 0)},
        {"1 0 0 (Red) 0.5 1 Xx", CustomColor("Red", 0, 1, 1, 0, 0.5f)},
        {"1 1 1 (White) 0 1 Xx", CustomColor("White", 0, 0, 0, 0)},
        {"1 k", ColorValue::Process(0, 0, 0, 1)},
    };
    for (const auto& [text, color] : cases) {
        drawing.Read(text + std::string(" 0 0 m 1 1 l F"));
        EXPECT_TRUE(PaintOf(At(0)).fillColor.Equals(color)) << text;
    }
    // Three of the readings bring a name, and the dictionary keeps them all. The first is Black at
    // full tint, not at the 0.75 of its use.
    ASSERT_EQ(drawing.attributes.dictionary->entries.Count(), 3);
    EXPECT_TRUE(drawing.attributes.dictionary->entries[0]->Equals(CustomColor("Black", 0, 0, 0, 1)));
}

TEST_F(ArtworkReader, NamesTheInnermostObject)
{
    // A name goes to the path under construction or, if there is none, to the open group. The
    // group already has one when the second arrives, and the first stays.
    drawing.Read("u (group) Vsc_ArtName (again) Vsc_ArtName 0 0 m (path) Vsc_ArtName 1 1 l S 0 0 m 1 1 l S U");
    EXPECT_STREQ(At(0).GetName(), "group");
    EXPECT_STREQ(At(0, 0).GetName(), "path");
    EXPECT_STREQ(At(0, 1).GetName(), "kind13");
}

// --- Text

TEST_F(ArtworkReader, ReadsTextObjects)
{
    const std::string longText(1000, 'A');
    // The doubled backslash is one character and the digits after it stay digits, while \351 is
    // one character and the line breaks are dropped: seven in all. TX adds to the text after 0 To
    // but is left out after 2 To, where a new Tm also begins another object. The last text never
    // meets its TO and is not kept, hence four.
    drawing.Read("0 To /_Courier 10 9 -2 Tf (A\\\\101) Tx (\\r) TX (\\351\\nT) TX TO "
                 "2 To (A) Tx 1 0 0 1 5 6 Tm (T) Tx (AT) TX TO "
                 "0 To 1 0 0 1 10 20 0 Tp 50 Tz 3 Ts 7 0 Tl T* 1 2 Td 1 Tr (" +
                 longText + ") Tx TO 0 To (open) Tx");
    ASSERT_EQ(drawing.art->Count(), 4);
    EXPECT_EQ(TextAt(0), "A\\101\xE9T");
    EXPECT_EQ(At<ArtText>(0).buffer.Count(), 7);
    EXPECT_STREQ(At<ArtText>(0).textFont.GetPostScriptName(), "Courier");
    EXPECT_EQ(At<ArtText>(0).textFont.GetSize(), 10);
    EXPECT_EQ(TextAt(1) + "|" + TextAt(2), "A|T");
    EXPECT_EQ(At<ArtText>(2).GetTextOrigin(), Point2D(5, 6));
    EXPECT_EQ(TextAt(3), longText);
    // Across, 10 + 1 = 11. Up, 20 - 7 for the next line, + 2 for the move, + 3 for the rise = 18.
    EXPECT_EQ(At<ArtText>(3).GetTextOrigin(), Point2D(11, 18));
    EXPECT_EQ(At<ArtText>(3).textMatrix.m[0], 0.5f);
    EXPECT_EQ(At(3).flags & kArtPainted, kArtStroked);

    drawing.Read("0 To (A) Tx TO");
    EXPECT_EQ(At<ArtText>(0).textMatrix, Matrix4()) << "nothing stays of the file before";
}

TEST_F(ArtworkReader, SetsLinesOfTextInTheFontsOfTheSetup)
{
    // Each t goes one line of 14 down, so the third stands at 100 - 2 * 14 = 72. Gone is used
    // twice but reported once.
    drawing.Read("%%BeginSetup\n%%BeginEncoding: _Gone Gone\n%%BeginEncoding: _Courier Courier\n%%EndSetup\n"
                 "/_Courier 9 14 0 0 z [1 0 0 1 0 100] e (A) t (T) t /_Gone 9 14 0 0 z (L) t "
                 "Gone 9 fontAttr (A) textString textOutline");
    ASSERT_EQ(drawing.art->Count(), 4);
    EXPECT_EQ(At<ArtText>(2).GetTextOrigin(), Point2D(0, 72));
    EXPECT_STREQ(At<ArtText>(1).textFont.GetPostScriptName(), "Courier");
    EXPECT_STREQ(At<ArtText>(2).textFont.GetPostScriptName(), "Kestrel");
    EXPECT_EQ(TakeReadingWarnings(), (std::vector<std::string>{"no Gone", "but Kestrel", " "}));
}

TEST_F(ArtworkReader, FontsNeedNotBeDescribedAndWhatIsMissingIsTold)
{
    // Unlike in the test before, the setup does not describe _Gone, and here Courier replaces it
    // instead of Kestrel. The font 1942 is found by its name alone.
    const std::string described = "%%BeginSetup\n%%BeginEncoding: _Courier Courier\n%%EndSetup\n";
    const std::string forms[] = {"0 To /_1942 9 Tf (A) Tx TO 0 To /_Gone 9 Tf (T) Tx (A) Tx TO",
                                 "/_1942 9 14 0 0 z (A) t /_Gone 9 14 0 0 z (T) t (A) t"};
    for (const std::string& text : forms) {
        drawing.Read(described + text);
        EXPECT_STREQ(At<ArtText>(0).textFont.GetPostScriptName(), "1942") << text;
        EXPECT_STREQ(At<ArtText>(1).textFont.GetPostScriptName(), "Courier") << text;
        EXPECT_EQ(TakeReadingWarnings(), (std::vector<std::string>{"no Gone", "but Courier", " "})) << text;
    }
}

// On a computer that lacks it, with other fonts or without any, and at home again.
TEST_F(ArtworkReader, TextsKeepTheFontThatTheyCameWith)
{
    const std::string native = "Gone 9 fontAttr 2 0 0 2 5 6 1 textMatrix (A T) textString 1 20 kernPair (a) "
                               "Vsc_ArtName textOutline ";
    const std::string artwork = "%%BeginSetup\n%%BeginEncoding: _Gone Gone\n%%EndSetup\n"
                                "0 To /_Gone 9 Tf (T) Tx TO 0 To /_Other 9 Tf (O) Tx TO ";
    const FontList* const fonts = programFonts;
    // The cast gives both entries one type; a bare nullptr would leave the list's type undeduced.
    for (const FontList* here : {fonts, static_cast<const FontList*>(nullptr)}) {
        programFonts = here;
        drawing.Read(native + artwork);
        ASSERT_EQ(drawing.art->Count(), 3);
        // Two outlines for three characters, as the blank has none; without fonts there are none
        // at all.
        EXPECT_EQ(At<ArtText>(0).children.Count(), here ? 2 : 0);
        EXPECT_EQ(TakeReadingWarnings()[0], "no Gone");
        for (const WriteMode mode : {kWriteNative, kWriteLM6}) {
            const std::string written = drawing.WriteBody(mode);
            for (const char* font : {"Gone 9 ", "Other 9 "})
                EXPECT_NE(written.find(font), std::string::npos) << written;
            EXPECT_EQ(written.find("Kestrel"), std::string::npos) << written;
        }
        const std::string atHome = drawing.WriteBody(kWriteNative);
        // Writing had to happen while the font was missing. From here on the fonts are back, and
        // putting Courier in place of the first Gone makes the text find its font, with matrix and
        // tracking intact.
        programFonts = fonts;
        drawing.Read(atHome.substr(0, atHome.find("Gone")) + "Courier" + atHome.substr(atHome.find("Gone") + 4));
        EXPECT_EQ(TextAt(0), "A T");
        EXPECT_EQ(At<ArtText>(0).children.Count(), 2);
        EXPECT_EQ(At<ArtText>(0).GetTextOrigin(), Point2D(5, 6));
        EXPECT_EQ(At<ArtText>(0).buffer.Characters()[1]->tracking, 20);
        EXPECT_FALSE(At<ArtText>(0).textFont.IsStandIn());
        // Taken so that the next round finds its own warning first.
        TakeReadingWarnings();
    }
    drawing.Read("Gone 9 fontAttr (  ) textString textOutline Courier 9 fontAttr () textString textOutline");
    EXPECT_TRUE(drawing.art->IsEmpty()) << "which nobody would ever see";
}

// --- Pictures

TEST_F(ArtworkReader, ReadsSamplesOfAnyDepthIntoBytes)
{
    // Samples are spread over the whole byte: the bits of 1B are 00 01 10 11 and give 00 55 AA FF.
    // Rows follow each other without padding, so A1 fills two rows of four single bits. Three
    // channels get a zero byte in front of each pixel. The strings with zeros need their length,
    // or they would end at the first one.
    const std::pair<const char*, std::string> cases[] = {
        {"0 0 2 1 2 1 8 3 0 0 0 0 XI\n%0102\n\n%03a4B5c6", std::string("\0\1\2\3\0\xA4\xB5\xC6", 8)},
        {"0 0 4 2 4 2 1 1 0 0 0 0 XI\n%A1", std::string("\xFF\0\xFF\0\0\0\0\xFF", 8)},
        {"0 0 4 1 4 1 2 1 0 0 0 0 XI\n%1B", std::string("\0\x55\xAA\xFF", 4)},
        {"0 0 1 1 1 1 4 4 0 0 0 0 XI\n%123F", "\x11\x22\x33\xFF"},
        {"0 0 900 900 2 1 8 1 0 0 0 0 XI\n%0102", "\1\2"},
    };
    for (const auto& [text, samples] : cases) {
        drawing.Read("%LM5_BeginRaster\n[1 0 0 1 0 0]" + std::string(text) + "\n%LM5_EndRaster\nF");
        const RasterData& image = *At<RasterArt>(0).raster;
        EXPECT_EQ(std::string(image.pixels, image.pixels + image.rowBytes * image.Height()), samples) << text;
        EXPECT_EQ(image.rowBytes * 8, image.Width() * image.bitsPerPixel) << text;
    }
}

TEST_F(ArtworkReader, TakesNoMemoryForPicturesThatAreNotThere)
{
    // 65536 * 65536 is 2^32 and wraps to 0 in 32 bits, and -1 * -1 looks like one good pixel, so
    // the sides must be checked and not only their product. The path behind the picture is still
    // read.
    for (const char* size : {"65536 65536", "-1 -1", "0 5"})
        EXPECT_EQ(Tree("%LM5_BeginRaster\n0 0 1 1 " + std::string(size) +
                       " 8 4 0 0 0 0 XI\n%00\n%LM5_EndRaster\nF 1 1 m 9 9 l S"),
                  "1,1");
    // This would take 1.6 billion bytes for a single byte of samples.
    EXPECT_EQ(Tree("%LM5_BeginRaster\n0 0 1 1 20000 20000 8 4 0 0 0 0 XI\n%00\n%LM5_EndRaster\nF"), "");
    EXPECT_EQ(status, kReadCutShort);
}

// --- Patterns and gradients

TEST_F(ArtworkReader, ReadsTheFileOfAnotherProgram)
{
    EXPECT_EQ(drawing.Read(kForeignArtwork, kImportCheckHeader),
              kReadSkippedPlacedFiles | kReadPatterns | kReadWideStrokes | kReadGradients);
    std::string kinds;
    for (const Art* art : *drawing.art)
        kinds += std::to_string(art->GetType() - kCategoryArt);
    // 2 is a group or a gradient, 3 a compound, 4 a path, 5 a text and 6 a picture. The second
    // gradient's stroke is a 3 because its outline is a compound.
    EXPECT_EQ(kinds, "22423455556") << "a group, two gradients each with its stroke, a guide, texts, a picture";

    const Pattern& dots = *PaintOf(At(0, 1)).fillColor.pattern;
    EXPECT_EQ(dots.tileBounds, Rect2D(0, 0, 10, 10));
    EXPECT_EQ(Describe(*dots.artwork), "(0,0 2,2)");
    EXPECT_TRUE(dots.artwork->children[0]->flags & kArtTileBackground);
    EXPECT_EQ(At(2).flags & (kArtPainted | kArtMask | kArtBecomesOutline), kArtStroked | kArtBecomesOutline);
    EXPECT_EQ(Describe(At(3, 0)), "{100,100M 120,120M}M");
    EXPECT_EQ(At(3, 0).TestFlagsDeep(kArtPainted), kFlagsNowhere) << "a mask with a pattern would become tiles";
}

// Reads one square with a gradient and looks up the result in its picture, the second child after
// the mask. Fill has to come before LightnessAt, and without a picture there is nothing to look
// up.
class Gradients : public ArtworkReader {
protected:
    // Black at the start of the ramp and white at its end, in a square from -50 to 150.
    void Fill(int type, int midpoint, const std::string& instance = "1 (G) 0 0 0 100 1 0 0 1 0 0 Bg f")
    {
        const std::string black = "0 0 " + std::to_string(midpoint) + " 0 Bs ", white = "1 0 50 100 Bs ";
        drawing.Read("%%BeginSetup\n%LM5_BeginGradient: (G)\n" + std::to_string(type) + " 2 Bd " +
                     (type ? black + white : white + black) +
                     "\n%%EndSetup\n"
                     "-50 -50 m -50 150 L 150 150 L 150 -50 L Bb " +
                     instance + " 0 BB");
    }

    int LightnessAt(float x, float y)
    {
        // The inverse matrix takes the point into the picture's unit square, where y runs from 0
        // down to -1, hence the minus for the row. A pixel has four bytes; as the ramp is gray,
        // one colour byte is enough. The point must lie inside the picture.
        const RasterArt& picture = At<RasterArt>(0, 1);
        Matrix4 toUnitSquare = picture.imageMatrix;
        toUnitSquare.Invert();
        const Point2D place = TransformPoint2({x, y}, toUnitSquare);
        const RasterData& image = *picture.raster;
        return image.pixels[int(-place.y * image.Height()) * image.rowBytes + int(place.x * image.Width()) * 4 + 2];
    }
};

TEST_F(Gradients, RunAlongTheirRampAndKeepTheirEndsBeyondIt)
{
    Fill(0, 50);
    const int black = LightnessAt(0.5f, 0), half = LightnessAt(50.5f, 0);
    EXPECT_EQ(LightnessAt(-40, 9), black);
    EXPECT_GT(half, black + 60);
    EXPECT_LT(half, 200);
    EXPECT_EQ(LightnessAt(140, 9), 255);

    // A midpoint of 75 moves the half tone from x = 50 to 75. At 90 degrees from (0, 20) it lies
    // at y = 70, whatever x is. In type 1 the distance from the origin counts: (30, 40) and (-40,
    // -30) are both 50 away.
    Fill(0, 75);
    EXPECT_NEAR(LightnessAt(74.5f, 0), half, 4);
    Fill(0, 50, "1 (G) 0 20 90 100 1 0 0 1 0 0 Bg f");
    EXPECT_NEAR(LightnessAt(-30, 70.5f), half, 4);
    Fill(1, 50);
    EXPECT_NEAR(LightnessAt(30, 40), half, 6);
    EXPECT_NEAR(LightnessAt(-40, -30), half, 6);
    EXPECT_EQ(LightnessAt(100, 100), 255);
}

TEST_F(Gradients, LeaveOnlyTheMaskWhenNothingFillsIt)
{
    // An instance marked 0, one painted by B instead of f, and none at all.
    for (const char* instance : {"0 (G) 0 0 0 100 1 0 0 1 0 0 Bg f", "1 (G) 0 0 0 100 1 0 0 1 0 0 Bg B", ""}) {
        Fill(0, 50, instance);
        EXPECT_EQ(Describe(*drawing.art), "(-50,-50M)M") << instance;
    }
}

TEST_F(Gradients, TakeLittleMemoryHoweverLargeAndMany)
{
    // At one pixel per unit each would need 225 million. Together the 200 must stay below 37.7
    // million, about 189 thousand each, while the last picture still covers the whole mask and 6
    // units more.
    drawing.Read(Repeated("0 0 m 0 15000 L 15000 15000 L Bb 1 (G) 0 0 0 9 1 0 0 1 0 0 Bg f 0 BB ", 200));
    int64_t pixels = 0;
    for (int i = 0; i < 200; ++i)
        pixels += At<RasterArt>(i, 1).raster->Width() * At<RasterArt>(i, 1).raster->Height();
    EXPECT_LT(pixels, 36 << 20);
    EXPECT_EQ(At<RasterArt>(199, 1).imageMatrix.m[0], 15006);
}

} // namespace
