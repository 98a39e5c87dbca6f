/*
 * Finds the user's folders from the XDG variables, with fallbacks under HOME or /tmp, and makes
 * the program's subfolder in all but the data folder. Settings and cache go through
 * ProgramFolderIn, which is content with a directory; the runtime folder goes through OwnFolder,
 * which also looks at owner and mode. An empty string stands for failure and is passed on to the
 * caller.
 */
#include "Platform/Kernel/Files/UserFolders.h"

#include "Platform/Kernel/Files/Directory.h"

#include <algorithm>
#include <cstdlib>
#include <sys/stat.h>
#include <unistd.h>

static std::string Variable(const char* name)
{
    const char* value = std::getenv(name);
    return value && *value == '/' ? value : ""; // relative ones don't count
}

// Where others can write, somebody may have put a folder or a link of that name first.
static std::string OwnFolder(const std::string& path)
{
    struct stat status;
    mkdir(path.c_str(), 0700);
    // The result of mkdir doesn't matter, since the folder may be there from before: this check
    // decides. It takes lstat because stat would follow a link and describe its target.
    const bool isOurs = lstat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid();
    if (!isOurs || ((status.st_mode & 077) != 0 && chmod(path.c_str(), 0700) != 0))
        return {};
    return path;
}

// Where the variable says, else in the user's home.
static std::string ProgramFolderIn(const char* variable, const char* nameInHome)
{
    std::string common = Variable(variable);
    if (common.empty()) {
        const std::string home = Variable("HOME");
        if (home.empty())
            return {};
        common = home + nameInHome;
    }
    // Makes one level only: where the parent of `common` is missing, both mkdir calls fail and the
    // answer is empty.
    mkdir(common.c_str(), 0700);
    const std::string folder = common + "/vertiscape";
    mkdir(folder.c_str(), 0700);
    return IsDirectory(folder) ? folder : "";
}

std::string UserConfigFolder()
{
    return ProgramFolderIn("XDG_CONFIG_HOME", "/.config");
}

std::string UserCacheFolder()
{
    return ProgramFolderIn("XDG_CACHE_HOME", "/.cache");
}

std::string UserDataFolder()
{
    const std::string data = Variable("XDG_DATA_HOME"), home = Variable("HOME");
    return !data.empty() ? data : !home.empty() ? home + "/.local/share" : "";
}

std::string UserRuntimeFolder()
{
    const std::string runtime = Variable("XDG_RUNTIME_DIR");
    if (!runtime.empty())
        if (const std::string folder = OwnFolder(runtime + "/vertiscape"); !folder.empty())
            return folder;
    return OwnFolder("/tmp/vertiscape-" + std::to_string(geteuid()));
}

std::vector<std::string> FoldersForCopies()
{
    std::vector<std::string> folders = {UserCacheFolder(), UserRuntimeFolder()};
    std::erase(folders, "");
    return folders;
}

std::string UserSessionFile(const std::string& name)
{
    const std::string folder = UserRuntimeFolder();
    const char* const variable = std::getenv("DISPLAY");
    std::string display = variable ? variable : "";
    // Cuts off the screen, so that ":0" and ":0.1" share a file. The search starts at the last
    // colon to spare dots in a host name: "host.lan:10.0" becomes "host.lan:10".
    if (const std::size_t screen = display.find('.', display.rfind(':')); screen != std::string::npos)
        display.resize(screen);
    std::string file = name + display;
    std::ranges::replace(file, '/', '_');
    return folder.empty() ? "" : folder + '/' + file;
}
