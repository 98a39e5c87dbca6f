/*
 * Asks statx for a file's status and turns it into the attribute bits and the 64-bit times, in two
 * halves, that the program works with.
 */
#include "Platform/Kernel/Files/FileTimes.h"

#include <cstring>

bool ReadStatus(int folder, const char* name, int flags, struct statx* status)
{
    return statx(folder, name, flags, STATX_BASIC_STATS | STATX_BTIME, status) == 0;
}

uint32_t Attributes(const struct statx& status, const char* name)
{
    const bool isFolder = S_ISDIR(status.stx_mode);
    const bool isHidden = name[0] == '.' && std::strcmp(name, ".") != 0 && std::strcmp(name, "..") != 0;
    const bool isReadOnly = !isFolder && (status.stx_mode & 0222) == 0;
    const uint32_t attributes = (isFolder ? FILE_ATTRIBUTE_DIRECTORY : 0) | (isHidden ? FILE_ATTRIBUTE_HIDDEN : 0) |
                                (isReadOnly ? FILE_ATTRIBUTE_READONLY : 0);
    // FILE_ATTRIBUTE_NORMAL is told only where no other bit is set.
    return attributes ? attributes : FILE_ATTRIBUTE_NORMAL;
}

FileTime ToFileTime(const struct statx_timestamp& time)
{
    constexpr int64_t kSecondsFrom1601 = 11644473600;
    // The start of 1970, 0 seconds, becomes 116444736000000000: high 0x019DB1DE, low 0xD53E8000.
    const auto value = static_cast<uint64_t>((time.tv_sec + kSecondsFrom1601) * 10000000 + time.tv_nsec / 100);
    return {static_cast<uint32_t>(value), static_cast<uint32_t>(value >> 32)};
}

FileTime CreationTime(const struct statx& status)
{
    // Not every file system keeps a birth time; the last change of the content stands in for it.
    return ToFileTime(status.stx_mask & STATX_BTIME ? status.stx_btime : status.stx_mtime);
}
