/*
 * Plays short scripts on a ScriptedScreen and checks the events, the clock and the frames that
 * come out. A test adds entries, lets time pass with Tick or Wait, and drains what is due through
 * TakeAll, which leaves the clock where it is. PlayToTheEnd joins waiting and draining for tests
 * that look at a whole run; it needs a script that gets to its end, since kEnd is its only way
 * out.
 */
#include "Tests/Platform/Screen/ScriptedScreen.h"
#include "Platform/Screen/Keys.h"

#include <cstdio>
#include <gtest/gtest.h>

namespace {

std::vector<ScreenEvent> TakeAll(PlatformScreen& screen)
{
    std::vector<ScreenEvent> events;
    for (ScreenEvent event; screen.NextEvent(event);)
        events.push_back(event);
    return events;
}

// What a program sees that waits for everything; kEnd is left out.
std::vector<ScreenEvent> PlayToTheEnd(PlatformScreen& screen)
{
    // A wait without limit brings the clock to the next entry. Whatever follows kEnd in the same
    // batch is dropped.
    std::vector<ScreenEvent> events;
    for (;;) {
        screen.Wait(PlatformScreen::kForever);
        for (const ScreenEvent& event : TakeAll(screen)) {
            if (event.kind == ScreenEvent::kEnd)
                return events;
            events.push_back(event);
        }
    }
}

} // namespace

TEST(ScriptedScreen, NothingHappensBeforeItsTimeAndOnlyWaitingAndPollingTakeTime)
{
    ScriptedScreen screen;
    // The press is due at 5 ms and the release at 300, so five ticks of 1 ms reach the first but
    // not the second.
    screen.At(5).Press().At(300).Release();
    EXPECT_TRUE(TakeAll(screen).empty());
    EXPECT_EQ(screen.Milliseconds(), 0u);
    for (int i = 0; i < 5; ++i)
        screen.Tick();
    const auto events = TakeAll(screen);
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].kind, ScreenEvent::kButtonDown);

    // 100 ms from 5 on end at 105. The release is further off, so the wait runs its full length.
    screen.Wait(100);
    EXPECT_EQ(screen.Milliseconds(), 105u);
    screen.Wait(PlatformScreen::kForever); // up to the next entry
    EXPECT_EQ(screen.Milliseconds(), 300u);
    EXPECT_EQ(TakeAll(screen).size(), 1u);
}

TEST(ScriptedScreen, IsOverWhenTheProgramWaitsAndNothingIsLeftToCome)
{
    ScriptedScreen screen;
    screen.Wait(500); // timers still run
    EXPECT_EQ(screen.Milliseconds(), 500u);
    EXPECT_TRUE(TakeAll(screen).empty());
    // Asked twice, because the end has to come again for each such wait, with nothing else beside
    // it.
    for (int i = 0; i < 2; ++i) {
        screen.Wait(PlatformScreen::kForever);
        const auto events = TakeAll(screen);
        ASSERT_EQ(events.size(), 1u);
        EXPECT_EQ(events[0].kind, ScreenEvent::kEnd);
    }
    screen.After(10).Press(); // more to come
    screen.Wait(PlatformScreen::kForever);
    EXPECT_EQ(TakeAll(screen).at(0).kind, ScreenEvent::kButtonDown);
}

TEST(ScriptedScreen, KeysComeAsTheDesktopSendsThem)
{
    // What one key-down must carry. Key-ups are only counted, not compared.
    struct Expected {
        int32_t key;
        uint8_t scanCode;
        bool isExtended;
        const char* text;
    };
    // With Ctrl held the S gives no text, while Alt leaves the F its own. AltGr arrives as Ctrl
    // and then an extended Alt, and the Q carries the text handed to Key.
    const struct {
        const char *keys, *text;
        std::vector<Expected> downs;
    } cases[] = {
        {"s", "", {{'S', 0x1F, false, "s"}}},
        {"Ctrl+Shift+s", "", {{VK_CONTROL, 0x1D, false, ""}, {VK_SHIFT, 0x2A, false, ""}, {'S', 0x1F, false, ""}}},
        {"Alt+f", "", {{VK_MENU, 0x38, false, ""}, {'F', 0x21, false, "f"}}},
        {"Delete", "", {{VK_DELETE, 0x53, true, ""}}},
        {"AltGr+q", "@", {{VK_CONTROL, 0x1D, false, ""}, {VK_MENU, 0x38, true, ""}, {'Q', 0x10, false, "@"}}},
    };
    for (const auto& c : cases) {
        ScriptedScreen screen;
        ASSERT_TRUE(screen.Key(c.keys, c.text)) << c.keys;
        std::vector<ScreenEvent> downs;
        int32_t held = 0;
        for (const ScreenEvent& event : PlayToTheEnd(screen)) {
            // Whatever is no key-down counts as a key-up, so the sum is 0 only when the ups match
            // the downs: Ctrl+Shift+s needs three of each.
            held += event.kind == ScreenEvent::kKeyDown ? 1 : -1;
            if (event.kind == ScreenEvent::kKeyDown)
                downs.push_back(event);
        }
        EXPECT_EQ(held, 0) << c.keys;
        // A wrong count ends the test here, as the loop below uses one index for both lists.
        ASSERT_EQ(downs.size(), c.downs.size()) << c.keys;
        for (size_t i = 0; i < downs.size(); ++i) {
            EXPECT_EQ(downs[i].key, c.downs[i].key) << c.keys;
            EXPECT_EQ(downs[i].scanCode, c.downs[i].scanCode) << c.keys;
            EXPECT_EQ(downs[i].isExtended, c.downs[i].isExtended) << c.keys;
            EXPECT_EQ(downs[i].text, c.downs[i].text) << c.keys;
        }
    }
    EXPECT_FALSE(ScriptedScreen().Key("Ctrl+Nowhere"));
}

TEST(ScriptedScreen, ReadsItsScriptFromText)
{
    ScriptedScreen screen;
    std::string problem;
    ASSERT_TRUE(screen.ReadScript("# a click, then a word\n"
                                  "100 click 20 30 right\n"
                                  "+50 type Zä\n",
                                  &problem))
        << problem;
    const auto events = PlayToTheEnd(screen);
    // The text may be spread over several events, so it is joined before it is compared.
    std::string typed;
    for (const ScreenEvent& event : events)
        typed += event.text;
    EXPECT_EQ(events[1].kind, ScreenEvent::kButtonDown);
    EXPECT_EQ(events[1].button, VK_RBUTTON);
    EXPECT_EQ(events[1].point, (PixelPoint{20, 30}));
    EXPECT_EQ(events[1].time, 100u);
    EXPECT_EQ(typed, "Zä");

    // Each line breaks a different rule: a time that is no number, an unknown command, a missing
    // coordinate, an unknown key, an unknown button. The good line before it makes 2 the number to
    // be reported.
    for (const char* wrong : {"soon click 1 2", "5 jump", "5 move 7", "5 key Hyper+X", "5 press left-most"}) {
        EXPECT_FALSE(ScriptedScreen().ReadScript(std::string("0 move 1 1\n") + wrong, &problem)) << wrong;
        EXPECT_EQ(problem, std::string("line 2: ") + wrong);
    }
}

TEST(ScriptedScreen, IsPaintedAtMostOnceAFrameAndOnlyAfterAChange)
{
    ScriptedScreen screen({300, 200});
    // The 300 by 200 asked for comes out as 800 by 600.
    EXPECT_EQ(screen.Size(), (PixelSize{800, 600}));
    int32_t whole = 0;
    screen.SetPainter([&](const ScreenPicture& picture, bool all, std::vector<PixelRect>& painted) {
        whole += all;
        picture.Row(10)[20] = 0x123456;
        painted.push_back({20, 10, 21, 11});
    });
    for (int i = 0; i < 1000; ++i) { // one second in which the program draws all the time
        screen.Invalidate();
        screen.Tick();
        TakeAll(screen);
    }
    // 1000 ms at about 16 ms a frame make 62.5, hence 62 with one to spare either way.
    EXPECT_NEAR(screen.Frames(), 62, 1);
    const int32_t before = screen.Frames();
    for (int i = 0; i < 1000; ++i) {
        screen.Tick();
        TakeAll(screen);
    }
    // The last Invalidate of the loop above may still be waiting for its frame, so one more is
    // allowed.
    EXPECT_LE(screen.Frames(), before + 1);
    EXPECT_EQ(whole, 1);

    screen.Resize({900, 700}, false);
    TakeAll(screen);
    EXPECT_EQ(screen.PixelAt({20, 10}), 0x123456u);
    EXPECT_EQ(screen.Picture().size, (PixelSize{900, 700}));
    EXPECT_EQ(whole, 2);

    const std::string path = testing::TempDir() + "screen.png";
    // SavePicture only adds an entry; the file is written when TakeAll drains it.
    screen.SavePicture(path);
    TakeAll(screen);
    FILE* file = std::fopen(path.c_str(), "rb");
    ASSERT_TRUE(file);
    std::fclose(file);
    std::remove(path.c_str());
}
