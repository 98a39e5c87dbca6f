/*
 * Checks how programs are started, how arguments become a command line, and what the locale
 * settings change. WinExec runs a script that writes down its arguments, and the test waits for
 * that file, as the script runs in a process of its own. The locale settings outlast the call that
 * makes them, so the test puts the defaults back.
 */
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <thread>

static std::string WaitFor(const TemporaryFolder& folder, const char* name)
{
    // The script writes the line end last, so finding it means that the output is whole. After 500
    // rounds of 10 ms, about 5 seconds, whatever is there is returned.
    for (int i = 0; i < 500 && folder.Read(name).find('\n') == std::string::npos; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return folder.Read(name);
}

TEST(Processes, WinExecStartsAProgramWithoutAShell)
{
    const TemporaryFolder folder;
    // A bar after each argument shows where it ends; without arguments printf still writes one
    // bar.
    folder.Write("a program",
                 "#!/bin/sh\nprintf '%s|' \"$@\" >\"$(dirname \"$0\")/out\"\necho >>\"$(dirname \"$0\")/out\"\n");
    chmod(folder.Real("a program").c_str(), 0755);
    folder.Write("page", "");
    const std::string program = folder.Program("a program");
    const struct {
        // Shell signs arrive as plain text, quotes keep both spaces of "x  y", and the program's
        // path of an existing file arrives as the real one.
        std::string command, arguments;
    } cases[] = {
        {program, "|\n"},
        {program + " $(id) a;b", "$(id)|a;b|\n"},
        {'"' + program + "\" \"x  y\" " + folder.Program("page"), "x  y|" + folder.Real("page") + "|\n"},
    };
    for (const auto& c : cases) {
        // Otherwise WaitFor would be content with the output of the row before.
        std::filesystem::remove(folder.Real("out"));
        EXPECT_GT(WinExec(c.command.c_str(), 1), 31u) << c.command;
        EXPECT_EQ(WaitFor(folder, "out"), c.arguments);
    }
    // Missing, not executable, unknown by name, and empty: as in Windows, results up to 31 are
    // failures.
    for (const std::string& command :
         {folder.Program("none"), folder.Program("page"), std::string("vertiscape-none"), std::string()})
        EXPECT_LE(WinExec(command.c_str(), 1), 31u) << command;
}

TEST(Processes, CommandTailHoldsTheProgramsPaths)
{
    const TemporaryFolder folder;
    folder.Write("\u00E9 1.vsc", "");
    std::string arguments[] = {"program", folder.Real("\u00E9 1.vsc"), "none.vsc", "/p"};
    char* pointers[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(), arguments[3].data()};
    // The program's own name is left out and the option moves ahead of the files. A missing file
    // gets its full path as well.
    EXPECT_EQ(CommandTail(4, pointers), "/p " + folder.Program("\xE9 1.vsc") + ' ' + ProgramPath("none.vsc"));
    EXPECT_EQ(CommandTail(1, pointers), "");
}

TEST(Locale, IsTheUsersForNumbersAndWesternForTexts)
{
    char separator[4] = "";
    EXPECT_GT(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, separator, sizeof separator), 1);
    EXPECT_FALSE(IsDBCSLeadByte(0xE9));
    SetLocaleSettings({.systemLanguage = 17, .decimalSeparator = ','});
    // The count includes the end of the text, so a single byte is too small for the comma and
    // gives 0.
    EXPECT_EQ(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, separator, sizeof separator), 2);
    EXPECT_STREQ(separator, ",");
    EXPECT_EQ(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, separator, 1), 0);
    EXPECT_TRUE(IsDBCSLeadByte(0xE9));
    SetLocaleSettings({});
    EXPECT_EQ(lstrcmpiA("/P", "/p"), 0);
    EXPECT_GT(lstrcmpiA("\xE9"
                        "b",
                        "\xC9"
                        "A"),
              0);
}
