/*
 * Lets things go wrong while a changed document is open: damaged files, a full disk, a folder
 * without write permission, cancelled operations and a logout. SetUp keeps the bytes of the file
 * and a snapshot of the changed content, and ExpectNothingLost compares the present state with
 * both. Answers to dialogs are prepared before the command that opens them, and told holds an
 * alert's text only after that command has run.
 */
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Tests/App/Commands/Snapshot.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/Shell/Works/Workshop.h"
#include "Tests/Platform/Kernel/ReadOnlyFolder.h"

#include <random>

namespace {

// The package is open, and has been changed since it was saved.
class BadDay : public Workshop {
public:
    void SetUp() override
    {
        Workshop::SetUp();
        OpenSample("Package.vsc");
        // The file is read before the move and the snapshot taken after it, so the two differ on
        // purpose: one is what the disk must keep, the other what memory must keep.
        saved = folder.Read("Package.vsc");
        Choose(kMenuSelectAll);
        MoveBy({10, 0, 0});
        work.emplace(Content());
    }

    Snapshot Content() { return {Doc(), *Doc().scene->attributeTable, Snapshot::kAsStored}; }

    void ExpectNothingLost(const std::string& files = "Package.vsc")
    {
        // The comparisons below look at the current document, so it is first made sure that this
        // is the package.
        ASSERT_EQ(Doc().GetTitle(), "Package.vsc");
        EXPECT_EQ(Content().ContentDifference(*work), "");
        EXPECT_TRUE(Doc().IsDirty());
        // The list names everything in the folder, so a half-written file left behind makes this
        // fail.
        EXPECT_EQ(Files(), files);
        EXPECT_TRUE(folder.Read("Package.vsc") == saved);
    }

    void ReadAlert()
    {
        InNextDialog([this](WindowHandle alert) {
            SavePicture("bad-" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()));
            told = StaticTextsOf(alert);
            Press("Enter");
        });
    }

    // The user watches for the progress dialog, and clicks its button.
    void CancelWhenItShows()
    {
        // The method looks once and, if the dialog isn't visible yet, has the screen call it again
        // a millisecond later. This way the click falls into the middle of the running operation.
        constexpr int kCancelButton = 3;
        if (const ProgressDialog* const dialog = ProgressDialog::Current(); dialog && IsWindowVisible(dialog->handle)) {
            screen->At(screen->Milliseconds()).Click(MiddleOf(GetDlgItem(dialog->handle, kCancelButton)));
            ++cancels;
        } else {
            screen->At(screen->Milliseconds() + 1).Call([this] { CancelWhenItShows(); });
        }
    }

    void ExpectQuietCancel(const char* what, const std::function<void()>& operation)
    {
        SCOPED_TRACE(what);
        cancels = 0;
        CancelWhenItShows();
        operation();
        // If the operation ended before its dialog showed, nothing was clicked and the count is
        // still 0.
        ASSERT_EQ(cancels, 1);
        EXPECT_FALSE(ProgressDialog::Current());
        EXPECT_EQ(StalePixels(), 0);
    }

    std::string saved;
    std::optional<Snapshot> work;
    std::string told;
    int cancels = 0;
};

TEST_F(BadDay, ACutOffDocumentOpensWithWhatItHoldsAndSaysSo)
{
    const std::size_t surfaces = SurfacesOf(Object(0)).size();
    // If the name weren't in the file, find would give npos and the cut would be the whole file;
    // the next check catches that.
    const std::string cut = saved.substr(0, saved.find("(Sun)"));
    ASSERT_LT(cut.size(), saved.size());
    folder.Write("Cut.vsc", cut);
    AnswerFileDialog("Cut.vsc");
    ReadAlert();
    Choose(kMenuOpen);
    EXPECT_TRUE(told.starts_with("Not everything in this file could be read")) << told;
    SavePicture("bad-cut-open");
    ASSERT_EQ(Doc().GetTitle(), "Cut.vsc");
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_TRUE(Object(0).FindByName("Carton") && Object(0).FindByName("Spire"));
    EXPECT_LT(SurfacesOf(Object(0)).size(), surfaces);
    // The package must be the current document again before ExpectNothingLost looks at it.
    Choose(kMenuClose);
    EXPECT_TRUE(folder.Read("Cut.vsc") == cut);
    ExpectNothingLost("Cut.vsc Package.vsc");
}

TEST_F(BadDay, APictureAndNoiseAreNotTakenForDocuments)
{
    ChooseViewType(kViewNameVector);
    ExportPicture("Picture.tif", 100);
    std::string noise(50000, 0);
    // The generator has its default seed, so the noise is the same in every run.
    std::ranges::generate(noise, std::minstd_rand());
    folder.Write("Noise.vsc", noise);
    for (const char* file : {"Picture.tif", "Noise.vsc"}) {
        AnswerFileDialog(file);
        ReadAlert();
        Choose(kMenuOpen);
        EXPECT_EQ(told, LoadUIString(kStringsErrors, kErrorUnknownFormat)) << file;
        EXPECT_EQ(app->WindowMenuCount(), 1);
    }
    ExpectNothingLost("Noise.vsc Package.vsc Picture.tif");
}

TEST_F(BadDay, AFullDiskKeepsTheOldFileAndTheWork)
{
    const auto expectTold = [this](int16_t command) {
        ReadAlert();
        // There is room for only half the file, so the writing fails on the way. The disk is full
        // only until the lambda returns, which lets the last save succeed.
        const FullDisk disk(saved.size() / 2);
        Choose(command);
        // The text is taken out, so that a round without an alert can't pass with that of the
        // round before.
        EXPECT_EQ(std::exchange(told, ""), LoadUIString(kStringsFailures, kFailureCannotWrite));
    };
    ChooseViewType(kViewNameVector);
    expectTold(kMenuSave);
    for (const char* file : {"Package.eps", "Package.tif"}) {
        // Export opens the file dialog, then one with options, and last the alert; the answers are
        // prepared in that order.
        AnswerFileDialog(file);
        AnswerWithOk();
        expectTold(kMenuExport);
    }
    ExpectNothingLost();
    Choose(kMenuSave);
    EXPECT_FALSE(Doc().IsDirty());
}

TEST_F(BadDay, AFolderWithoutTheRightToWriteIsToldOf)
{
    // The folder stays read-only until the test ends, for both attempts.
    const ReadOnlyFolder readOnly(folder.Real(""));
    ReadAlert();
    Choose(kMenuSave);
    EXPECT_EQ(told, LoadUIString(kStringsFailures, kFailureCannotWrite));

    // OK is refused with an alert, which the ReadAlert below answers, and only then does the
    // handler go on to cancel.
    InNextDialog([this](WindowHandle dialog) {
        FillIn(dialog, kFileName, folder.Real("Other.vsc"));
        ClickItem(dialog, IDOK);
        ClickItem(dialog, IDCANCEL); // it has stayed open for another try
    });
    ReadAlert();
    Choose(kMenuSaveAs);
    EXPECT_NE(told.find("You may not save in this folder"), std::string::npos) << told;
    ExpectNothingLost();
}

TEST_F(BadDay, EveryLongOperationIsCancelledQuietly)
{
    for (const int view : {kViewNameVector, kViewNameRaster}) {
        ExpectQuietCancel("a view's rendering", [&] { ChooseViewType(view); });
        // A cancelled rendering falls back to the wireframe, from which the next view starts.
        EXPECT_TRUE(Doc().IsViewType(kViewNameWireframe));
    }
    ChooseViewType(kViewNameRaster);
    ExpectQuietCancel("a large picture", [&] { ExportPicture("Large.tif", 2000); });
    ExpectQuietCancel("a picture in an EPS file", [&] {
        AnswerFileDialog("Large.eps");
        AnswerWithOk();
        AnswerPictureWidth(2000);
        Choose(kMenuExport);
    });
    ChooseViewType(kViewNameVector);
    ExpectQuietCancel("a picture of the artwork", [&] { ExportPicture("Large.bmp", 2000); });
    ExpectQuietCancel("printing", [&] {
        AnswerWithOk();
        Choose(kMenuPrint);
    });
    ExpectNothingLost();

    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    MoveBy({0, 50, 0});
    AnswerSequenceDialog("frame.eps", 24);
    ExpectQuietCancel("a sequence", [&] { Choose(kMenuSequence); });
    // The sequence had moved the object by 50, so this also shows that cancelling puts it back and
    // leaves no frames.
    ExpectNothingLost();
}

TEST_F(BadDay, LoggingOutAsksToSave)
{
    constexpr int kDontSaveButton = 3;
    const auto logOut = [this](int answer) {
        InNextDialog([=, this](WindowHandle alert) {
            SavePicture("bad-logout");
            told = StaticTextsOf(alert);
            ClickItem(alert, answer);
        });
        screen->Add({.kind = ScreenEvent::kSessionEnds});
        Wait();
    };
    logOut(kAlertCancel);
    EXPECT_NE(told.find("Package.vsc"), std::string::npos) << told;
    ASSERT_FALSE(HasQuit());
    ExpectNothingLost();

    logOut(kDontSaveButton);
    // Cancel refuses the logout, and the button for not saving agrees to it.
    EXPECT_EQ(screen->LogoutAnswers(), (std::vector{false, true}));
    ASSERT_FALSE(HasQuit()) << "another program may still stop the logout";
    ExpectNothingLost();
    // Undo and redo must still work after the logout was agreed to. Together they leave the move
    // in place, so the content still equals work.
    Choose(kMenuUndo);
    Choose(kMenuRedo);

    logOut(kAlertYes);
    ASSERT_FALSE(HasQuit());
    // Agreeing to a logout doesn't end the program; this second event does.
    screen->Add({.kind = ScreenEvent::kSessionEnded});
    Wait();
    ASSERT_TRUE(HasQuit());
    End();
    // The content compared next comes from the file that the logout saved.
    Arrive(folder.Program("Package.vsc"));
    EXPECT_EQ(Content().ContentDifference(*work), "");
}

} // namespace
