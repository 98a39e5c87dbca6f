/*
 * Tests the export dialogs and the frames that a motion sequence writes. MakeSequence chooses the
 * sequence command once to record the starting place and then moves the box; choosing it again
 * opens the dialog that AnswerSequence has prepared for. Answers are queued in the order in which
 * the windows appear: sequence dialog, file dialog, then the replace question or the picture size.
 * Results are read from the test folder, the alerts shown and the box's centre, which goes from
 * -100 to 100.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Dialog/Export/ExportOptionsDialog.h"
#include "App/Dialog/Export/RasterSizeDialog.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/Dialogs/ExportItems.h"
#include "Resources/StringIds.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Document/PaintedPage.h"

#include <cstring>
#include <filesystem>

namespace {

class ExportDialogs : public DocumentFixture {
protected:
    // A box that has been moved by 200 and turned, and one that has not.
    void MakeSequence()
    {
        AddBox({-100, 0, 0}, {40, 80, 40});
        AddBox({0, 150, 0}, {20, 20, 20});
        // The selection is set on the object itself, its parent is told, and the command then
        // makes it the document's selection. The transformation below moves only what is selected.
        Object(0).Select(1, 0);
        Object(0).parent->ChildSelectionChanged(0, nullptr);
        Doc().DoCommand(Doc().NewCommand<SelectCommand>());
        AnswerAlert(kAlertYes);
        Choose(kMenuSequence);
        // The centre goes from x -100 to 0, stays there during the quarter turn, and then goes to
        // 100. The turn also swaps the sides, so 40 by 80 becomes 80 by 40.
        Matrix4 motion;
        motion.Translate(100, 0, 0);
        motion.RotateZ(90);
        motion.Translate(100, 0, 0);
        Doc().DoCommand(Doc().NewCommand<TransformCommand>(*Doc().scene, motion, false, false));
    }

    // Call it before choosing the sequence command. The format counts the entries of the list from
    // 1; the tests below get .lm files from 1, .eps from 2 and .bmp from 3.
    void AnswerSequence(int format, std::initializer_list<int> options)
    {
        // The handler runs after this function has returned, so it captures by value. The options
        // are copied into a vector because an initializer_list does not keep its elements alive.
        InNextDialog([=, this, checked = std::vector(options)](WindowHandle dialog) {
            FillIn(dialog, kSequenceName, "walk");
            FillIn(dialog, kSequenceFirstFrame, "7");
            FillIn(dialog, kSequenceFrameCount, "3");
            PickEntry(dialog, kSequenceFormat, format);
            SavePicture("ExportSequence" + std::to_string(format));
            for (const int item : checked)
                ClickItem(dialog, item);
            ClickItem(dialog, Dialog::kOkItem);
        });
        AnswerFileDialog("walk");
    }

    // Gives the bounding box line alone. Without such a line the whole text is returned, so two
    // different files do not pass as having the same box.
    std::string BoxOf(const std::string& name)
    {
        const std::string text = folder.Read(name);
        const size_t start = text.find("%%BoundingBox");
        return start == text.npos ? text : text.substr(start, text.find('\n', start) - start);
    }
};

TEST_F(ExportDialogs, TheOptionsAreTakenOnlyByExport)
{
    WriteMode mode = kWriteLM6;
    PreviewKind preview = kNoPreview;
    InNextDialog([&](WindowHandle dialog) {
        SavePicture("ExportOptions");
        // The clicks take effect in this order, and the last one ends the dialog.
        for (const int item : {5, 12, 1})
            ClickItem(dialog, item);
    });
    EXPECT_TRUE(ExportOptionsDialog::Run(mode, preview));
    EXPECT_EQ(std::pair(mode, preview), std::pair(kWriteLM4, kColorPreview));

    preview = kPlainFile;
    // Closing the window by its frame counts as cancelling, just like Escape.
    InNextDialog([&](WindowHandle dialog) { SendMessageA(dialog, WM_CLOSE, 0, 0); });
    EXPECT_FALSE(ExportOptionsDialog::Run(mode, preview));
}

TEST(RasterSizes, FollowProportionsUnitsAndResolution)
{
    RasterSize size({640, 480});
    // 640 times 480 times 3 is 921600 bytes, shown in thousands with the rest cut off.
    EXPECT_EQ(size.MemoryText(3), "921 K");
    // At 72 pixels per inch, 640 pixels are 8.89 inches.
    EXPECT_NEAR(size.Length(size.kWidth, size.kInches), 8.89, 0.005);
    // 30000 / 72 is 416.666..., and the limit is cut, not rounded up: 416.67 inches would be
    // 30000.24 pixels, more than a side may have.
    EXPECT_DOUBLE_EQ(size.LengthLimits(size.kInches).high, 416.66);
    size.keepsProportions = false;
    // A height of 10 is set while proportions are off. Once they are on again, the width of 1280
    // brings the height to 960, so the original 4 to 3 counts and not 640 to 10.
    size.SetLength(size.kHeight, 10, size.kPixels);
    size.keepsProportions = true;
    size.SetLength(size.kWidth, 1280, size.kPixels);
    // 144 per inch given per centimetre. The length in inches stays, so going from 72 to 144
    // doubles 1280 by 960 to 2560 by 1920.
    size.SetResolution(144 / 2.54, size.kPerCentimetre);
    const PictureSize doubled = size.Rounded();
    EXPECT_EQ(std::tuple(doubled.width, doubled.height, doubled.resolution), std::tuple(2560, 1920, 144));
    // A height of 29000 would need a width of 38667, so the width stops at 30000.
    size.SetLength(size.kHeight, 29000, size.kPixels);
    EXPECT_EQ(size.Rounded().width, 30000);
    // From 144 to 300 per inch, 30000 pixels would become 62500, more than a side may have.
    size.SetResolution(300, size.kPerInch);
    EXPECT_FALSE(size.HasPossibleSides());
}

TEST_F(ExportDialogs, AWrongSizeIsToldAndCorrected)
{
    PictureSize size = {640, 320};
    InNextDialog([&](WindowHandle dialog) {
        SavePicture("PictureSize");
        FillIn(dialog, kSizeWidth, "40000");
        AnswerAlert(kAlertYes);
        // The first Enter raises the alert, and the field is corrected to 30000 with the focus on
        // it. The second Enter accepts that, and the height follows at half the width.
        Press("Enter");
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kSizeWidth));
        Press("Enter");
    });
    EXPECT_TRUE(RasterSizeDialog::Run(3, size));
    EXPECT_EQ(Alerts(), std::vector<std::string>{"Enter a number of pixels from 1 to 30000."});
    EXPECT_EQ(std::pair(size.width, size.height), std::pair(30000, 15000));
}

TEST_F(ExportDialogs, WhatTheFieldsProposeIsWhatOkTakes)
{
    // The first size fits as it is. The square is held by the pixel count: 23170 squared is just
    // under 2 to the 29th, 23171 squared is over. The third is halved to bring its width to 30000.
    // The last shrinks so far that its height would round to 0 and is kept at 1.
    const std::pair<PictureSize, std::pair<int32_t, int32_t>> cases[] = {
        {{30000, 17000}, {30000, 17000}},
        {{100000, 100000}, {23170, 23170}},
        {{60000, 30000}, {30000, 15000}},
        {{4000000, 3}, {30000, 1}},
    };
    for (auto [size, taken] : cases) {
        InNextDialog([&](WindowHandle) { Press("Enter"); });
        EXPECT_TRUE(RasterSizeDialog::Run(3, size));
        EXPECT_EQ(std::pair(size.width, size.height), taken);
    }
    // The proposed numbers must pass the dialog's own check, so Enter alone raises no alert.
    EXPECT_EQ(Alerts(), std::vector<std::string>());
}

TEST_F(ExportDialogs, ASizeThatNoPictureHasIsToldOnce)
{
    PictureSize size = {3000, 3000};
    InNextDialog([&](WindowHandle dialog) {
        // 3000 pixels at 72 per inch would become 50000 at 1200, too long for a side. A width of
        // 30000 is allowed by itself, but its square has 900 million pixels. The two entries thus
        // meet two different errors.
        for (const auto& [field, value] : {std::pair(kSizeResolution, "1200"), std::pair(kSizeWidth, "30000")}) {
            FillIn(dialog, field, value);
            AnswerAlert(kAlertYes);
            Press("Enter");
        }
        FillIn(dialog, kSizeWidth, "500");
        Press("Enter");
    });
    EXPECT_TRUE(RasterSizeDialog::Run(3, size));
    EXPECT_EQ(size.height, 500);
    // Comparing the whole list also shows that neither mistake was told twice.
    EXPECT_EQ(Alerts(), (std::vector{LoadUIString(kStringsErrors, kErrorPixelCountRange),
                                     LoadUIString(kStringsErrors, kErrorTooManyPixels)}));
}

TEST_F(ExportDialogs, TheSelectionGoesItsWayInEqualSteps)
{
    MakeSequence();
    // At the half way point the box is centred on 0 and turned by 45 degrees, so its half width is
    // (20 + 40) times 0.707, about 42. The end places are those of MakeSequence.
    const char* const places[] = {"-120 -40 -20 to -80 40 20", "-42 -42 -20 to 42 42 20", "60 -20 -20 to 140 20 20"};
    for (int frame = 0; frame < 3; ++frame) {
        // Three frames have two steps between them, so the fractions are 0, 0.5 and 1.
        const std::unique_ptr<Scene3D> scene = Doc().scene->CloneOnItsWay(frame / 2.0);
        EXPECT_EQ(Describe(scene->children[0]->Bounds()), places[frame]);
        // The second box was not selected, so it stands still in each frame.
        EXPECT_EQ(Describe(scene->children[1]->Bounds()), Describe(Object(1).Bounds()));
    }
}

TEST_F(ExportDialogs, FramesShareOneBoxAndMovingBackCanBeUndone)
{
    MakeSequence();
    AnswerSequence(2, {kSequenceRestore});
    Choose(kMenuSequence);
    EXPECT_EQ(Files(), "walk0007.eps walk0008.eps walk0009.eps");
    // The box is common to the frames, so that they line up when shown one after another, although
    // the drawings differ.
    EXPECT_EQ(BoxOf("walk0007.eps"), BoxOf("walk0009.eps"));
    EXPECT_NE(folder.Read("walk0007.eps"), folder.Read("walk0009.eps"));
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, -100, 0.01);
    // Moving the objects back is a command of its own; undoing it returns the box to where the
    // motion had ended.
    Choose(kMenuUndo);
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 100, 0.01);
}

TEST_F(ExportDialogs, EnterKeepsTheFilesThatFramesWouldReplace)
{
    MakeSequence();
    // Only the middle frame exists. The question has to come before the first frame is written, or
    // walk0007.eps would be left in the folder as well.
    folder.Write("walk0008.eps", "old");
    AnswerSequence(2, {});
    InNextDialog([this](WindowHandle) { Press("Enter"); });
    Choose(kMenuSequence);
    EXPECT_EQ(Files(), "walk0008.eps");
    EXPECT_EQ(folder.Read("walk0008.eps"), "old");
}

TEST_F(ExportDialogs, WrongEntriesForASequenceAreToldAndKeepTheFocus)
{
    // The last case fails on the sum: ten frames from 9991 end at 10000, which no longer fits four
    // digits. The focus then goes to the first frame and not to the count.
    const struct {
        const char *first, *count;
        int error, field;
    } cases[] = {{"-1", "10", kErrorFirstFrameRange, kSequenceFirstFrame},
                 {"0", "0", kErrorFrameCountRange, kSequenceFrameCount},
                 {"9991", "10", kErrorLastFrameTooHigh, kSequenceFirstFrame}};
    MakeSequence();
    InNextDialog([&](WindowHandle dialog) {
        for (const auto& c : cases) {
            FillIn(dialog, kSequenceFirstFrame, c.first);
            FillIn(dialog, kSequenceFrameCount, c.count);
            AnswerAlert(kAlertYes);
            Press("Enter");
            EXPECT_EQ(Alerts().back(), LoadUIString(kStringsErrors, c.error));
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, c.field)) << c.error;
        }
        // "w" is taken when Tab leaves the field. Backspace then removes "x", and leaving the
        // empty field raises an alert and brings back the last good name.
        FillIn(dialog, kSequenceName, "w");
        Press("Tab");
        FillIn(dialog, kSequenceName, "x");
        Press("Backspace");
        AnswerAlert(kAlertYes);
        Press("Tab");
        EXPECT_EQ(TextOf(GetDlgItem(dialog, kSequenceName)), "w");
        Press("Esc");
    });
    Choose(kMenuSequence);
    EXPECT_EQ(Files(), "");
}

TEST_F(ExportDialogs, TheObjectsGoBackAlsoAfterAScalingToNothing)
{
    MakeSequence();
    const std::string moved = Describe(Object(0).Bounds());
    Matrix4 flattening;
    // A scale of 0 along z has no inverse, so the way back cannot be worked out from the matrix.
    // The objects must return to the place recorded when the sequence began.
    flattening.Scale(0.5f, 1, 0);
    Doc().DoCommand(Doc().NewCommand<TransformCommand>(*Doc().scene, flattening, false, false));
    // Makes sure that the flattening did change the box, or the check at the end would prove
    // little.
    ASSERT_NE(Describe(Object(0).Bounds()), moved);
    AnswerSequence(2, {kSequenceRestore});
    Choose(kMenuSequence);
    EXPECT_EQ(Files(), "walk0007.eps walk0008.eps walk0009.eps");
    EXPECT_EQ(Describe(Object(0).Bounds()), "-120 -40 -20 to -80 40 20");
}

TEST_F(ExportDialogs, WhatLiesOutsideTheViewStillGivesFrames)
{
    AddBox({3000, 0, 0});
    Choose(kMenuSelectAll);
    for (const int view : {kViewNameVector, kViewNameDraft, kViewNameRaster}) {
        ChooseViewType(view);
        AnswerAlert(kAlertYes);
        Choose(kMenuSequence);
        AnswerAlert(kAlertYes); // although nothing has moved
        AnswerSequence(3, {});
        // A pixel format asks for its size after the file dialog, so this is queued behind the two
        // answers of AnswerSequence.
        InNextDialog([&](WindowHandle dialog) {
            FillIn(dialog, kSizeWidth, "100");
            Press("Enter");
        });
        Choose(kMenuSequence);
        EXPECT_EQ(Files(), "walk0007.bmp walk0008.bmp walk0009.bmp") << view;
        // Removed so that the next view type is not asked whether to replace them.
        for (const char* const name : {"walk0007.bmp", "walk0008.bmp", "walk0009.bmp"})
            std::remove(folder.Real(name).c_str());
    }
}

TEST_F(ExportDialogs, AFolderThatIsGoneIsToldAndWritesNothing)
{
    MakeSequence();
    AnswerSequence(2, {});
    // Changes the file answer that AnswerSequence has just queued, so that it points into a folder
    // that does not exist.
    shell.fileAnswers.back().path = folder.Program("gone\\walk");
    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    EXPECT_EQ(Alerts().back(), LoadUIString(kStringsFailures, kFailureCannotCreate));
    EXPECT_EQ(Files(), "");
}

TEST_F(ExportDialogs, AllFramesGoIntoOneFile)
{
    MakeSequence();
    AnswerSequence(1, {kSequenceOneFile});
    Choose(kMenuSequence);
    // One file for all the frames carries no frame number. Restore was not chosen, so the box
    // stays at the end of its way.
    EXPECT_EQ(Files(), "walk.lm");
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 100, 0.01);
}

TEST_F(ExportDialogs, PicturesHaveThePixelsThatWereEntered)
{
    MakeSequence();
    AnswerSequence(3, {});
    InNextDialog([&](WindowHandle dialog) {
        FillIn(dialog, kSizeWidth, "500");
        Press("Enter");
    });
    Choose(kMenuSequence);
    ASSERT_EQ(Files(), "walk0007.bmp walk0008.bmp walk0009.bmp");
    int32_t width = 0;
    // In a BMP file the width follows the 14 bytes of the file header and the 4 bytes of the info
    // header's size. Copying the bytes avoids reading an int from an unaligned address.
    std::memcpy(&width, folder.Read("walk0008.bmp").data() + 18, sizeof width);
    EXPECT_EQ(width, 500);
    EXPECT_NE(folder.Read("walk0007.bmp"), folder.Read("walk0009.bmp"));
}

TEST_F(ExportDialogs, ARasterViewMakesTheFramesAndItsCancelTakesTheObjectsBack)
{
    TwoColorView::Open(*this);
    // The cancelled round goes first. It must put the box back at -100, because the second round
    // moves the same object again and expects it at 100.
    for (const OffscreenResult answer : {kOffscreenCancelled, kOffscreenDone}) {
        const bool isCancelled = answer == kOffscreenCancelled;
        TwoColorView::answer = answer;
        MakeSequence();
        AnswerSequence(3, {});
        InNextDialog([&](WindowHandle dialog) {
            FillIn(dialog, kSizeWidth, "500");
            Press("Enter");
        });
        Choose(kMenuSequence);
        EXPECT_GE(TwoColorView::lastSize.x, 500); // and is cut
        EXPECT_EQ(Files(), isCancelled ? "" : "walk0007.bmp walk0008.bmp walk0009.bmp");
        EXPECT_NEAR(Object(0).Bounds().GetCenter().x, isCancelled ? -100 : 100, 0.01);
    }
}

TEST_F(ExportDialogs, AFullDiskStopsTheSequenceAndLeavesTheOldFrame)
{
    MakeSequence();
    folder.Write("walk0007.eps", "old");
    AnswerSequence(2, {});
    AnswerAlert(kAlertYes); // replace
    AnswerAlert(kAlertYes);
    {
        // The limit holds only inside these braces, around the export itself.
        const FullDisk disk(1000);
        Choose(kMenuSequence);
    }
    EXPECT_EQ(Alerts().back(), LoadUIString(kStringsFailures, kFailureCannotWrite));
    // The failed frame leaves no partial file and the frames after it are not tried, so the old
    // file stands alone.
    EXPECT_EQ(Files(), "walk0007.eps");
    EXPECT_EQ(folder.Read("walk0007.eps"), "old");
}

TEST_F(ExportDialogs, TheDraftViewsFramesAreWrittenInEveryFormat)
{
    ChooseViewType(kViewNameDraft);
    int entry = 0;
    for (const FileFormat& format : app->fileFormatRegistry->Formats(FileFormatRegistry::kExportable)) {
        // Skipped before the entry number is raised, so the numbers of the formats after it do not
        // shift.
        if (format.GetType() == kFileType3DMF)
            continue;
        KeepScriptRunning();
        MakeSequence();
        AnswerSequence(++entry, {});
        InNextDialog([&](WindowHandle) { Press("Enter"); });
        Choose(kMenuSequence);
        const std::string last = folder.Read("walk0009." + format.PlainExtension());
        EXPECT_GT(last.size(), 1000u) << format.PlainName();
        // Written as EXPECT_TRUE because a failing EXPECT_NE would print both files in full.
        EXPECT_TRUE(last != folder.Read("walk0007." + format.PlainExtension())) << format.PlainName();
    }
}

} // namespace
