/*
 * Reads a folder in one go and then hands out the matches one by one. FindFirstFileA fills a
 * FileSearch, sorted if the name is a pattern, and takes its first entry through FindNextFileA, as
 * the caller does for the rest. What is made or deleted meanwhile doesn't change the list. The
 * caller owns the handle and ends with FindClose.
 */
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/FileTimes.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <cerrno>
#include <dirent.h>
#include <fcntl.h>
#include <vector>

struct FileSearch {
    std::vector<FoundFile> files;
    size_t next = 0;
};

namespace {

bool IsFolderItself(const FoundFile& file)
{
    return file.name == "." || file.name == "..";
}

// Names that differ only in case are ordered by their bytes, "A.TXT" before "a.txt", so the order
// doesn't depend on how the folder was read.
bool IsBefore(const FoundFile& a, const FoundFile& b)
{
    if (IsFolderItself(a) != IsFolderItself(b))
        return IsFolderItself(a);
    const int order = UpperCase(a.name).compare(UpperCase(b.name));
    return order ? order < 0 : a.name < b.name;
}

// False for a link to nothing.
bool Describe(int folder, const char* realName, const std::string& name, FoundFile& found)
{
    struct statx status;
    if (!ReadStatus(folder, realName, 0, &status))
        return false;
    found.attributes = Attributes(status, realName);
    found.created = CreationTime(status);
    found.read = ToFileTime(status.stx_atime);
    found.written = ToFileTime(status.stx_mtime);
    // 5 GiB, 0x140000000, becomes 1 here and 0x40000000 in the low half.
    found.sizeHigh = static_cast<uint32_t>(status.stx_size >> 32);
    found.sizeLow = static_cast<uint32_t>(status.stx_size);
    found.name = name;
    return true;
}

std::vector<FoundFile> ListFolder(const std::string& realPath, std::string_view pattern)
{
    std::vector<FoundFile> files;
    DIR* const folder = opendir(realPath.c_str());
    if (!folder)
        return files;
    while (const dirent* entry = readdir(folder)) {
        const std::string name = ProgramFileName(entry->d_name);
        FoundFile found;
        const bool isAboveRoot = realPath == "/" && entry->d_name[0] == '.' && (name == "." || name == "..");
        if (!isAboveRoot && MatchesPattern(name, pattern) && Describe(dirfd(folder), entry->d_name, name, found))
            files.push_back(found);
    }
    closedir(folder);
    std::sort(files.begin(), files.end(), IsBefore);
    return files;
}

// A name without "*" and "?" means one file, whatever others there are with the same letters.
std::vector<FoundFile> FindOne(const std::string& realPath)
{
    const std::string name = realPath.substr(realPath.rfind('/') + 1);
    FoundFile found;
    if (name.empty() || !Describe(AT_FDCWD, realPath.c_str(), ProgramFileName(name), found))
        return {};
    return {found};
}

} // namespace

FindHandle FindFirstFileA(const char* pattern, FoundFile* found)
{
    const std::string path = pattern;
    // Without a separator, npos + 1 wraps to 0 and the whole path is the name.
    const size_t nameStart = path.find_last_of("\\/:") + 1;
    // Finding nothing sets no error by itself; this one stands unless a call below sets another.
    errno = ENOENT;
    auto search = std::make_unique<FileSearch>();
    // "src\*.cpp" lists "src\." for "*.cpp"; a bare "*.cpp" lists ".", the current folder.
    search->files = path.find_first_of("*?", nameStart) == std::string::npos
                        ? FindOne(RealPath(pattern))
                        : ListFolder(RealPath((path.substr(0, nameStart) + '.').c_str()), path.substr(nameStart));
    // An empty list fails here, and the unique_ptr frees the search, so a null handle leaves
    // nothing to close.
    if (!FindNextFileA(search.get(), found)) {
        SetLastError(static_cast<uint32_t>(errno));
        return nullptr;
    }
    return search.release();
}

bool FindNextFileA(FindHandle search, FoundFile* found)
{
    if (search->next == search->files.size())
        return false;
    *found = search->files[search->next++];
    return true;
}

// Null, from a search that found nothing, may be given too and answers false.
bool FindClose(FindHandle search)
{
    delete search;
    return search != nullptr;
}
