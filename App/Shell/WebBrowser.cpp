/*
 * Finds the program that opens web pages and talks to it by DDE. FindBrowser asks the system first
 * and the registry second. OpenURLInBrowser then holds two short conversations, one to load the
 * address and one to bring the window forward; the first may start the browser and wait until it
 * answers. The service name is taken from the browser's file name, so the path decides both what
 * is started and who is spoken to.
 */
#include "App/Shell/WebBrowser.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/Shell/Start/Registration.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Shell/Browser.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/User/Windows/Windows.h"

#include <thread>

namespace {

constexpr uint32_t kPatience = 4000, kRetryPause = 50; // milliseconds
// WinExec succeeds above 31 and FindExecutableA above 32, hence the one added below.
constexpr uint32_t kLastFailure = 31;                  // of the answers of WinExec; of FindExecutableA one more
constexpr char kLastActiveWindow[] = "4294967295";     // of the browser

// The system tells who opens a file only for one that exists.
std::string OpenerOfBookmarkPage()
{
    const std::string page = UserFolder() + "bookmark.htm";
    // Creates an empty page only if there is none; existing bookmarks stay as they are.
    if (const FileHandle file =
            CreateFileA(page.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE, CREATE_NEW, 0))
        CloseHandle(file);
    char program[kLongestPath] = "";
    return FindExecutableA(page.c_str(), nullptr, program) > kLastFailure + 1 ? program : "";
}

// A text as conversations take it, for as long as it exists.
class DdeText {
public:
    DdeText(uint32_t instance, const std::string& text)
        : instance(instance),
          handle(DdeCreateStringHandleA(instance, text.c_str(), CP_WINANSI))
    {
    }
    ~DdeText() { DdeFreeStringHandle(instance, handle); }

    const uint32_t instance;
    const DdeStringHandle handle;
};

// "C:\Web\browser.exe" gives "browser". A name without a dot is taken whole.
std::string ServiceOf(const std::string& browserPath)
{
    const std::string name = NamePart(browserPath);
    return name.substr(0, name.rfind('.'));
}

DdeConversation Connect(uint32_t instance, const std::string& browserPath, const char* topicName)
{
    const DdeText service(instance, ServiceOf(browserPath)), topic(instance, topicName);
    DdeConversation conversation = DdeConnect(instance, service.handle, topic.handle);
    // A browser that answers at once is not started again. The quotes keep a path with blanks
    // together.
    if (conversation || WinExec(('"' + browserPath + '"').c_str(), SW_SHOWNORMAL) <= kLastFailure)
        return conversation;
    // At most 4000 / 50 = 80 further tries. Only the pauses are counted, not the time that
    // connecting takes.
    for (uint32_t waited = 0; !conversation && waited < kPatience; waited += kRetryPause) {
        std::this_thread::sleep_for(std::chrono::milliseconds(kRetryPause));
        conversation = DdeConnect(instance, service.handle, topic.handle);
    }
    return conversation;
}

bool DdeRequestToBrowser(const std::string& browserPath, const char* topic, const std::string& item)
{
    // Kept for all later calls, since text handles and conversations belong to one DDE instance.
    static uint32_t instance = 0;
    if (!instance && DdeInitializeA(&instance, nullptr, APPCMD_CLIENTONLY | CBF_SKIP_ALLNOTIFICATIONS) != 0)
        return false;
    const DdeConversation conversation = Connect(instance, browserPath, topic);
    if (!conversation)
        return false;
    // The item's text is a temporary that lives until the whole expression ends, so its handle
    // lasts through the request.
    const bool isDone =
        DdeClientTransaction(conversation, DdeText(instance, item).handle, CF_TEXT, XTYP_REQUEST, kPatience);
    DdeDisconnect(conversation);
    return isDone;
}

} // namespace

std::string ProgramOfCommand(std::string_view command)
{
    constexpr std::string_view kWhiteSpace = " \t";
    command.remove_prefix(std::min(command.find_first_not_of(kWhiteSpace), command.size()));
    if (command.starts_with('"')) {
        // In "C:\Web\b.exe" with its quotes, the closing one is at 13, so 12 characters are taken
        // from position 1. If it is missing, the rest is taken.
        command = command.substr(1, command.find('"', 1) - 1);
    } else {
        // Cuts at the last blank, so "C:\My Web\b.exe %1" keeps the blank in its folder. Without a
        // blank nothing is cut.
        command = command.substr(0, command.rfind(' '));
        command = command.substr(0, command.find_last_not_of(kWhiteSpace) + 1);
    }
    return std::string(command.size() >= 2 ? command : "");
}

std::string FindBrowser()
{
    if (const std::string opener = OpenerOfBookmarkPage(); !opener.empty())
        return opener;
    // The extension's default value names a class, and that class holds the command.
    const std::string pageClass = GetClassesRootKey(".htm");
    return pageClass.empty() ? "" : ProgramOfCommand(GetClassesRootKey(pageClass + "\\shell\\open\\command"));
}

bool OpenURLInBrowser(const std::string& url, const std::string& browserPath)
{
    // The window is activated only after the address was taken.
    return DdeRequestToBrowser(browserPath, "WWW_OpenURL", url + ",," + kLastActiveWindow + ",0,,,") &&
           DdeRequestToBrowser(browserPath, "WWW_Activate", kLastActiveWindow + std::string(",0"));
}
