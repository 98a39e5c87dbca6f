/*
 * Runs a WindowedScreen against a virtual X display and checks it from outside: commands play the
 * user, pixels are read back from the display, and other programs share its clipboard and drags.
 * The fixture opens a window, fills it with one colour that a test may change, and moves it to the
 * display's corner, so that a point is the same in the window and on the display. Tests pump
 * events with Wait and NextEvent, through WaitFor or in loops of their own. Tests that need the
 * virtual display are skipped where it does not run.
 */
#include "Platform/Screen/WindowedScreen.h"
#include "Platform/Screen/Keys.h"
#include "Platform/Screen/WindowProperty.h"
#include "Tests/Platform/Screen/OtherProgram.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <cstdio>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <thread>

namespace {

class WindowedScreenTest : public testing::Test {
protected:
    void SetUp() override
    {
        setenv("LC_ALL", "C.UTF-8", 1); // as users have it: accents can be composed
        // A skip, like a failed ASSERT below, leaves SetUp at once, and googletest then does not
        // run the test body. So the tests may use the screen without checking it again.
        if (!display.IsRunning())
            GTEST_SKIP() << "Xvfb is not installed";
        std::string problem;
        screen = WindowedScreen::Open(&problem);
        ASSERT_TRUE(screen) << problem;
        screen->SetTitle("Screen test");
        // Reports the whole picture as painted, so one frame is enough to replace the old colour.
        // The color is read anew at each call: a test changes it and then calls Invalidate to see
        // it on the display.
        screen->SetPainter([&](const ScreenPicture& picture, bool, std::vector<PixelRect>& painted) {
            ++frames;
            for (int32_t y = 0; y < picture.size.height; ++y)
                std::fill_n(picture.Row(y), picture.size.width, color);
            painted.push_back(RectAt({}, picture.size));
        });
        screen->Show();
        // Nothing fits this condition, so it handles events for the full 100 ms, which gives the
        // window time to appear before it is searched by its title.
        WaitFor([](const ScreenEvent&) { return false; }, 100);
        // At 0, 0 the positions given to mousemove and PixelAt are also positions within the
        // window. Without the focus the typed keys would go elsewhere.
        ASSERT_TRUE(display.Do("search --name 'Screen test' windowmove 0 0 windowfocus --sync"));
    }

    // Takes events until one fits; false after the time has passed.
    bool WaitFor(const std::function<bool(const ScreenEvent&)>& fits, uint32_t milliseconds = 3000)
    {
        // Both times are unsigned, so their difference stays right when the clock wraps: from
        // 4294967290 to 10 makes 16 ms.
        const uint32_t start = screen->Milliseconds();
        for (uint32_t passed; (passed = screen->Milliseconds() - start) < milliseconds;) {
            screen->Wait(milliseconds - passed);
            // Events that do not fit are taken and lost. Those behind the one that fits stay
            // queued for the next call.
            for (ScreenEvent event; screen->NextEvent(event);)
                if (fits(event))
                    return true;
        }
        return false;
    }

    // Every key-down with its text, as "81:@ ", from these actions of the user.
    std::string KeysOf(const std::string& actions)
    {
        // F12 is typed last as an end mark, and its release ends the wait. Without it the wait
        // would run out after three seconds and the keys gathered so far would be returned.
        std::string keys;
        display.Do(actions + " key F12");
        WaitFor([&](const ScreenEvent& event) {
            if (event.kind == ScreenEvent::kText)
                keys += event.text + " ";
            // Leaves releases out of the list, and F12 altogether: its key-down gives false here,
            // its key-up true.
            if (event.kind == ScreenEvent::kKeyUp || event.key == VK_F12)
                return event.kind == ScreenEvent::kKeyUp && event.key == VK_F12;
            // The "e" tells apart keys that share a number: Return gives "13: ", Enter on the
            // keypad "13e: ".
            if (event.kind == ScreenEvent::kKeyDown)
                keys += std::to_string(event.key) + (event.isExtended ? "e:" : ":") + event.text + " ";
            return false;
        });
        return keys;
    }

    // Declared before the screen, so it is destroyed after it: the window closes while its display
    // still runs.
    VirtualDisplay display;
    std::unique_ptr<WindowedScreen> screen;
    uint32_t color = 0x3366CC;
    int32_t frames = 0;
};

// Adds the time spent in the program and in the system on its behalf, over all threads, so a busy
// helper thread counts too. For example 1 s and 500000 µs of one with 250000 µs of the other make
// 1.75.
double ProcessorSeconds()
{
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) * 1e-6;
}

} // namespace

// Needs no virtual display, since it names one on which no server is expected. DISPLAY is cleared
// at the end so that later tests in this process do not inherit it.
TEST(WindowedScreen, SaysWhyThereIsNone)
{
    setenv("DISPLAY", ":4711", 1);
    std::string problem;
    EXPECT_FALSE(WindowedScreen::Open(&problem));
    EXPECT_FALSE(problem.empty());
    unsetenv("DISPLAY");
}

TEST_F(WindowedScreenTest, ShowsWhatIsPaintedAndRestsWhenNothingChanges)
{
    EXPECT_EQ(display.PixelAt({400, 300}), 0x3366CCu);
    color = 0xFFCC00;
    screen->Invalidate();
    WaitFor([](const ScreenEvent&) { return false; }, 100);
    EXPECT_EQ(display.PixelAt({400, 300}), 0xFFCC00u);

    // One second of waiting may take a hundredth of a second of processor time. A loop that polls
    // instead of sleeping would use close to the whole second.
    const int32_t before = frames;
    const double processor = ProcessorSeconds();
    WaitFor([](const ScreenEvent&) { return false; }, 1000);
    EXPECT_EQ(frames, before);
    EXPECT_LT(ProcessorSeconds() - processor, 0.01);
}

TEST_F(WindowedScreenTest, APollingProgramGetsAFrameAtMostEverySixteenMilliseconds)
{
    constexpr int32_t kFrames = 20;
    constexpr uint32_t kPatience = 10000; // milliseconds, for a busy machine
    // No Wait is called below, so the frames have to come out of NextEvent itself. The time limit
    // keeps the loop from running forever if they do not.
    const int32_t last = frames + kFrames;
    const uint32_t start = screen->Milliseconds();
    while (frames < last && screen->Milliseconds() - start < kPatience) {
        screen->Invalidate();
        ScreenEvent event;
        screen->NextEvent(event);
    }
    EXPECT_EQ(frames, last);
    // The first frame may come at once, so twenty frames have nineteen pauses between them: at
    // least 19 * 16 = 304 ms.
    EXPECT_GE(screen->Milliseconds() - start, (kFrames - 1) * 16);
}

TEST_F(WindowedScreenTest, TakesTheMouseAndANewSize)
{
    // Button 4 is how X reports one step of the wheel upwards. It comes last, so its event tells
    // that the earlier ones have arrived as well.
    display.Do("mousemove 120 80 mousedown 1 mousemove 130 90 mouseup 1 mousemove 50 60 click 4");
    std::vector<ScreenEvent> events;
    WaitFor([&](const ScreenEvent& event) {
        events.push_back(event);
        return event.kind == ScreenEvent::kWheel;
    });
    // Gives the first event of a kind, or an empty one if there was none, so a missing event shows
    // up as a failed comparison.
    const auto find = [&](ScreenEvent::Kind kind) {
        for (const ScreenEvent& event : events)
            if (event.kind == kind)
                return event;
        return ScreenEvent();
    };
    EXPECT_EQ(find(ScreenEvent::kButtonDown).point, (PixelPoint{120, 80}));
    EXPECT_EQ(find(ScreenEvent::kButtonUp).point, (PixelPoint{130, 90}));
    EXPECT_EQ(find(ScreenEvent::kButtonUp).button, VK_LBUTTON);
    EXPECT_EQ(find(ScreenEvent::kWheel).steps, 1);

    display.Do("search --name 'Screen test' windowsize 1000 700");
    EXPECT_TRUE(WaitFor([](const ScreenEvent& event) { return event.kind == ScreenEvent::kResized; }));
    EXPECT_EQ(screen->Size(), (PixelSize{1000, 700}));
}

// At 192 dots to the inch, twice the usual 96, a pixel of the screen is a square of two by two
// display pixels. The pixel (200, 100) then covers 400 to 401 across and 200 to 201 down, and 800
// x 600 takes 1600 x 1200 of the display.
TEST(WindowedScreen, ItsPixelsAreSquaresOfWholeDisplayPixelsOnADenseDisplay)
{
    const VirtualDisplay display({2000, 1500});
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    display.SetResource("Xft.dpi:\t192\n");
    std::string problem;
    const auto screen = WindowedScreen::Open(&problem);
    ASSERT_TRUE(screen) << problem;
    screen->SetTitle("Dense");
    // Sets a single pixel and reports just that one, so its neighbours must stay black.
    screen->SetPainter([](const ScreenPicture& picture, bool, std::vector<PixelRect>& painted) {
        picture.Row(100)[200] = 0xFFFFFF;
        painted.push_back({200, 100, 201, 101});
    });
    screen->Show();
    screen->Wait(100);
    // Clicks the lower right corner of the square: 401 / 2 and 201 / 2 round down to (200, 100).
    display.Do("search --name Dense windowmove 0 0 mousemove 401 201 click 1");
    ScreenEvent event;
    for (int i = 0; i < 100 && event.kind != ScreenEvent::kButtonDown; ++i) {
        screen->Wait(20);
        // Stops at the button-down, so that a later event does not overwrite it before its point
        // is checked.
        while (screen->NextEvent(event) && event.kind != ScreenEvent::kButtonDown)
            ;
    }
    EXPECT_EQ(screen->Size(), (PixelSize{800, 600}));
    EXPECT_EQ(event.point, (PixelPoint{200, 100}));
    // Two opposite corners of the square are white; the display pixels just left and right of it
    // are not.
    for (const PixelPoint point : {PixelPoint{400, 200}, PixelPoint{401, 201}})
        EXPECT_EQ(display.PixelAt(point), 0xFFFFFFu);
    for (const PixelPoint point : {PixelPoint{399, 200}, PixelPoint{402, 201}})
        EXPECT_EQ(display.PixelAt(point), 0u);
}

TEST(Monitor, HasPixelsSoLargeThatTheWindowFitsWithItsTitleBar)
{
    // The density asks for a scale, 192 / 96 = 2 or 168 / 96 = 1.75 rounded to 2, and the room for
    // 800 x 600 limits it. Twice 600 fills a height of 1200 and leaves nothing for the title bar,
    // so that case gives 1, while 1280 gives 2. A width of 1500 is below 2 * 800 = 1600 and gives
    // 1. The scale is 1 even where 600 rows already fill the monitor.
    const struct {
        PixelSize size;
        double density;
        int32_t scale;
    } cases[] = {{{1920, 1200}, 96, 1},  {{1920, 1200}, 192, 1}, {{1920, 1280}, 192, 2}, {{1500, 2000}, 192, 1},
                 {{3840, 2160}, 168, 2}, {{3840, 2160}, 288, 3}, {{1024, 600}, 192, 1}};
    for (const auto& c : cases)
        EXPECT_EQ((Monitor{RectAt({}, c.size), c.density}.Scale()), c.scale) << c.size.height << ' ' << c.density;
}

TEST(WindowedScreen, ItsPixelsAreSmallerOnASmallerMonitor)
{
    const VirtualDisplay display({2800, 1300});
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    display.SetResource("Xft.dpi:\t192\n");
    // The left monitor is 1700 wide and has room for 2 * 800 = 1600, the right one is only 1100
    // wide and has not.
    display.SetMonitors({{0, 0, 1700, 1300}, {1700, 0, 2800, 1300}});
    std::string problem;
    const auto screen = WindowedScreen::Open(&problem);
    ASSERT_TRUE(screen) << problem;
    screen->SetTitle("Two monitors");
    screen->Show();
    // On the right the scale drops to 1. The window still covers 1600 x 1200 display pixels, so
    // its size in its own pixels grows from 800 x 600 to that.
    for (const auto& [place, size] : {std::pair("0", PixelSize{800, 600}), std::pair("1700", PixelSize{1600, 1200})}) {
        display.Do("search --name 'Two monitors' windowmove " + std::string(place) + " 0");
        ScreenEvent event;
        // The change follows the move with some delay, so this polls for up to about two seconds
        // and ends as soon as the size is right.
        for (int i = 0; i < 100 && screen->Size() != size; ++i) {
            screen->Wait(20);
            screen->NextEvent(event);
        }
        EXPECT_EQ(screen->Size(), size);
    }
}

TEST(WindowedScreen, KnowsItsSizeOnceItIsShownMaximized)
{
    const VirtualDisplay display;
    if (!display.IsRunning() || !display.StartWindowManager())
        GTEST_SKIP() << "Xvfb or its window manager is not installed";
    std::string problem;
    const auto screen = WindowedScreen::Open(&problem);
    ASSERT_TRUE(screen) << problem;
    screen->Resize({1000, 700}, true);
    screen->Show();
    // Checked before an event is taken: Show must not return until the window has the width of the
    // display instead of the 1000 asked for.
    EXPECT_EQ(screen->Size().width, 1280);
    bool isMaximized = false;
    // Takes just what is queued already, without waiting. The news of being maximized has to come
    // before a new size, or the program would take the full size for the one to restore.
    for (ScreenEvent event; screen->NextEvent(event);) {
        isMaximized |= event.kind == ScreenEvent::kMaximized;
        EXPECT_NE(event.kind, ScreenEvent::kRestored);
        EXPECT_TRUE(isMaximized || event.kind != ScreenEvent::kResized) << "its size to come back to would be lost";
    }
    EXPECT_TRUE(isMaximized);
}

TEST(WindowedScreen, ALargeOneOpensWithinTheDisplay)
{
    const VirtualDisplay display;
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    std::string problem;
    const auto screen = WindowedScreen::Open(&problem);
    ASSERT_TRUE(screen) << problem;
    screen->SetTitle("Large");
    screen->Resize({1200, 1000}, false);
    screen->Show();
    // The window is centred: (1280 - 1200) / 2 = 40 from the left. The 12 from the top fits a
    // display 1024 high, (1024 - 1000) / 2.
    EXPECT_NE(OutputOf("xdotool search --name Large getwindowgeometry").find("Position: 40,12"), std::string::npos);
}

// The number follows the layout and the text is what the key types there. Shift and Ctrl have
// numbers but no text, and Ctrl+S gives 83 without one. AltGr arrives as Ctrl and an extended Alt,
// "17: 18e: ", before the key that it changes.
TEST_F(WindowedScreenTest, TextIsWhatTheDesktopComposes)
{
    display.SetKeyboard("us");
    EXPECT_EQ(KeysOf("key a key shift+a key ctrl+s"), "65:a 16: 65:A 17: 83: ");
    EXPECT_EQ(KeysOf("key Return key KP_Enter key Left"), "13: 13e: 37e: ");
    display.SetKeyboard("de");
    EXPECT_EQ(KeysOf("key odiaeresis key z"), "186:ö 90:z ");
    // AltGr+Q; 108 is the key right of the space bar.
    EXPECT_EQ(KeysOf("keydown 108 key 24 keyup 108"), "17: 18e: 81:@ ");
    // An accent and its letter may be reported in more than one way, so only the finished sign is
    // looked for.
    const std::string composed = KeysOf("key dead_acute key e");
    EXPECT_NE(composed.find("é"), std::string::npos) << composed;
}

// Codes 37, 18 and 38 are the left Ctrl, the 9 and the A on a PC keyboard. With Ctrl held, AltGr+9
// gives its number 57 but no bracket. On the Russian layout the A key keeps the number 65, so
// Ctrl+A still works, and without Ctrl it types its Cyrillic letter.
TEST_F(WindowedScreenTest, NothingIsTypedWithCtrl)
{
    display.SetKeyboard("de");
    // AltGr only chooses the sign there, whichever of the two goes down first.
    EXPECT_EQ(KeysOf("keydown 37 keydown 108 key 18 keyup 108 keyup 37"), "17: 57: ");
    EXPECT_EQ(KeysOf("keydown 108 keydown 37 key 18 keyup 37 keyup 108"), "17: 18e: 17: 57: ");
    display.SetKeyboard("ru");
    EXPECT_EQ(KeysOf("keydown 37 key 38 keyup 37 key 38"), "17: 65: 65:ф ");
}

TEST_F(WindowedScreenTest, ExchangesTheClipboardWithOtherPrograms)
{
    const std::string large(3000000, 'x'); // travels in pieces
    screen->OfferClipboard({{kTextType, "Grüße"}, {"OUR OWN 3", large}});
    EXPECT_EQ(screen->ClipboardData("OUR OWN 3"), large);
    // The test thread is busy with xclip here and handles no events, so the screen has to answer
    // the request without its help.
    EXPECT_EQ(OutputOf("xclip -selection clipboard -o -t UTF8_STRING"), "Grüße");
    EXPECT_EQ(OutputOf("xclip -selection clipboard -o -t 'OUR OWN 3'"), large);

    const uint32_t number = screen->ClipboardNumber();
    const std::string path = testing::TempDir() + "clipboard.bin";
    std::ofstream(path) << large;
    // xclip reads the file first and then stays in the background to serve it, so the file can be
    // removed right after.
    std::system(("xclip -selection clipboard -i -t image/png " + path + " >/dev/null 2>&1").c_str());
    std::remove(path.c_str());
    for (int i = 0; i < 200 && screen->ClipboardNumber() == number; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_NE(screen->ClipboardNumber(), number);
    EXPECT_EQ(screen->ClipboardData("image/png"), large);
    // The new owner offers a picture alone, so the text offered before must be gone.
    EXPECT_EQ(screen->ClipboardData(kTextType), "");

    std::system("printf 'Käse' | xclip -selection clipboard -i >/dev/null 2>&1");
    for (int i = 0; i < 200 && screen->ClipboardData(kTextType).empty(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(screen->ClipboardData(kTextType), "Käse");
}

TEST_F(WindowedScreenTest, ADragEndsWithTheProgramThatItComesFrom)
{
    const Window window = std::stoul(OutputOf("xdotool search --name 'Screen test'"));
    {
        // Plays the source of a drag by hand, following the XDND protocol. Messages go to the
        // window named in XdndProxy, not to the screen's own.
        OtherProgram source;
        source.Own("XdndSelection");
        const Window mailbox = WordsOf(source.display, window, "XdndProxy").at(0);
        const long self = static_cast<long>(source.window);
        // The top byte of the second value is the protocol version, 5. Its lowest bit is clear,
        // which means that the types follow in the message itself.
        source.Tell(mailbox, "XdndEnter", {self, 5l << 24, static_cast<long>(source.AtomOf("image/png"))});
        // Packs the position into one number, x in the upper half: 100 * 65536 + 80 = 6553680.
        source.Tell(mailbox, "XdndPosition", {self, 0, 100l << 16 | 80});
        EXPECT_TRUE(WaitFor([](const ScreenEvent& event) { return event.kind == ScreenEvent::kDragMoved; }));
    }
    // The source has gone out of scope without a word of farewell from this test, so the screen
    // must notice by itself that its partner is gone.
    EXPECT_TRUE(WaitFor([](const ScreenEvent& event) { return event.kind == ScreenEvent::kDragLeft; }));
}

TEST_F(WindowedScreenTest, AnotherThreadEndsTheWait)
{
    const uint32_t start = screen->Milliseconds();
    std::thread other([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        screen->Wake();
    });
    // Would last five seconds by itself. Ending within one shows that Wake did it, with ample room
    // beyond the 50 ms for a busy machine.
    screen->Wait(5000);
    // A thread that is still joinable when it is destroyed ends the whole program, so this comes
    // before the check.
    other.join();
    EXPECT_LT(screen->Milliseconds() - start, 1000u);
}
