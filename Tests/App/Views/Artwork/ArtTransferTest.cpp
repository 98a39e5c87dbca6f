/*
 * Brings art into a drawing and out of it by file, clipboard, dragging, export and printing, and
 * checks that its paint comes along. Art refers to its paint by an index into the document's
 * attribute table, so several tests look at the table as well as the items. Small files written
 * into the test's folder or held in strings serve as sources.
 */
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Dragging/DragData.h"
#include "App/Document/Dragging/DroppedData.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Placing/ImportCommand.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class ArtTransfer : public ObjectWindowFixture {
public:
    // Writes the content to a file and imports it as a command, so that it can be undone. The same
    // file is written anew by each call.
    void Place(const std::string& content, const ImportPlace& place = {})
    {
        folder.Write("art", content);
        const FileSpec file(folder.Program("art").c_str());
        Front().DoCommand(NewImportCommand(Front(), ImportSource::OfFile(file, 0), place));
        Wait();
    }

    PaintAttributeTable& Paint() { return *Front().GetArtworkAttributes(); }
    std::string FillName(int index)
    {
        // The item holds only an index; the name belongs to the fill colour of the attributes
        // found there. A colour without a name gives an empty string.
        const char* const name = Paint()[Items()[index]->GetAttrIndex()].fillColor.GetName();
        return name ? name : "";
    }
};

TEST_F(ArtTransfer, PlacedArtIsUndoneAndRedoneWithItsPaintWhateverOthersHaveAdded)
{
    OpenNewArtwork();
    const int attributes = Paint().Count();
    Place(SeaSquare(), {.centreInView = false});
    EXPECT_TRUE(Items()[0]->IsSelected());
    EXPECT_EQ(StalePixelsInFront(), 0);
    const std::string extent = Extent();
    Choose(kMenuUndo);
    EXPECT_TRUE(Items().IsEmpty());
    // Undoing takes back the paint that came with the art, not just the art.
    EXPECT_EQ(Paint().Count(), attributes);

    // Another entry is added while the placing is undone, so the redone art cannot rely on the
    // index it had before. The name shows whether it has found its own paint again.
    Paint().AddForColor(ColorValue::Gray(0.25f));
    Choose(kMenuRedo);
    EXPECT_EQ(FillName(0), "Sea");
    EXPECT_EQ(Extent(), extent);
    EXPECT_EQ(StalePixelsInFront(), 0);

    Place(BitmapFileOf(TwoByTwoDib()));
    EXPECT_EQ(PixelsOf(static_cast<RasterArt*>(Items()[1])), kTwoByTwo);
    EXPECT_TRUE(Items()[1]->GetName());
    EXPECT_FALSE(Items()[0]->IsSelected());
}

TEST_F(ArtTransfer, GuidesSayWhereTheOriginIsAndGo)
{
    OpenNewArtwork();
    // A line from 0,0 to 20,40, marked as a guide.
    const std::string guide = "%!PS-Zentu-3.0\n0 0 m 20 40 L (N) *\n";
    Place(guide + "%%EOF\n", {.guideMode = true});
    // With nothing but a guide in the file no art remains to be placed, so there is no step to
    // undo.
    EXPECT_FALSE(Front().CanUndo());
    Place(guide + "0 0 m 0 100 L 100 100 L 0 0 L f\n%%EOF\n", {.guideMode = true});
    ASSERT_EQ(Items().Count(), 1);
    // The middle of the guide, 10,20, becomes the origin, which moves the square from 0 0 100 100
    // to -10 -20 90 80.
    EXPECT_EQ(Extent(), "-10 -20 90 80");

    Choose(kMenuClear);
    // The same guide and square, now as a group: the guide still sets the origin and is left out,
    // while the square is kept.
    Place("%!PS-Zentu-3.0\nu\n0 0 m 20 40 L (N) *\n0 0 m 0 100 L 100 100 L 0 0 L f\nU\n%%EOF\n", {.guideMode = true});
    ASSERT_EQ(Items().Count(), 1) << "what is grouped with a guide stays";
    EXPECT_EQ(Extent(), "-10 -20 90 80");
}

TEST_F(ArtTransfer, ArtIsCutPastedAndDroppedWithItsColours)
{
    OpenNewArtwork();
    Place(SeaSquare());
    Choose(kMenuCut);
    EXPECT_TRUE(Items().IsEmpty());
    EXPECT_TRUE(app->clipboard->HasData(kStorePicture));
    Choose(kMenuPaste);
    ASSERT_EQ(Items().Count(), 1);
    EXPECT_EQ(FillName(0), "Sea");

    const OwnedBlock dragged(RenderLMDragData(Front()));
    // The drop point is given in device units, so the page position 200,0 goes through the view's
    // mapping first.
    EXPECT_TRUE(PasteLMData(Front(), dragged.get(), Front().viewMapping->PageToDevice({200, 0})));
    EXPECT_EQ(FillName(1), "Sea");
    // The dropped square takes over the selection from the pasted one.
    EXPECT_EQ(Items().SelectedCount(), 1);

    // The dropped, selected square stands at place 1. Pasting it before item 0 brings it to place
    // 0, and undoing puts it back.
    const std::string second = Anchors(1);
    EXPECT_TRUE(PasteIntoObjectList(Front(), {Items()[0], kPlaceBefore, false}));
    EXPECT_EQ(Anchors(0), second);
    Choose(kMenuUndo);
    EXPECT_EQ(Anchors(1), second);
}

TEST_F(ArtTransfer, ArtThatIsDroppedBehindAnotherIsHiddenByItAtOnce)
{
    OpenNewArtwork();
    Place(SeaSquare());
    Place(BitmapFileOf(TwoByTwoDib()));
    EXPECT_TRUE(PasteIntoObjectList(Front(), {Items()[0], kPlaceBefore, false}));
    // The first item is drawn first and so lies behind the others; the bitmap has to disappear
    // under the square without a full redraw.
    EXPECT_EQ(Items()[0]->GetType(), kTypeRasterArt);
    EXPECT_EQ(StalePixelsInFront(), 0);
    Choose(kMenuUndo);
    EXPECT_EQ(StalePixelsInFront(), 0);
}

TEST_F(ArtTransfer, ArtIsExportedAndPrintedAsItLooks)
{
    OpenNewArtwork();
    Place(SeaSquare());
    // The sea square stays in the document but hidden, so its colour must appear in neither
    // output.
    Choose(kMenuHideSelection);
    AnswerAlert(kAlertYes);
    Place(PatternedSquare());
    Items()[1]->SetFlags(kArtStroked);
    // Counted beforehand, because writing the pattern out as separate triangles needs paint that
    // must not remain in the document's table.
    const int32_t paints = Front().GetArtworkAttributes()->Count();
    const FileSpec file(folder.Program("out.lm").c_str());
    ASSERT_TRUE(ExportArtwork(Front(), WindowArt(Front()), file, kFileTypeText, kWriteLM6, kPlainFile));
    shell.printerAnswers.emplace_back();
    Choose(kMenuPrint);
    // Both outputs are checked alike: the file read back from the folder and the text that reached
    // the printer.
    const std::pair<const char*, std::string> files[] = {{"exported", folder.Read("out.lm")},
                                                         {"printed", shell.printedDocuments.at(0)}};
    for (const auto& [what, text] : files) {
        EXPECT_NE(text.find("0.0000 1.0000 0.0000 0.0000 k"), std::string::npos) << what << ": the pattern's triangles";
        EXPECT_EQ(text.find("(Sea) 0.0000 x"), std::string::npos) << what << ": what is hidden";
    }
    EXPECT_EQ(Items().Count(), 2);
    EXPECT_EQ(Front().GetArtworkAttributes()->Count(), paints) << "the document has got the tiles' paint";
}

TEST_F(ArtTransfer, CopiesOfAMaskAloneClipNothing)
{
    OpenNewArtwork();
    Draw(kRectangleTool, {-40, 20}, {40, -20});
    Draw(kEllipseTool, {-20, 10}, {20, -10});
    Choose(kMenuSelectAll);
    Choose(kMenuMakeClipGroup);
    Choose(kMenuDeselectAll);
    Art& mask = *AsInnerContainer(Items()[0])->children[0];
    ASSERT_TRUE(mask.flags & kArtMask);
    // Selects the mask alone inside its group. The call after it passes the change on, as the menu
    // commands depend on the selection.
    mask.Select(1, 0);
    mask.ChildSelectionChanged(kModeSelectSurface, nullptr);
    for (const MenuCommandId item : {kMenuCopy, kMenuDuplicate, kMenuPaste})
        Choose(item);
    // The clip group, the duplicate and the pasted copy. Neither of the last two may carry the
    // mask flag outside the group.
    ASSERT_EQ(Items().Count(), 3);
    EXPECT_FALSE((Items()[1]->flags | Items()[2]->flags) & kArtMask);
}

TEST_F(ArtTransfer, TextComesFromAnotherProgramAndGoesToOne)
{
    OpenNewArtwork();
    // Another program can offer text only while this one is inactive; the offer is there to be
    // found on activation.
    screen->Add({.kind = ScreenEvent::kDeactivated});
    Wait();
    screen->OfferFromElsewhere({{kTextType, "café"}});
    screen->Add({.kind = ScreenEvent::kActivated});
    Wait();
    Choose(kMenuPaste);
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    // Inside the program the é is the single byte E9, while the text exchanged with the desktop
    // comes and goes as "café".
    EXPECT_STREQ(BytesOf(app->clipboard->GetData(kStoreText)).c_str(), "caf\xe9");
    screen->Add({.kind = ScreenEvent::kDeactivated});
    Wait();
    // Leaving the program puts the copied art on the desktop's clipboard, in the tag format and as
    // plain text.
    EXPECT_NE(screen->ClipboardData(kTagFormatName), "");
    EXPECT_EQ(screen->ClipboardData(kTextType), "café");
}

} // namespace
