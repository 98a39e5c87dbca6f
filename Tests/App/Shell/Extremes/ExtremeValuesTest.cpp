/*
 * Stretches sample files enormously through the scale palette and checks that the program keeps
 * responding. After the scaling, an ImpatientUser takes the place of the user interface and
 * measures the processor time between polls while views are changed, the file is exported and the
 * scaling is undone. Work that runs for more than a second gets its progress dialog cancelled. At
 * the end the bounds must be those from before, and the peak of memory must stay under a limit.
 */
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Tests/App/Shell/Extremes/ImpatientUser.h"
#include "Tests/App/Shell/Works/Workshop.h"

#include <sys/resource.h>

#include <filesystem>

// Poll comes first, as it sets lastPoll to the present; the difference from start is then the time
// since the measured work began. Cancel is pressed in the dialog itself, and the answer still
// comes from the program, so its own way of cancelling is tested too.
bool ImpatientUser::ProgressPollCancel()
{
    constexpr int kCancelButton = 3;
    Poll();
    if (ProgressDialog* const dialog = ProgressDialog::Current(); dialog && lastPoll - start > CLOCKS_PER_SEC)
        dialog->ItemHit(kCancelButton, 0, 0, 0);
    return program.ProgressPollCancel();
}

namespace {

constexpr int kApplyButton = 1;
#ifdef __SANITIZE_ADDRESS__
constexpr double kLongestWait = 5; // seconds
#else
constexpr double kLongestWait = 2; // of all threads together; the user waits for less than one
#endif
// 4 * 1,048,576 kilobytes, or 4 GiB, in the unit that Linux uses for ru_maxrss.
constexpr long kMostMemory = 4L << 20; // kilobytes

class ExtremeValues : public DocumentFixture {
protected:
    // Works on a copy, so the sample stays as it is. Several cases use the same sample, and
    // without overwriting the second copy would throw.
    void OpenSample(const std::string& name)
    {
        std::filesystem::copy_file(SamplePath(name), folder.Real(name),
                                   std::filesystem::copy_options::overwrite_existing);
        Open(name);
        Choose(kMenuSelectAll);
    }

    void Scale(const std::array<const char*, 3>& percent, int times)
    {
        Choose(kMenuScalePalette);
        const WindowHandle palette = app->FindPalette(kScalePalette)->handle;
        ClickItem(palette, kScalePerAxis);
        for (; times > 0; --times) {
            // Steps from the field for X to the others by the distance between X and Y, so the
            // item numbers of the three fields must be evenly spaced.
            for (int axis = 0; axis < 3; ++axis)
                FillIn(palette, kScaleFieldX + axis * (kScaleFieldY - kScaleFieldX), percent[axis]);
            // Applied again to the result: three times 10000 percent is 100 * 100 * 100, a
            // millionfold.
            ClickItem(palette, kApplyButton);
        }
        Choose(kMenuScalePalette);
    }

    void Export()
    {
        // Both answers are prepared before the command, which does not return until its dialogs
        // are done.
        AnswerFileDialog("stretched.eps");
        InNextDialog([this](WindowHandle) { Press("Enter"); });
        Choose(kMenuExport);
    }
};

// Three times, as people do who look for the end of the scale.
TEST_F(ExtremeValues, OfTheScalePaletteLeaveTheProgramAtWork)
{
    const struct {
        const char* sample;
        std::array<const char*, 3> percent;
    } cases[] = {
        {"Package.vsc", {"10000", "100", "100"}},   {"Package.vsc", {"10000", "1", "100"}},
        {"Package.vsc", {"10000", "10000", "100"}}, {"Package.vsc", {"10000", "10000", "10000"}},
        {"Title.vsc", {"10000", "1", "10000"}},     {"Title.vsc", {"10000", "10000", "1"}},
        {"Bottle.vsc", {"10000", "100", "100"}},    {"Bottle.vsc", {"10000", "1", "100"}},
        {"Package.vsc", {"10000", "10000", "1"}},
    };
    constexpr int kTimes = 3;
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.sample) + " by " + c.percent[0] + ", " + c.percent[1] + ", " + c.percent[2]);
        KeepScriptRunning();
        OpenSample(c.sample);
        const std::string before = Describe(Doc().scene->Bounds());
        Scale(c.percent, kTimes);
        EXPECT_NE(Describe(Doc().scene->Bounds()), before);

        // Created after the scaling, whose own time is therefore not measured.
        ImpatientUser user;
        for (const int type : {kViewNameWireframe, kViewNameDraft, kViewNameRaster, kViewNameVector})
            EXPECT_LT(user.LongestWaitDuring([&] { ChooseViewType(type); }), kLongestWait) << "view " << type;
        EXPECT_LT(user.LongestWaitDuring([&] { Export(); }), kLongestWait);
        // One undo for each time that Apply was pressed.
        for (int i = 0; i < kTimes; ++i)
            EXPECT_LT(user.LongestWaitDuring([&] { Choose(kMenuUndo); }), kLongestWait);
        EXPECT_EQ(Describe(Doc().scene->Bounds()), before);
        rusage usage;
        // The peak belongs to the whole process and never falls, so a case also answers for those
        // before it.
        getrusage(RUSAGE_SELF, &usage);
        EXPECT_LT(usage.ru_maxrss, kMostMemory);
        Doc().ClearChanged();
        app->CloseWindow(&Doc());
        Wait();
    }
}

} // namespace
