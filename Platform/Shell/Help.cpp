/*
 * Answers the help calls of the program by opening pages in a browser. WinHelpA only notes the
 * page in wanted and queues ShowWantedPage on the window thread, which takes it out, checks for
 * the file and opens it or tells the user why not.
 */
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/Browser.h"
#include "Platform/Shell/DesktopBrowser.h"
#include "Platform/Shell/MessageDialog.h"
#include "Platform/Shell/ShellScript.h"
#include "Platform/User/ScreenAccess.h"

#include <optional>
#include <utility>

namespace {

struct HelpPage {
    WindowHandle owner;
    std::string file; // the program's path
    std::string anchor;
};

std::optional<HelpPage> wanted; // until the next message is taken

void ShowWantedPage()
{
    const std::optional<HelpPage> page = std::exchange(wanted, {});
    // HELP_QUIT can empty wanted after a run was queued, and a later request then queues another;
    // the second run finds nothing.
    if (!page)
        return;
    const bool isThere = CurrentShellScript() || GetFileAttributesA(page->file.c_str()) != kNoFileAttributes;
    if (!isThere)
        ShowMessage(page->owner, "Help", "The help file is missing:\n" + ShownPath(page->file.c_str()),
                    IDI_EXCLAMATION);
    else if (!OpenPage(RealPath(page->file.c_str()), page->anchor))
        ShowMessage(page->owner, "Help",
                    "There is no browser to show the help with. The page is\n" + ShownPath(page->file.c_str()),
                    IDI_EXCLAMATION);
}

std::string AnchorOf(uint32_t command, uintptr_t data)
{
    if (command == HELP_CONTEXT)
        return "topic" + std::to_string(data);
    if (command == HELP_COMMAND && data && std::string_view(FromParam<const char*>(data)) == "Search()")
        return "search";
    return command == HELP_HELPONHELP ? "help" : "";
}

} // namespace

bool WinHelpA(WindowHandle owner, const char* file, uint32_t command, uintptr_t data)
{
    if (command == HELP_QUIT) {
        wanted.reset(); // what is open is the user's
        return true;
    }
    if (!file || !*file)
        return false;
    // A page that was still waiting is replaced and its queued run shows the new one, so several
    // calls in a row open just the last page.
    if (!std::exchange(wanted, HelpPage{owner, file, AnchorOf(command, data)}))
        RunOnWindowThread(ShowWantedPage);
    return true;
}
