/*
 * Exercises printing from the choice of a printer to the finished PostScript. PrintDlgA fills a
 * record with device mode, names and, if asked, a device context, and PrintPage sends one page
 * through such a context. The fixture begins with a ShellScript that plays printers and collects
 * documents; tests of the real paths remove it and print to a file or to shell scripts named
 * lpstat and lp, placed ahead of the system's in PATH.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/Shell/ShellScript.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Shell/PressKeys.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <cstring>
#include <filesystem>
#include <sys/stat.h>
#include <thread>

namespace {

bool PassThrough(DeviceContext dc, const std::string& text)
{
    // The data begins with a 16-bit count and the text follows: "newpath\r" gives a count of 8 and
    // 10 bytes in all. A text may therefore have at most 65535 bytes.
    std::string data(2, '\0');
    const auto count = static_cast<uint16_t>(text.size());
    std::memcpy(data.data(), &count, sizeof count);
    data += text;
    return Escape(dc, POSTSCRIPT_PASSTHROUGH, count, data.data(), nullptr) > 0;
}

// One page, as the program prints it.
bool PrintPage(DeviceContext dc, const char* title, const std::string& text)
{
    const PrintDocument document = {.name = title};
    // The calls depend on this order, and the first that fails stops the rest, so false can come
    // from any step.
    return StartDocA(dc, &document) > 0 && StartPage(dc) > 0 && PassThrough(dc, text) && EndPage(dc) > 0 &&
           EndDoc(dc) > 0;
}

class PrintingTest : public WindowFixture {
protected:
    PrintingTest()
    {
        // LC_ALL overrides the other locale variables, so the default paper does not depend on the
        // machine.
        setenv("LC_ALL", "C.UTF-8", 1);
        // Temporary files of print jobs land in the test's folder too, where a test can see
        // whether they were removed.
        setenv("XDG_RUNTIME_DIR", folder.Real("").c_str(), 1);
        setenv("HOME", folder.Real("").c_str(), 1);
        SetShellScript(&script);
        dialog.owner = MakeMain();
    }
    ~PrintingTest() override
    {
        // The script is a member and dies after this body, so the pointer to it is withdrawn
        // first.
        SetShellScript(nullptr);
        DeleteDC(dialog.dc);
        GlobalFree(dialog.deviceMode);
        GlobalFree(dialog.deviceNames);
        // Install changes PATH for the whole process; without this, later tests would search a
        // folder that is gone.
        setenv("PATH", path.c_str(), 1);
    }

    bool Ask(uint32_t flags)
    {
        // The same record is used each time, so the mode and names of one call are what the next
        // starts from.
        dialog.flags = flags;
        return PrintDlgA(&dialog);
    }
    // Returns a copy, which stays as it is when a later dialog changes the record. Ask must have
    // filled the handle before.
    DeviceMode Mode() const { return *static_cast<const DeviceMode*>(GlobalLock(dialog.deviceMode)); }
    DeviceNames Names() const { return *static_cast<const DeviceNames*>(GlobalLock(dialog.deviceNames)); }

    // A program of the desktop that the test plays.
    void Install(const std::string& name, const std::string& commands)
    {
        folder.Write(name, "#!/bin/sh\n" + commands);
        chmod(folder.Real(name).c_str(), 0755);
        // Built from the PATH saved at the start, so installing a second program does not add the
        // folder again.
        setenv("PATH", (folder.Real("") + ":" + path).c_str(), 1);
    }

    static std::vector<std::string> AskForPrinters()
    {
        AskPrintService();
        // Has no time limit, so it suits only an lpstat that answers.
        while (!HasPrintServiceAnswered())
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return KnownPrinters();
    }

    const std::string path = std::getenv("PATH");
    TemporaryFolder folder;
    ShellScript script;
    PRINTDLG dialog;
};

} // namespace

TEST_F(PrintingTest, WithoutAPrinterItIsAFileOnTheLocalesPaper)
{
    ASSERT_TRUE(Ask(PD_RETURNDEFAULT | PD_RETURNDC));
    EXPECT_TRUE(IsFilePrinter(Names()));
    EXPECT_STREQ(Mode().paper, "A4");
    const auto ask = [&](int32_t item) { return GetDeviceCaps(dialog.dc, item); };
    EXPECT_EQ(ask(LOGPIXELSX), 600);
    // The printable width and both margins make the whole sheet: 210 mm / 25.4 * 600 = 4960.6,
    // rounded to 4961. The height of 297 mm gives 7016 in the same way.
    EXPECT_EQ(ask(HORZRES) + 2 * ask(PHYSICALOFFSETX), 4961);
    EXPECT_EQ(ask(VERTRES) + 2 * ask(PHYSICALOFFSETY), 7016);
    EXPECT_TRUE(script.dialogs.empty());
}

TEST_F(PrintingTest, TheSetupDialogChangesPaperAndOrientation)
{
    script.printers = {"Laser", "Colour"};
    // The other printer; from A4 past A3 to Letter; landscape.
    PressKeys(screen, {"Down", "Alt+P", "Down", "Down", "Alt+L", "Enter"});
    ASSERT_TRUE(Ask(PD_PRINTSETUP));
    EXPECT_STREQ(Names().device, "Colour");
    EXPECT_STREQ(Mode().paper, "Letter");
    EXPECT_EQ(Mode().orientation, kLandscape);

    const DeviceMode mode = Mode();
    const DeviceContext dc = CreateICA(Names().driver, Names().device, Names().port, &mode);
    // Letter is 8.5 by 11 inches, 5100 by 6600 pixels at 600 to the inch; landscape swaps the two.
    EXPECT_EQ(GetDeviceCaps(dc, PHYSICALWIDTH), 6600);
    EXPECT_EQ(GetDeviceCaps(dc, PHYSICALHEIGHT), 5100);
    DeleteDC(dc);

    RunUntilIdle();
    // Alt+O changes the orientation in the dialog, but Esc must leave the record as it was.
    PressKeys(screen, {"Alt+O", "Esc"});
    EXPECT_FALSE(Ask(PD_PRINTSETUP));
    EXPECT_EQ(Mode().orientation, kLandscape);
    EXPECT_EQ(CreateDCA(kServiceDriver, "Gone", "", nullptr), nullptr);
}

TEST_F(PrintingTest, APageIsPostScriptInTheDevicesOwnCoordinates)
{
    ShellScript::PrinterAnswer answer;
    // In tenths of a millimetre: 2540 is 10 inches or 720 points, 5080 is 20 inches or 1440
    // points, as in the bounding box below.
    answer.mode.paperWidth = 2540;
    answer.mode.paperHeight = 5080;
    script.printerAnswers = {answer};
    ASSERT_TRUE(Ask(PD_RETURNDC));
    int32_t escape = POSTSCRIPT_PASSTHROUGH;
    EXPECT_GT(Escape(dialog.dc, QUERYESCSUPPORT, 4, &escape, nullptr), 0);
    EXPECT_TRUE(PrintPage(dialog.dc, "House\n(1)", "0 0 9 9 rectfill\r"));
    ASSERT_EQ(script.printedDocuments.size(), 1u);
    // The line break in the title becomes a question mark, since it would end the header comment
    // early. The origin moves to 18 points from the left and 1440 - 18 = 1422 from the bottom;
    // 72/600 then turns pixels into points, and the negated y makes coordinates grow downwards.
    EXPECT_EQ(script.printedDocuments[0], "%!PS-Zentu-3.0\n"
                                          "%%Title: House?(1)\n"
                                          "%%Pages: (atend)\n"
                                          "%%BoundingBox: 0 0 720 1440\n"
                                          "%%EndComments\n"
                                          "%%Page: 1 1\n"
                                          "%%BeginPageSetup\n"
                                          "<< /PageSize [720 1440] >> setpagedevice\n"
                                          "gsave\n"
                                          "18 1422 translate 72 600 div dup neg scale\n"
                                          "%%EndPageSetup\n"
                                          "0 0 9 9 rectfill\r\n"
                                          "grestore\n"
                                          "showpage\n"
                                          "%%Trailer\n"
                                          "%%Pages: 1\n"
                                          "%%EOF\n");
    script.printersTakePostScript = false;
    EXPECT_EQ(Escape(dialog.dc, QUERYESCSUPPORT, 4, &escape, nullptr), 0);
}

TEST_F(PrintingTest, AFileIsWrittenWhereTheUserWantsIt)
{
    SetShellScript(nullptr);
    folder.Write("House.ps", "old");
    const DeviceContext dc = CreateDCA(kFileDriver, "PostScript file", "", nullptr);
    const PrintDocument document = {.name = "House.vsc"};

    screen.After(100).Key("Esc");
    EXPECT_EQ(StartDocA(dc, &document), 0);
    // Cancelling the choice of a file started no document, so there is none to end.
    EXPECT_EQ(EndDoc(dc), 0);
    RunUntilIdle();
    // Now every file counts as one of a document. Even after Alt+R agrees to replace House.ps it
    // is refused; Enter closes the message and Esc gives up the new choice.
    SetIsFileOfDocument([](const char*) { return true; });
    PressKeys(screen, {"Enter", "Alt+R", "Enter", "Esc"}); // it is told, and may be chosen anew
    EXPECT_EQ(StartDocA(dc, &document), 0);
    EXPECT_EQ(folder.Read("House.ps"), "old");
    SetIsFileOfDocument(nullptr);
    RunUntilIdle();
    PressKeys(screen, {"Enter", "Alt+R"}); // House.ps in the home folder, and yes
    EXPECT_TRUE(PrintPage(dc, "House.vsc", "newpath\r"));
    DeleteDC(dc);
    EXPECT_NE(folder.Read("House.ps").find("newpath"), std::string::npos);
}

TEST_F(PrintingTest, ThePrintServiceGetsTheJob)
{
    SetShellScript(nullptr);
    Install("lpstat", "[ $1 = -e ] && printf 'Laser\\nColour\\n' || echo 'system default destination: Colour'\n");
    // The loop leaves the last argument, the file to print, in a variable. It is copied because
    // the program removes its own afterwards, and a printer other than Colour makes lp fail.
    Install("lp", "for a; do last=$a; done\n"
                  "[ $2 = Colour ] || exit 1\n"
                  "printf '%s|' \"$@\" > $HOME/arguments; cp \"$last\" $HOME/printed\n");
    EXPECT_EQ(AskForPrinters(), (std::vector<std::string>{"Colour", "Laser"}));
    ASSERT_TRUE(Ask(PD_RETURNDEFAULT | PD_RETURNDC));
    EXPECT_STREQ(Names().device, "Colour");
    EXPECT_TRUE(PrintPage(dialog.dc, "-a 'b' $HOME", "newpath\r"));
    // The title begins with a dash and holds quotes and a variable. It has to arrive as one
    // unchanged argument, without a shell reading it.
    EXPECT_TRUE(folder.Read("arguments").starts_with("-d|Colour|-t|-a 'b' $HOME|-n|1|-o|media=A4|"));
    EXPECT_NE(folder.Read("printed").find("newpath"), std::string::npos);
    // The iterator throws if the folder does not exist, so this shows both that it was made and
    // that it was emptied.
    const std::filesystem::directory_iterator left(folder.Real("vertiscape"));
    EXPECT_EQ(std::distance(begin(left), end(left)), 0);

    const DeviceContext refused = CreateDCA(kServiceDriver, "Laser", "", nullptr);
    const int32_t beeps = screen.Beeps();
    screen.After(100).Key("Enter"); // the user is told
    EXPECT_FALSE(PrintPage(refused, "House", "newpath\r"));
    EXPECT_EQ(screen.Beeps(), beeps + 1);
    DeleteDC(refused);

    Install("lpstat", "[ $1 = -e ] && echo Laser || echo 'no system default destination'\n");
    EXPECT_EQ(AskForPrinters(), std::vector<std::string>{"Laser"});
    // A known printer is not taken as the default when the service names none; the file printer
    // is.
    EXPECT_TRUE(IsFilePrinter(DefaultPrinter()));
}

TEST_F(PrintingTest, APrintServiceThatIsSilentKeepsNobodyWaiting)
{
    SetShellScript(nullptr);
    // No file named awake is made here, so lpstat sleeps. With exec the sleeping process is the
    // very one that was started, not a child of a shell.
    Install("lpstat", "[ -e $HOME/awake ] && echo Laser || exec sleep 20\n");
    Install("lp", "exec sleep 20\n");
    const auto start = std::chrono::steady_clock::now();
    AskPrintService();
    PressKeys(screen, {"Esc"}); // the dialog is there
    EXPECT_FALSE(Ask(PD_RETURNDC));
    RunUntilIdle();

    const DeviceContext dc = CreateDCA(kServiceDriver, "Laser", "", nullptr);
    const int32_t beeps = screen.Beeps();
    screen.After(100).Key("Esc"); // the dialog that says so
    EXPECT_FALSE(PrintPage(dc, "House", "newpath\r"));
    EXPECT_EQ(screen.Beeps(), beeps) << "nothing more is said";
    DeleteDC(dc);
    // Less than one of the 20-second sleeps, so waiting for either program to finish would fail
    // here.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}
