/*
 * Compares the PostScript that a port writes, piece by piece, with the exact text expected. The
 * fixture first strokes a line, so that the procset, the line settings and the colour are already
 * out, and later pieces hold only what changed. Written returns what came since it was last
 * called, so each check depends on the calls before it. The tests go from numbers, state and
 * colours to filters, errors, held text, images and running out of memory.
 */
#include "Graphics/PostScript/PSWriter.h"
#include "Tests/Graphics/PostScript/PSDocument.h"

namespace {

const std::string kLine = "1 2 moveto\n3 4 lineto\n";

class PSPort : public PSDocument {
protected:
    // The printer knows the first colour and line.
    PSPort()
    {
        PVXStroke(Line());
        first = Written();
    }

    const Page& Line() { return page.M(1, 2).L(3, 4); }
    // The colour's operators come before the path, so cutting at the path leaves just them, or
    // nothing when the printer already has the colour.
    std::string ColorWrittenFor(const PVXColor& color)
    {
        PVXSetColor(page, &color);
        PVXFill(Line());
        const std::string text = Written();
        return text.substr(0, text.find(kLine));
    }

    std::string first;
    const std::string blank = " ", letter = "I";
};

bool Has(const std::string& text, const std::string& part)
{
    return text.find(part) != std::string::npos;
}

// Counts what it sees, and hands it on.
struct CountingFilter : PVXObjectFilter {
    CountingFilter()
    {
        // Notes the kind as a digit and passes the object to the filter below, which must have
        // been filled in when this one was installed. Images end here, since their callback only
        // notes them.
        paint = [](PVXObjectFilter* filter, uint32_t kind, auto... object) {
            auto& self = *static_cast<CountingFilter*>(filter);
            self.seen += std::to_string(kind);
            return self.previous->paint(self.previous, kind, object...);
        };
        image = [](PVXObjectFilter* filter, auto...) { static_cast<CountingFilter*>(filter)->seen += "i"; };
        release = [](PVXObjectFilter* filter) { static_cast<CountingFilter*>(filter)->seen += "."; };
    }

    PVXObjectFilter* previous = nullptr;
    std::string seen;
};

} // namespace

TEST_F(PSPort, WritesNumbersWithFourDecimals)
{
    // One unit is 1/65536: three make 0.000046 and round to 0, four make 0.000061 and round to
    // 0.0001. Small negative values must not become "-0", and the lowest value is held at
    // -32767.9999.
    const std::pair<Fixed, const char*> cases[] = {{-1, "0 "},
                                                   {3, "0 "},
                                                   {-3, "0 "},
                                                   {4, "0.0001 "},
                                                   {0x5555, "0.3333 "},
                                                   {0x18000, "1.5 "},
                                                   {-0x24000, "-2.25 "},
                                                   {100 * kFixedOne, "100 "},
                                                   {0xFFFF, "1 "},
                                                   {0x7FFF8000, "32767.9999 "},
                                                   {INT32_MIN, "-32767.9999 "}};
    PSWriter writer(*page.port, &output, device);
    for (const auto& [value, text] : cases) {
        writer.Number(value);
        EXPECT_EQ(Written(), text);
    }
    PVXMatrix huge;
    PVXSetPVXMatrixFloat(huge, {1e6f, 0, 0, 0.125f, -1234.567f, 1});
    // Measuring counts the characters but writes none, so the matrix appears just once below.
    // Matrices are floats with six significant digits, not four decimals.
    EXPECT_EQ(writer.Measure([&] { writer.Matrix(huge); }), 29);
    writer.Matrix(huge);
    EXPECT_EQ(Written(), "[1e+06 0 0 0.125 -1234.57 1] ");
}

TEST_F(PSPort, WritesOnlyWhatHasChanged)
{
    EXPECT_EQ(first, "1 setlinewidth\n0 setlinecap\n0 setlinejoin\n10 setmiterlimit\n[] 0 setdash\n"
                     "PROCSET true setstrokeadjust\n0 setgray\nfalse setoverprint\n" +
                         kLine + "stroke\n");
    PVXGSave(page);
    // A fill closes its subpaths by itself, so closepath is left out here but written for the
    // stroke.
    PVXFill(Line().Z().Color(0xFF0000));
    PVXGRestore(page);
    // The restore wrote nothing, so the printer is still red and needs no new colour. The fill
    // after it has an empty path and writes nothing either.
    PVXStroke(Line().Z().Color(0xFF0000));
    PVXFill(page);
    EXPECT_EQ(Written(), "1 0 0 setrgbcolor\n" + kLine + "fill\n" + kLine + "closepath\nstroke\n");
}

TEST_F(PSPort, SavesOnlyForAClipAndKnowsWhatARestoreBringsBack)
{
    PVXGSave(page);
    // Only now does the earlier save reach the printer. An empty path must still be written as a
    // clip, since it hides everything.
    PVXClip(page);
    PVXEOClip(Line());
    PVXSetGray(page, kFixedOne);
    PVXFill(page);
    PVXStrokePathClip(Line().Width(2));
    // The printer's gsave came before the gray and the width of 2, so its grestore brings back
    // black and width 1, and the stroke needs neither.
    PVXGRestore(page);
    PVXStroke(Line());
    EXPECT_EQ(Written(), "gsave\nnewpath clip\n" + kLine + "eoclip newpath\n1 setgray\n" + kLine +
                             "fill\n2 setlinewidth\n" + kLine + "strokepath clip newpath\ngrestore\n" + kLine +
                             "stroke\n");
}

TEST_F(PSPort, StrokesInDeviceSpaceWhereTheMatrixLetsIt)
{
    // Both axes scale by 2, so width, dashes and offset can be doubled and written directly: 1
    // becomes 2, and 0.5, -1 becomes 1, 2. Of the twelve dash lengths the first ten are written.
    PVXScale(page, ToFixed(2), ToFixed(-2));
    PVXStroke(page.Dashes({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}, 1).M(0.5, -1).L(1.5, -2));
    EXPECT_EQ(Written(), "2 setlinewidth\n[2 4 6 8 10 12 14 16 18 20 ] 2 setdash\n" + kLine + "stroke\n");
    // Now the axes scale by 2 and 4, and one width no longer fits both. The path stays in device
    // space, and the matrix is put in place for the stroke alone and then taken back. Dashes that
    // are all zero mean a solid line.
    PVXScale(page, kFixedOne, ToFixed(-2));
    PVXStroke(page.Dashes({0, 0}).M(0.5, 0.5).L(1.5, 1));
    EXPECT_EQ(Written(), kLine + "1 setlinewidth\n[] 0 setdash\n"
                                 "PVXHeader /tmpmatrix get currentmatrix [2 0 0 4 0 0] concat\nstroke\nsetmatrix\n");
}

TEST_F(PSPort, WritesColoursAtTheirTint)
{
    const Fixed one = kFixedOne, half = kFixedHalf;
    // Gray and RGB move toward white, 1 - (1 - 0) * 0.5 = 0.5, while the inks of CMYK are
    // multiplied, 0.5 * 0.5 = 0.25. A named colour keeps its inks whole and hands the tint over
    // separately.
    EXPECT_EQ(ColorWrittenFor({"", half, kPVXGray, 0, {0}, one}), "0.5 setgray\n");
    EXPECT_EQ(ColorWrittenFor({nullptr, half, kPVXRGB, 0, {0, one, 0}, one}), "0.5 1 0.5 setrgbcolor\n");
    EXPECT_EQ(ColorWrittenFor({"", half, kPVXCMYK, 0, {one, 0, 0, half}, one}), "0.5 0 0 0.25 setcmykcolor\n");
    EXPECT_EQ(ColorWrittenFor({"a) \\(\n", half, kPVXCMYK, 0, {one, 0, 0, half}, one}),
              "[1 0 0 0.5 (a\\) \\\\\\(\\012)] 0.5 setcustomcolor\n");
    EXPECT_EQ(ColorWrittenFor({"a) \\(\n", half, kPVXCMYK, 0, {one, 0, 0, half}, one}), "");
    EXPECT_EQ(ColorWrittenFor({"", one, kPVXLab, 0, {50 * one, 0, 0}, one}), "0.5 0.5 0.5 setrgbcolor\n");
}

TEST_F(PSPort, LetsAColourServerPaintIfItCan)
{
    PVXServer server = {};
    // The server lives on the stack, so counting references would serve no purpose; setting a gray
    // below takes it off the port before it goes.
    server.AddRef = server.Release = [](PVXServer*) {};
    PVXSetColorServer(page, &server);
    PVXEOFill(Line());
    server.PSPaint = [](uint32_t, const PVXSegment*, int32_t, uint32_t, PVXPort* port, auto writeText) {
        writeText(port, "shade\n");
    };
    PVXFill(Line());
    // The server's PostScript may have changed the printer's colour, so black and the overprint
    // setting are written again although they were known before.
    PVXSetGray(page, 0);
    PVXFill(Line());
    EXPECT_EQ(Written(), kLine + "eofill\n" + kLine + "shade\n0 setgray\nfalse setoverprint\n" + kLine + "fill\n");
}

TEST_F(PSPort, ShowsItsObjectsToFiltersUntilTheirStateEnds)
{
    // Both filters are locals of the test, so the restores must release them before it ends.
    CountingFilter outer, inner;
    const Pixels image(1, 1);
    PVXGSave(page);
    ASSERT_TRUE(PVXInstallObjectFilter(page, &outer, false, &outer.previous));
    PVXStroke(Line());
    PVXGSave(page);
    ASSERT_TRUE(PVXInstallObjectFilter(page, &inner, true, &inner.previous));
    PVXStroke(Line());
    PVXStrokePathClip(Line());
    PVXImage(page, &image.record, &kIdentityFixedMatrix, 0);
    PVXGRestore(page);
    PVXGRestore(page);
    PVXFill(Line());
    // The inner one sees the stroke, the clip and the image, then its release.
    EXPECT_EQ(inner.seen, "20i.");
    // The 4 is the stroke before the inner filter came; 2 and 0 are what that one passed on. The
    // image stopped there, and the last fill comes after both are released.
    EXPECT_EQ(outer.seen, "420.");
}

TEST_F(PSPort, DoesNothingFromAnErrorUntilItIsAsked)
{
    // Room for two more bytes cuts the path off right after "1 ". Later fills add nothing, even
    // once there is room again and the error has been asked for.
    stream.room = stream.bytes.size() + 2;
    PVXFill(Line());
    stream.room = SIZE_MAX;
    PVXFill(Line());
    EXPECT_EQ(Written(), "1 ");
    EXPECT_TRUE(PVXGetError(page));
    PVXGRestore(page);
    EXPECT_TRUE(PVXGetError(page));
    PVXFill(Line());
    EXPECT_EQ(Written(), "");
}

TEST_F(PSPort, SharesItsProcsetWithTheDocument)
{
    PVXClip(Line());
    EXPECT_TRUE(PVXEndPSPage(device));
    EXPECT_EQ(Written(), "gsave\n" + kLine + "clip newpath\ngrestore\n");
    // The device hands out the same port again, so `page` can go on drawing. Colour is written
    // anew for the new page, but the procset is not.
    EXPECT_EQ(PVXBeginPSPage(device), page.port);
    PVXFill(Line());
    EXPECT_EQ(Written(), "0 setgray\nfalse setoverprint\n" + kLine + "fill\n");

    PVXPSDevice* const other = PVXNewPSDevice(page.memory, &output);
    // The first port brings the procset, the second finds it in the document, and the flush then
    // removes it, so the third has to bring it again.
    for (const bool isFirst : {true, false, true}) {
        const Detour second(page, PVXNewPSPort(page.memory, nullptr, &output, other));
        PVXFill(Line());
        PVXDeletePort(page);
        EXPECT_EQ(Has(Written(), "PROCSET"), isFirst);
        if (!isFirst) {
            PVXFlushPSResources(other, false); // the port that made it is gone
            EXPECT_EQ(Written(), "userdict /PVXHeader undef\n");
        }
    }
    PVXDeletePSDevice(other);
}

// ---- Text

TEST_F(PSPort, HoldsFilledTextBackUntilAnythingElseComes)
{
    const PVXShowRecord text = font.Text(blank, 1, 0, 0);
    PVXShow(page.Color(0xFF0000), &text, kPVXShowFill);
    PVXShow(page, &text, kPVXShowFill);
    EXPECT_EQ(Written(), "");
    // Black was the printer's colour while the text was held back. Writing the text sets red
    // first, so black must be compared only after that, or the line would come out red.
    PVXSetGray(page, 0); // the colour that the printer has
    PVXFill(Line());
    EXPECT_EQ(Written(), "1 0 0 setrgbcolor\n% 2 runs\nfill\nfill\n0 setgray\n" + kLine + "fill\n");

    PVXGSave(page);
    PVXClip(page);
    PVXShow(page, &text, kPVXShowFill);
    // A new colour ends the run, and the restore must write the held text before its grestore, or
    // it would lose its clip and colour.
    PVXShow(page.Color(0xFF0000), &text, kPVXShowFill);
    PVXGRestore(page);
    EXPECT_EQ(Written(), "gsave\nnewpath clip\n% 1 runs\nfill\n1 0 0 setrgbcolor\n% 1 runs\nfill\ngrestore\n");
}

TEST_F(PSPort, TextGoesOnFromItsEnd)
{
    PVXShowRecord text = font.Text(blank, 1, 0, 0);
    text.flags = 0;
    PVXShow(page, &text, kPVXShowFill);
    // Unlike a raster port, this one reports an error when text has no current point to start
    // from.
    EXPECT_TRUE(PVXGetError(page));
    PVXScale(page, ToFixed(2), ToFixed(2));
    // The blank is 6 wide, so the text ends at 1 + 6 = 7, which the scale of 2 turns into 14. The
    // line then starts there.
    PVXShow(page.M(1, 1), &text, kPVXShowFill | kPVXShowKeepEnd);
    PVXFill(page.L(0, 0));
    EXPECT_EQ(Written(), "% 1 runs\nfill\n14 2 moveto\n0 0 lineto\nfill\n");
}

TEST_F(PSPort, StrokesAndClipsTextThroughTheFontServerOrAsOutlines)
{
    const PVXShowRecord text = font.Text(letter, 1, 0, 7);
    for (const bool writesPaths : {true, false}) {
        font.writesPaths = writesPaths;
        PVXGSave(page);
        PVXShow(page, &text, kPVXShowFill | kPVXShowStroke | kPVXShowClip);
        PVXGRestore(page);
        const std::string written = Written();
        EXPECT_TRUE(written.starts_with("% 1 runs\n"));
        // The fill goes out as text. Stroke and clip share one path, either from the font server
        // or as outlines.
        EXPECT_EQ(Has(written, "fill\ngsave\n% glyphs\n"), writesPaths);
        // Stroking uses up the path, so it happens inside its own gsave to leave the path for the
        // clip.
        EXPECT_TRUE(written.ends_with("closepath\ngsave stroke grestore clip newpath\ngrestore\n")) << written;
    }
}

// ---- Images

TEST_F(PSPort, WritesAnImageInTheVersionsThatThePrinterMayNeed)
{
    const Pixels image(300, 2, kPVXRGB, 24, 0xAB);
    // Hex digits, with a line break after every 127 bytes and after the last one.
    const auto lines = [](size_t bytes) {
        std::string text;
        for (size_t i = 1; i <= bytes; ++i)
            text += i % 127 && i < bytes ? "ab" : "ab\n";
        return text;
    };
    const std::string head = "300 2 8 [1 0 0 1 0 0] [currentfile 300 string /readhexstring load /pop load] cvx ";
    // 300 * 2 pixels make 600 bytes of gray and three times as many of colour.
    const std::string gray = head + "image\n" + lines(600), color = head + "false 3 colorimage\n" + lines(1800);
    const std::pair<int32_t, std::string> cases[] = {
        {kPVXPSColor, color},
        {kPVXPSGrayOnly, gray},
        {0, gray + color},
        {kPVXPSColorUnknown,
         "% This grayscale version of the image shows only on\n% printers which do not support color image data\n"
         "/colorimage where {pop " +
             std::to_string(gray.size() - 1) + " PVXHeader /skip get exec}if\n" + gray +
             "% This color version of the image shows only if the\n"
             "% previous grayscale version of this image did not show\n/colorimage where {pop}{" +
             std::to_string(color.size() - 1) + " PVXHeader /skip get exec}ifelse\n" + color}};
    for (const auto& [level, text] : cases) {
        output.colorLevel = level;
        PVXImage(page, &image.record, &kIdentityFixedMatrix, 0);
        EXPECT_EQ(Written(), text) << level;
    }
}

TEST_F(PSPort, WritesMasksInTheCurrentColourAndNoLabImages)
{
    const PVXFixedMatrix enlarged = MatrixOf(1024, 0, 0, 1, 0, 0);
    Pixels deep(9, 1, kPVXGray, 8, 200);
    const Pixels lab(1, 1, kPVXLab, 32);
    // One bit per pixel remains: 200 gives 1 and 100 gives 0, so the nine pixels read 10111111 1,
    // padded to bf80. The polarity of false paints the zeros, thus the dark pixel.
    deep.Set(1, 0, 100);
    PVXImage(page, &lab.record, &enlarged, 0);
    PVXImage(page.Color(0xFF0000), &deep.record, &enlarged, kPVXImageMask);
    EXPECT_EQ(Written(), "1 0 0 setrgbcolor\n9 1 false [0.000976562 0 0 1 0 0] [currentfile PVXHeader /str256 get 0 2 "
                         "getinterval /readhexstring load /pop load] cvx imagemask\nbf80\n");
}

TEST_F(PSPort, GivesEveryBlockBackWhereverMemoryFails)
{
    // Allows one more block each round, so that every allocation gets its turn to fail. The page
    // may be incomplete only if the allowance was used up, and the loop ends with the first round
    // that has some left.
    for (int allowed = 0;; ++allowed) {
        TestMemory memory;
        memory.allowed = allowed;
        PVXPSDevice* const dry = PVXNewPSDevice(memory, &output);
        if (PVXPort* const port = dry ? PVXBeginPSPage(dry) : nullptr) {
            const Detour toDry(page, port);
            DrawSamplePage(page, font);
            const bool isWhole = PVXEndPSPage(dry);
            EXPECT_TRUE(isWhole || memory.allowed == 0) << allowed;
        }
        PVXDeletePSDevice(dry);
        // Stops the test at the first leak. The device is deleted before the count, even when it
        // could not be made.
        ASSERT_EQ(memory.blocks, 0) << allowed;
        if (memory.allowed > 0)
            break;
    }
}
