/*
 * Writes drawings as PostScript, runs them through Ghostscript and compares the pixels with the
 * program's own painting or with a small reference program. A test fills the drawing or hands
 * operators to WithBody; Paint then has Run place the program between two helper files in a
 * temporary folder, and turns the page into Pixels. PaintOurselves draws the same art through a
 * RasterPort at the same size, and CountStrangers weighs the two images. Run also expects the
 * interpreter to print nothing, so a test that merely asks for a page that is not blank still
 * notices PostScript errors.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Text/ArtText.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/RandomContent.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

// What is exported is given to a real PostScript interpreter.

namespace {

constexpr int kScale = 3;
// 200 points at three pixels each make 600 pixels a side, so the colours of a page take 3 * 600 *
// 600 = 1,080,000 bytes.
constexpr int kSide = 200 * kScale;

// Red, green and blue of a page of 200 by 200 points, from its top.
struct Pixels {
    // Without the cast, 0xFF would come out as -1 wherever char is signed, and the differences
    // taken from it would be wrong.
    int At(int x, int y, int channel) const { return static_cast<uint8_t>(bytes[3 * (y * kSide + x) + channel]); }
    // Takes points from the lower left, as PostScript does: GrayAt(50, 18) reads column 150 of row
    // 600 - 54 = 546. y must be at least 1, since 0 would lead to row 600, one past the last. Red
    // alone is read, which is enough for greys.
    int GrayAt(int x, int y) const { return At(x * kScale, kSide - y * kScale, 0); }

    // Seeks the colour that the other image has at x, y within this image's 5 by 5 block around
    // the same place, cut off at the borders. Each channel may be off by 8, so edges that are
    // rounded a little differently still match.
    bool HasNearby(const Pixels& other, int x, int y) const
    {
        constexpr int kReach = 2;
        for (int row = std::max(y - kReach, 0); row <= std::min(y + kReach, kSide - 1); ++row)
            for (int column = std::max(x - kReach, 0); column <= std::min(x + kReach, kSide - 1); ++column) {
                const auto isAlike = [&](int channel) {
                    return std::abs(At(column, row, channel) - other.At(x, y, channel)) <= 8;
                };
                if (isAlike(0) && isAlike(1) && isAlike(2))
                    return true;
            }
        return false;
    }

    // The pixels of either that the other has nowhere near.
    int CountStrangers(const Pixels& other) const
    {
        int count = 0;
        // Equal pixels skip the search. The rest are looked up both ways, because one way can miss
        // a thin line that only one image has: the line's image has white close by, but the white
        // image has no black.
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                if (bytes.compare(3 * (y * kSide + x), 3, other.bytes, 3 * (y * kSide + x), 3) != 0)
                    count += !HasNearby(other, x, y) || !other.HasNearby(*this, x, y);
        return count;
    }

    bool IsBlank() const { return bytes.find_first_not_of('\xFF') == std::string::npos; }

    std::string bytes;
};

class Interpreter : public testing::Test {
protected:
    // It must say nothing, and leave its stacks as they were.
    void Run(const std::string& program, const std::string& options, const std::string& before = "")
    {
        // The depth is noted before the extra text runs, so a dictionary left open by that text or
        // by the page shows up in after.ps, as does any operand left behind.
        folder.Write("before.ps", "/depth countdictstack def " + before);
        folder.Write("page.ps", program);
        folder.Write("after.ps", "count 0 ne countdictstack depth ne or { (untidy) = } if");
        // One interpreter runs the three files in turn, so what before.ps defines or transforms is
        // in force for the page. Both output streams go to the file said, since a message need not
        // change the exit status.
        const std::string command = "cd " + folder.Real("") + " && gs -q -dBATCH -dNOPAUSE -dNOEPS -dUseFastColor " +
                                    options + " before.ps page.ps after.ps >said 2>&1";
        EXPECT_EQ(std::system(command.c_str()), 0);
        EXPECT_EQ(folder.Read("said"), "");
    }

    // At 72 * 3 = 216 dots per inch, 600 by 600 pixels cover exactly the 200 by 200 points that
    // the tests draw on.
    Pixels Paint(const std::string& program, const std::string& before = "")
    {
        const std::string size = std::to_string(kSide);
        Run(program,
            "-sDEVICE=ppmraw -sOutputFile=page.ppm -r" + std::to_string(72 * kScale) + " -g" + size + "x" + size,
            before);
        std::string file = folder.Read("page.ppm");
        // The pixels are the last bytes of a raw PPM, so the header is dropped without being
        // parsed. The zeros in front keep substr within range when the file is too short; what is
        // missing then reads as black.
        file.insert(0, 3 * kSide * kSide, '\0');
        return {file.substr(file.size() - 3 * kSide * kSide)};
    }

    // A printer's rows count from the top, and it ends its pages itself.
    Pixels Print() { return Paint(drawing.Write(kWritePrint) + "showpage\n", "0 200 translate 1 -1 scale"); }

    Pixels PaintOurselves()
    {
        RasterData image;
        image.AllocateRGB(kSide, kSide);
        std::fill_n(image.pixels, 4 * kSide * kSide, 255);
        Matrix4 matrix;
        matrix.Translate(0, -200, 0);
        // PostScript counts y upwards and the raster's rows downwards. A point at 10, 50 moves to
        // 10, -150 and is scaled to 30, 450, which is where GrayAt looks for it.
        matrix.Scale(kScale, -kScale, 1);
        RasterPort port(image);
        port.SetMatrix(matrix);
        drawing.art->DrawAll(port, drawing.attributes, nullptr);
        Pixels pixels;
        // A raster pixel has four bytes, of which the first is no colour; the three behind it are
        // copied.
        for (int i = 0; i < kSide * kSide; ++i)
            pixels.bytes.append(image.pixels + 4 * i + 1, image.pixels + 4 * i + 4);
        return pixels;
    }

    // Only the art is cleared between rounds, while the attribute list stays with the drawing. The
    // same seed and flags are meant to bring back the same content, so a failure can be repeated
    // from the seed it reports.
    void FillAtRandom(unsigned seed, bool hasText, bool hasInks)
    {
        drawing.art->DeleteAll();
        RandomContent content(seed, drawing.attributes);
        content.hasText = hasText;
        content.hasInks = hasInks;
        content.hasBrokenStrokes = true;
        content.AddAttributes();
        content.Fill(*drawing.art, 14);
    }

    int32_t Black() { return drawing.attributes.AddForColor(ColorValue::Gray(0)); }

    // The prolog's operators at work on this.
    std::string WithBody(const std::string& body)
    {
        std::string file = Drawing2D().Write(kWriteLM6, kNoPreview);
        // The text goes in front of the last LB, which closes the layer of an otherwise empty
        // drawing. By then the setup has run and the layer has set its starting paint, so the body
        // can use the short operators at once.
        return file.insert(file.rfind("LB\n"), body + "\n");
    }

    // Members are destroyed from the last to the first, so the drawing goes while the fonts and
    // user interface set up here still exist.
    FileSurroundings surroundings;
    TemporaryFolder folder;
    Drawing2D drawing;
};

// That is 80 out of 360,000 pixels, counted after CountStrangers has already forgiven shifts of up
// to two pixels.
constexpr int kFewPixels = 80; // along edges

TEST_F(Interpreter, PaintsEveryLevelAsWeDo)
{
    for (unsigned seed = 0; seed < 9; ++seed) {
        // The nine seeds take the modes in turn, so each mode gets three drawings: seeds 0, 3 and
        // 6 go to the first.
        const WriteMode kModes[] = {kWriteLM3, kWriteLM5, kWriteLM6};
        FillAtRandom(seed, false, false);
        const Pixels ours = PaintOurselves();
        // Two empty pages would agree perfectly, so the comparison means something only if there
        // is art to see.
        ASSERT_FALSE(ours.IsBlank());
        EXPECT_LT(Paint(drawing.Write(kModes[seed % 3], kNoPreview)).CountStrangers(ours), kFewPixels) << seed;
    }
}

TEST_F(Interpreter, PrintsPagesWithTheirTextAsWePaintThem)
{
    for (unsigned seed = 10; seed < 13; ++seed) {
        FillAtRandom(seed, true, false);
        EXPECT_LT(Print().CountStrangers(PaintOurselves()), kFewPixels) << seed;
    }
}

TEST_F(Interpreter, RunsEveryKindOfArtAndColourWithoutAWord)
{
    unsigned seed = 20;
    for (const WriteMode mode : {kWriteLM3, kWriteLM5, kWriteLM6})
        for (const PreviewKind preview : {kNoPreview, kColorPreview}) {
            // Seeds 20 to 25 give each pair of mode and preview its own drawing. With inks and
            // text together the pixels are not compared; silence, tidy stacks and some paint are
            // what counts.
            FillAtRandom(seed++, true, true);
            EXPECT_FALSE(Paint(drawing.Write(mode, preview)).IsBlank());
        }
    // This writes the art of seed 25 once more, as the loop left it.
    EXPECT_FALSE(Paint(drawing.Write(kWriteLM6, kPlainFile)).IsBlank());
}

TEST_F(Interpreter, PaintsPicturesOfOneBitWhicheverWayTheirRowsRun)
{
    for (const int32_t kind : {0, 1}) {
        RasterArt* const picture = new RasterArt;
        RasterData& image = *(picture->raster = new RasterData);
        image.AllocateRGB(8, 2);
        // The buffer was allocated at four bytes a pixel and is now read at one bit a pixel, so
        // eight pixels fill one byte of a row.
        image.colourMode = kRasterGray;
        image.bitsPerPixel = 1;
        // 0xC4 is 11000100 in bits. The pattern is not symmetrical, so a row that runs backwards
        // or a picture that is upside down cannot pass for the right one.
        image.pixels[0] = 0xC4;
        picture->imageKind = kind;
        // Eight by two pixels on 80 by 40 points make pixels of 10 by 20 points; the second
        // picture stands 100 points to the right of the first.
        picture->imageMatrix.Scale(80, 40, 1);
        picture->imageMatrix.Translate(10 + 100 * kind, 100, 0);
        drawing.art->AppendNew(picture);
    }
    EXPECT_EQ(Paint(drawing.Write(kWriteLM6, kNoPreview)).CountStrangers(PaintOurselves()), 0);
}

// As on a surface that others cut into pieces, each of which shows a part.
TEST_F(Interpreter, PaintsThePartsOfARenderedPictureAsIfEachWereWhole)
{
    constexpr int kPixels = 97;
    RasterData* const image = new RasterData;
    image->AllocateRGB(kPixels, kPixels);
    // The three colour bytes get the same grey, cut to eight bits: pixel 100 gets 10000 / 7 =
    // 1428, which leaves 148. Neighbours differ strongly, so a part that is off by one pixel would
    // show.
    for (int i = 0; i < kPixels * kPixels; ++i)
        std::fill_n(image->pixels + 4 * i + 1, 3, static_cast<uint8_t>(i * i / 7));
    // Nine masks of 50 points lie edge to edge. Their fractions put the edges between pixels, 21.3
    // * 3 being 63.9, where a cut made too tightly would leave a seam.
    for (const float x : {21.3f, 71.3f, 121.3f})
        for (const float y : {32.7f, 82.7f, 132.7f}) {
            RasterArt* const picture = new RasterArt;
            picture->RegisterRaster(image);
            picture->imageMatrix.Scale(190, 180, 1);
            picture->imageMatrix.RotateZ(6);
            picture->imageMatrix.Translate(10, 180, 0);
            ArtPath* const mask = NewSquare(x, y, 50);
            mask->SetFlags(kArtMask);
            ArtGroup* const piece = NewGroup({mask, picture});
            piece->SetFlags(kArtMask);
            drawing.art->AppendNew(piece);
        }
    // Gives up the test's own hold on the raster. The pictures registered it and keep it alive,
    // which the change to isRendered below depends on.
    image->Release();
    const std::string whole = drawing.Write(kWriteLM6, kNoPreview);
    image->isRendered = true;
    const std::string parts = drawing.Write(kWriteLM6, kNoPreview);
    // The first file repeats the raster nine times in full. Once it counts as rendered, each copy
    // may shrink to what its mask shows, yet the page must not change by a single pixel.
    EXPECT_LT(parts.size(), whole.size() / 3);
    EXPECT_EQ(Paint(parts).CountStrangers(Paint(whole)), 0);
}

TEST_F(Interpreter, PaintsTheStrokesOfPictures)
{
    drawing.Add(NewBlankPicture({20, 20, 80, 60}),
                drawing.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0.5f), 10));
    const Pixels page = Paint(drawing.Write(kWriteLM6, kNoPreview));
    // The stroke is 10 wide around an edge at y = 20 and so reaches down to 15. A point at 18 lies
    // in it and shows half grey, 0.5 * 255 = 128.
    EXPECT_NEAR(page.GrayAt(50, 18), 128, 2);
    EXPECT_EQ(page.CountStrangers(PaintOurselves()), 0);
}

TEST_F(Interpreter, OnlyClipGroupsBringTheStateBack)
{
    // The U leaves grey 0.5 and width 20 in force, so the line at 50 reaches up to 60 and covers
    // the point at 57. The Q must undo 0.2 and width 2, so the line at 150 covers 157 as well. At
    // width 2 both points would be white.
    const Pixels page = Paint(WithBody("0 G 2 w u 0.5 G 20 w U 10 50 m 90 50 l S "
                                       "q 0.2 G 2 w 0 0 m 9 0 l 9 9 l h W n Q 10 150 m 90 150 l S"));
    EXPECT_NEAR(page.GrayAt(50, 57), 128, 2);
    EXPECT_NEAR(page.GrayAt(50, 157), 128, 2);
}

// As a mapped picture covers its face.
TEST_F(Interpreter, LeavesFewSpecksOfAShapeUnderOneThatDividesItsCurveOtherwise)
{
    // The white shape has one curve over the black page, and the black shape on top has the same
    // curve divided at 0.3: 0.3 of the way from 0, 60 to 40, 160 is 12, 90, and the dividing point
    // is 51.39, 120.57. White shows through only where the two flatten differently.
    const Pixels page =
        Paint(WithBody("1 i 0 g 0 0 m 0 200 L 200 200 L 200 0 L f "
                       "1 g 0 0 m 0 60 L 40 160 150 150 200 40 C 200 0 L f "
                       "0 g 0 0 m 0 60 L 12 90 30.3 110.1 51.39 120.57 c 100.6 145 165 117 200 40 C 200 0 L f"));
    EXPECT_LT(std::ranges::count(page.bytes, '\xFF') / 3, 45); // of 600 pixels along the curve
}

TEST_F(Interpreter, TakesStrokesThatItWouldRefuse)
{
    // PostScript's own operators raise errors for a line cap of 7, a join of -1, a miter limit
    // below 1 and dashes that are negative or all zero. The prolog has to deal with these before
    // they get there, and still draw the line.
    EXPECT_FALSE(Paint(WithBody("7 J -1 j 0 M 0 i [0 0]0 d [-1 3]0 d 10 50 m 90 50 l S")).IsBlank());
}

TEST_F(Interpreter, FillsCompoundsOfManyAndOfLongContours)
{
    ArtCompound* const compound = new ArtCompound;
    ArtPath* const ring = new ArtPath({195, 100});
    // 3000 steps of 0.0020944 make 6.2832, one full turn, so the last point meets the start at
    // 195, 100. Subtracting the sine makes the ring run clockwise.
    for (int i = 1; i <= 3000; ++i)
        ring->path.AppendNew(
            new LineSegment2D({100 + 95 * std::cos(i * 0.0020944f), 100 - 95 * std::sin(i * 0.0020944f)}));
    compound->AppendChild(ring);
    for (int i = 0; i < 900; ++i) {
        ArtPath* const hole = NewSquare(40 + i % 30 * 4, 40 + i / 30 * 4, 3);
        // The holes must run against the clockwise ring, or their windings would add up and they
        // would be filled. Their grid reaches from 40 to 159, well inside the radius of 95.
        if (hole->path.IsClockwise())
            hole->path.Reverse();
        compound->AppendChild(hole);
    }
    drawing.Add(compound, Black());
    EXPECT_EQ(Paint(drawing.Write(kWriteLM6, kNoPreview)).CountStrangers(PaintOurselves()), 0);
}

TEST_F(Interpreter, PrintsTheCharactersOfOurCodePageWithTheirTracking)
{
    auto& text = static_cast<ArtText&>(drawing.Add(NewTextArt("\xE9'\x93(", "Courier", 50), Black()));
    text.buffer.SetSelection(1, 2);
    // Tracking counts thousandths of the size: 400 at 50 points is 20 points, the rmoveto behind
    // the quotesingle in the reference. That program names its glyphs, so a wrong encoding shows
    // as a wrong shape.
    text.buffer.SetSelectionTracking(400);
    text.Translate({20, 80}, false);
    const Pixels expected = Paint("/Courier findfont 50 scalefont setfont 20 80 moveto /eacute glyphshow /quotesingle "
                                  "glyphshow 20 0 rmoveto /quotedblleft glyphshow /parenleft glyphshow showpage");
    ASSERT_FALSE(expected.IsBlank());
    for (const WriteMode mode : {kWriteLM3, kWriteLM6})
        EXPECT_EQ(Paint(drawing.Write(mode, kNoPreview)).CountStrangers(expected), 0);
}

TEST_F(Interpreter, StrokesVerticalTextAsWideAsPaths)
{
    Art& text = drawing.Add(NewTextArt("AT", "Courier", 20, false),
                            drawing.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0), 1));
    text.Scale({3, 3});
    text.Translate({100, 180}, false);
    // Courier's characters are 0.6 of the size wide, 36 points at 60, so centring them on x = 100
    // starts them at 82. The baselines lie 60 and 120 below 180. The stroke stays 1 wide although
    // the text is scaled by 3.
    const Pixels expected = Paint("/Courier findfont 60 scalefont setfont 1 setlinejoin 82 120 moveto (A) false "
                                  "charpath 82 60 moveto (T) false charpath stroke showpage");
    EXPECT_EQ(Paint(drawing.Write(kWriteLM6, kNoPreview)).CountStrangers(expected), 0);
}

TEST_F(Interpreter, GivesCustomColoursPlatesOfTheirOwn)
{
    drawing.Add(NewSquare(0, 0, 200), drawing.attributes.AddForColor(CustomColor("Gold", 0, 0.2f, 1, 0, 0.5f)));
    for (const WriteMode mode : {kWriteLM3, kWriteLM6}) {
        const std::string file = drawing.Write(mode, kNoPreview);
        Run(file, "-sDEVICE=tiffsep -sCompression=none -sOutputFile=plate.tif -r72 -g20x20");
        // The plate has 20 by 20 pixels and no compression, so an even tint is a run of 400 equal
        // bytes. Half a tint is 0x80, and 0xFF on the yellow plate means that no ink went there.
        EXPECT_NE(folder.Read("plate(Gold).tif").find(std::string(400, '\x80')), std::string::npos);
        EXPECT_NE(folder.Read("plate(Yellow).tif").find(std::string(400, '\xFF')), std::string::npos);

        const Pixels composite = Paint(file);
        // Without plates the ink is mixed from its process colours at half strength: magenta 0.1
        // leaves green at 230, and yellow 0.5 leaves blue at 128.
        EXPECT_NEAR(composite.At(9, 9, 1), 230, 3);
        EXPECT_NEAR(composite.At(9, 9, 2), 128, 3);
    }
}

TEST_F(Interpreter, HandsCustomColoursToASeparatingProgram)
{
    drawing.Add(NewSquare(0, 0, 200), drawing.attributes.AddForColor(CustomColor("Gold", 0, 0.2f, 1, 0, 0.75f)));
    // These stand in for the operators of a separating program. The first packs four inks and the
    // name into an array, so the name is at index 4; the second paints Gold as 1 - 0.75 = 0.25
    // grey, or 64.
    const Pixels plate = Paint(drawing.Write(kWriteLM6, kNoPreview),
                               "/findcmykcustomcolor { 5 array astore } def "
                               "/setcustomcolor { exch 4 get (Gold) eq { 1 exch sub setgray } if } def");
    EXPECT_NEAR(plate.GrayAt(9, 9), 64, 2);
}

TEST_F(Interpreter, SetsCharactersOfTwoBytesInACompositeFont)
{
    // In this mapping the first byte picks a font and the second a character. All 256 entries lead
    // to Courier, so \202A and \340T must come out as a plain A and T, 20 points further apart.
    const std::string font = "/Mincho << /FontType 0 /FMapType 2 /FontMatrix matrix /Encoding [256 { 0 } repeat] "
                             "/FDepVector [/Courier findfont] >> definefont pop";
    const std::string text = "[/_Mincho/Mincho 0 0 1 TZ 0 g 0 To 1 0 0 1 20 80 0 Tp TP /_Mincho 50 Tf 400 Tt "
                             "(\\202A\\340T) Tx TO";
    const Pixels expected = Paint("/Courier findfont 50 scalefont setfont 20 80 moveto 20 0 (AT) ashow showpage");
    EXPECT_EQ(Paint(WithBody(text), font).CountStrangers(expected), 0);
}

TEST_F(Interpreter, MixesInksItselfForAPrinterThatKnowsNone)
{
    // where denies that the two colour operators exist, and calling setcmykcolor anyway runs into
    // an undefined name. The double slash binds the original where as the text is read, so the new
    // one does not call itself.
    const std::string oldPrinter = "/where { dup /setcmykcolor eq 1 index /setcolorspace eq or "
                                   "{ pop false } { //where } ifelse } def /setcmykcolor { refused } def";
    const Pixels page = Paint(WithBody("0.2 0.4 0.6 0.2 k 0 0 m 99 0 l 0 99 l f "
                                       "1 0.4 0 0 (Sea) 0.5 x 0 200 m 99 200 l 0 100 l f"),
                              oldPrinter);
    for (int channel = 0; channel < 3; ++channel) {
        // Black is added to each ink: 1 - (0.2 + 0.2) = 0.6 gives 153. For the custom colour, half
        // of cyan 1 and magenta 0.4 leaves 128 and 204.
        EXPECT_NEAR(page.At(9, kSide - 9, channel), (std::array{153, 102, 51}[channel]), 2);
        EXPECT_NEAR(page.At(9, 9, channel), (std::array{128, 204, 255}[channel]), 2);
    }
}

} // namespace
