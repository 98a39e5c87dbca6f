#pragma once

#include <cstdint>
#include <string>

// What changes whenever somebody saves a file.
struct FileState {
    bool operator==(const FileState&) const = default;

    bool exists = false;
    int64_t size = 0;
    int64_t seconds = 0, nanoseconds = 0; // of the last writing
};
FileState StateOf(const std::string& realPath);

// Whether that path leads to the open file.
bool IsFileAt(const std::string& realPath, int file);
// Whether two of the program's paths lead to one file: through links, linked folders or another spelling.
bool IsSameFile(const char* path, const char* other);
