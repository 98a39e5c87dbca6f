#include "Platform/Kernel/Files/KeptCopy.h"

#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <unistd.h>
#include <utility>

static constexpr char kPrefix[] = "copy-"; // the mark, a number and the file's name follow

std::vector<std::string> OwnFolders()
{
    std::vector<std::string> folders = {UserCacheFolder(), UserRuntimeFolder()};
    std::erase(folders, "");
    return folders;
}

std::string MarkOf(const std::string& realPath)
{
    char mark[17];
    std::snprintf(mark, sizeof mark, "%016zx", std::hash<std::string>()(realPath));
    return mark;
}

int CopyContent(int from, int to)
{
    char bytes[1 << 16];
    off_t size = 0;
    for (ssize_t count; (count = pread(from, bytes, sizeof bytes, size)) != 0;) {
        for (ssize_t written = 0; written < count;) {
            const ssize_t part = write(to, bytes + written, count - written);
            if (part < 0 && errno != EINTR)
                return errno;
            written += std::max<ssize_t>(part, 0);
        }
        if (count < 0 && errno != EINTR)
            return errno;
        size += std::max<ssize_t>(count, 0);
    }
    return ftruncate(to, size) == 0 && fsync(to) == 0 ? 0 : errno;
}

static std::string NameOf(const std::string& realPath)
{
    return realPath.substr(realPath.rfind('/') + 1);
}

KeptCopy::KeptCopy(const std::string& original)
{
    for (const std::string& folder : OwnFolders())
        if (MakeIn(folder, original))
            return;
}

KeptCopy::~KeptCopy()
{
    if (file >= 0)
        close(file);
}

void KeptCopy::Remove()
{
    unlink(path.c_str());
}

// It gets its name once it is whole: nobody takes half of one for the old file.
bool KeptCopy::MakeIn(const std::string& folder, const std::string& original)
{
    constexpr std::size_t kLongestEnd = 200; // of the name, for which there is room
    const std::string name = NameOf(original);
    std::string unfinished = folder + "/.copy-XXXXXX";
    const int source = open(original.c_str(), O_RDONLY | O_CLOEXEC), made = mkostemp(unfinished.data(), O_CLOEXEC);
    failure = source < 0 || made < 0 ? errno : CopyContent(source, made);
    if (made >= 0 && close(made) != 0)
        failure = errno;
    if (source >= 0)
        close(source);
    if (!failure) {
        file = OpenFile(unfinished, O_RDONLY, 0, FileUse::Shared).file;
        path = folder + '/' + kPrefix + MarkOf(original) + unfinished.substr(unfinished.rfind('-')) + ' ' +
               name.substr(name.size() - std::min(name.size(), kLongestEnd));
        if (file >= 0 && rename(unfinished.c_str(), path.c_str()) == 0)
            return true;
        failure = errno;
        if (file >= 0)
            close(std::exchange(file, -1));
    }
    if (made >= 0)
        unlink(unfinished.c_str());
    return false;
}

// A copy that can't be moved is told where it lies.
static std::string MoveToHome(const std::string& copy, const std::string& name)
{
    const char* const home = std::getenv("HOME");
    for (int number = 1; home && *home == '/'; ++number) {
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
    for (const std::string& folder : OwnFolders()) {
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(folder, error))
            if (const std::string copy = entry.path(); NameOf(copy).starts_with(prefix) && !IsInUse(copy, O_RDWR))
                places.push_back(ProgramFileName(MoveToHome(copy, NameOf(original))));
    }
    return places;
}
