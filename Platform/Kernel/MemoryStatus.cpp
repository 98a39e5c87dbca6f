/*
 * Reads /proc/meminfo anew at each call and turns its lines into four capped figures, unless a
 * function given to SetMemoryStatus answers instead.
 */
#include "Platform/Kernel/MemoryStatus.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <limits>
#include <unistd.h>

static MemoryStatus (*statusInPlace)() = nullptr;

// The value of a line such as "MemTotal:       32795644 kB", in bytes.
static uint64_t ReadField(const char* text, const char* name)
{
    const char* line = std::strstr(text, name);
    // strtoull skips the blanks and stops before "kB": 32795644 becomes 33582739456 bytes, which
    // Capped later cuts to 4294967295. A missing field counts as 0.
    return line ? std::strtoull(line + std::strlen(name), nullptr, 10) * 1024 : 0;
}

static uint32_t Capped(uint64_t bytes)
{
    return static_cast<uint32_t>(std::min<uint64_t>(bytes, std::numeric_limits<uint32_t>::max()));
}

MemoryStatus ParseMemoryInfo(const char* text)
{
    const uint64_t total = ReadField(text, "MemTotal:");
    const uint64_t available = ReadField(text, "MemAvailable:");
    // The sums are made in 64 bits and capped afterwards, since adding two capped figures could
    // wrap around.
    return {Capped(total), Capped(available), Capped(total + ReadField(text, "SwapTotal:")),
            Capped(available + ReadField(text, "SwapFree:"))};
}

MemoryStatus GlobalMemoryStatus()
{
    if (statusInPlace)
        return statusInPlace();
    char text[4096]; // the fields needed are among the first
    const int file = open("/proc/meminfo", O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return {};
    // One byte is kept back for the NUL that the text search needs.
    const ssize_t length = read(file, text, sizeof text - 1);
    close(file);
    if (length <= 0)
        return {};
    text[length] = 0;
    return ParseMemoryInfo(text);
}

void SetMemoryStatus(MemoryStatus (*status)())
{
    statusInPlace = status;
}
