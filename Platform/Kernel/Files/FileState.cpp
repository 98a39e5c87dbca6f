/*
 * Tells from what stat reports how a file was last saved, and by device and inode whether two ways
 * lead to one file.
 */
#include "Platform/Kernel/Files/FileState.h"

#include "Platform/Kernel/Files/Paths.h"

#include <sys/stat.h>

FileState StateOf(const std::string& realPath)
{
    struct stat status;
    // Whatever keeps stat from answering counts as "doesn't exist", not only a missing file.
    if (stat(realPath.c_str(), &status) != 0)
        return {};
    return {true, status.st_size, status.st_mtim.tv_sec, status.st_mtim.tv_nsec};
}

static bool IsSame(const struct stat& one, const struct stat& two)
{
    return one.st_dev == two.st_dev && one.st_ino == two.st_ino;
}

bool IsFileAt(const std::string& realPath, int file)
{
    struct stat named, opened;
    return stat(realPath.c_str(), &named) == 0 && fstat(file, &opened) == 0 && IsSame(named, opened);
}

bool IsSameFile(const char* path, const char* other)
{
    const std::string first = FinalPath(path), second = FinalPath(other);
    struct stat one, two;
    // Where one can't be examined, perhaps because it isn't made yet, equal final paths still
    // count, but two empty ones don't.
    if (stat(first.c_str(), &one) != 0 || stat(second.c_str(), &two) != 0)
        return !first.empty() && first == second;
    return IsSame(one, two);
}
