/*
 * Starts the program with various command lines, or sends it files by message as a second instance
 * would, and judges the outcome by the titles of the open documents. The constructor puts the
 * files into the test folder before a test calls Start, and HandOver passes paths through a named
 * shared section. The last two tests open no document: they register the file type and check what
 * that leaves in the class keys and in the desktop's data folder.
 */
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Shell/Start/HandOver.h"
#include "App/Shell/Start/Registration.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/SharedMemory.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Shell/PlainProgram.h"

#include <filesystem>
#include <thread>

namespace {

class StartTest : public PlainProgram {
protected:
    StartTest()
    {
        for (const char* name : {"a.vsc", "b c.vsc", "short.lnk", "a.lnk.vsc"})
            folder.Write(name, "a drawing");
    }

    // As another instance sends it.
    LRESULT HandOver(const std::string& list, AppMessage message, LPARAM count)
    {
        // The message carries no text, so the list travels in a section that is found by its name.
        // It is closed only after SendMessageA has returned, because the name goes with the last
        // handle.
        const KernelHandle section = CreateFileMappingA(PAGE_READWRITE, list.size(), kHandOverSection);
        void* const view = MapViewOfFile(section, FILE_MAP_WRITE);
        list.copy(static_cast<char*>(view), list.size());
        UnmapViewOfFile(view);
        const LRESULT answer = SendMessageA(app->frameWindow, message, 0, count);
        CloseHandle(section);
        // The answer is already taken here. Wait gives work that the message has left for later
        // its turn, so that callers can look at the titles at once.
        Wait();
        return answer;
    }

    // These initialisers run before the constructor's body, so the paths are formed before their
    // files exist.
    const std::string a = folder.Program("a.vsc"), bc = folder.Program("b c.vsc");
};

TEST_F(StartTest, TheCommandLineIsSplitBeforeDrives)
{
    // A new path begins at a drive, not at a space: "b c.vsc" stays whole, and a path followed by
    // " other.vsc" is one long name that no file has. Missing files and the 9000 letters are
    // dropped and the path after them still counts, whereas a link ends the list, so bc is lost
    // behind short.lnk. Only the last extension makes a link, as a.lnk.vsc shows.
    const struct {
        std::string tail;
        std::vector<std::string> paths;
        bool print;
    } cases[] = {
        {bc + ' ' + a, {bc, a}, false},
        {"/P " + a, {a}, true},
        {"-p", {}, true},
        {a + " other.vsc", {}, false},
        {folder.Program("missing.vsc") + ' ' + a, {a}, false},
        {a + ' ' + folder.Program("short.lnk") + ' ' + bc, {a}, false},
        {folder.Program("a.lnk.vsc") + ' ' + a, {folder.Program("a.lnk.vsc"), a}, false},
        {std::string(9000, 'x') + ' ' + a, {a}, false},
        {folder.Program("config"), {}, false},
    };
    for (const auto& c : cases) {
        const StartupFileList files = ParseCommandLine(c.tail);
        EXPECT_EQ(files.paths, c.paths) << c.tail;
        EXPECT_EQ(files.print, c.print) << c.tail;
    }
}

TEST_F(StartTest, TheFileOfTheCommandLineIsOpenedAndPrinted)
{
    Start("-p " + bc);
    ASSERT_EQ(Titles(), "b c.vsc;");
    EXPECT_EQ(View().timesPrinted, 1);
    HandOver(a + '\0' + '\0', kMsgOpenFiles, 1);
    EXPECT_EQ(Titles(), "b c.vsc;a.vsc;") << "it is no empty document, which would give way";
}

TEST_F(StartTest, AFileThatIsNoDocumentLeavesAnEmptyOne)
{
    folder.Write("picture.tif", "");
    Start(folder.Program("picture.tif"));
    EXPECT_EQ(Titles(), "Untitled 1;");
    Choose(kMenuClose);
    // The pause gives anything that follows the close a chance to show itself, such as a new empty
    // document.
    Wait(GetCaretBlinkTime());
    EXPECT_EQ(Titles(), "");
}

TEST_F(StartTest, ADocumentThatIsAloneFillsTheFrame)
{
    Start(a);
    EXPECT_TRUE(IsZoomed(View().handle));
    // The second document is alone again once the first has gone, so it has to fill the frame as
    // well.
    Choose(kMenuClose);
    Choose(kMenuNew);
    EXPECT_TRUE(IsZoomed(View().handle));
}

TEST_F(StartTest, AHandOverOpensItsFilesAndTrustsNothingElse)
{
    Start();
    const std::string untitled = Titles();
    HandOver(a, kMsgOpenFiles, 1);                            // without its NUL
    // HandOver has closed its section by now, so the name leads nowhere.
    SendMessageA(app->frameWindow, kMsgOpenFiles, 0, 1);      // without a section
    SendMessageA(app->frameWindow, kMsgOpenFiles, 0x1234, 1); // an address of somebody else's
    Wait();
    EXPECT_EQ(Titles(), untitled);

    // Each path ends with a NUL and the list with one more. The untouched empty document gives
    // way, so its title is missing from the result.
    HandOver(a + '\0' + bc + '\0' + '\0', kMsgOpenFiles, 2);
    ASSERT_EQ(Titles(), "a.vsc;b c.vsc;");
    EXPECT_EQ(View().timesPrinted, 0);
}

TEST_F(StartTest, AllFilesOfTheCommandLineAreOpened)
{
    Start(a + ' ' + bc);
    EXPECT_EQ(Titles(), "a.vsc;b c.vsc;");
}

TEST_F(StartTest, AFileThatComesDuringADialogWaitsForItsEnd)
{
    Start();
    const std::string untitled = Titles();
    // This has to be set up before Choose, which comes back only when the dialog has been closed.
    InNextDialog([&](WindowHandle) {
        HandOver(a + '\0' + '\0', kMsgOpenFiles, 1);
        EXPECT_EQ(Titles(), untitled);
        Press("Esc");
    });
    Choose(kMenuOpen);
    Wait(GetCaretBlinkTime());
    EXPECT_EQ(Titles(), "a.vsc;");
}

TEST_F(StartTest, AFileThatComesWhileTheProgramMayEndIsSentAgain)
{
    Start();
    // A changed document makes the exit command ask, and the file arrives while that question is
    // open.
    View().SetChanged();
    const std::string untitled = Titles();
    InNextDialog([&](WindowHandle question) {
        EXPECT_EQ(HandOver(a + '\0' + '\0', kMsgOpenFiles, 1), kAskAgain);
        ClickItem(question, kAlertCancel);
    });
    Choose(kMenuExit);
    EXPECT_EQ(Titles(), untitled);
    // Once the question is cancelled the same message is answered with 0 and opens the file. The
    // changed document stays beside it, since it no longer counts as empty.
    EXPECT_EQ(HandOver(a + '\0' + '\0', kMsgOpenFiles, 1), 0);
    EXPECT_EQ(Titles(), untitled + "a.vsc;");
}

TEST_F(StartTest, RegistrationIsWrittenWhenItDiffersAndRemovedOnRequest)
{
    const std::string entry = "data/applications/vertiscape.desktop";
    // A plain command line gives true and a registration switch false, but both write the
    // registration.
    EXPECT_TRUE(HandleRegistrationSwitch(a));
    EXPECT_EQ(GetClassesRootKey("Zentu.Vertiscape\\shell\\print\\command"), ProgramFilePath() + " /p %1");
    EXPECT_NE(folder.Read(entry).find("Exec=\"" + RealPath(ProgramFilePath().c_str()) + "\" %f\n"), std::string::npos);
    EXPECT_TRUE(folder.Read("data/icons/hicolor/32x32/mimetypes/application-x-vertiscape.png").starts_with("\x89PNG"));

    // The entry is made an hour older, so that writing it again would show in its time. Only the
    // damaged file may be replaced below.
    const auto longAgo = std::filesystem::last_write_time(folder.Real(entry)) - std::chrono::hours(1);
    std::filesystem::last_write_time(folder.Real(entry), longAgo);
    folder.Write("data/mime/packages/vertiscape.xml", "damaged");
    EXPECT_FALSE(IsFileTypeRegistrationCurrent());
    EXPECT_FALSE(HandleRegistrationSwitch("/regserver"));
    EXPECT_TRUE(IsFileTypeRegistrationCurrent());
    EXPECT_EQ(std::filesystem::last_write_time(folder.Real(entry)), longAgo);

    EXPECT_FALSE(HandleRegistrationSwitch("-UnregServer"));
    EXPECT_EQ(GetClassesRootKey(".vsc"), "");
    EXPECT_EQ(folder.Read(entry), "(none)");
}

TEST_F(StartTest, TheDesktopsCachesAreRenewedWhenTheToolsComeLater)
{
    // The value is copied into a string, because the pointer from getenv need not survive the
    // setenv that follows.
    const std::string path = std::getenv("PATH"), cache = "data/applications/mimeinfo.cache";
    // With only the test folder in the search path the desktop's tool can't be found, and the
    // registration counts as current without a cache.
    setenv("PATH", folder.Real("").c_str(), 1);
    SetShellScript(nullptr);
    RegisterFileTypes();
    EXPECT_TRUE(IsFileTypeRegistrationCurrent());

    folder.Write("update-desktop-database", "#!/bin/sh\necho new > \"$1/mimeinfo.cache\"\n");
    std::filesystem::permissions(folder.Real("update-desktop-database"), std::filesystem::perms::owner_all);
    // The tool can be found now but its cache is missing, so the registration has to be done once
    // more.
    EXPECT_FALSE(IsFileTypeRegistrationCurrent());
    RegisterFileTypes();
    // The tool may still be running when RegisterFileTypes returns, so the cache is awaited for up
    // to 500 times 10 ms, five seconds.
    for (int i = 0; i < 500 && folder.Read(cache) != "new\n"; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(IsFileTypeRegistrationCurrent());
    SetShellScript(&shell);
    // The search path belongs to the whole process, and later tests need the former one.
    setenv("PATH", path.c_str(), 1);
}

} // namespace
