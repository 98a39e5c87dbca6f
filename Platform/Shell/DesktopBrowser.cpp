/*
 * Hands web addresses and local pages to the user's browser by starting another program; while a
 * shell script is current, it only records them there. OpenAddress goes through xdg-open. OpenPage
 * first tries the default browser's own command line, taken from its desktop entry, so that the
 * anchor survives. The helpers on that way answer with something empty when they find nothing, and
 * OpenPage then falls back to OpenAddress without the anchor.
 */
#include "Platform/Shell/DesktopBrowser.h"

#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/Processes.h"
#include "Platform/Shell/RunProgram.h"
#include "Platform/Shell/ShellScript.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>

using namespace std::chrono_literals;

static bool IsOneOf(std::string_view characters, char character)
{
    return characters.find(character) != std::string_view::npos;
}

std::string AddressOpener()
{
    return CurrentShellScript() ? "/usr/bin/xdg-open" : FindProgram("xdg-open");
}

static bool HasScheme(const std::string& address)
{
    const size_t end = address.find(':');
    return end != std::string::npos && end > 0 && std::isalpha(static_cast<uint8_t>(address[0])) &&
           std::all_of(address.begin(), address.begin() + static_cast<ptrdiff_t>(end), [](char character) {
               return std::isalnum(static_cast<uint8_t>(character)) || IsOneOf("+-.", character);
           });
}

bool OpenAddress(const std::string& address)
{
    const std::string whole = HasScheme(address) ? address : "http://" + address;
    if (ShellScript* const script = CurrentShellScript()) {
        script->openedAddresses.push_back(whole);
        return true;
    }
    const std::string opener = AddressOpener();
    return !opener.empty() && StartProgram({opener, whole});
}

// Pages of the user's own disk.

std::string FileAddress(const std::string& realPath)
{
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string address = "file://";
    for (const char character : realPath) {
        // Unsigned, because isalnum must not get a negative number and the shift below has to give
        // an index from 0 to 15. A space, 0x20, becomes "%20"; each byte of a UTF-8 letter is
        // written on its own.
        const auto code = static_cast<uint8_t>(character);
        if (std::isalnum(code) || IsOneOf("/-_.~", character))
            address += character;
        else
            address += {'%', kDigits[code >> 4], kDigits[code & 15]};
    }
    return address;
}

// The command line of the first desktop entry of that name.
static std::string CommandOfEntry(const std::string& entry)
{
    const char* const others = std::getenv("XDG_DATA_DIRS");
    // The user's own folder comes first, so an entry there wins over one of the same name for the
    // whole system.
    std::istringstream folders(UserDataFolder() + ':' + (others && *others ? others : "/usr/local/share:/usr/share"));
    for (std::string folder; std::getline(folders, folder, ':');) {
        std::ifstream file(folder + "/applications/" + entry);
        for (std::string line; std::getline(file, line);)
            if (line.starts_with("Exec="))
                return line.substr(5);
    }
    return {};
}

// Arguments of a desktop entry's command, with the address where it wants one.
static std::vector<std::string> FillCommand(const std::string& command, const std::string& address)
{
    std::vector<std::string> arguments;
    bool isQuoted = false, isInside = false, hasAddress = false;
    for (size_t i = 0; i < command.size(); ++i) {
        const char character = command[i];
        if (character == ' ' && !isQuoted) {
            isInside = false;
            continue;
        }
        // An argument begins with its first character, not with the space before it, so several
        // spaces in a row make no empty ones.
        if (!isInside)
            arguments.emplace_back();
        isInside = true;
        if (character == '"') {
            isQuoted = !isQuoted;
        } else if (character == '%' && i + 1 < command.size()) {
            const char code = command[++i];
            // Here the address goes in: "browser --new %u" becomes three arguments, the last of
            // them the address. Codes other than these and "%%" are dropped.
            if (IsOneOf("uUfF", code)) {
                arguments.back() += address;
                hasAddress = true;
            } else if (code == '%') {
                arguments.back() += '%';
            }
        } else {
            arguments.back() += character == '\\' && isQuoted && i + 1 < command.size() ? command[++i] : character;
        }
    }
    // An argument that consisted only of a dropped code is empty by now and would confuse the
    // browser.
    std::erase(arguments, "");
    // A command with no place for the address would start the browser without the page, so it
    // counts as no command.
    return hasAddress ? arguments : std::vector<std::string>();
}

static std::vector<std::string> BrowserCommand(const std::string& address)
{
    std::string entry = RunProgram({"xdg-settings", "get", "default-web-browser"}, 3s).output;
    // Without a line end, find answers the largest size_t, and the output keeps its length.
    entry.resize(std::min(entry.size(), entry.find('\n')));
    // The name is appended to folders, so it has to be a plain file name.
    return entry.ends_with(".desktop") && entry.find('/') == std::string::npos
               ? FillCommand(CommandOfEntry(entry), address)
               : std::vector<std::string>();
}

bool OpenPage(const std::string& realPath, const std::string& anchor)
{
    const std::string page = FileAddress(realPath);
    if (anchor.empty())
        return OpenAddress(page);
    const std::string address = page + '#' + anchor;
    if (CurrentShellScript())
        return OpenAddress(address);
    const std::vector<std::string> command = BrowserCommand(address);
    // When the browser can't be started directly, the page still opens, though at its top.
    return (!command.empty() && StartProgram(command)) || OpenAddress(page);
}
