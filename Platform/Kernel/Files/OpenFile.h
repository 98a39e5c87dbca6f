#pragma once

#include <cstdint>
#include <fcntl.h>
#include <string>

// Every file that the program opens is marked so in the system: those that others may open too, and those that they may
// not. This is how another opener, also in another instance, and deleting and moving know.
enum class FileUse { Shared, Exclusive };

struct OpenedFile {
    int file = -1; // errno tells why not
    bool existed = false;
};

// `flags` are those of the C library's open. Only ordinary files; read-only ones not for writing.
OpenedFile OpenFile(const std::string& realPath, int flags, int permission, FileUse use);

// Some servers tell it only of files that are opened for writing.
bool IsInUse(const std::string& realPath, int access = O_RDONLY);
