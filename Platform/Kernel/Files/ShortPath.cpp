/*
 * Replaces a path that is too long by that of a symbolic link in the user's runtime folder, which
 * the constructor makes and the destructor removes.
 */
#include "Platform/Kernel/Files/ShortPath.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"

#include <cerrno>
#include <filesystem>
#include <unistd.h>

ShortPath::ShortPath(const std::string& given, std::size_t room) : path(given)
{
    if (given.size() < room)
        return;
    path.clear();
    const std::string real = RealPath(given.c_str()), folder = UserRuntimeFolder();
    const std::string extension = std::filesystem::path(real).extension(); // some look at it
    for (int number = 0; path.empty() && !folder.empty(); ++number) {
        // The number goes up while a name is taken; other errors end the search.
        link = folder + "/link-" + std::to_string(getpid()) + '-' + std::to_string(number) + extension;
        if (symlink(real.c_str(), link.c_str()) == 0)
            path = ProgramPath(link);
        else if (errno != EEXIST)
            break;
    }
    // A link whose own path is too long stays in `link`, so that the destructor still removes it.
    if (path.empty())
        link.clear();
    else if (path.size() >= room)
        path.clear();
}

ShortPath::~ShortPath()
{
    if (!link.empty())
        unlink(link.c_str());
}
