#include "Platform/Shell/ShellScript.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"
#include "Tests/Platform/User/WindowFixture.h"

#include <cstdlib>
#include <random>

namespace {

// Somebody who tries everything, fast and without sense.
class RandomUser {
public:
    RandomUser(uint32_t seed, ScriptedScreen& screen) : random(seed), screen(screen) {}

    void Act(int32_t count)
    {
        for (int32_t i = 0; i < count; ++i) {
            screen.After(Below(4) ? Below(30) : Below(800));
            ActOnce();
        }
    }

private:
    int32_t Below(int32_t limit) { return static_cast<int32_t>(random() % static_cast<uint32_t>(limit)); }
    PixelPoint Anywhere() { return {Below(screen.Size().width), Below(screen.Size().height)}; }
    int32_t AnyButton() { return Below(8) ? VK_LBUTTON : Below(2) ? VK_RBUTTON : VK_MBUTTON; }

    void ActOnce()
    {
        const int32_t choice = Below(100), button = AnyButton();
        const PixelPoint from = Anywhere(), to = Anywhere();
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
        else if (choice < 85)
            screen.Key(AnyKey());
        else if (choice < 90)
            screen.Type("1a &%"); // the first two are access keys, too
        else if (choice < 93)
            screen.Wheel(Anywhere(), Below(7) - 3);
        else
            screen.Add(AnyNews());
    }

    std::string AnyKey()
    {
        static constexpr const char* kKeys[] = {"Enter",  "Esc",       "Tab", "Space", "Up", "Down", "Left",
                                                "Right",  "Home",      "End", "F1",    "F4", "F6",   "F10",
                                                "Delete", "Backspace", "A",   "C",     "F",  "N",    "O",
                                                "P",      "S",         "T",   "V",     "W",  "X",    "Z"};
        static constexpr const char* kModifiers[] = {"", "", "", "Shift+", "Ctrl+", "Alt+", "Alt+", "Ctrl+Shift+"};
        return std::string(kModifiers[Below(std::size(kModifiers))]) + kKeys[Below(std::size(kKeys))];
    }

    ScreenEvent AnyNews()
    {
        switch (Below(8)) {
        case 0:
        case 1:
            return {.kind = ScreenEvent::kResized, .point = {800 + Below(300), 600 + Below(200)}};
        case 2:
            return {.kind = ScreenEvent::kDeactivated};
        case 3:
            return {.kind = ScreenEvent::kMinimized};
        case 4:
            return {.kind = ScreenEvent::kMaximized};
        case 5:
            return {.kind = Below(10) ? ScreenEvent::kRestored : ScreenEvent::kClose};
        default:
            return {.kind = ScreenEvent::kActivated};
        }
    }

    std::mt19937 random;
    ScriptedScreen& screen;
};

// What must hold at every moment.
void CheckWindows()
{
    const WindowHandle active = GetActiveWindow(), focus = GetFocus(), capture = GetCapture();
    EXPECT_TRUE(!active || IsWindow(active));
    EXPECT_TRUE(!focus || IsWindow(focus));
    EXPECT_TRUE(!capture || IsWindow(capture));
}

std::vector<uint32_t> Pixels(ScriptedScreen& screen)
{
    screen.Invalidate();
    const ScreenPicture& picture = screen.Picture();
    std::vector<uint32_t> pixels;
    for (int32_t y = 0; y < picture.size.height; ++y)
        pixels.insert(pixels.end(), picture.Row(y), picture.Row(y) + picture.size.width);
    return pixels;
}

void PaintAnew(WindowHandle window)
{
    InvalidateRect(window, nullptr, true);
    SendMessageA(window, WM_NCPAINT, 0, 0);
    UpdateWindow(window);
    for (WindowHandle child = GetWindow(window, GW_CHILD); child; child = GetNextWindow(child, GW_HWNDNEXT))
        PaintAnew(child);
}

// Everything that changed was painted when the painting of everything changes nothing. Where not, the place.
std::string FirstStalePixel(ScriptedScreen& screen)
{
    const auto forEachWindow = [](auto paint) {
        for (WindowHandle window = GetTopWindow(nullptr); window; window = GetNextWindow(window, GW_HWNDNEXT))
            paint(window);
    };
    forEachWindow(UpdateWindow); // what still waited when the program ended
    const std::vector<uint32_t> before = Pixels(screen);
    forEachWindow(PaintAnew);
    const std::vector<uint32_t> after = Pixels(screen);
    for (size_t i = 0; i < after.size(); ++i)
        if (before[i] != after[i])
            return std::to_string(i % screen.Size().width) + ", " + std::to_string(i / screen.Size().width);
    return "";
}

void UseAtRandom(uint32_t seed, ModuleHandle resources)
{
    ScriptedScreen screen({800, 600});
    SetScreen(&screen);
    ShellScript script;
    SetShellScript(&script);
    script.fileAnswers.resize(1000);
    {
        TestProgram program(resources);
        ASSERT_TRUE(program.Start());
        SetTimer(nullptr, 0, 50, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { CheckWindows(); });
        RandomUser(seed, screen).Act(200);
        program.Run();
        CheckWindows();
        EXPECT_EQ(GetCapture(), nullptr);
        EXPECT_EQ(FirstStalePixel(screen), "");
    }
    SetShellScript(nullptr);
    SetScreen(nullptr);
}

} // namespace

// RANDOM_RUNS=500 makes it thorough; RANDOM_SEED begins at a run that failed.
TEST(RandomUse, NeitherBreaksTheProgramNorLeavesStalePixels)
{
    const TemporaryFolder folder;
    setenv("HOME", folder.Real("").c_str(), 1);
    const ModuleHandle resources = LoadLibraryA("ZVRes.dll");
    const auto number = [](const char* name, uint32_t otherwise) {
        const char* text = std::getenv(name);
        return text ? static_cast<uint32_t>(std::atoi(text)) : otherwise;
    };
    const uint32_t first = number("RANDOM_SEED", 1), runs = number("RANDOM_RUNS", 10);
    for (uint32_t seed = first; seed < first + runs && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("RANDOM_SEED=" + std::to_string(seed));
        UseAtRandom(seed, resources);
    }
    FreeLibrary(resources);
}
