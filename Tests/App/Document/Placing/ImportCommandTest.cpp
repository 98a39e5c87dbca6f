/*
 * Brings artwork, bitmap files and colours into a document by way of the import commands, then
 * looks at what came of it: the object and its name, the attribute table, the custom colours and
 * the screen. Place writes the sample into the test's folder, answers the file dialog and chooses
 * the command. Many tests go on to undo and redo, since an import adds paint to tables that the
 * rest of the document shares.
 */
#include "App/Document/Placing/ImportCommand.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/Framework/Services/Alerts.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Document/Placing/SampleFiles.h"

#include <sstream>

namespace {

constexpr uint32_t kAllFormats = 99; // an entry behind the last one stands for them

using PlacingInScene = TransferFixture;

TEST_F(PlacingInScene, ArtworkBecomesASelectedObjectThatIsUndoneWithItsPaint)
{
    AddBox({200, 0, 0});
    Choose(kMenuSelectAll);
    // Counted before the import, so that undo can be held to taking the paint out along with the
    // object.
    const int attributes = AttributeCount();
    Place(SeaSquare(), "a name that is longer than objects have.lm");
    ASSERT_EQ(Selected(), "1");
    // A name is cut after 31 characters.
    EXPECT_STREQ(Object(1).GetName(), "a name that is longer than obje");
    EXPECT_NEAR(Object(1).Bounds().GetCenter().x, 0, 1.5);
    EXPECT_NEAR(Object(1).Bounds().GetCenter().y, 0, 1.5);
    EXPECT_EQ(CyanOfSea(), 1);
    EXPECT_EQ(StalePixels(), 0);

    Choose(kMenuUndo);
    EXPECT_EQ(ObjectCount(), 1);
    EXPECT_EQ(AttributeCount(), attributes);
    Choose(kMenuRedo);
    EXPECT_STREQ(FillOf(1).GetName(), "Sea");
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(PlacingInScene, WhatAMaskLeavesOfArtworkComesIntoTheMiddle)
{
    // The clip is 100 points wide and the filled rectangle 900. Centred by what the clip leaves,
    // the art reaches from -50 to 50; by the whole rectangle, its visible part would lie far to
    // the left.
    Place("%!PS-Zentu-3.0\nq 0 0 m 0 100 L 100 100 L 100 0 L 0 0 L h W n\n"
          "0 1 1 0 k 0 0 m 0 100 L 900 100 L 900 0 L 0 0 L f Q\n%%EOF\n");
    ChooseViewType(kViewNameVector);
    // The fill is magenta and yellow, so its blue, the low byte, is dark where it is painted. The
    // points lie five to either side of the edges at -50 and 50.
    for (const auto& [x, isPainted] : {std::pair(-55, false), {-45, true}, {45, true}, {55, false}})
        EXPECT_EQ((screen->PixelAt(OnScreen({float(x), 10, 0})) & 0xFF) < 0x80, isPainted) << x;
}

TEST_F(PlacingInScene, AColourThatTheDocumentHasStaysAndTheArtworkTakesIt)
{
    // Both files call their colour "Sea". The first brings it in with a cyan of 1, and the second,
    // which asks for 0.25, has to take that one.
    Place(SeaSquare("1"));
    Place(SeaSquare("0.25"));
    EXPECT_EQ(CyanOfSea(), 1);
    EXPECT_EQ(FillOf(0).c, 1);
    EXPECT_EQ(FillOf(1).c, 1);
    EXPECT_STRNE(Object(0).GetName(), Object(1).GetName());
}

TEST_F(PlacingInScene, PaintStaysAsItWasWhenMemoryRunsOutInAPattern)
{
    PaintAttributeTable paint;
    paint.dictionary = new CCDict;
    // Each round lets one more allocation succeed before the failure, until the reading ends
    // without meeting it. So every allocation on the way has failed once.
    for (int successes = 0;; successes++) {
        std::istringstream text(PatternedSquare());
        std::unique_ptr<ArtList> art;
        uint32_t status = 0;
        const AllocationFault fault(successes, 1);
        const ImportResult result = ReadArtwork(text, paint, art, status);
        if (!fault.Struck())
            break;
        // Paint may stay in the table after another result, but not after the import has given up
        // for lack of memory.
        EXPECT_TRUE(result != kImportNoMemory || paint.Count() == 0) << successes;
        paint.DeleteAll();
    }
}

TEST_F(PlacingInScene, PaintThatOthersHaveAddedMeanwhileSurvivesUndoAndRedo)
{
    AddBox({200, 0, 0});
    AnswerAlert(kAlertYes); // of the pattern, and of its tiles
    AnswerAlert(kAlertYes);
    Place(PatternedSquare());
    Choose(kMenuUndo);
    // Paint goes straight to the attribute table and is no command, so the redo stays available.
    // The entry it adds comes between the undo and the redo, which therefore can't count on
    // finding the table as the import left it.
    Paint(0, ColorValue::Gray(0.25f));
    Choose(kMenuRedo);
    const Pattern* const pattern = FillOf(*ArtOf(1)[0]).pattern;
    ASSERT_TRUE(pattern);
    // The triangle of the tile is pure magenta. Any other value would mean that the art inside the
    // pattern points at the wrong entry after the redo.
    EXPECT_EQ(FillOf(*pattern->artwork->children[pattern->artwork->children.Count() - 1]).m, 1);

    Paint(0, ColorValue::Gray(0.75f));
    const int attributes = AttributeCount();
    Choose(kMenuUndo);
    EXPECT_EQ(FillOf(0).c, 0.75f);
    Choose(kMenuRedo);
    EXPECT_EQ(AttributeCount(), attributes);
    EXPECT_EQ(FillOf(*ArtOf(1)[0]).pattern, pattern);
}

TEST_F(PlacingInScene, ABitmapFileIsKnownByItsContent)
{
    Place(BitmapFileOf(TwoByTwoDib()), "picture.lm");
    EXPECT_EQ(PixelsOf(PictureOf(0)), kTwoByTwo);
    EXPECT_EQ(PictureOf(0)->NameOrEmpty(), LoadObjectName(kNameOfPicture)) << "in its artwork window";
}

TEST_F(PlacingInScene, ARefusedFileIsToldOfAndLeavesNothing)
{
    // 70 bytes: 14 of file header, 40 of info header and two rows of 8.
    const std::string good = BitmapFileOf(TwoByTwoDib());
    // Overwrites bytes in place, so the file keeps its length and differs in that one field.
    const auto with = [&good](std::size_t at, std::string bytes) {
        return std::string(good).replace(at, bytes.size(), bytes);
    };
    // The pixels of the good file begin at 54. The cases put them at 127, behind its 70 bytes, or
    // at 2 or 32, within the headers. The size that wraps is 65536 x 65536: at three bytes a pixel
    // that is 3 * 2^32, which is 0 in 32 bits. Its bytes contain zeros and so need their count
    // beside them.
    const struct {
        const char* what;
        std::string content;
        int error;
    } cases[] = {
        {"no known format", "some text", kErrorUnknownFormat},
        {"empty", "", kErrorUnknownFormat},
        {"reserved word", with(6, "\1"), kErrorUnknownFormat},
        {"pixels behind the end", with(10, "\x7f"), kErrorUnknownFormat},
        {"pixels in the file header", with(10, "\2"), kErrorUnknownFormat},
        {"pixels in the info header", with(10, "\x20"), kErrorUnknownFormat},
        {"short header", with(14, "\x0c"), kErrorUnknownFormat},
        {"a row is missing", good.substr(0, good.size() - 8), kErrorUnknownFormat},
        {"a size that wraps", with(18, {"\0\0\1\0\0\0\1\0", 8}), kErrorUnknownFormat},
        {"compressed", with(30, "\1"), kErrorBitmapKind},
        {"16 colors", with(28, "\4"), kErrorBitmapKind},
        {"another program's PostScript", "%!PS-3.0\n0 0 moveto 9 9 lineto stroke\n%%EOF\n", kErrorForeignPostScript},
        {"colours, but no art", SeaSquare().substr(0, SeaSquare().find("0 0 m")), kErrorForeignPostScript},
    };
    const int attributes = AttributeCount();
    for (const auto& c : cases) {
        AnswerAlert(kAlertYes);
        Place(c.content);
        EXPECT_TRUE(WasTold(kStringsErrors, c.error)) << c.what;
    }
    EXPECT_EQ(ObjectCount(), 0);
    EXPECT_EQ(AttributeCount(), attributes);
    EXPECT_EQ(CyanOfSea(), -1);
    EXPECT_FALSE(Doc().CanUndo());
}

TEST_F(PlacingInScene, ImportedColorsReachWhatIsPaintedWithThem)
{
    Place(SeaSquare("1"));
    SaveAs("sea.vsc");
    NewDocument();
    Place(SeaSquare("0.25"));
    folder.Write("sea.lm", SeaSquare("1"));
    // The colours come once from artwork and once from a saved document. The undo at the end of a
    // round restores 0.25, so the second source starts from the same state as the first.
    for (const char* source : {"sea.lm", "sea.vsc"}) {
        SCOPED_TRACE(source);
        AnswerFileDialog(source, kAllFormats);
        Choose(kMenuImportColors);
        EXPECT_EQ(CyanOfSea(), 1);
        EXPECT_EQ(FillOf(0).c, 1);
        Choose(kMenuUndo);
        EXPECT_EQ(CyanOfSea(), 0.25f);
        EXPECT_EQ(FillOf(0).c, 0.25f);
    }
}

} // namespace
