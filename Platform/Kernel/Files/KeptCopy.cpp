/*
 * Keeps a copy of a file while the file is written in place, and brings out copies that were left
 * behind. The constructor tries the folders in turn until one takes the copy, and Remove deletes
 * it once it is no longer needed. The lock that the HeldFile keeps on it ends with its program,
 * and so BringOutKeptCopies can tell a copy that was left from one still in use. Both sides find
 * each other by the mark in the name, a hash of the real path, so the constructor needs the path
 * as FinalPath spells it.
 */
#include "Platform/Kernel/Files/KeptCopy.h"

#include "Platform/Kernel/Files/CopyContent.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <unistd.h>

static constexpr char kPrefix[] = "copy-"; // the mark, a number and the file's name follow

static std::string NameOf(const std::string& realPath)
{
    return realPath.substr(realPath.rfind('/') + 1);
}

static int Copy(const std::string& original, const std::string& copy)
{
    // The target is there already, made by HeldFile, whose own descriptor is for reading only.
    const int source = open(original.c_str(), O_RDONLY | O_CLOEXEC), target = open(copy.c_str(), O_WRONLY | O_CLOEXEC);
    int failure = source < 0 || target < 0 ? errno : CopyContent(source, target);
    // Some file systems report a failed write only at closing.
    if (target >= 0 && close(target) != 0)
        failure = errno;
    if (source >= 0)
        close(source);
    return failure;
}

KeptCopy::KeptCopy(const std::string& original)
{
    // When no folder takes it, the failure of the last one stays. File may be called only if there
    // is none.
    for (const std::string& folder : FoldersForCopies())
        if (MakeIn(folder, original))
            return;
}

void KeptCopy::Remove() const
{
    unlink(path.c_str());
}

// It gets its name once it is whole: nobody takes half of one for the old file.
bool KeptCopy::MakeIn(const std::string& folder, const std::string& original)
{
    constexpr std::size_t kLongestEnd = 200; // of the name, for which there is room
    const std::string name = NameOf(original), number = std::to_string(std::random_device()());
    // The end of a long name is kept, and with it the extension: of 250 bytes the first 50 go.
    // What stands before it takes up to 33 bytes, so the whole stays below the usual limit of 255.
    path = folder + '/' + kPrefix + MarkOf(original) + '-' + number + ' ' +
           name.substr(name.size() - std::min(name.size(), kLongestEnd));
    // Until MoveTo the copy has a hidden name in the same folder, which doesn't begin with kPrefix
    // and so isn't brought out. If a step fails, the HeldFile deletes it.
    copy = std::make_unique<HeldFile>(folder, path, 0600);
    failure = copy->Failure();
    if (!failure)
        failure = Copy(original, copy->Path());
    if (!failure)
        failure = copy->MoveTo(path);
    return !failure;
}

// A copy that can't be moved is told where it lies.
static std::string MoveToHome(const std::string& copy, const std::string& name)
{
    const char* const home = std::getenv("HOME");
    for (int number = 1; home && *home == '/'; ++number) {
        // Names that are taken are passed over: "a.txt", then "2 a.txt", then "3 a.txt". Any other
        // error, such as a home on another file system, ends the search.
        const std::string target = std::string(home) + '/' + (number == 1 ? "" : std::to_string(number) + ' ') + name;
        if (renameat2(AT_FDCWD, copy.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0)
            return target;
        if (errno != EEXIST)
            break;
    }
    return copy;
}

std::vector<std::string> BringOutKeptCopies(const char* path)
{
    const std::string original = FinalPath(path), prefix = kPrefix + MarkOf(original) + '-';
    std::vector<std::string> places;
    for (const std::string& folder : FoldersForCopies()) {
        ClearAwayLeftFiles(folder);
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(folder, error))
            if (const std::string copy = entry.path(); NameOf(copy).starts_with(prefix) && !IsInUse(copy, O_RDWR))
                places.push_back(ProgramFileName(MoveToHome(copy, NameOf(original))));
    }
    return places;
}
