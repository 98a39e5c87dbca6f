#pragma once

#include "Platform/Kernel/Files/Files.h"

#include <sys/stat.h>

// What the file system knows of a file: its attributes and times as the program has them.
bool ReadStatus(int folder, const char* name, int flags, struct statx* status);
uint32_t Attributes(const struct statx& status, const char* name);
FileTime ToFileTime(const struct statx_timestamp& time);
FileTime CreationTime(const struct statx& status); // the oldest that is known
