/*
 * Carries out Windows file calls with Linux descriptors. CreateFileA puts the descriptor that
 * OpenFile gives into a new KernelObject, the calls on handles work on that descriptor, and
 * CloseHandle deletes the object, after which the handle must not be used. Failures hand errno on
 * as the last error, so callers read the system's numbers, and nothing may change errno between
 * the failed call and FailWithReason.
 */
#include "Platform/Kernel/Files/Files.h"

#include "Platform/Kernel/Files/FileTimes.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/KernelObject.h"
#include "Platform/Kernel/LastError.h"

#include <cerrno>
#include <fcntl.h>

static bool FailWithReason()
{
    SetLastError(static_cast<uint32_t>(errno));
    return false;
}

static int OpenFlags(uint32_t access, uint32_t disposition)
{
    const int creation = disposition == CREATE_NEW      ? O_CREAT | O_EXCL
                         : disposition == CREATE_ALWAYS ? O_CREAT | O_TRUNC
                         : disposition == OPEN_ALWAYS   ? O_CREAT
                                                        : 0;
    // CREATE_ALWAYS empties the file, which takes a descriptor for writing even if the caller
    // asked for none: access 0 gives O_CREAT | O_TRUNC | O_WRONLY.
    if ((access & GENERIC_WRITE) || (creation & O_TRUNC))
        return creation | (access & GENERIC_READ ? O_RDWR : O_WRONLY);
    // OPEN_ALWAYS with access 0 ends here and not at O_PATH, with which open would ignore O_CREAT.
    if (access & GENERIC_READ || creation)
        return creation | O_RDONLY;
    return O_PATH; // can be asked about without the right to read it
}

FileHandle CreateFileA(const char* path, uint32_t access, uint32_t sharing, uint32_t disposition, uint32_t)
{
    const OpenedFile opened =
        OpenFile(RealPath(path), OpenFlags(access, disposition), 0666, sharing ? FileUse::Shared : FileUse::Exclusive);
    if (opened.file < 0) {
        FailWithReason();
        return nullptr;
    }
    const bool mayMake = disposition == CREATE_ALWAYS || disposition == OPEN_ALWAYS;
    // Success sets the last error too, so that callers can tell a file that was found from one
    // that was made.
    SetLastError(opened.existed && mayMake ? ERROR_ALREADY_EXISTS : 0);
    return new KernelObject(opened.file);
}

bool CloseHandle(KernelHandle handle)
{
    if (!handle)
        return false;
    // The object goes even if closing fails; the reason is taken from errno before that, while the
    // result is worked out.
    const std::unique_ptr<KernelObject> owner(handle);
    return handle->Close() || FailWithReason();
}

bool ReadFile(FileHandle file, void* buffer, uint32_t count, uint32_t* done)
{
    // One read may bring less than was asked for, so it goes on until the count is full or 0 tells
    // the end. After a failure `done` still counts what had arrived.
    for (*done = 0; *done < count;) {
        const ssize_t size = read(file->file, static_cast<char*>(buffer) + *done, count - *done);
        if (size == 0)
            break;
        if (size > 0)
            *done += static_cast<uint32_t>(size);
        else if (errno != EINTR)
            return FailWithReason();
    }
    return true;
}

bool WriteFile(FileHandle file, const void* buffer, uint32_t count, uint32_t* written)
{
    for (*written = 0; *written < count;) {
        const ssize_t size = write(file->file, static_cast<const char*>(buffer) + *written, count - *written);
        if (size >= 0)
            *written += static_cast<uint32_t>(size);
        else if (errno != EINTR)
            return FailWithReason();
    }
    return true;
}

// Positions and sizes that 32 bits can't tell would pass for others.
static uint32_t FilePosition(off_t position)
{
    // 0xFFFFFFFF itself is the mark of failure, so 4294967294 is the largest position that can be
    // told. For a negative one errno is still that of the call that failed.
    if (position >= 0 && position < kNoFilePosition)
        return static_cast<uint32_t>(position);
    if (position > 0)
        errno = EFBIG;
    FailWithReason();
    return kNoFilePosition;
}

uint32_t SetFilePointer(FileHandle file, int32_t distance, uint32_t from)
{
    // A distance of -2147483648 means 2147483648 here, which lets the beginning reach beyond 2 GB.
    if (from == FILE_BEGIN)
        return FilePosition(lseek(file->file, static_cast<uint32_t>(distance), SEEK_SET));
    return FilePosition(lseek(file->file, distance, from == FILE_CURRENT ? SEEK_CUR : SEEK_END));
}

bool SetEndOfFile(FileHandle file)
{
    // The file ends at the current position: what lies behind is cut off, and a file that was
    // shorter is filled up with zeros.
    const off_t end = lseek(file->file, 0, SEEK_CUR);
    return (end >= 0 && ftruncate(file->file, end) == 0) || FailWithReason();
}

uint32_t GetFileSize(FileHandle file)
{
    struct stat status;
    return FilePosition(fstat(file->file, &status) == 0 ? status.st_size : -1);
}

bool GetFileTime(FileHandle file, FileTime* created, FileTime* accessed, FileTime* written)
{
    struct statx status;
    // With AT_EMPTY_PATH the empty name means the descriptor itself, also one that was opened with
    // O_PATH.
    if (!ReadStatus(file->file, "", AT_EMPTY_PATH, &status))
        return FailWithReason();
    if (created)
        *created = CreationTime(status);
    if (accessed)
        *accessed = ToFileTime(status.stx_atime);
    if (written)
        *written = ToFileTime(status.stx_mtime);
    return true;
}

uint32_t GetFileAttributesA(const char* path)
{
    const std::string real = RealPath(path);
    struct statx status;
    if (!ReadStatus(AT_FDCWD, real.c_str(), 0, &status)) {
        FailWithReason();
        return kNoFileAttributes;
    }
    // The name begins behind the last slash. For "/" it is empty, which does not count as hidden.
    return Attributes(status, real.c_str() + real.rfind('/') + 1);
}
