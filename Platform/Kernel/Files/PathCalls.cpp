/*
 * Opens, deletes, flushes, creates and moves files by the program's paths, which RealPath turns
 * into the system's first. The calls that answer an int give -1 and errno like the C library,
 * while ReplaceFileA sets the last error. Deleting and renaming ask IsInUse first, which sees the
 * locks that OpenFile sets; Linux itself would let both happen to an open file.
 */
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/LastError.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

static int Fail(int reason)
{
    errno = reason;
    return -1;
}

int OpenPath(const char* path, int flags, int permission)
{
    return OpenFile(RealPath(path), flags, permission, FileUse::Shared).file;
}

int RemovePath(const char* path)
{
    const std::string real = RealPath(path);
    struct stat status;
    // lstat looks at a link itself, and unlink takes away the link, not what it leads to.
    if (lstat(real.c_str(), &status) != 0)
        return -1;
    if (S_ISDIR(status.st_mode))
        return Fail(EISDIR);
    // The system asks only for the right to write in the folder; that a read-only file stays is
    // ensured here.
    if ((status.st_mode & 0222) == 0)
        return Fail(EACCES);
    if (IsInUse(real))
        return Fail(EBUSY);
    return unlink(real.c_str());
}

// What fails takes only its own copy away: nothing may stand at the target before.
static int MoveToOtherVolume(const std::string& from, const std::string& to)
{
    struct stat status;
    // lstat also finds a link that leads nowhere.
    if (lstat(to.c_str(), &status) == 0)
        return Fail(EEXIST);
    if (lstat(from.c_str(), &status) != 0)
        return -1;
    if (!S_ISREG(status.st_mode))
        return Fail(EXDEV);
    std::error_code error;
    // Without options copy_file refuses a target that has come into being since the check, and
    // EEXIST then keeps that file from being deleted below. If only the unlink of the source
    // fails, the copy goes and the source stays.
    if (std::filesystem::copy_file(from, to, error) && unlink(from.c_str()) == 0)
        return 0;
    const int reason = error ? error.value() : errno;
    if (reason != EEXIST)
        unlink(to.c_str());
    return Fail(reason);
}

// The target as it is spelled, where only the case of the letters changes.
static std::string TargetPath(const std::string& from, const char* path)
{
    const std::string to = RealPath(path);
    if (to != from)
        return to;
    const char* name = path + std::strlen(path);
    // The colon counts as well: "C:b.txt" gives "b.txt".
    while (name > path && !std::strchr("\\/:", name[-1]))
        --name;
    return to.substr(0, to.rfind('/') + 1) + RealFileName(name);
}

static bool Flush(const std::string& real)
{
    const int file = open(real.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    const bool isFlushed = fsync(file) == 0 || errno == EINVAL; // the second: this file system has nothing to flush
    close(file);
    return isFlushed;
}

bool FlushPath(const char* path)
{
    const std::string real = RealPath(path);
    if (!Flush(real))
        return false;
    // The file's entry lies in its folder, which needs a flush of its own: for "/a/b" that is
    // "/a/.". Its failure doesn't count.
    Flush(real.substr(0, real.rfind('/') + 1) + '.'); // a folder need not be readable
    return true;
}

bool CreateFileLike(const char* path, const char* model)
{
    struct stat status;
    if (stat(RealPath(model).c_str(), &status) != 0)
        return false;
    // Only the owner may open it at first. The model's permissions come after its group, or else
    // they would let in the wrong group for a moment.
    const int file = open(RealPath(path).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0)
        return false;
    // Only root gives files away, and some file systems know neither owners nor permissions.
    if (fchown(file, status.st_uid, status.st_gid) != 0)
        std::ignore = fchown(file, static_cast<uid_t>(-1), status.st_gid);
    fchmod(file, status.st_mode & ACCESSPERMS);
    return close(file) == 0;
}

bool ReplaceFileA(const char* from, const char* to)
{
    const std::string source = RealPath(from);
    // The content has to be on the disk before the name leads to it, or a crash could leave the
    // old file replaced by an incomplete one. rename puts the new one in place in one step, but
    // only within one file system.
    const bool isReplaced = Flush(source) && rename(source.c_str(), RealPath(to).c_str()) == 0;
    if (!isReplaced)
        SetLastError(static_cast<uint32_t>(errno));
    return isReplaced;
}

int RenamePath(const char* from, const char* to)
{
    const std::string source = RealPath(from), target = TargetPath(source, to);
    // There is nothing to move, but a file that doesn't exist still has to fail.
    if (source == target)
        return access(source.c_str(), F_OK);
    if (IsInUse(source))
        return Fail(EBUSY);
    if (renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0)
        return 0;
    if (errno == EXDEV)
        return MoveToOtherVolume(source, target);
    // These two tell that RENAME_NOREPLACE isn't known here. EINVAL also comes for a folder that
    // is moved into itself, which the plain rename below refuses again.
    if (errno != EINVAL && errno != ENOSYS)
        return -1;
    struct stat status; // a file system that cannot do both at once
    return lstat(target.c_str(), &status) == 0 ? Fail(EEXIST) : rename(source.c_str(), target.c_str());
}
