#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <istream>
#include <memory>
#include <ostream>
#include <string>

// All paths are the program's (Paths.h).

using KernelHandle = struct KernelObject*; // a file or a section
using FileHandle = KernelHandle;

constexpr uint32_t GENERIC_READ = 0x80000000, GENERIC_WRITE = 0x40000000;
// What others may do with the file while it is open; 0 keeps it for its opener.
constexpr uint32_t FILE_SHARE_READ = 1, FILE_SHARE_WRITE = 2;
constexpr uint32_t CREATE_NEW = 1, CREATE_ALWAYS = 2, OPEN_EXISTING = 3, OPEN_ALWAYS = 4;
constexpr uint32_t FILE_FLAG_SEQUENTIAL_SCAN = 0x08000000, FILE_FLAG_RANDOM_ACCESS = 0x10000000;
constexpr uint32_t FILE_BEGIN = 0, FILE_CURRENT = 1, FILE_END = 2;

// Null when it fails. Access 0 only asks about the file. Last error 183 when CREATE_ALWAYS or OPEN_ALWAYS found a file.
FileHandle CreateFileA(const char* path, uint32_t access, uint32_t sharing, uint32_t disposition, uint32_t flags);
bool CloseHandle(KernelHandle handle);
// Fewer bytes than asked for at the end of the file are no failure.
bool ReadFile(FileHandle file, void* buffer, uint32_t count, uint32_t* read);
bool WriteFile(FileHandle file, const void* buffer, uint32_t count, uint32_t* written);
// The new position, or kNoFilePosition, also for one beyond 4 GB. From the beginning the distance counts as unsigned.
constexpr uint32_t kNoFilePosition = 0xFFFFFFFF;
uint32_t SetFilePointer(FileHandle file, int32_t distance, uint32_t from);
bool SetEndOfFile(FileHandle file);
uint32_t GetFileSize(FileHandle file);

// Tenths of a microsecond since 1601.
struct FileTime {
    uint32_t low = 0, high = 0;
};
// Any of the three may be null.
bool GetFileTime(FileHandle file, FileTime* created, FileTime* read, FileTime* written);

constexpr uint32_t FILE_ATTRIBUTE_READONLY = 0x1, FILE_ATTRIBUTE_HIDDEN = 0x2, FILE_ATTRIBUTE_DIRECTORY = 0x10,
                   FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr uint32_t kNoFileAttributes = 0xFFFFFFFF;
uint32_t GetFileAttributesA(const char* path);

struct FoundFile {
    uint32_t attributes = 0;
    FileTime created, read, written;
    uint32_t sizeHigh = 0, sizeLow = 0;
    std::string name;
};
using FindHandle = struct FileSearch*;
// The entries of a folder that fit the last part of the pattern ("C:\Plug-ins\*.*" is all), "." and ".." first, the
// others sorted by name without regard to case. Null when there is none.
FindHandle FindFirstFileA(const char* pattern, FoundFile* found);
bool FindNextFileA(FindHandle search, FoundFile* found);
bool FindClose(FindHandle search);

// Streams on files, which are written through a FileDraft alone. In text mode lines end with CR LF in the file and with
// LF in the program; reading takes either.
enum FileStreamMode : uint32_t { kTextStream = 1, kBinaryStream = 0x80 };

// A file that cannot be opened gives a stream in a failed state.
std::unique_ptr<std::istream> NewFileInputStream(const char* path, FileStreamMode mode);
