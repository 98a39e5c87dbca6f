/*
 * Checks how web addresses and help pages reach the desktop. Addresses come in as DDE requests to
 * a service named "firefox", help pages through WinHelpA or OpenPage. In most tests a ShellScript
 * stands in for the desktop and records what would be opened; the last test removes it and puts
 * small shell scripts on the PATH, to see the arguments that real programs would get.
 */
#include "Platform/Shell/Browser.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/DesktopBrowser.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/ShellScript.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <cstdlib>
#include <sys/stat.h>
#include <thread>

namespace {

class BrowserTest : public WindowFixture {
protected:
    BrowserTest() { SetShellScript(&script); }
    // This body runs before the member is destroyed, so the shell is not left with a pointer to a
    // script that is gone.
    ~BrowserTest() override { SetShellScript(nullptr); }

    // Acts as a DDE client from start to end: connects to the topic, asks for the item and waits
    // up to four seconds. True means that data came back.
    static bool Request(const char* topicName, const char* itemText)
    {
        uint32_t instance = 0;
        DdeInitializeA(&instance, nullptr, APPCMD_CLIENTONLY | CBF_SKIP_ALLNOTIFICATIONS);
        const DdeStringHandle service = DdeCreateStringHandleA(instance, "firefox", CP_WINANSI),
                              topic = DdeCreateStringHandleA(instance, topicName, CP_WINANSI),
                              item = DdeCreateStringHandleA(instance, itemText, CP_WINANSI);
        const DdeConversation conversation = DdeConnect(instance, service, topic);
        const bool answered = DdeClientTransaction(conversation, item, CF_TEXT, XTYP_REQUEST, 4000);
        DdeDisconnect(conversation);
        for (const DdeStringHandle text : {service, topic, item})
            DdeFreeStringHandle(instance, text);
        return answered;
    }

    ShellScript script;
};

} // namespace

TEST_F(BrowserTest, AddressesAreTakenOutOfTheirRequests)
{
    const struct {
        const char *item, *address;
    } cases[] = {
        {"http://zentu.example/a?b=1,,2,c,,4294967295,0,,,", "http://zentu.example/a?b=1,,2,c"},
        {"https://zentu.example/,,4294967295,0,,,", "https://zentu.example/"},
        {"www.zentu.example,,4294967295,0,,,", "http://www.zentu.example"},
        {"--help,,4294967295,0,,,", "http://--help"}, // never an option of the program that opens it
    };
    for (const auto& c : cases) {
        EXPECT_TRUE(Request("WWW_OpenURL", c.item)) << c.item;
        EXPECT_EQ(script.openedAddresses.back(), c.address);
    }
    EXPECT_TRUE(Request("WWW_Activate", "4294967295,0"));
    EXPECT_FALSE(Request("WWW_OpenURL", ""));
    EXPECT_FALSE(Request("WWW_Else", "x"));
    // Still four: the activation was answered without opening a page, and the refused requests
    // opened none either.
    EXPECT_EQ(script.openedAddresses.size(), std::size(cases));
}

TEST_F(BrowserTest, HelpShowsTheLastPageOfACommand)
{
    const struct {
        const char* what;
        uint32_t command;
        uintptr_t data;
        const char* anchor;
    } cases[] = {
        {"topic", HELP_CONTEXT, 10203, "#topic10203"},
        {"contents", HELP_COMMAND, reinterpret_cast<uintptr_t>("Contents()"), ""},
        {"search", HELP_COMMAND, reinterpret_cast<uintptr_t>("Search()"), "#search"},
        {"help on help", HELP_HELPONHELP, 0, "#help"},
    };
    for (const auto& c : cases) {
        // Two calls come before the messages are handled, yet one address is expected: opening
        // waits until the program is idle, and the later command replaces the plain contents page.
        // In the address the drive is dropped and the space becomes %20.
        script.openedAddresses.clear();
        EXPECT_TRUE(WinHelpA(nullptr, "C:\\opt\\My Help.html", HELP_CONTENTS, 0));
        EXPECT_TRUE(WinHelpA(nullptr, "C:\\opt\\My Help.html", c.command, c.data));
        RunUntilIdle();
        EXPECT_EQ(script.openedAddresses, std::vector{std::string("file:///opt/My%20Help.html") + c.anchor}) << c.what;
    }
    // Quitting before the program is idle withdraws the page that was still waiting.
    script.openedAddresses.clear();
    WinHelpA(nullptr, "C:\\opt\\My Help.html", HELP_CONTENTS, 0);
    WinHelpA(nullptr, "C:\\opt\\My Help.html", HELP_QUIT, 0);
    RunUntilIdle();
    EXPECT_TRUE(script.openedAddresses.empty());
}

TEST_F(BrowserTest, TheDesktopGetsAnAddressAsOneArgument)
{
    // Takes the recording script away, so that programs are really started from here on.
    SetShellScript(nullptr);
    const TemporaryFolder folder;
    // Copied into a string, because the pointer from getenv may no longer be valid once setenv has
    // changed the variable.
    const std::string path = std::getenv("PATH");
    const auto install = [&](const char* name, const std::string& commands) {
        folder.Write(name, "#!/bin/sh\n" + commands);
        chmod(folder.Real(name).c_str(), 0755);
    };
    // The started program runs on its own, so its file is polled for up to three seconds. The
    // scripts write the newline last, as a sign that the arguments are complete.
    const auto waitFor = [&](const char* name) {
        for (int i = 0; i < 300 && folder.Read(name).find('\n') == std::string::npos; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return folder.Read(name);
    };
    setenv("OUT", folder.Real("").c_str(), 1);
    setenv("XDG_DATA_HOME", folder.Real("data").c_str(), 1);
    // The folder comes first, so its scripts are found before programs of the same name that are
    // installed.
    setenv("PATH", (folder.Real("") + ":" + path).c_str(), 1);
    // Writes a bar after each argument, so that an address split in two would show as two bars.
    install("xdg-open", "printf '%s|' \"$@\" > $OUT/opened; echo >> $OUT/opened\n");
    install("xdg-settings", "echo test.desktop\n");
    install("test-browser", "printf '%s|' \"$@\" > $OUT/browsed; echo >> $OUT/browsed\n");
    mkdir(folder.Real("data").c_str(), 0755);
    mkdir(folder.Real("data/applications").c_str(), 0755);
    folder.Write("data/applications/test.desktop", "[Desktop Entry]\nExec=test-browser \"new window\" %u\n");

    // A shell would run the parts in $( ) and backticks and split at the semicolon. They must
    // arrive letter by letter, in one argument.
    EXPECT_TRUE(Request("WWW_OpenURL", "http://x.example/$(touch gone) `a`;b,,4294967295,0,,,"));
    EXPECT_EQ(waitFor("opened"), "http://x.example/$(touch gone) `a`;b|\n");
    // A page with an anchor goes to the default browser's own command, taken from its desktop
    // file: the quoted words stay one argument and %u becomes the address.
    EXPECT_TRUE(OpenPage("/opt/Help.html", "topic7"));
    EXPECT_EQ(waitFor("browsed"), "new window|file:///opt/Help.html#topic7|\n");

    char program[260];
    folder.Write("page.htm", "");
    // By the rule of this call, a result above 32 is success and the rest are errors.
    EXPECT_GT(FindExecutableA(folder.Program("page.htm").c_str(), nullptr, program), 32u);
    EXPECT_EQ(RealPath(program), folder.Real("xdg-open"));
    EXPECT_LE(FindExecutableA(folder.Program("none.htm").c_str(), nullptr, program), 32u);
    setenv("PATH", path.c_str(), 1);
}
