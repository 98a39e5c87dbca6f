/*
 * Runs the test program under long streams of random but repeatable input and checks that it
 * survives. One generator, seeded per run, hands clicks, keys, menu ways and desktop events to a
 * scripted screen before the program's loop starts; timers then check window handles and pixels
 * while the loop works. In the second test another seeded generator also destroys windows from
 * inside their own procedures, and pixels are not compared. A run is repeated by its seed, so the
 * order of the random draws is part of the test.
 */
#include "Platform/Shell/ShellScript.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"
#include "Tests/Setting.h"

#include <cstdlib>
#include <random>

namespace {

// Somebody who tries everything, fast and without sense.
class RandomUser {
public:
    RandomUser(uint32_t seed, ScriptedScreen& screen) : random(seed), screen(screen) {}

    // Three pauses in four are below 30, the fourth can reach 799, so actions both crowd each
    // other and let the program come to rest.
    void Act(int32_t count)
    {
        for (int32_t i = 0; i < count; ++i) {
            screen.After(Below(4) ? Below(30) : Below(800));
            ActOnce();
        }
    }

private:
    // The limit must be above zero. The remainder is taken unsigned, so the result lies in 0 to
    // limit - 1.
    int32_t Below(int32_t limit) { return static_cast<int32_t>(random() % static_cast<uint32_t>(limit)); }
    PixelPoint Anywhere() { return {Below(screen.Size().width), Below(screen.Size().height)}; }
    // Seven in eight are the left button; the rest is shared evenly by right and middle.
    int32_t AnyButton() { return Below(8) ? VK_LBUTTON : Below(2) ? VK_RBUTTON : VK_MBUTTON; }

    void ActOnce()
    {
        // Choice, button and both points are drawn for every action, even one that uses none of
        // them.
        const int32_t choice = Below(100), button = AnyButton();
        const PixelPoint from = Anywhere(), to = Anywhere();
        // The limits add up to percentages: 25 clicks, 15 drags, 10 moves, 5 presses, 5 releases
        // and so on, with 7 left for the desktop. A press has no release of its own, so a button
        // may stay down through later actions.
        if (choice < 25)
            screen.Click(from, button);
        else if (choice < 40)
            screen.Drag(from, to);
        else if (choice < 50)
            screen.Move(to);
        else if (choice < 55)
            screen.Press(button);
        else if (choice < 60)
            screen.Release(button);
        else if (choice < 78)
            screen.Key(AnyKey());
        else if (choice < 85)
            OpenSomething();
        else if (choice < 90)
            screen.Type("1a &%"); // the first two are access keys, too
        else if (choice < 93)
            screen.Wheel(to, Below(7) - 3);
        else
            UseDesktop();
    }

    void OpenSomething()
    {
        static constexpr const char* kWays[][2] = {{"Alt+V", "C"}, {"Alt+V", "P"}, {"Alt+V", "T"}, {"Alt+W", "T"},
                                                   {"Alt+F", "N"}, {"Alt+F", "P"}, {"Alt+F", "U"}, {"Alt+Space", "M"}};
        // The range is evaluated once, so both keys come from the same pair: the first opens a
        // menu, the second picks from it.
        for (const char* key : kWays[Below(std::size(kWays))])
            screen.After(Below(50)).Key(key);
    }

    // What another program or the native frame does, and what follows.
    void UseDesktop()
    {
        // A pause after each event leaves the program time to react between, say, minimizing and
        // restoring.
        const auto add = [&](ScreenEvent::Kind kind) { screen.Add({.kind = kind}).After(Below(300)); };
        // Cases 4 and 5 share the default, so a third of these calls resize.
        switch (Below(6)) {
        case 0:
            add(ScreenEvent::kDeactivated);
            add(ScreenEvent::kActivated);
            break;
        case 1:
            add(ScreenEvent::kMinimized);
            add(ScreenEvent::kDeactivated);
            add(ScreenEvent::kRestored);
            add(ScreenEvent::kActivated);
            break;
        case 2:
            add(Below(2) ? ScreenEvent::kMaximized : ScreenEvent::kRestored);
            break;
        case 3:
            // Closing ends the run early, so it is rare: 7 in 100 actions, a sixth of those, a
            // tenth of those. Over 200 actions that is about one run in five.
            if (Below(10) == 0)
                add(ScreenEvent::kClose);
            break;
        default:
            // Sizes run from 800 x 600 up to 1099 x 799.
            screen.Add({.kind = ScreenEvent::kResized, .point = {800 + Below(300), 600 + Below(200)}});
        }
    }

    std::string AnyKey()
    {
        static constexpr const char* kKeys[] = {"Enter",  "Esc",       "Tab", "Space", "Up", "Down", "Left",
                                                "Right",  "Home",      "End", "F1",    "F4", "F6",   "F10",
                                                "Delete", "Backspace", "A",   "C",     "F",  "N",    "O",
                                                "P",      "S",         "T",   "V",     "W",  "X",    "Z"};
        // Repeated entries are weights: three of eight keys come without a modifier, two with Alt.
        static constexpr const char* kModifiers[] = {"", "", "", "Shift+", "Ctrl+", "Alt+", "Alt+", "Ctrl+Shift+"};
        return std::string(kModifiers[Below(std::size(kModifiers))]) + kKeys[Below(std::size(kKeys))];
    }

    std::mt19937 random;
    ScriptedScreen& screen;
};

// What must hold at every moment.
void CheckWindows()
{
    // None of the three has to exist, but one that does must not name a destroyed window.
    const WindowHandle active = GetActiveWindow(), focus = GetFocus(), capture = GetCapture();
    EXPECT_TRUE(!active || IsWindow(active));
    EXPECT_TRUE(!focus || IsWindow(focus));
    EXPECT_TRUE(!capture || IsWindow(capture));
}

// Answers a copy, so that an earlier picture can be compared after a repaint. The pixel at x, y
// has the index y * width + x.
std::vector<uint32_t> Pixels(ScriptedScreen& screen)
{
    screen.Invalidate();
    const ScreenPicture& picture = screen.Picture();
    std::vector<uint32_t> pixels;
    for (int32_t y = 0; y < picture.size.height; ++y)
        pixels.insert(pixels.end(), picture.Row(y), picture.Row(y) + picture.size.width);
    return pixels;
}

// The frame is painted by its own message, because invalidating reaches the client area only.
// Children follow their parent.
void PaintAnew(WindowHandle window)
{
    InvalidateRect(window, nullptr, true);
    SendMessageA(window, WM_NCPAINT, 0, 0);
    UpdateWindow(window);
    for (WindowHandle child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        PaintAnew(child);
}

// Everything that changed was painted when the painting of everything changes nothing. Where not, the place.
std::string FirstStalePixel(ScriptedScreen& screen)
{
    const auto forEachWindow = [](auto paint) {
        for (WindowHandle window = GetTopWindow(nullptr); window; window = GetWindow(window, GW_HWNDNEXT))
            paint(window);
    };
    forEachWindow(UpdateWindow); // what still waited when the program ended
    const std::vector<uint32_t> before = Pixels(screen);
    forEachWindow(PaintAnew);
    const std::vector<uint32_t> after = Pixels(screen);
    // The index is taken apart again: at a width of 800, 1605 becomes "5, 2". An empty answer
    // means that no pixel differs.
    for (size_t i = 0; i < after.size(); ++i)
        if (before[i] != after[i])
            return std::to_string(i % screen.Size().width) + ", " + std::to_string(i / screen.Size().width);
    return "";
}

// Destroys windows in the middle of their messages: now and then the one that is told, its parent or the one with the
// focus.
class Saboteur {
public:
    // A window procedure gets no object of ours, so it finds the saboteur through the static
    // pointer. There can be only one at a time.
    explicit Saboteur(uint32_t seed) : random(seed) { current = this; }
    ~Saboteur() { current = nullptr; }

    // Every window that there is by now.
    void Watch(WindowHandle window)
    {
        for (; window; window = GetWindow(window, GW_HWNDNEXT)) {
            // A window already in the map is left alone. Otherwise Procedure would be stored as
            // the window's own procedure and call itself without end.
            if (procedures.try_emplace(window, FromParam<WindowProcedure>(GetWindowLongA(window, GWL_WNDPROC))).second)
                SetWindowLongA(window, GWL_WNDPROC, AsParam(Procedure));
            Watch(GetWindow(window, GW_CHILD));
        }
    }

private:
    static LRESULT Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
    {
        const WindowProcedure own = current->procedures[window];
        // Windows opened since the last look, such as dialogs, are caught here.
        if (current->random() % 50 == 0)
            current->Watch(GetTopWindow(nullptr));
        // One message in a hundred destroys: half the time the receiver, else its parent or the
        // focus window, a quarter each.
        if (current->random() % 100 == 0)
            current->Destroy(current->random() % 2 ? window : current->random() % 2 ? GetParent(window) : GetFocus());
        // The message is delivered even when its window was just destroyed; that is the situation
        // under test.
        return CallWindowProcA(own, window, message, wParam, lParam);
    }

    // The frame seldom: the program ends with it.
    void Destroy(WindowHandle window)
    {
        if (GetMenu(window) == nullptr || random() % 20 == 0)
            DestroyWindow(window);
    }

    std::mt19937 random;
    std::map<WindowHandle, WindowProcedure> procedures;
    static inline Saboteur* current = nullptr;
};

// Now and then, whatever is open; in the middle of a drag there may be more to see.
void CheckPicture()
{
    static uint32_t checks = 0;
    // The count goes on across runs. A check that falls due during a capture is dropped, not put
    // off: the next comes 300 calls later.
    const bool isDue = ++checks % 300 == 0 && !GetCapture();
    EXPECT_EQ(isDue ? FirstStalePixel(static_cast<ScriptedScreen&>(CurrentScreen())) : "", "");
}

void UseAtRandom(uint32_t seed, ModuleHandle resources, bool withSabotage)
{
    ScriptedScreen screen({800, 600});
    SetScreen(&screen);
    ShellScript script;
    SetShellScript(&script);
    script.fileAnswers.resize(1000);
    {
        // Declared before the program, so it is destroyed after it: windows that close with the
        // program still call Procedure, which needs the saboteur.
        std::optional<Saboteur> saboteur;
        TestProgram program(resources);
        ASSERT_TRUE(program.Start());
        SetTimer(nullptr, 0, 50, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { CheckWindows(); });
        // Not under sabotage, since the comparison itself sends messages, and a window destroyed
        // between the two pictures would look like stale pixels.
        if (!withSabotage)
            SetTimer(nullptr, 0, 50, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { CheckPicture(); });
        RandomUser(seed, screen).Act(200);
        // Only after the start, so that the setup is undisturbed. Its generator is separate, so a
        // seed gives the same user actions in both tests.
        if (withSabotage)
            saboteur.emplace(seed).Watch(GetTopWindow(nullptr));
        program.Run();
        CheckWindows();
        EXPECT_EQ(GetCapture(), nullptr);
        // A modal dialog disables the frame; by now it must be enabled again or gone.
        EXPECT_TRUE(IsWindowEnabled(program.frame) || !IsWindow(program.frame));
        EXPECT_EQ(withSabotage ? "" : FirstStalePixel(screen), "");
    }
    // Both are locals of this function, so the global pointers must be cleared before they go.
    SetShellScript(nullptr);
    SetScreen(nullptr);
}

// RANDOM_RUNS=500 makes it thorough; RANDOM_SEED begins at a run that failed.
void UseAtRandom(bool withSabotage)
{
    const TemporaryFolder folder;
    // Whatever the program keeps below the home folder lands in the temporary one.
    setenv("HOME", folder.Real("").c_str(), 1);
    const ModuleHandle resources = LoadLibraryA("TestProgram.dll");
    ASSERT_TRUE(resources);
    const uint32_t first = Setting("RANDOM_SEED", 1), runs = Setting("RANDOM_RUNS", 10);
    // Stops after the first failing seed. A first seed of 42 with 10 runs covers 42 to 51.
    for (uint32_t seed = first; seed < first + runs && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("RANDOM_SEED=" + std::to_string(seed));
        UseAtRandom(seed, resources, withSabotage);
    }
    FreeLibrary(resources);
}

} // namespace

TEST(RandomUse, NeitherBreaksTheProgramNorLeavesStalePixels)
{
    UseAtRandom(false);
}

TEST(RandomUse, StandsWindowsThatGoAwayInTheMiddleOfAnything)
{
    UseAtRandom(true);
}
