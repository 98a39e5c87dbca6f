/*
 * Runs the test program in a window on a virtual display while a second thread plays the user with
 * real mouse and key events. The program keeps the main thread until the last key closes it; then
 * the notes it took, a pixel read during the drag and the processor time of an idle second are
 * checked.
 */
#include "Platform/Kernel/Clock.h"
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"

#include <algorithm>
#include <ctime>
#include <gtest/gtest.h>
#include <thread>

// The same program in a real window, with a user who needs real time.
TEST(ProgramOnDesktop, FollowsItsUserAndRestsWithHim)
{
    const VirtualDisplay display;
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    const ModuleHandle resources = LoadLibraryA("TestProgram.dll");
    {
        TestProgram program(resources);
        ASSERT_TRUE(program.Start());
        PixelPoint view;
        ClientToScreen(program.documents.front()->view, &view);

        // Both start with values that fail the checks below. The thread writes them, and they are
        // read only after join.
        uint32_t band = 1;
        double load = 1;
        std::thread user([&] {
            const auto wait = [](int32_t time) { std::this_thread::sleep_for(std::chrono::milliseconds(time)); };
            const auto at = [&](PixelPoint point) {
                return " mousemove " + std::to_string(view.x + point.x) + " " + std::to_string(view.y + point.y) + " ";
            };
            display.Do("search --sync --name 'Platform test' windowmove 0 0 windowfocus");
            wait(300);
            display.Do(at({50, 50}) + "mousedown 1 sleep 0.1" + at({100, 80}) + "sleep 0.1" + at({150, 110}));
            wait(200);
            // The drag runs from (50, 50) to (150, 110), so this point lies on the top edge of the
            // band while the button is still down.
            band = display.PixelAt(view + PixelPoint{100, 50});
            display.Do("mouseup 1 sleep 0.2 key ctrl+n sleep 0.2 key F6");
            wait(500);
            // std::clock counts the processor time of the process, not time passed, so a program
            // that merely waits adds next to nothing.
            const std::clock_t start = std::clock();
            wait(1000);
            load = double(std::clock() - start) / CLOCKS_PER_SEC;
            display.Do("key alt+f sleep 0.1 key x");
        });
        program.Run();
        user.join();

        EXPECT_EQ(band, 0u) << "the rubber band shows during the drag";
        EXPECT_LT(load, 0.03) << "of a second without anything to do";
        program.notes.erase(program.notes.begin(), program.notes.begin() + 3); // its start
        std::erase_if(program.notes, [](const std::string& note) { return note.starts_with("frame"); });
        EXPECT_EQ(program.notes,
                  (std::vector<std::string>{"shape 101 x 61", "command 200", "document deactivated",
                                            "document activated", "command 401", "command 212", "close",
                                            "document deactivated", "document activated", "document deactivated"}));
    }
    // The inner block has destroyed the program by now, so its windows no longer need the screen
    // or the resources.
    SetScreen(nullptr);
    FreeLibrary(resources);
}
