#pragma once

#include <cerrno>
#include <string_view>
#include <unistd.h>

// To an open file, however many steps the system takes; false with errno.
inline bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t size = write(file, bytes.data(), bytes.size());
        if (size >= 0)
            bytes.remove_prefix(size);
        else if (errno != EINTR)
            return false;
    }
    return true;
}
