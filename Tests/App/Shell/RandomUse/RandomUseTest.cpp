/*
 * Runs the whole program under a seeded random user and looks for damage between short bursts of
 * input. Use alternates Play with the checks: Play has the scripted screen call Improvise for
 * input until the program is idle in its own loop, and the checks then look at windows, pixels,
 * undo history and a saved copy. CheckDrawings also runs before each step, since it has to see a
 * question while it is open. The other checks count on Play having ended the memory fault and left
 * menus and dialogs. A failure ends the run, which can be repeated from its seed.
 */
#include "App/Art/Text/ArtText.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/System/AllocationFault.h"
#include "App/Views/Typing/TextEditState.h"
#include "Tests/App/Commands/Snapshot.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/Shell/RandomUse/RandomUser.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"
#include "Tests/Setting.h"

#include <filesystem>
#include <set>

// RANDOM_SEED is the first run, RANDOM_RUNS their number and RANDOM_STEPS the length of each. RANDOM_TRACE=1 tells
// every step, and RANDOM_CHECKS=1 looks at the windows after each. The user begins with a copy of RANDOM_DOCUMENT.

namespace {

constexpr int kStepsBetweenSavings = 50;
// Once the steps of a Play are used up, an open dialog gets this many more; after that the user
// only backs out.
constexpr int kMostStepsInDialogs = 100;
constexpr int kMostTriesToBackOut = 600; // about a minute, for the largest copies
constexpr uint32_t kNoMessage = 0;       // which only ends the wait for one

// A view with an edited scene is taken with the attribute table of its scene, one without with the
// attributes of its artwork.
Snapshot SnapshotOf(ViewWindow& view, Snapshot::Extent extent = Snapshot::kWhole)
{
    return {view, view.GetEditedScene() ? *view.GetScene()->attributeTable : *view.GetArtworkAttributes(), extent};
}

class WholeProgramAtRandom : public ObjectWindowFixture, public testing::WithParamInterface<uint32_t> {
public:
    void SetUp() override;
    void TearDown() override // while the user is still there to answer
    {
        if (app)
            End();
    }
    void Use(bool withFailingMemory);

private:
    void Play(int steps);
    void Improvise(bool isProgramBusy);
    void LetMemoryFail();
    void CheckDrawings();
    void CheckWindows();
    void CheckPixels();
    void CheckHistory();
    void CheckDocumentComesBack();
    void Tell(const std::string& what) const;

    // Seeded with the test's parameter, so that a failing run can be repeated.
    RandomUser user{*this, GetParam()};
    // Lives from the end of one step to the start of the next. Play resets it before it returns,
    // so the checks run without it.
    std::optional<AllocationFault> fault;
    bool memoryFails = false;
    int stepsTaken = 0;
    // Goes below zero while a dialog or menu keeps the program from being idle; Improvise measures
    // its limits from there.
    int stepsLeft = 0;
    int nextSaving = kStepsBetweenSavings;
    bool mayHaveStoppedDrawing = false; // by Esc; what is missing comes with the next change
    bool hasPlayed = false;
    // These pointers may outlive their windows, so what is left from the last call may be compared
    // but not followed.
    std::set<const Window*> drawings; // with art that is not applied
    std::set<const Window*> askedAbout;
};

void WholeProgramAtRandom::SetUp()
{
    // Without this the fixture fails the test at a dialog that was not announced.
    takesAnyDialog = true;
    shell.printers = {"Printer"};
    folder.Write("sea.lm", SeaSquare());
    folder.Write("pattern.lm", PatternedSquare());
    folder.Write("picture.bmp", BitmapFileOf(TwoByTwoDib()));
    Start();
    // The user works on a copy and may overwrite it. The box and the sphere are added only when no
    // document is given.
    if (const char* const document = std::getenv("RANDOM_DOCUMENT")) {
        std::filesystem::copy_file(document, folder.Real("document.vsc"));
        return Open("document.vsc");
    }
    AddBox({-40, 0, 0});
    AddSphere({50, 30, 20});
}

void WholeProgramAtRandom::Use(bool withFailingMemory)
{
    memoryFails = withFailingMemory;
    const int steps = static_cast<int>(Setting("RANDOM_STEPS", 300));
    while (stepsTaken < steps && !HasFailure()) {
        // The number of steps between checks, 3 unless set. Dialogs can add to it, so a run may go
        // beyond RANDOM_STEPS.
        Play(static_cast<int>(Setting("RANDOM_CHECKS", 3)));
        SCOPED_TRACE("after step " + std::to_string(stepsTaken) + " of RANDOM_SEED=" + std::to_string(GetParam()));
        CheckDrawings();
        // Only CheckDrawings comes before this: it knows of quitting, while the other checks need
        // a running program.
        if (HasQuit()) {
            End();
            Start();
            continue;
        }
        CheckWindows();
        CheckPixels();
        // One Play may step over the mark, so it is not compared for equality: going from 48 to 51
        // steps sets off the savings due at 50, and the next are due at 100.
        if (stepsTaken >= nextSaving) {
            nextSaving += kStepsBetweenSavings;
            CheckHistory();
            CheckDocumentComesBack();
        }
        EXPECT_EQ(complaints, "");
    }
    if (HasFailure())
        SavePicture("random-" + std::to_string(GetParam()));
}

// It ends in the program's own loop, with no menu or dialog open.
void WholeProgramAtRandom::Play(int steps)
{
    stepsLeft = steps;
    screen->improvise = [this](bool isProgramBusy) { Improvise(isProgramBusy); };
    hasPlayed = false;
    RunUntil([this] { return hasPlayed; });
    fault.reset();
    // The checks pump messages too. While the program is busy they get an empty event in place of
    // Esc, which could stop the very drawing they look at.
    screen->improvise = [this](bool isProgramBusy) { // while it is checked
        if (isProgramBusy)
            screen->After(0).Add({});
        else
            user.BackOut();
    };
}

void WholeProgramAtRandom::Improvise(bool isProgramBusy)
{
    // The bookkeeping below allocates memory as well, so the fault has to be gone first.
    fault.reset();
    CheckDrawings();
    // Both conditions are needed: the program waits in RunUntil, and no modal dialog has disabled
    // the frame.
    if (stepsLeft <= 0 && isInOwnLoop && IsWindowEnabled(app->frameWindow)) {
        hasPlayed = true;
        PostMessageA(app->frameWindow, kNoMessage, 0, 0);
        return;
    }
    // With three steps to play, stepsLeft counts 2, 1, 0. If a dialog is still open it goes on: -1
    // to -100 are further steps, -101 to -700 only back out, and -701 aborts the run.
    if (--stepsLeft < -kMostStepsInDialogs - kMostTriesToBackOut) {
        std::fprintf(stderr, "There is no way out of \"%s\".\n", TextOf(GetActiveWindow()).c_str());
        std::abort();
    }
    if (isProgramBusy || stepsLeft < -kMostStepsInDialogs) {
        user.BackOut();
        // BackOut presses Esc unless there is a progress dialog, whose button it clicks instead.
        // Only after Esc may pixels be missing.
        mayHaveStoppedDrawing |= isProgramBusy && !ProgressDialog::Current();
    } else {
        user.TakeStep();
        ++stepsTaken;
        if (memoryFails && user.OneIn(3))
            LetMemoryFail();
    }
    Tell(user.lastStep);
}

// For one request, or until the next step.
void WholeProgramAtRandom::LetMemoryFail()
{
    // Drawing the exponent first makes early failures as frequent as late ones: an exponent of 3
    // gives up to 8 successes, one of 11 up to 2048.
    const int successes = user.Between(0, 1 << user.Between(0, 11));
    const int failures = user.OneIn(2) ? 1 : INT32_MAX;
    user.lastStep += "; memory fails after " + std::to_string(successes) + (failures == 1 ? " once" : "");
    fault.emplace(successes, failures);
}

// What is drawn in the window of an object goes only after a question about that window, or about reverting the whole
// document, whatever becomes of the object.
void WholeProgramAtRandom::CheckDrawings()
{
    const auto noteQuestion = [this](const std::string& text) {
        const bool isAboutAll = text.find("Revert to") != std::string::npos;
        for (const Window* const window : drawings)
            if (isAboutAll || text.find(window->GetTitle()) != std::string::npos)
                askedAbout.insert(window);
    };
    // These are the drawings found by the last call, compared by address alone since their windows
    // may be gone.
    for (const Window* const window : drawings)
        if (!app->IsListed(window) && !askedAbout.contains(window))
            ADD_FAILURE() << "a drawing is lost";
    drawings.clear();
    app->ForAllWindows([this](Window& window) {
        const ObjectWindow* const view = AsObjectWindow(&window);
        if (!view || !view->changed)
            return;
        const auto isBlank = [](const TextChar* character) { return character->code == ' '; };
        const bool hasEmptyText = // which goes by itself
            view->IsEditingText() && std::ranges::all_of(view->textEdit->textArt->buffer.Characters(), isBlank);
        // The bool counts as 0 or 1. A lone blank text being edited gives 1 > 1, which is no
        // drawing; with one more object 2 > 1 makes it one.
        if (view->artwork->children.Count() > hasEmptyText)
            drawings.insert(view);
    });
    // The set has been filled anew by now, so titles are asked only of windows that exist. What
    // was asked about stays noted until the program is back in its own loop, since the window may
    // go some steps later.
    if (!HasQuit() && !IsWindowEnabled(app->frameWindow))
        noteQuestion(StaticTextsOf(GetActiveWindow()));
    else if (isInOwnLoop)
        askedAbout.clear();
}

void WholeProgramAtRandom::CheckWindows()
{
    app->ForAllWindows([](Window& window) {
        ViewWindow* const view = AsViewWindow(&window);
        if (view && !view->IsEditingText()) {
            EXPECT_EQ(SnapshotOf(*view).fault, "") << view->GetTitle();
        }
    });
}

// A caret blinks, and what could not be drawn for want of memory is not there.
void WholeProgramAtRandom::CheckPixels()
{
    ViewWindow* const view = AsViewWindow(app->currentWindow);
    if (!view || view->IsEditingText() || memoryFails || IsIconic(view->handle))
        return;
    // The mark is cleared only past the early return, so a view that cannot be checked now leaves
    // it for a later call.
    if (std::exchange(mayHaveStoppedDrawing, false))
        app->ForAllWindows([](Window& window) {
            if (ViewWindow* const each = AsViewWindow(&window))
                each->DoCommand(new ViewChangeNotice);
        });
    Tell("the view is drawn afresh");
    SavePicture("random-" + std::to_string(GetParam()) + "-before");
    EXPECT_EQ(view == app->CurrentDocument() ? StalePixels() : StalePixelsInFront(), 0);
}

// Undone to the beginning and redone, all is as it was.
void WholeProgramAtRandom::CheckHistory()
{
    ViewWindow* const view = AsViewWindow(app->currentWindow);
    if (!view || view->IsEditingText() || view->drawMode == kSequenceDrawMode)
        return;
    Tell("everything is undone and redone");
    const Snapshot before = SnapshotOf(*view, Snapshot::kAsStored);
    // Redoing just as many leaves the user's place in the history as it was: of five commands with
    // two already undone, three are undone and redone, and two can still be redone.
    int undone = 0;
    for (; view->CanUndo(); ++undone)
        ASSERT_EQ(view->commandProcessor->Undo(), 0);
    for (; undone > 0; --undone)
        ASSERT_EQ(view->commandProcessor->Redo(), 0);
    EXPECT_EQ(before.ContentDifference(SnapshotOf(*view, Snapshot::kAsStored)), "");
    Wait();
}

void WholeProgramAtRandom::CheckDocumentComesBack()
{
    DocumentWindow* const document = app->CurrentDocument();
    if (!document)
        return;
    Tell("the document is saved and opened again");
    // Kept and put back around the write, so that the document stays tied to the user's file and
    // not to the copy.
    const FileSpec ownFile = document->fileSpec;
    const FourCharCode ownType = document->fileType;
    const FileSpec file(folder.Program("config/kept").c_str());
    ASSERT_TRUE(document->WriteFile(file, kFileTypeZV3F));
    document->fileSpec = ownFile;
    document->fileType = ownType;
    const Snapshot saved(*document, *document->scene->attributeTable, Snapshot::kAsStored);

    ViewWindow* const again = app->OpenDocument(file, 0);
    ASSERT_TRUE(again);
    EXPECT_EQ(saved.ContentDifference({*again, *again->GetScene()->attributeTable, Snapshot::kAsStored}), "");
    // The copy is marked unchanged before it is closed, so that it does not count as work to be
    // saved.
    again->ClearChanged();
    app->CloseWindow(again);
    Wait();
}

void WholeProgramAtRandom::Tell(const std::string& what) const
{
    if (Setting("RANDOM_TRACE", 0))
        std::fprintf(stderr, "%5d %-24.24s tool %2d  %s\n", stepsTaken,
                     app->currentWindow ? app->currentWindow->GetTitle().c_str() : "", CurrentTool, what.c_str());
}

TEST_P(WholeProgramAtRandom, NeitherBreaksNorLeavesStalePixelsNorLosesADocument)
{
    Use(false);
}

TEST_P(WholeProgramAtRandom, OutlivesFailingMemory)
{
    Use(true);
}

// Range leaves out its end: from 1 with 2 runs the seeds are 1 and 2. Each seed goes through both
// tests.
const uint32_t firstSeed = Setting("RANDOM_SEED", 1);
INSTANTIATE_TEST_SUITE_P(, WholeProgramAtRandom, testing::Range(firstSeed, firstSeed + Setting("RANDOM_RUNS", 2)));

} // namespace
