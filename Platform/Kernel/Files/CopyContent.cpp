#include "Platform/Kernel/Files/CopyContent.h"

#include <algorithm>
#include <cerrno>
#include <unistd.h>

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
