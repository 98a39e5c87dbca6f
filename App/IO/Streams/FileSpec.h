#pragma once

#include "App/System/Allocation.h"
#include "Platform/Kernel/FourCC.h"
#include "Platform/Kernel/GlobalMemory.h"

#include <iosfwd>
#include <memory>

// How the program names a file. A value: copies are whole.
class FileSpec : public Allocated {
public:
    static constexpr int kLongestPath = 260;
    static constexpr FourCharCode kNoType = FourCC("xxxx");

    FileSpec() = default;
    explicit FileSpec(const char* path); // the whole path, and its last component as the name

    void Assign(const FileSpec& other) { *this = other; }
    // Both are valid and the same to the letter.
    bool Equals(const FileSpec& other) const;

    const char* GetName() const { return name; }
    const char* GetFullPath() const { return fullPath; }
    // What the file system is asked for: the path, or the name when there is none.
    const char* FileSystemName() const { return *fullPath ? fullPath : name; }
    // Both answer the bytes copied, the closing zero included. What is too long is not cut, for that could name
    // another file: the answer is 0, and this names no file any more.
    int32_t SetName(const char* text);
    int32_t SetFullPath(const char* text);

    // The four lines that the preferences keep.
    void WriteText(std::ostream& stream) const;
    void ReadText(std::istream& stream);

    // Streams on a block of global memory, which stays the caller's; null without memory. What is written replaces
    // the content, with carriage returns for line feeds, and is all there once the stream is flushed or gone.
    static std::unique_ptr<std::istream> OpenInputStream(GlobalHandle block);
    static std::unique_ptr<std::ostream> OpenOutputStream(GlobalHandle block);

    uint16_t volume = 0;
    uint32_t directoryId = 0;
    char name[kLongestPath + 1] = "";     // as titles show it; a few hold a whole path here
    char fullPath[kLongestPath + 1] = ""; // empty when only the name is known
    int16_t refNum = -1;
    FourCharCode fileType = kNoType;
    bool isValid = false; // once a name or a path was set

private:
    int32_t Store(char* field, const char* text);
};
