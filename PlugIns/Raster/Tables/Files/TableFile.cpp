/*
 * Opens a table's file and carries buffered bytes to and from it at positions the caller names.
 * Read and Write first call MoveTo, which flushes and seeks unless the transfer goes on in the
 * same direction from where the last one ended. The direction, filePos and lostBytes are the state
 * they share; a loss of bytes is kept and makes later transfers fail.
 */
#include "PlugIns/Raster/Tables/Files/TableFile.h"

#include "PlugIns/Raster/Library/Core/Words.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <climits>
#include <cstdio>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr int kBufferBytes = 8192;
constexpr int kOwnerOnly = 0600;

int OpenInFolder(const char* folder, const char* fileName, int flags)
{
    char name[PATH_MAX];
    const int length = std::snprintf(name, sizeof name, "%s/%s", folder, fileName);
    // A name that was cut short would be that of another file, so it counts as not found.
    return length < PATH_MAX ? NiOpenFile(name, flags, 0) : -1;
}

} // namespace

int NiTblOpenFlags(int32_t mode)
{
    const int access = mode & kNiOpenReadWrite ? O_RDWR : mode & kNiOpenWrite ? O_WRONLY : O_RDONLY;
    return access | (mode & kNiOpenTruncate ? O_TRUNC : 0) | (mode & kNiOpenCreate ? O_CREAT : 0) |
           (mode & kNiOpenExclusive ? O_EXCL : 0);
}

NiStatus NiTblOpenFile(const char* fileName, int32_t mode, const char* path, int& handle)
{
    const int flags = NiTblOpenFlags(mode);
    handle = NiOpenFile(fileName, flags, kOwnerOnly);
    // A new file is made under its own name or not at all; the folders are for files that exist.
    if (mode & kNiOpenCreate)
        return handle < 0 ? TABLE_ERROR | CREATE_ERROR : NI_OK;

    if (handle < 0 && path) {
        const NiText copy = NiCopyText(path);
        if (!copy)
            return TABLE_ERROR | NO_MEMORY;
        // Spaces part the folders, which are tried in order until one has the file.
        const NiWords folders = NiSplitWords(copy.get(), " ");
        for (int index = 0; index < folders.count && handle < 0; ++index)
            handle = OpenInFolder(folders.words[index], fileName, flags);
    }
    return handle < 0 ? TABLE_ERROR | OPEN_ERROR : NI_OK;
}

NiStatus NiTableFile::Open(const char* fileName, int32_t mode, const char* path)
{
    if (!fileName)
        return TABLE_ERROR | INFO_MISSING;
    // Comes before the file is opened, so that a lack of memory leaves no handle open.
    rowStream = NiRowStreamOpen(kBufferBytes, 1);
    return rowStream ? NiTblOpenFile(fileName, mode, path, fileHandle) : TABLE_ERROR | NO_MEMORY;
}

NiStatus NiTableFile::Close()
{
    if (fileHandle < 0)
        return NI_OK;
    const NiStatus flushed = Flush();
    // The handle is cleared whatever close() answers, so a second Close, as from the destructor,
    // does nothing. The flush before it still needs the handle.
    const bool closed = close(std::exchange(fileHandle, -1)) == 0;
    return NiFirstFailure(flushed, closed ? NI_OK : TABLE_ERROR | CLOSE_ERROR);
}

NiStatus NiTableFile::Flush()
{
    if (direction == Direction::Writing && !lostBytes)
        lostBytes = !rowStream->Flush();
    return lostBytes ? TABLE_ERROR | WRITE_ERROR : NI_OK;
}

NiStatus NiTableFile::MoveTo(int64_t at, Direction wanted)
{
    if (direction == wanted && at == filePos && !lostBytes)
        return NI_OK;
    // Also refuses reads once bytes were lost.
    if (NiStatus status = Flush())
        return status;
    // Stays None if the seek fails, so the next transfer can't take the short way above.
    direction = Direction::None;
    if (fileHandle < 0 || lseek(fileHandle, at, SEEK_SET) < 0)
        return TABLE_ERROR | SEEK_ERROR;
    rowStream->Reset(fileHandle, 0);
    direction = wanted;
    return NI_OK;
}

NiStatus NiTableFile::Read(int64_t& at, void* bytes, size_t count)
{
    if (NiStatus status = MoveTo(at, Direction::Reading))
        return status;
    if (!rowStream->ReadRows(bytes, count)) {
        direction = Direction::None;
        return TABLE_ERROR | READ_ERROR;
    }
    filePos = at += count;
    return NI_OK;
}

NiStatus NiTableFile::Write(int64_t& at, const void* bytes, size_t count)
{
    if (NiStatus status = MoveTo(at, Direction::Writing))
        return status;
    // Can't wipe out an earlier loss, because MoveTo would have failed.
    lostBytes = !rowStream->WriteRows(bytes, count);
    filePos = at += count;
    return lostBytes ? TABLE_ERROR | WRITE_ERROR : NI_OK;
}

bool NiTableFile::IsAtLeast(int64_t byteCount) const
{
    // Counts what the system has, without bytes still in the buffer.
    struct stat facts;
    return fstat(fileHandle, &facts) == 0 && facts.st_size >= byteCount;
}
