/*
 * Copies one open file over another in blocks, reading by offset so that the source's own position
 * neither matters nor moves.
 */
#include "Platform/Kernel/Files/CopyContent.h"

#include "Platform/Kernel/Files/WriteAll.h"

#include <cerrno>
#include <unistd.h>

int CopyContent(int from, int to)
{
    char bytes[1 << 16];
    off_t size = 0;
    for (ssize_t count; (count = pread(from, bytes, sizeof bytes, size)) != 0;) {
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0 || !WriteAll(to, {bytes, static_cast<size_t>(count)}))
            return errno;
        size += count;
    }
    // Without the cut, a longer old content would keep its tail.
    return ftruncate(to, size) == 0 && fsync(to) == 0 ? 0 : errno;
}
