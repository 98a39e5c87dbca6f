/*
 * Checks the progress display that long operations share through global functions. Operations
 * nest, but one dialog serves them all: the outermost one owns the bar, and an inner one changes
 * the message for a while. The work does not return to a message loop, so painting and the search
 * for a cancel happen inside the progress calls themselves. The tests therefore measure pixels and
 * queued input between those calls.
 */
#include "App/Framework/Dialogs/Progress.h"

#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/System/Failure.h"
#include "Platform/Kernel/Clock.h"
#include "Resources/StringIds.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

class Progress : public FrameworkFixture {
protected:
    // Needs an open progress dialog. Item 1 is the message, 2 the bar and 3 the button that
    // cancels.
    static WindowHandle Item(int item) { return ProgressDialog::Current()->GetItem(item)->window; }

    // As the screen shows it.
    int PercentShown()
    {
        // Leaves out the border, which would otherwise count as filled.
        const PixelRect bar = WindowRectOf(Item(2)).Inset(1, 1);
        int filled = 0;
        for (int32_t x = bar.left; x < bar.right; ++x)
            filled += (screen->PixelAt({x, bar.top + 2}) & 0xFFFFFF) != 0xFFFFFF;
        // Half the width is added so that the division rounds to the nearest percent.
        return (filled * 100 + bar.Width() / 2) / bar.Width();
    }

    void Work(uint32_t milliseconds)
    {
        // Handles no messages, as real work would not. The unsigned difference stays right even
        // when the tick count wraps around to 0.
        for (const uint32_t start = GetTickCount(); GetTickCount() - start < milliseconds;) {
        }
    }
};

TEST_F(Progress, TheBarShowsTheOutermostOperationAndNeverMovesBack)
{
    {
        const ProgressScope outer(kProgressMessageRendering, 200);
        EXPECT_EQ(TextOf(Item(1)), "Rendering...");
        ProgressSetValue(50);
        {
            const ProgressScope inner(kProgressMessageMapping, 10);
            ProgressSetPhase(kProgressMessageCutting, 10);
            // Counts for the inner operation only; the bar still has to stand at 50 of 200
            // afterwards.
            ProgressSetValue(9);
            ProgressStep();
        }
        EXPECT_EQ(TextOf(Item(1)), "Rendering...");
        EXPECT_EQ(PercentShown(), 25);
        ProgressAdd(110);
        // The bar is at 160 of 200, which is 80 percent. Going back to a value of 80 would show 40
        // percent and has to be ignored.
        ProgressSetValue(80);
        EXPECT_EQ(PercentShown(), 80);
        ProgressSetValue(999);
        EXPECT_EQ(ProgressGetValue(), 200);
    }
    EXPECT_FALSE(IsProgressShown());
    EXPECT_TRUE(app.windows.empty());
}

TEST_F(Progress, ATotalOfNothingIsAnEmptyBar)
{
    // A share of a total of 0 would be a division by zero.
    const ProgressScope progress(kProgressMessageRendering, 0);
    ProgressIncrement();
    EXPECT_EQ(PercentShown(), 0);
}

TEST_F(Progress, InCountModeOnlyStepsCount)
{
    const ProgressScope progress(kProgressMessageRendering, 5, true, 10);
    ProgressStep();
    ProgressStep();
    ProgressSetValue(4);
    ProgressSetMessageText("a plug-in's");
    // Two steps from 10 make 12, and 3 of the 5 remain. The value and the text set above are
    // ignored in this mode.
    EXPECT_EQ(TextOf(Item(1)), "Frame 12 (3 to go)");
    EXPECT_EQ(PercentShown(), 40);
}

TEST_F(Progress, MessagesAreNotPaintedMoreOftenThanAnyoneReadsThem)
{
    const ProgressScope progress(kProgressMessageRendering, 100);
    const auto shown = [this] {
        std::vector<uint32_t> pixels;
        const PixelRect label = WindowRectOf(Item(1));
        for (int32_t y = label.top; y < label.bottom; ++y)
            for (int32_t x = label.left; x < label.right; ++x)
                pixels.push_back(screen->PixelAt({x, y}));
        return pixels;
    };
    // Enough time since the last painting for the next message to appear at once; the one right
    // after it has to wait.
    Work(200);
    ProgressSetMessage(kProgressMessageMapping);
    const std::vector<uint32_t> mapping = shown();
    ProgressSetMessage(kProgressMessageCutting);
    EXPECT_EQ(shown(), mapping);
    ProgressPollCancelNow();
    EXPECT_NE(shown(), mapping) << "the last one stays";
}

TEST_F(Progress, CancelIsSeenOnceASecondAndHoldsUntilTheNextOperation)
{
    {
        const ProgressScope progress(kProgressMessageRendering, 100);
        EXPECT_FALSE(ProgressPollCancel());
        // The first click hits the message and must not cancel; the second hits the button.
        screen->At(GetTickCount()).Click(MiddleOf(Item(1))).After(100).Click(MiddleOf(Item(3)));
        Work(500);
        // The click is waiting already, but the last look was only about 500 ms ago. After 600
        // more the second is over.
        EXPECT_FALSE(ProgressPollCancel());
        Work(600);
        EXPECT_TRUE(ProgressPollCancel());
        EXPECT_TRUE(ProgressPollCancel());
    }
    const ProgressScope next(kProgressMessageRendering, 100);
    EXPECT_FALSE(ProgressPollCancel());
}

TEST_F(Progress, EscCancelsAndOtherKeysWaitForTheEnd)
{
    {
        const ProgressScope progress(kProgressMessageRendering, 100);
        screen->At(GetTickCount());
        for (const char* const key : {"A", "Esc", "B"})
            ASSERT_TRUE(screen->Key(key));
        Work(100);
        // No poll came before this one, so it looks at once instead of waiting for the second to
        // pass.
        EXPECT_TRUE(ProgressPollCancel());
    }
    const ProgressScope next(kProgressMessageRendering, 100);
    EXPECT_FALSE(ProgressPollCancel());
    WindowMessage key;
    for (const WPARAM expected : {'A', 'B'}) {
        // Esc was taken out from between the two letters, which stay queued in their order.
        ASSERT_TRUE(PeekMessageA(&key, nullptr, WM_KEYDOWN, WM_KEYDOWN, PM_REMOVE));
        EXPECT_EQ(key.wParam, expected);
    }
}

TEST_F(Progress, IsOnTheScreenBeforeWorkThatNeverLooksAtIt)
{
    screen->Picture(); // the next frame is not due at once
    const ProgressScope progress(kProgressMessageRendering, 100);
    const int32_t before = screen->Frames();
    ProgressAwaitFrame();
    EXPECT_GT(screen->Frames(), before);
}

TEST_F(Progress, OneThatCouldNotOpenDoesNotHinderTheNext)
{
    ProgressEnd(); // without a begin
    // Without the module the dialog's template cannot be found, so the operation runs with nothing
    // to show.
    const ModuleHandle resources = std::exchange(app.resourceModule, nullptr);
    {
        const ProgressScope unseen(kProgressMessageRendering, 100);
        ProgressSetValue(5);
        EXPECT_FALSE(IsProgressShown() || ProgressPollCancel());
    }
    app.resourceModule = resources;
    const ProgressScope seen(kProgressMessageRendering, 100);
    EXPECT_TRUE(IsProgressShown());
}

TEST_F(Progress, TheDialogOutlivesAFailureOfTheOperationThatOpenedIt)
{
    FailureTrap::Run([] {
        // Begun by hand and not by a ProgressScope, so the operation is still open after the
        // failure, until ProgressEnd below.
        ProgressBegin(kProgressMessageRendering, 100);
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    ProgressSetValue(50);
    EXPECT_EQ(PercentShown(), 50);
    ProgressEnd();
    EXPECT_TRUE(app.windows.empty());
}

} // namespace
