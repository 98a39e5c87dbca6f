#pragma once

#include "App/System/Allocation.h"
#include "Platform/Kernel/Files/FileState.h"
#include "Platform/Kernel/FourCC.h"
#include "Platform/Kernel/GlobalMemory.h"

#include <iosfwd>
#include <memory>
#include <string>

// How the program names a file. A value: copies are whole.
class FileSpec : public Allocated {
public:
    static constexpr FourCharCode kNoType = FourCC("xxxx");

    FileSpec() = default;
    explicit FileSpec(const char* path); // the whole path, and its last component as the name

    void Assign(const FileSpec& other) { *this = other; }
    // Both are valid and the same to the letter.
    bool Equals(const FileSpec& other) const;
    // Both lead to one file, whatever their paths.
    bool IsSameFileAs(const FileSpec& other) const;

    const char* GetName() const { return name.c_str(); }
    const char* GetFullPath() const { return fullPath.c_str(); }
    // What the file system is asked for: the path, or the name when there is none.
    const char* FileSystemName() const { return fullPath.empty() ? GetName() : GetFullPath(); }
    void SetName(const std::string& text);
    void SetFullPath(const std::string& text);

    // As a document was read from the file, or written to it.
    void RememberState();
    bool IsGone() const;         // deleted since then
    bool IsAnothersWork() const; // somebody else has saved something there since then

    // The four lines that the preferences keep.
    void WriteText(std::ostream& stream) const;
    void ReadText(std::istream& stream);

    // Streams on a block of global memory, which stays the caller's; null without memory. What is written replaces
    // the content, with carriage returns for line feeds, and is all there once the stream is flushed or gone.
    static std::unique_ptr<std::istream> OpenInputStream(GlobalHandle block);
    static std::unique_ptr<std::ostream> OpenOutputStream(GlobalHandle block);

    uint16_t volume = 0;
    uint32_t directoryId = 0;
    std::string name;     // as titles show it; a few hold a whole path here
    std::string fullPath; // empty when only the name is known
    FileState knownState; // what RememberState has found
    int16_t refNum = -1;
    FourCharCode fileType = kNoType;
    bool isValid = false; // once a name or a path was set
};
