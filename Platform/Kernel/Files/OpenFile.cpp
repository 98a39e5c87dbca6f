#include "Platform/Kernel/Files/OpenFile.h"

#include <cerrno>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

// Opens or makes the file without changing what is in it.
static OpenedFile OpenOrCreate(const char* path, int flags, int permission)
{
    // A pipe must not keep the program waiting until it is known to be one.
    const int how = (flags & ~(O_CREAT | O_EXCL | O_TRUNC)) | O_CLOEXEC | O_NONBLOCK | O_NOCTTY;
    if (!(flags & O_EXCL)) {
        const int file = open(path, how);
        if (file >= 0 || !(flags & O_CREAT) || errno != ENOENT)
            return {file, true};
    }
    const int made = open(path, how | O_CREAT | O_EXCL, permission);
    if (made >= 0 || errno != EEXIST || (flags & O_EXCL))
        return {made, false};
    return {open(path, how | O_CREAT, permission), true}; // made by somebody else meanwhile, or a link to nothing yet
}

// 0, or the reason why the program may not have it.
static int Refusal(const OpenedFile& opened, int flags, FileUse use)
{
    struct stat status;
    if (fstat(opened.file, &status) != 0)
        return errno;
    if (!S_ISREG(status.st_mode))
        return S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
    const bool isWriting = (flags & O_ACCMODE) != O_RDONLY;
    if (isWriting && opened.existed && (status.st_mode & 0222) == 0) // the administrator may, but should not
        return EACCES;
    if (flock(opened.file, (use == FileUse::Exclusive ? LOCK_EX : LOCK_SH) | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        return EBUSY;
    if ((flags & O_TRUNC) && opened.existed && ftruncate(opened.file, 0) != 0)
        return errno;
    return 0;
}

OpenedFile OpenFile(const std::string& realPath, int flags, int permission, FileUse use)
{
    OpenedFile opened = OpenOrCreate(realPath.c_str(), flags, permission);
    if (opened.file < 0)
        return opened;
    if (const int refusal = Refusal(opened, flags, use)) {
        close(opened.file);
        opened.file = -1;
        errno = refusal;
    }
    return opened;
}

bool IsInUse(const std::string& realPath, int access)
{
    const int file = open(realPath.c_str(), access | O_CLOEXEC | O_NONBLOCK | O_NOCTTY);
    if (file < 0)
        return false;
    const bool isInUse = flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    close(file);
    return isInUse;
}
