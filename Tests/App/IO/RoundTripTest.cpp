/*
 * Writes drawings and documents to text, reads the text back and compares a digest of each side.
 * Other cases put a strain on the way between the two: a stream that fills up, text cut short,
 * allocations that are refused. Failures that end a call are caught by FailureTrap::Run, while
 * milder ones come back as status bits of the read. Content comes from fixed seeds or small
 * shapes, so the seed, version or byte count in a failed assertion is enough to repeat its case.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/IO/Export/WriteArtwork.h"
#include "App/IO/Import/ArtFileReader.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/ContentDigest.h"
#include "Tests/App/IO/ForeignArtwork.h"
#include "Tests/App/IO/RandomContent.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

class RoundTrip : public testing::Test {
protected:
    static void FillAtRandom(Drawing2D& drawing, unsigned seed, int count)
    {
        RandomContent content(seed, drawing.attributes);
        // The Fill for an art list adds no attributes, unlike that for a document, so they have to
        // be in the table first.
        content.AddAttributes();
        content.Fill(*drawing.art, count);
    }

    // A member, so that it is there before the test body makes any content and outlives the
    // drawings in it.
    FileSurroundings surroundings;
};

TEST_F(RoundTrip, EveryLevelOfArtworkComesBack)
{
    for (unsigned seed = 0; seed < 60; ++seed)
        for (const WriteMode mode : {kWriteLM3, kWriteLM4, kWriteLM5, kWriteLM55, kWriteLM6}) {
            // The seed picks the preview, which spares a third loop: over 60 seeds each of the
            // four kinds meets each level 15 times.
            const PreviewKind kPreviews[] = {kPlainFile, kNoPreview, kBitmapPreview, kColorPreview};
            Drawing2D written, read;
            FillAtRandom(written, seed, 8);
            const uint32_t status = read.Read(written.Write(mode, kPreviews[seed % 4]), kImportCheckHeader);
            // Random art may raise these two bits without harm to the round trip; any other bit
            // fails the test.
            ASSERT_EQ(status & ~(kReadWideStrokes | kReadDashes), 0u) << "seed " << seed << ", mode " << mode;
            ASSERT_EQ(ContentDigest(written, mode).FirstDifference({read, mode}), "") << "seed " << seed;
        }
}

TEST_F(RoundTrip, ArtworkComesBackWithoutItsComments)
{
    for (const WriteMode mode : {kWriteLM3, kWriteLM4, kWriteLM5, kWriteLM55, kWriteLM6})
        for (const PreviewKind preview : {kPlainFile, kNoPreview}) {
            Drawing2D written, read;
            written.Add(NewPath("0 0 m 0 9 l 9 9 l 0 0 l"), 0);
            std::istringstream lines(written.Write(mode, preview));
            // Cutting each line at its first percent sign takes the written header away too, so a
            // new one goes in front for kImportCheckHeader. A line without the sign stays whole,
            // since find then gives npos and substr takes all.
            std::string text = "%!PS-3.0\n";
            for (std::string line; std::getline(lines, line);)
                text += line.substr(0, line.find('%')) + '\n';
            EXPECT_EQ(read.Read(text, kImportCheckHeader), 0u) << "mode " << mode << ", preview " << preview;
            EXPECT_EQ(read.art->Count(), 1) << "mode " << mode << ", preview " << preview;
        }
}

TEST_F(RoundTrip, CopiesKeepTheirNamesAndTheResolutionAndStrokesOfTheirPictures)
{
    Drawing2D written, read;
    // A named group of a path, a compound path and a picture. The escaped brackets must come back
    // bare, as "House (old)". The path behind %Vsc_PictureStroke does not become a fourth child:
    // it shows up as kArtStroked on the picture.
    const std::string art = "u (House \\(old\\)) Vsc_ArtName\n0 g 0 0 m (Roof) Vsc_ArtName\n5 5 L 9 0 L f\n"
                            "*u (Window) Vsc_ArtName\n1 1 m 2 2 L 3 1 L f\n*U\n"
                            "%LM5_BeginRaster\n(Photo) Vsc_ArtName\n%Vsc_Resolution: 300\n"
                            "[4 0 0 4 1 9] 0 0 1 1 1 1 8 3 0 0 0 0 XI\n%FF0000\n%LM5_EndRaster\nF\n"
                            "%Vsc_PictureStroke\n0 G 1 9 m 5 9 L 5 5 L 1 5 L s\nU\n";
    written.Read(art);
    // The block starts with no bytes and grows while the art is written. Being moveable, it has an
    // address only between GlobalLock and GlobalUnlock, so the read must end before the unlocking.
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
    ASSERT_TRUE(WriteArtListAsEps(*written.art, written.attributes, false, {}, block));
    read.Read({static_cast<const char*>(GlobalLock(block)), GlobalSize(block)}, kImportCheckHeader);
    GlobalUnlock(block);
    GlobalFree(block);

    // The counts are asserted, not just expected, because the unchecked casts and indexing behind
    // them rely on them.
    ASSERT_EQ(read.art->Count(), 1);
    const auto& house = static_cast<const ArtComplex&>(*(*read.art)[0]);
    EXPECT_STREQ(house.GetName(), "House (old)");
    ASSERT_EQ(house.children.Count(), 3);
    for (const auto& [index, name] : {std::pair(0, "Roof"), {1, "Window"}, {2, "Photo"}})
        EXPECT_STREQ(house.children[index]->GetName(), name);
    EXPECT_EQ(static_cast<const RasterArt*>(house.children[2])->resolution, 300);
    EXPECT_TRUE(house.children[2]->flags & kArtStroked);
}

TEST_F(RoundTrip, EveryVariantOfADocumentComesBack)
{
    for (unsigned seed = 0; seed < 150; ++seed)
        for (const int32_t version : {kVersionZV3D, kVersionZV3E, kVersionZV3F}) {
            Document3D written, read;
            RandomContent(seed, written.attributes).Fill(written, 4);
            // No bit is masked here: a document has to come back with a status of zero.
            ASSERT_EQ(read.Read(written.Write(version)), 0u) << "seed " << seed << ", version " << version;
            ASSERT_EQ(ContentDigest(written, version).FirstDifference({read, version}), "")
                << "seed " << seed << ", version " << version;
        }
}

TEST_F(RoundTrip, ADocumentThatCannotBeWrittenToItsLastByteFails)
{
    Document3D document;
    // A count of 0 keeps the document small, since it is written once for each of its bytes; the
    // two objects below bring in text and a solid.
    RandomContent(5, document.attributes).Fill(document, 0);
    document.scene.AddNewChild(NewPlacedArt("text", {NewTextArt("A")}));
    document.scene.AddNewChild(NewSolid("face", {NewRegion("0 0 m 0 9 l 9 9 l 0 0 l")}));
    const std::size_t size = document.Write(kVersionZV3F).size();
    // Only the last round, with room for exactly size bytes, may succeed. The round before it, one
    // byte short, shows that a failure in the very last write is noticed as well.
    for (std::size_t room = 0; room <= size; ++room) {
        OStrm3D stream(std::make_unique<FillingStream>(room), kVersionZV3F);
        const int failure = FailureTrap::Run([&] { WriteNativeDocument(stream, document.Parts()); });
        ASSERT_EQ(failure, room < size ? kFailDiskFull : kFailNone) << room;
    }
}

TEST_F(RoundTrip, ArtworkThatCannotBeWrittenToItsLastByteFails)
{
    // What WriteArtworkFile puts out beyond the text of drawing.Write. The sum must be exact: if
    // too small, the last round still fails for lack of room; if too large, a round that expects a
    // full disk succeeds.
    constexpr std::size_t kSecondHeader = 30;
    Drawing2D drawing;
    drawing.Add(NewTextArt("AT"), drawing.attributes.AddForColor(CustomColor("Gold", 0, 0.2f, 1, 0)));
    const std::size_t size = drawing.Write(kWriteLM6, kColorPreview).size() + kSecondHeader;
    for (std::size_t room = 0; room <= size; ++room) {
        FillingStream stream(room);
        // Made anew in each round, so that nothing left by a failed write reaches the next.
        PsOutput output;
        output.previewKind = kColorPreview;
        output.printRect = {0, 0, 200, 200};
        const int failure =
            FailureTrap::Run([&] { WriteArtworkFile(stream, output, *drawing.art, drawing.attributes); });
        ASSERT_EQ(failure, room < size ? kFailDiskFull : kFailNone) << room;
    }
}

TEST_F(RoundTrip, ADocumentCutInsideARecordSaysSoAndKeepsWhatCameBefore)
{
    Document3D written;
    RandomContent(1, written.attributes).Fill(written, 0);
    written.scene.AddNewChild(NewCube("first"));
    written.scene.AddNewChild(NewGroup3D("second", {NewCube("cube"), NewPlacedArt("text", {NewTextArt("A")})}));
    const std::string text = written.Write(kVersionZV3F);
    // The first cut falls right behind the word "ggroup", the last one inside the final "end",
    // leaving "en". All cuts thus lie behind the first cube, which must survive each of them.
    for (std::size_t size = text.find("ggroup") + 6; size < text.rfind("end #art") + 3; ++size) {
        Document3D read;
        ASSERT_TRUE(read.Read(text.substr(0, size)) & kLostEnd) << text.substr(size - 20, 20);
        ASSERT_STREQ(read.scene.children[0]->GetName(), "first");
    }
}

TEST_F(RoundTrip, ArtworkReadInLittleMemorySaysWhatItLacksAndLeaksNothing)
{
    // Taken before anything is read, as the level to which each round has to return.
    const unsigned objects = CountSceneObjects();
    Drawing2D whole;
    whole.Read(kForeignArtwork, kImportCheckHeader);
    const int32_t leaves = whole.art->CountLeavesAll(0);
    // The art of the full read counts as scene objects too, so it must go before the rounds
    // compare with the number above.
    whole.art.reset();
    whole.attributes.DeleteAll();
    for (int successes = 0;; ++successes) {
        {
            // The inner block ends the life of the drawing before the objects are counted. The
            // alerts live in the fixture and are cleared, or those of an earlier round would
            // excuse this one.
            Drawing2D drawing;
            surroundings.alerts.clear();
            // Lets this many allocations pass and then refuses one, so the refusal moves one step
            // further each round. The loop ends once a read finishes before reaching it.
            const AllocationFault fault(successes, 1);
            const uint32_t status = drawing.Read(kForeignArtwork, kImportCheckHeader);
            if (!fault.Struck())
                break;
            // With neither a status bit nor an alert the reader claims to have coped, so then all
            // leaves must be there.
            if (!(status & kReadOutOfMemory) && surroundings.alerts.empty()) {
                ASSERT_EQ(drawing.art->CountLeavesAll(0), leaves) << successes;
            }
        }
        ASSERT_EQ(CountSceneObjects(), objects) << successes;
    }
}

TEST_F(RoundTrip, ADocumentReadInLittleMemoryFailsAsAWhole)
{
    std::string text;
    {
        // Lives in a block of its own, so that its objects are gone before the count below.
        Document3D written;
        RandomContent(3, written.attributes).Fill(written, 3);
        text = written.Write(kVersionZV3F);
    }
    const unsigned objects = CountSceneObjects();
    // Steps of three try the refusals at 0, 3, 6 and so on, which keeps the number of reads down.
    for (int successes = 0;; successes += 3) {
        // Made ahead of the fault, so that its own allocations are not among those counted.
        NativeReader reader(std::make_unique<std::istringstream>(text));
        const AllocationFault fault(successes);
        const int failure = FailureTrap::Run([&] {
            // Inside the trapped call, so that a half-read document is gone when the objects are
            // counted.
            Document3D read;
            reader.ReadObject(read.Parts());
        });
        ASSERT_EQ(failure, fault.Struck() ? kFailOutOfMemory : kFailNone) << successes;
        ASSERT_EQ(CountSceneObjects(), objects) << successes;
        if (!fault.Struck())
            break;
    }
}

} // namespace
