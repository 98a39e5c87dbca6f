#include "Platform/Kernel/Files/HeldFile.h"

#include "Platform/Kernel/Files/FileState.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

static constexpr char kPrefix[] = ".vertiscape-"; // the mark and a number follow
static constexpr char kLentEnd = '+';             // and this, where a file is lent; the lock is on that without it

std::string MarkOf(const std::string& realPath)
{
    char mark[17];
    std::snprintf(mark, sizeof mark, "%016zx", std::hash<std::string>()(realPath));
    return mark;
}

static void DeleteWithLent(const std::string& path)
{
    unlink((path + kLentEnd).c_str());
    unlink(path.c_str());
}

// The lock is kept until it is deleted: whoever makes a file of that name meanwhile has to notice. Two may do this at
// once, and the one who comes late must not delete what the other has made since.
static void DeleteUnlessHeld(const std::string& path)
{
    const int file = open(path.c_str(), O_RDWR | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0 && IsFileAt(path, file))
        DeleteWithLent(path);
    if (file >= 0)
        close(file);
}

void ClearAwayLeftFiles(const std::string& folder)
{
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (const std::string name = entry->path().filename(); name.starts_with(kPrefix) && !name.ends_with(kLentEnd))
            DeleteUnlessHeld(entry->path());
}

HeldFile::HeldFile(const std::string& folder, const std::string& target, mode_t permission)
{
    const std::string beginning = std::filesystem::path(folder) / (kPrefix + MarkOf(target) + '-');
    int number = 0;
    do {
        path = beginning + std::to_string(number++);
        DeleteUnlessHeld(path);
        file = open(path.c_str(), O_RDONLY | O_CREAT | O_EXCL | O_CLOEXEC, permission);
        failure = file < 0 ? errno : IsHeldInTime() ? 0 : EEXIST;
        if (failure)
            Release();
    } while (failure == EEXIST);
    if (failure)
        path.clear();
}

// Right after its making, somebody may have taken it for one that was left.
bool HeldFile::IsHeldInTime() const
{
    const bool isTaken = flock(file, LOCK_SH | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return !isTaken && IsFileAt(path, file);
}

HeldFile::~HeldFile()
{
    if (!path.empty())
        DeleteWithLent(path);
    Release();
}

// Where locks don't reach, on some servers, another program may have taken the name for a file of its own.
int HeldFile::MoveTo(const std::string& place)
{
    if (!IsFileAt(path, file))
        return ESTALE;
    if (rename(path.c_str(), place.c_str()) != 0)
        return errno;
    path.clear();
    return 0;
}

void HeldFile::Release()
{
    if (file >= 0)
        close(std::exchange(file, -1));
}

std::string HeldFile::Lend()
{
    struct stat status;
    const std::string lent = path + kLentEnd;
    if (fstat(file, &status) == 0)
        close(open(lent.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, status.st_mode & ACCESSPERMS));
    return lent;
}

void HeldFile::TakeBack()
{
    const std::string lent = path + kLentEnd;
    const int written = open(lent.c_str(), O_RDONLY | O_CLOEXEC);
    if (written < 0)
        return;
    flock(written, LOCK_SH | LOCK_NB);
    if (rename(lent.c_str(), path.c_str()) == 0)
        close(std::exchange(file, written));
    else
        close(written);
}
