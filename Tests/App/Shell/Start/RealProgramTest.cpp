/*
 * Runs the built executable on a virtual display and judges it from outside: by its windows, its
 * output, its exit status, its processor time and the files it leaves. Some tests first make a
 * document with the fixture's in-process program and end that before the executable opens the
 * file. As nothing outside tells when the program is ready, most steps are repeated by Eventually
 * until they take effect.
 */
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Shell/ProgramFixture.h"
#include "Tests/Platform/Screen/Process.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <filesystem>
#include <sys/resource.h>

// The executable itself, as users start it.

namespace {

using namespace std::chrono_literals;

class RealProgram : public ProgramFixture {
protected:
    RealProgram()
    {
        folder.Write("leaks", "leak:libdbus-1\n"); // of the desktop's own library
        setenv("LSAN_OPTIONS", ("suppressions=" + folder.Real("leaks")).c_str(), 1);
    }

    // What it says, and its exit status.
    static std::string ResultOf(const std::string& command) { return OutputOf(command + " 2>&1; echo status $?"); }
    static bool HasWindow(const std::string& title)
    {
        return !OutputOf("xdotool search --onlyvisible --name '" + title + "'").empty();
    }

    // How one is started that has nothing beside itself.
    std::string CopyOfProgram()
    {
        std::filesystem::copy_file(program, folder.Real("Alone"));
        // The copy still needs the shared libraries from the program's folder, though not the
        // resources there.
        return "LD_LIBRARY_PATH='" + RealPath(ProgramFolder().c_str()) + "' " + folder.Real("Alone");
    }

    const std::string program = RealPath((ProgramFolder() + "Vertiscape").c_str());
    const std::string quoted = '\'' + program + '\'';
};

TEST_F(RealProgram, StartsTakesTheFileOfASecondStartIdlesAndEnds)
{
    Start();
    AnswerFileDialog("drawing.vsc");
    Choose(kMenuSaveAs);
    End();
    // The accent and the spaces test that a name survives the shell and the hand-over unchanged.
    std::filesystem::rename(folder.Real("drawing.vsc"), folder.Real("é my drawing.vsc"));
    // With the old preferences gone, those read at the end must have been written by the
    // executable.
    std::filesystem::remove(folder.Real("config/vertiscape/Preferences.txt"));

    const VirtualDisplay display;
    ASSERT_TRUE(display.IsRunning());
    Process first(program);
    ASSERT_TRUE(Eventually([] { return HasWindow("Vertiscape"); }));
    EXPECT_EQ(ResultOf("cd " + folder.Real("") + " && " + quoted + " 'é my drawing.vsc'"), "status 0\n");
    EXPECT_TRUE(Eventually([] { return HasWindow("my drawing.vsc"); }));
    // The relative name has to be resolved in the folder of the second start, not in that of the
    // running program.
    EXPECT_EQ(ResultOf("cd /usr && " + quoted + " missing.vsc"),
              "Vertiscape can't find or read /usr/missing.vsc\nstatus 0\n");

    const auto loadForASecond = [&] {
        const double before = first.ProcessorSeconds();
        std::this_thread::sleep_for(1s);
        return first.ProcessorSeconds() - before;
    };
    // Less than 0.02 seconds of processor time in one second means at rest. The measurement is
    // repeated, because work from opening the file may still go on.
    EXPECT_TRUE(Eventually([&] { return loadForASecond() < 0.02; })) << "it does not come to rest";
    display.Do("mousemove 640 512 mousedown 1");
    EXPECT_TRUE(Eventually([&] { return loadForASecond() < 0.3; })) << "a button that is held keeps it busy";
    display.Do("mouseup 1");
    EXPECT_FALSE(first.HasEnded());

    EXPECT_TRUE(Eventually([&] {
        // The keys are sent anew on each try, as they are lost if the window cannot take them yet.
        display.Do("search --onlyvisible --name Vertiscape windowfocus key ctrl+q");
        return first.HasEnded();
    }));
    EXPECT_EQ(first.status, 0); // which the sanitizers change for a leak
    EXPECT_TRUE(folder.Read("config/vertiscape/Preferences.txt").starts_with("6\r\n"));
}

TEST_F(RealProgram, GoesOnWhenNobodyReadsWhatItSays)
{
    const std::string copy = CopyOfProgram();
    std::filesystem::create_symlink(RealPath((ProgramFolder() + "ZVRes").c_str()), folder.Real("ZVRes"));
    std::filesystem::create_directory(folder.Real("Plug-ins"));
    folder.Write("Plug-ins/damaged.zvp", "which it says while it starts");
    const VirtualDisplay display;
    ASSERT_TRUE(display.IsRunning());
    // First the output goes to a pipe whose reader ends at once, so that writing fails; then all
    // three streams are closed from the start.
    for (const std::string streams : {"", " <&- >&- 2>&-"}) {
        // Emptied so that the second round cannot take the first one's status for its own.
        folder.Write("status", "");
        // The shell notes the status after the program ends. Death by the signal for a broken pipe
        // would give 128 + 13 = 141 instead of 0.
        OutputOf('(' + copy + " missing.vsc" + streams + "; echo $? > " + folder.Real("status") + ") 2>&1 | true &");
        ASSERT_TRUE(Eventually([] { return HasWindow("Vertiscape"); }));
        EXPECT_TRUE(Eventually([&] {
            display.Do("search --onlyvisible --name Vertiscape windowfocus key ctrl+q");
            return folder.Read("status") == "0\n";
        })) << streams;
    }
}

TEST_F(RealProgram, KeepsTheWorkWhenItsFileMayNotGrow)
{
    Start();
    InNextDialog([this](WindowHandle dialog) { ClickItem(dialog, Dialog::kOkItem); });
    Choose(kMenuCreateBox);
    AnswerFileDialog("box.vsc");
    Choose(kMenuSaveAs);
    End();
    const std::string before = folder.Read("box.vsc");

    const VirtualDisplay display;
    ASSERT_TRUE(display.IsRunning());
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Half the size of the present file is too little for saving it again. The hard limit stays as
    // it was, so that the soft one can be raised later.
    const rlimit small = {before.size() / 2, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    Process limited(program, folder.Real("box.vsc"));
    // The child has inherited the limit by now; the test lifts it from itself so that its own
    // writing is not cut short.
    setrlimit(RLIMIT_FSIZE, &usual);
    ASSERT_TRUE(Eventually([] { return HasWindow("box.vsc"); }));

    constexpr PixelPoint kBesideBox = {540, 400}; // where the alert comes
    ASSERT_TRUE(Eventually([&] { return display.PixelAt(kBesideBox) == 0xFFFFFF; }));
    display.Do("search --onlyvisible --name Vertiscape windowfocus key ctrl+a key ctrl+d key ctrl+s");
    // Either outcome ends the wait, so a crash is reported by the next line at once and not as an
    // alert that failed to appear.
    ASSERT_TRUE(Eventually([&] { return limited.HasEnded() || display.PixelAt(kBesideBox) != 0xFFFFFF; }));
    ASSERT_FALSE(limited.HasEnded());
    EXPECT_EQ(folder.Read("box.vsc"), before);
    // Raises the limit of the running process, so the same unsaved work can be saved without a
    // restart.
    prlimit(limited.Id(), RLIMIT_FSIZE, &usual, nullptr);
    EXPECT_TRUE(Eventually([&] {
        display.Do("key Return key ctrl+s"); // the first answers the alert
        // The file now holds the box and its duplicate, so it must be larger than before.
        return folder.Read("box.vsc").size() > before.size();
    }));
}

TEST_F(RealProgram, SaysInOneLineWhyItCannotStart)
{
    const std::string alone = CopyOfProgram();
    const std::string withoutDisplay = "env -u DISPLAY -u WAYLAND_DISPLAY ";
    const std::pair<std::string, const char*> cases[] = {{quoted, "desktop"}, {alone, "ZVRes"}};
    for (const auto& [command, reason] : cases) {
        const std::string result = ResultOf(withoutDisplay + command);
        EXPECT_NE(result.find(reason), std::string::npos) << result;
        // Everything after the first line break must be the status, which proves that the message
        // took a single line.
        EXPECT_EQ(result.substr(result.find('\n') + 1), "status 1\n") << result;
    }
    // This option needs no window, so it has to work without a display.
    EXPECT_EQ(ResultOf(withoutDisplay + quoted + " -UNREGSERVER"), "status 0\n");
}

} // namespace
