/*
 * Checks the text that the artwork writer produces, down to single operators, and that reading it
 * back restores what matters. Most expectations go through Body, which shortens what Drawing2D
 * writes to one line, or through Shapes, which also drops the leading paint. Round trips write in
 * kWriteNative and read the text into the same drawing, whose artwork it replaces. Further tests
 * cover the frame of a whole file, cancelling by the user, and the selection's way through a
 * global memory block.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Text/ArtText.h"
#include "App/IO/Export/WriteArtwork.h"
#include "App/IO/Import/ArtFileReader.h"
#include "App/IO/Streams/FileSpec.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/FileFixtures.h"

#include <gtest/gtest.h>

namespace {

class ArtworkWriter : public testing::Test {
protected:
    // On one line, and without the zeros of whole numbers.
    std::string Body(WriteMode mode = kWriteLM6)
    {
        std::string text = drawing.WriteBody(mode);
        // Numbers are written with four decimals, so 1.0000 becomes 1 while -3.7000 stays as it
        // is. The search goes on from where the five characters were taken out.
        for (std::size_t place = 0; (place = text.find(".0000", place)) != std::string::npos;)
            text.erase(place, 5);
        std::ranges::replace(text, '\n', ';');
        return text;
    }

    // Without the paint that comes first.
    std::string Shapes(WriteMode mode = kWriteLM6) { return Body(mode).substr(Body(mode).find(" d;") + 3); }

    // The flag on the second line, from 1, 0 to 1, 1, makes it a gap in the stroke. The path has a
    // flag of its own saying that it has such gaps, so both are set.
    static ArtPath* NewBrokenTriangle()
    {
        ArtPath* const path = NewPath("0 0 m 1 0 l 1 1 l 0 0 l z");
        path->path.segments[1]->flags |= kSegNoStroke;
        path->path.flags |= kPathHasNoStroke;
        return path;
    }

    FileSurroundings surroundings;
    Drawing2D drawing;
};

TEST_F(ArtworkWriter, FramesAPlainFile)
{
    // The parenthesis in the name has to be escaped in the file. The black of 0.004 appears as
    // 0.0040 in the header but as 0.0000 in the body.
    const ColorValue gold = CustomColor("Go(ld", 0, 0.2f, 1, 0.004f);
    drawing.attributes.dictionary->Add(gold.Clone(), true);
    // Only colours in use are listed in the header, so this one must not turn up there although
    // the dictionary holds it.
    drawing.attributes.dictionary->Add(CustomColor("Unused", 1, 1, 1, 1).Clone(), true);
    drawing.Add(NewPath("-3.7 1 m 10.4 10.6 L"), drawing.attributes.AddForColor(gold));
    // The whole-number box is rounded outwards so that nothing is cut off: -3.7 becomes -4, 10.4
    // and 10.6 become 11. The exact values follow in the high resolution box.
    EXPECT_EQ(drawing.Write(kWriteLM5), R"(%!PS-Zentu-3.0
%%Creator: Zentu Vertiscape 3.0
%%Title:   Zentu Vertiscape Rendering
%%BoundingBox: -4 1 11 11
%%HiResBoundingBox: -3.7000 1.0000 10.4000 10.6000
%%DocumentProcessColors: Cyan Magenta Yellow Black
%%DocumentSuppliedResources: procset Zentu_level2_LM5 1.2 0
%%+ procset Zentu_typography_LM5 1.0 0
%%+ procset Zentu_ColorImage_LM6 1.1 0
%%+ procset Zentu_Lineamentor_LM5 1.0 0
%LM5_FileFormat 3.0
%LM3_ColorUsage: Color
%%CMYKCustomColor: 0.0000 0.2000 1.0000 0.0040 (Go\(ld)
%%TemplateBox: -4 1 11 11
%LM3_TileBox: 0 200 200 0
%LM3_DocumentPreview: None
%%EndComments
%%BeginProlog
%%IncludeResource: procset Zentu_level2_LM5 1.2 0
%%IncludeResource: procset Zentu_typography_LM5 1.0 0
%%IncludeResource: procset Zentu_ColorImage_LM6 1.1 0
%%IncludeResource: procset Zentu_Lineamentor_LM5 1.0 0
%%EndProlog
%%BeginSetup
Zentu_level2_LM5 /initialize get exec
Zentu_Lineamentor_LM5_vars Zentu_Lineamentor_LM5 Zentu_typography_LM5 /initialize get exec
Zentu_ColorImage_LM6 /initialize get exec
Zentu_Lineamentor_LM5 /initialize get exec
%%EndSetup
%LM5_BeginLayer
1 1 1 1 0 0 0 79 128 255 Lb
(Layer 1) Ln
0 A
0 O
0 R
1 i 1 J 1 j 1 w 4 M []0 d
0 G
1 g
%LM3_Note:
0 D
0.0000 0.2000 1.0000 0.0000 (Go\(ld) 0.0000 x
1 J
1 j
4.0000 M
1.0000 w
1.0000 i
[]0.0000 d
-3.7000 1.0000 m
10.4000 10.6000 L
F
LB
%LM5_EndLayer--
%%PageTrailer
gsave annotatepage grestore showpage
%%Trailer
Zentu_Lineamentor_LM5 /terminate get exec
Zentu_ColorImage_LM6 /terminate get exec
Zentu_typography_LM5 /terminate get exec
Zentu_level2_LM5 /terminate get exec
%%EOF
)");
}

TEST_F(ArtworkWriter, WritesOnlyThePaintThatChanges)
{
    PaintAttribute dashed;
    const float lengths[] = {3, 1};
    dashed.SetDash(2, lengths, 2);
    // The second path repeats the paint of the first and so writes none; the third differs only in
    // its dashes and writes just those. A native file names the attribute by its index instead,
    // again only when it changes.
    for (const int32_t index : {0, 0, drawing.attributes.AddUnique(dashed.Clone())})
        drawing.Add(NewPath("0 0 m 1 0 l"), index);
    EXPECT_EQ(Body(), "1 g;0 G;1 J;1 j;4 M;1 w;1 i;[]0 d;0 0 m;1 0 l;B;0 0 m;1 0 l;B;[3 1 ]2 d;0 0 m;1 0 l;B;");
    EXPECT_EQ(Body(kWriteNative), "0 lm;0 0 m;1 0 l;B;0 0 m;1 0 l;B;1 lm;0 0 m;1 0 l;B;");
}

TEST_F(ArtworkWriter, WritesThePaintAgainBehindWhatBringsTheStateBack)
{
    drawing.Add(NewTextArt("I"), 0).SetFlags(kArtMask);
    drawing.Add(NewPath("0 0 m 1 0 l"), 0);
    // Both objects use attribute 0, so the paint would normally be written once. The Q that ends
    // the clipping text discards it, and the writer must forget what it had set.
    EXPECT_NE(Body(kWritePrint).find("Q;1 g;0 G;"), std::string::npos);
}

TEST_F(ArtworkWriter, EndsMasksAndGuidesInTheirOwnWays)
{
    drawing.Add(NewPath("0 0 m 1 0 l", kArtMask | kArtGuide), 0);
    drawing.Add(NewPath("0 0 m 1 0 l 0 0 l z", kArtGuide), 0).ClearFlags(kArtPainted);
    drawing.Add(NewGroup(), 0);
    // Being a mask outweighs being a guide, so the first path ends in h, W and n. The unpainted
    // guide gets its ending in brackets, and the empty group writes nothing.
    EXPECT_EQ(Shapes(), "0 0 m;1 0 l;h;W;n;0 0 m;1 0 l;0 0 l;(n)*;");
}

TEST_F(ArtworkWriter, WritesStrokesWithGapsAsRuns)
{
    drawing.Add(NewBrokenTriangle(), 0);
    // The fill comes first and whole, then each unbroken run is stroked as a path of its own, all
    // inside one group so that they stay together.
    EXPECT_EQ(Shapes(), "u;0 0 m;1 0 l;1 1 l;0 0 l;f;0 0 m;1 0 l;S;1 1 m;0 0 l;S;U;");

    drawing.art->DeleteAll();
    ArtCompound* const compound = new ArtCompound;
    compound->AppendChild(NewBrokenTriangle());
    drawing.Add(compound, 0);
    // The strokes stand behind the compound rather than in it, since the compound's parts are
    // painted as one. Its path is therefore only filled.
    const std::string text = "u;*u;0 lm;0 0 m;1 0 l;1 1 l;0 0 l;f;*U;0 0 m;1 0 l;S;1 1 m;0 0 l;S;U;";
    EXPECT_EQ(Body(kWriteNative), text);
    drawing.Read(drawing.WriteBody(kWriteNative));
    const ArtList& parts = static_cast<ArtGroup*>((*drawing.art)[0])->children;
    // After reading, the flags alone keep the two halves apart: the compound must not gain a
    // stroke, nor the run behind it a fill.
    EXPECT_EQ(parts[0]->GetFlagsDeep() & kArtPainted, kArtFilled) << "though the attribute has both";
    EXPECT_EQ(parts[1]->flags & kArtPainted, kArtStroked);
}

TEST_F(ArtworkWriter, WritesTextInRunsOfOneTrackingAndWidth)
{
    auto& text = static_cast<ArtText&>(drawing.Add(NewTextArt("A(\x82\xA0T", "Mincho"), 0));
    // Positions count characters, not bytes: \x82\xA0 is one in this font, so 1 to 3 takes in the
    // bracket and the character behind it.
    text.buffer.SetSelection(1, 3);
    text.buffer.SetSelectionTracking(20);
    text.SetName("a)");
    // The tracking of 20 is set once for two strings, because a change from one-byte to two-byte
    // characters also ends a run. It goes back to 0 before the T.
    EXPECT_EQ(Shapes(), "0 To;1 0 0 1 0 0 0 Tp;0 Tv;TP;1 TV;/_Mincho 12 Tf;2 Tr;(A) Tx;20 Tt;(\\() Tx;(\\202\\240) Tx;"
                        "0 Tt;(T) Tx;(\\r) TX;TO;");
    EXPECT_EQ(Body(kWriteNative), "0 lm;Mincho 12 fontAttr;1 0 0 1 0 0 1 textMatrix;(A\\(\\202\\240T) textString;"
                                  "1 20 kernPair;2 20 kernPair;(a\\)) Vsc_ArtName;textOutline;");
    EXPECT_NE(drawing.Write(kWriteLM3).find("/caron\nTE\n%LM3_BeginEncoding: _Mincho Mincho\n"
                                            "[/_Mincho/Mincho 0 0 1 TZ\n%LM3_EndEncoding TrueType\n%%EndSetup"),
              std::string::npos);
}

TEST_F(ArtworkWriter, KeepsFontsWhoseNamesMeanSomethingElseInFiles)
{
    // Written bare, 1942 would be taken for a number and end for an operator. The fixture's
    // library holds fonts with these names, so they can be found again on reading.
    for (const char* font : {"#44", "1942", "end"}) {
        drawing.art->DeleteAll();
        drawing.Add(NewTextArt("A", font), 0);
        drawing.Read(drawing.WriteBody(kWriteNative));
        ASSERT_EQ(drawing.art->Count(), 1) << font;
        EXPECT_STREQ(static_cast<ArtText*>((*drawing.art)[0])->textFont.GetPostScriptName(), font);
    }
}

TEST_F(ArtworkWriter, KeepsThePaintOfACompoundThatHoldsOnlyText)
{
    auto* const compound = new ArtCompound;
    compound->AppendChild(NewTextArt("A"));
    compound->SetAttrIndex(&drawing.attributes, 0, false);
    drawing.art->AppendNew(compound);
    // kArtPainted covers both fill and stroke, so comparing with the whole mask asks for both; a
    // plain test for nonzero would accept either one. This line makes sure that the compound had
    // them before it was written.
    ASSERT_EQ(compound->flags & kArtPainted, kArtPainted);
    drawing.Read(drawing.WriteBody(kWriteNative));
    ASSERT_EQ(drawing.art->Count(), 1);
    EXPECT_EQ((*drawing.art)[0]->flags & kArtPainted, kArtPainted);
}

TEST_F(ArtworkWriter, KeepsAPathBothLockedAndHidden)
{
    Art& path = drawing.Add(NewSquare(0, 0), 0);
    path.SetFlags(kArtLocked);
    // The second flag has to join the first, and the file must then carry both, since neither may
    // stand for the other.
    path.SetFlags(kArtHidden);
    drawing.Read(drawing.WriteBody(kWriteNative));
    ASSERT_EQ(drawing.art->Count(), 1);
    EXPECT_TRUE((*drawing.art)[0]->IsLocked() && (*drawing.art)[0]->IsHidden());
}

TEST_F(ArtworkWriter, KeepsTextThatIsScaledToNearlyNothing)
{
    // With four decimals this scale would be written as 0.0000 and the text would collapse on
    // reading, so the matrix needs more digits.
    constexpr float kScale = 0.000025f;
    static_cast<ArtText&>(drawing.Add(NewTextArt("A"), 0)).textMatrix.Scale(kScale, kScale, 1);
    drawing.Read(drawing.WriteBody(kWriteNative));
    ASSERT_EQ(drawing.art->Count(), 1);
    EXPECT_FLOAT_EQ(static_cast<ArtText*>((*drawing.art)[0])->textMatrix.m[0], kScale);
}

TEST_F(ArtworkWriter, WritesPicturesWithEightPixelsToALine)
{
    RasterArt* const picture = new RasterArt;
    picture->raster = new RasterData;
    picture->raster->AllocateRGB(9, 1);
    // Four bytes a pixel with the colours behind the first make byte 33 the red of the ninth
    // pixel. Eight pixels take 48 hex digits, so the ninth starts a new line as AB0000.
    picture->raster->pixels[33] = 0xAB;
    picture->imageMatrix.Scale(18, 3, 1);
    drawing.art->AppendNew(picture);
    EXPECT_EQ(Body(), "%LM5_File:;%LM5_BeginRaster;[2 0 0 3 0 0] 0 0 9 1 9 1 8 3 0 0 0 0 XI;%" + std::string(48, '0') +
                          ";%AB0000;%LM5_EndRaster;F;");
}

TEST_F(ArtworkWriter, LeavesOutWhatMasksHideOfRenderedPictures)
{
    const auto newPicture = [](bool isRendered) {
        RasterArt* const picture = new RasterArt;
        picture->raster = new RasterData;
        picture->raster->AllocateRGB(50, 20);
        picture->raster->isRendered = isRendered;
        picture->imageMatrix.Scale(100, 40, 1); // of 2 points each
        picture->imageMatrix.Translate(0, 40, 0);
        return picture;
    };
    const auto newMasked = [](float x, float y, Art* art) {
        ArtPath* const mask = NewSquare(x, y, 10);
        mask->SetFlags(kArtMask);
        ArtGroup* const group = NewGroup({mask, art});
        group->SetFlags(kArtMask);
        return group;
    };
    // Scaled to 100 by 40 points, the picture has pixels of 2 points, with its upper left corner
    // at 0, 40. The form gives the matrix and then the extent in pixels.
    const std::string whole = "[2 0 0 2 0 40] 0 0 50 20 ";
    // A mask from 21 to 31 touches columns 10 to 15, and two more on each side make 8 to 17: ten
    // columns from x = 16. Rows count down from 40, so 4 to 9 become 2 to 11, starting at y = 36.
    // Two masks leave 29 to 31, which makes six each way. A picture hidden altogether still keeps
    // one column, the last, at x = 98.
    const struct {
        const char* what;
        Art* art;
        std::string form;
        WriteMode mode = kWriteLM6;
    } cases[] = {
        {"without a mask", newPicture(true), whole},
        {"behind one, with what lies close by", newMasked(21, 21, newPicture(true)), "[2 0 0 2 16 36] 0 0 10 10 "},
        {"behind two", newMasked(21, 21, newMasked(29, 29, newPicture(true))), "[2 0 0 2 24 36] 0 0 6 6 "},
        {"in a group", newMasked(21, 21, NewGroup({newPicture(true)})), "[2 0 0 2 16 36] 0 0 10 10 "},
        {"beside what is masked", NewGroup({newMasked(20, 20, NewSquare(0, 0)), newPicture(true)}), whole},
        {"hidden all over", newMasked(200, 0, newPicture(true)), "[2 0 0 2 98 14] 0 0 1 7 "},
        {"placed by the user", newMasked(20, 20, newPicture(false)), whole},
        {"in a document", newMasked(20, 20, newPicture(true)), whole, kWriteNative},
    };
    for (const auto& c : cases) {
        drawing.art->DeleteAll();
        drawing.art->AppendNew(c.art);
        const std::string body = Body(c.mode);
        // The matrix is the first thing in the body to start with [2, as the dashes before it are
        // written as [].
        EXPECT_EQ(body.substr(body.find("[2"), c.form.size()), c.form) << c.what;
    }
}

TEST_F(ArtworkWriter, StopsWithinOneObjectOnceTheUserHasHadEnough)
{
    struct ImpatientUser : UserInterface {
        // The sixth poll is the first to say yes. Nine picture rows or nine squares in a group
        // leave room for that many polls inside a single object.
        bool ProgressPollCancel() override { return ++polls > 5; }
        int polls = 0;
    };
    RasterArt* const picture = new RasterArt;
    picture->raster = new RasterData;
    picture->raster->AllocateRGB(1, 9);
    ArtGroup* const group = new ArtGroup;
    for (int i = 0; i < 9; ++i)
        group->AppendNew(NewSquare(0, 0));
    for (Art* const object : std::initializer_list<Art*>{picture, group}) {
        drawing.art->DeleteAll();
        drawing.art->AppendNew(object);
        ImpatientUser impatient;
        // The user interface is global, so the impatient one must be taken away again before it
        // goes out of scope.
        const ScopedValue<UserInterface*> playing(userInterface, &impatient);
        EXPECT_EQ(FailureTrap::Run([&] { Body(kWritePrint); }), kFailUserCancel);
        // Exactly six polls show that writing stopped at the first yes and did not ask again on
        // its way out.
        EXPECT_EQ(impatient.polls, 6);
    }
}

TEST_F(ArtworkWriter, PutsTheSelectionIntoMemoryFromTheMiddleOfThePage)
{
    drawing.Add(NewSquare(0, 0), 0);
    drawing.Add(NewSquare(100, 200), 0);
    (*drawing.art)[1]->Select(1, 0);
    // The block starts with no bytes, so the writer has to make it grow. The test still owns it
    // and frees it below.
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
    ASSERT_TRUE(WriteArtListAsEps(*drawing.art, drawing.attributes, true, {61, 80, {1, 2}}, block));
    Drawing2D pasted;
    EXPECT_EQ(pasted.Read({std::istreambuf_iterator<char>(*FileSpec::OpenInputStream(block)), {}}, kImportCheckHeader),
              0u);
    // Only the selected square arrives, moved from 100, 200 by 31 and 38. That is about half of
    // the 61 and 80 given above, adjusted by the offset of 1 and 2.
    EXPECT_EQ(Describe(*pasted.art), "69,162");
    GlobalFree(block);

    // With no block to write into, the call has to report failure and also tell the user, whose
    // alerts the fixture collects.
    EXPECT_FALSE(WriteArtListAsEps(*drawing.art, drawing.attributes, false, {}, nullptr));
    EXPECT_EQ(surroundings.alerts, "no memory;");
}

} // namespace
