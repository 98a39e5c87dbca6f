/*
 * Checks the splash window in its two roles: at the start ShowSplash returns at once and the
 * window stays until CloseSplash, while as the about box it returns only after a key or click has
 * ended it.
 */
#include "App/Shell/Palettes/SplashWindow.h"

#include "App/Framework/Services/WindowQueries.h"
#include "Resources/StringIds.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

class Splash : public FrameworkFixture {
protected:
    // Pixels that are not white where the credits run.
    static int InkOfCredits(ScriptedScreen& screen)
    {
        int ink = 0;
        for (int32_t y = 252; y < 300; ++y)
            for (int32_t x = 22; x < 290; ++x)
                ink += (screen.PixelAt(PointIn(GetActiveWindow(), {x, y})) & 0xFFFFFF) != 0xFFFFFF;
        return ink;
    }
};

TEST_F(Splash, TellsTheStagesOfTheStartAndGoesWithoutATrace)
{
    ShowSplash(&app, kSplashAtStart);
    const WindowHandle window = app.windows[0]->handle;
    SplashStage(kStartStageFont, "DejaVu Sans");
    EXPECT_EQ(TextOf(GetDlgItem(window, 7)), "Reading fonts: DejaVu Sans");

    screen->Click(MiddleOf(window));
    Run();
    // A click only hides the window; it is destroyed by CloseSplash.
    EXPECT_FALSE(IsWindowVisible(window));
    CloseSplash();
    EXPECT_FALSE(IsWindow(window));
    EXPECT_TRUE(app.windows.empty());
    // A stage told after the window has gone must simply do no harm.
    SplashStage(kStartStageFonts);
}

TEST_F(Splash, AsTheAboutBoxRunsItsCreditsAfterTwoSecondsUntilAKey)
{
    // Static, because the timer procedure can't capture; emptied for repeated runs.
    static ScriptedScreen* watched;
    static std::vector<int> ink;
    watched = &*screen;
    ink.clear();
    // Fires at 1800 and 3600 ms, before and after the two seconds. The key at 4000 ends the box
    // before a third time at 5400, hence exactly two counts.
    SetTimer(app.frameWindow, 1, 1800, [](auto...) { ink.push_back(InkOfCredits(*watched)); });
    screen->After(4000).Key("A");
    ShowSplash(&app, kSplashAbout);
    ASSERT_EQ(ink.size(), 2u);
    EXPECT_EQ(ink[0], 0);
    EXPECT_GT(ink[1], 300);
    EXPECT_TRUE(app.windows.empty());
}

TEST_F(Splash, AsTheAboutBoxEndsWithAClickOnItsPicture)
{
    screen->After(100).Click({512, 300});
    ShowSplash(&app, kSplashAbout);
    EXPECT_LT(screen->Milliseconds(), 1000u);
    EXPECT_TRUE(app.windows.empty());
}

} // namespace
