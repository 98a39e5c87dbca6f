#include "Platform/Kernel/Files/HeldFile.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <random>
#include <sys/file.h>
#include <unistd.h>

static constexpr char kPrefix[] = ".vertiscape-"; // the mark and a number follow

std::string MarkOf(const std::string& realPath)
{
    char mark[17];
    std::snprintf(mark, sizeof mark, "%016zx", std::hash<std::string>()(realPath));
    return mark;
}

// The lock is kept until it is deleted: whoever makes a file of that name meanwhile has to notice.
static void DeleteUnlessHeld(const std::string& path)
{
    const int file = open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0)
        unlink(path.c_str());
    if (file >= 0)
        close(file);
}

void ClearAwayLeftFiles(const std::string& folder, const std::string& target)
{
    const std::string beginning = kPrefix + (target.empty() ? "" : MarkOf(target));
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (entry->path().filename().native().starts_with(beginning))
            DeleteUnlessHeld(entry->path());
}

// Names don't come back: where locks don't reach, on some servers, a file may be cleared away while somebody works on
// it, and must not be confused with the next one.
HeldFile::HeldFile(const std::string& folder, const std::string& target, mode_t permission)
{
    const std::string beginning = kPrefix + MarkOf(target) + '-';
    do {
        path = std::filesystem::path(folder) / (beginning + std::to_string(std::random_device()()));
        file = open(path.c_str(), O_RDONLY | O_CREAT | O_EXCL | O_CLOEXEC, permission);
        failure = file < 0 ? errno : 0;
    } while (failure == EEXIST || (!failure && !HoldInTime()));
    if (failure)
        path.clear();
}

// Right after its making, somebody may have taken it for one that was left.
bool HeldFile::HoldInTime()
{
    const bool isTaken = flock(file, LOCK_SH | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (!isTaken && access(path.c_str(), F_OK) == 0)
        return true;
    unlink(path.c_str());
    close(file);
    return false;
}

HeldFile::~HeldFile()
{
    if (file < 0)
        return;
    if (!path.empty())
        unlink(path.c_str());
    close(file);
}

int HeldFile::MoveTo(const std::string& place)
{
    if (rename(path.c_str(), place.c_str()) != 0)
        return errno;
    path.clear();
    return 0;
}

void HeldFile::Release() const
{
    flock(file, LOCK_UN);
}

void HeldFile::Hold() const
{
    flock(file, LOCK_SH | LOCK_NB);
}
