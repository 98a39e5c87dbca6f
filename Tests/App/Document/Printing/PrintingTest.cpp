/*
 * Prints documents through a scripted shell, which answers the printer dialogs and keeps the
 * PostScript of the jobs, and compares the result with the window. Printed has the last job
 * painted at 72 pixels to the inch, so a point of the page is a pixel. Other tests cancel a job,
 * let it fail, or change the paper and look at the page. Answers to dialogs and alerts are set up
 * before the command that opens them.
 */
#include "App/Document/Printing/Printing.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Tests/App/Document/PaintedPage.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/App/Framework/FrameworkFixture.h"

#include <filesystem>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;

class DocumentPrinting : public TransferFixture {
public:
    void AddShadedSolids()
    {
        AddBox({-100, 100, 0});
        AddSphere({100, -50, 0}, 150);
        Doc().ApplyPreset(35, StandardViewAngles[6], 0);
        ChooseViewType(kViewNameVector);
    }

    void Print(const DeviceMode& mode = {})
    {
        shell.printerAnswers.push_back({.names = {}, .mode = mode});
        Choose(kMenuPrint);
    }

    PaintedPage Printed()
    {
        // Of several jobs the last is taken; without any, at throws and the test fails. The page
        // size is read from the document now, so it must not have changed since the job.
        folder.Write("job.ps", shell.printedDocuments.at(shell.printedDocuments.size() - 1));
        return {folder, "job.ps", WidthOf(Doc().pageRect), HeightOf(Doc().pageRect)};
    }

    // Of the pixels around the middle of the page, the share that is painted in the one and not in the other.
    double Mismatch(const IntRect& shownAt, const std::function<uint32_t(int32_t x, int32_t y)>& colorAt)
    {
        constexpr int32_t kReach = 200;
        const IntPoint middle = Doc().CenterPoint();
        int painted = 0, different = 0;
        for (int32_t y = middle.y - kReach; y < middle.y + kReach; ++y) {
            for (int32_t x = middle.x - kReach; x < middle.x + kReach; ++x) {
                // Only painted or not is compared, not the colour, so shades may differ between
                // screen and printer. The mask drops the byte above the colour.
                const bool isShown = (screen->PixelAt(ToPixelPoint(Doc().ViewToScreen({x, y}))) & kWhite) != kWhite;
                painted += isShown;
                // The function is asked for positions from the top left of the given rectangle,
                // whereas x and y are positions in the document.
                different += isShown != ((colorAt(x - shownAt.left, y - shownAt.top) & kWhite) != kWhite);
            }
        }
        // With 50000 painted pixels, 2000 different ones give 0.04. If nothing is painted the
        // division yields infinity or no number, and neither is less than the limit, so an empty
        // window can't pass.
        return static_cast<double>(different) / painted;
    }
};

TEST_F(DocumentPrinting, ThePageIsAsTheWindowShowsIt)
{
    AddShadedSolids();
    // The second round moves the page off its usual place, which shows whether the job takes the
    // page's origin into account.
    for (const int32_t shift : {0, 40}) {
        const IntRect placed = Moved(Doc().pageRect, shift, -shift);
        Doc().SetPageRects({placed, Moved(Doc().printRect, shift, -shift)});
        Print();
        EXPECT_EQ(Doc().pageRect, placed);
        const PaintedPage page = Printed();
        EXPECT_EQ(page.pages, 1);
        EXPECT_LT(Mismatch(Doc().GetPageRect(), [&](int32_t x, int32_t y) { return page.At(x, y); }), 0.05) << shift;
    }
}

TEST_F(DocumentPrinting, SoItIsOnAContextWithPixels)
{
    AddShadedSolids();
    // The area starts at 10, 20 rather than at the corner of the bitmap, so the drawing has to
    // respect its origin; colorAt adds it again.
    const IntRect area = Moved({0, 0, WidthOf(Doc().printRect), HeightOf(Doc().printRect)}, 10, 20);
    const std::unique_ptr<OffscreenBitmap> bitmap(NewOffscreenBitmap(32, 700, 900, true, kDirectBitmap));
    const auto dc = static_cast<DeviceContext>(bitmap->BeginDraw());
    FailureTrap::Run([&] { EXPECT_EQ(DrawPageToDC(Doc(), area, dc, *Doc().artwork, *Doc().artworkAttributes), 0); });
    bitmap->EndDraw();
    const auto colorAt = [&](int32_t x, int32_t y) {
        return reinterpret_cast<const uint32_t*>(bitmap->GetBits() +
                                                 (y + area.top) * bitmap->GetRowBytes())[x + area.left];
    };
    EXPECT_LT(Mismatch(Doc().GetPrintRect(), colorAt), 0.05);
}

TEST_F(DocumentPrinting, ARasterViewsPictureLiesWhereTheSceneDoes)
{
    TwoColorView::Open(*this);
    AddBox({100, 100, 0});
    Choose(kMenuZoomIn);
    InNextDialog([&](WindowHandle) { Press("Enter"); }); // the size that is proposed
    Print();
    EXPECT_NEAR(TwoColorView::lastSize.x, 137, 4);
    const PaintedPage page = Printed();
    const auto colorAt = [&](int32_t x, int32_t y) {
        // In the scene y goes up, on the page down. With a page that starts at -306, -396, the
        // point 52, 148 is the pixel 358, 248.
        return page.At(x - Doc().pageRect.left, -y - Doc().pageRect.top);
    };
    // The box covers 50 to 150 both ways. The first point is just inside its upper left corner and
    // the second just inside the lower right one, so a picture that is shifted, scaled or upside
    // down is noticed.
    EXPECT_EQ(colorAt(52, 148), TwoColorView::kAbove);
    EXPECT_EQ(colorAt(148, 52), TwoColorView::kBelow);
    // These two lie 8 points outside the box to the left and below. The bitwise and is white only
    // if both are.
    EXPECT_EQ(colorAt(42, 148) & colorAt(148, 42), kWhite);
}

TEST_F(DocumentPrinting, WithoutArtworkThePageIsBlank)
{
    // No artwork is not an error: the job still has its one page.
    PrintDocumentWindow(Doc(), false);
    EXPECT_EQ(Printed().pages, 1);
}

TEST_F(DocumentPrinting, CancellingSaysNothingAndPrintsNothing)
{
    AddShadedSolids();
    // First the printer dialog itself is refused. Further down it is accepted, and the job is
    // cancelled at the first poll.
    shell.printerAnswers.push_back({.accept = false, .names = {}, .mode = {}});
    Choose(kMenuPrint);
    EXPECT_TRUE(shell.printedDocuments.empty());

    struct : UserInterface {
        bool ProgressPollCancel() override { return true; }
    } impatient;
    const ScopedValue<UserInterface*> playing(userInterface, &impatient);
    Print();
    EXPECT_TRUE(Alerts().empty());
    EXPECT_TRUE(shell.printedDocuments.empty());
}

TEST_F(DocumentPrinting, CancelCountsUntilTheLastObjectIsSent)
{
    Place(SeaSquare());
    struct : UserInterface {
        void SpinBusyCursor() override
        {
            constexpr int kCancelButton = 3;
            // The press is posted, not sent, so it waits in the queue until the job next looks at
            // its messages. The document has a single object, so there has to be such a look after
            // the last one too.
            if (const ProgressDialog* const dialog = ProgressDialog::Current())
                PostMessageA(GetDlgItem(dialog->handle, kCancelButton), WM_LBUTTONDOWN, 0, 0);
        }
    } late;
    const ScopedValue<UserInterface*> playing(userInterface, &late);
    Print();
    EXPECT_TRUE(Alerts().empty());
    EXPECT_TRUE(shell.printedDocuments.empty());
}

TEST_F(DocumentPrinting, TheHeaderListsTheCustomColours)
{
    Place(SeaSquare());
    Print();
    EXPECT_NE(shell.printedDocuments.at(0).find("%%CMYKCustomColor: 1.0000 0.0000 0.5000 0.0000 (Sea)"),
              std::string::npos);
}

TEST_F(DocumentPrinting, APrinterThatCanNotBeDrawnOnIsReported)
{
    AddShadedSolids();
    shell.printersTakePostScript = false;
    AnswerAlert(kAlertYes);
    Print();
    EXPECT_TRUE(WasTold(kStringsFailures, kFailurePrinterUnusable));
    EXPECT_TRUE(shell.printedDocuments.empty());
}

TEST_F(DocumentPrinting, ThePageFollowsThePrinter)
{
    // Paper is measured in tenths of a millimetre. A4 on its side is 297 mm wide, and 297 / 25.4 *
    // 72 is 842 points; its 210 mm make 595.
    shell.printerAnswers.push_back({.names = {}, .mode = {"A4", 2100, 2970, kLandscape}});
    Choose(kMenuPageSetup);
    EXPECT_NEAR(WidthOf(Doc().pageRect), 842, 1);
    EXPECT_NEAR(HeightOf(Doc().pageRect), 595, 1);
    EXPECT_TRUE(Doc().IsDirty());
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(DocumentPrinting, PageSetupWithoutAChangeLeavesTheDocumentUnchanged)
{
    shell.printerAnswers.emplace_back();
    Choose(kMenuPageSetup);
    EXPECT_FALSE(Doc().IsDirty());
}

TEST_F(DocumentPrinting, LargerPaperLeavesThePageOnThePasteboard)
{
    const auto choose = [this](const DeviceMode& mode) {
        shell.printerAnswers.push_back({.names = {}, .mode = mode});
        Choose(kMenuPageSetup);
    };
    choose({"A5", 1480, 2100, kPortrait});
    // The pasteboard reaches from -half to half. The shift puts the top left corner of the page
    // into that of the pasteboard, where larger paper has room to grow only to the right and down.
    const int32_t half = Doc().pasteboardWidth / 2, dx = -half - Doc().pageRect.left, dy = -half - Doc().pageRect.top;
    Doc().SetPageRects({Moved(Doc().pageRect, dx, dy), Moved(Doc().printRect, dx, dy)});
    choose({"A3", 2970, 4200, kPortrait});
    EXPECT_EQ(Doc().pageRect.left, -half);
    EXPECT_EQ(Doc().pageRect.top, -half);
    choose({"A2", 4200, 5940, kPortrait}); // which is higher than the pasteboard
    EXPECT_EQ(Doc().pageRect.left, -half);
    // A2 is 1684 points high. A page that can't fit is centred instead, so its top and bottom are
    // equally far from the middle; sideways it still fits and stays at the edge.
    EXPECT_NEAR(Doc().pageRect.top, -Doc().pageRect.bottom, 1);
}

TEST_F(DocumentPrinting, ADocumentThatWasReopenedHasThePaperOfItsPage)
{
    // A4 and Letter are close in size, and the two orientations of Letter have the same sides, so
    // the paper has to be found from both measures of the page.
    const DeviceMode modes[] = {{"A4", 2100, 2970, kLandscape},
                                {"Letter", 2159, 2794, kLandscape},
                                {"A3", 2970, 4200, kPortrait},
                                {"Letter", 2159, 2794, kPortrait}};
    for (const DeviceMode& mode : modes) {
        shell.printerAnswers.push_back({.names = {}, .mode = mode});
        Choose(kMenuPageSetup);
        const IntRect page = Doc().pageRect;
        SaveAs("page.vsc");
        Choose(kMenuClose);
        Open("page.vsc");
        const auto* const chosen = static_cast<const DeviceMode*>(GlobalLock(Doc().printSetup->deviceMode));
        EXPECT_STREQ(chosen->paper, mode.paper);
        EXPECT_EQ(chosen->orientation, mode.orientation) << mode.paper;
        GlobalUnlock(Doc().printSetup->deviceMode);
        // Had the paper been found only roughly, following the printer would now change the page.
        Doc().FollowPrinter(); // as after OK
        EXPECT_EQ(Doc().pageRect, page) << mode.paper;
    }
}

TEST_F(DocumentPrinting, AJobThatDoesNotStartOrEndIsReportedOnceAndLeavesTheOldFile)
{
    AddShadedSolids();
    folder.Write("page.ps", "old");
    std::filesystem::create_directory(folder.Real("folder"));
    // The three jobs fail in different ways: the directory does not exist, the disk is full after
    // 100 bytes, and the target is itself a directory.
    const struct {
        const char* file;
        size_t room;
        std::string told;
    } cases[] = {
        {"nowhere/page.ps", 1 << 30, "nowhere/page.ps"},
        {"page.ps", 100, "/page.ps"},
        {"folder", 1 << 30, "/folder"},
    };
    for (const auto& c : cases) {
        DeviceNames& names = shell.printerAnswers.emplace_back().names = FilePrinter();
        // copy writes no terminator, so the last byte of the field is left alone.
        folder.Program(c.file).copy(names.port, sizeof names.port - 1);
        Choose(kMenuPageSetup);
        SetShellScript(nullptr); // the printer is a real file
        const FullDisk disk(c.room);
        std::string told;
        // The handler has to be in place before printing starts, since the alert appears during
        // the call. It keeps the text and closes the alert.
        InNextDialog([&](WindowHandle alert) {
            told = StaticTextsOf(alert);
            PostMessageA(alert, WM_CLOSE, 0, 0);
        });
        PrintDocumentWindow(Doc(), false);
        SetShellScript(&shell);
        EXPECT_NE(told.find(c.told), std::string::npos) << c.file << ": " << told;
    }
    // Neither a partial file nor a temporary one is left, and the job that broke off has not
    // touched the old contents.
    EXPECT_EQ(Files(), "page.ps");
    EXPECT_EQ(folder.Read("page.ps"), "old");
}

} // namespace
