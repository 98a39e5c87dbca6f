#pragma once

#include "Platform/Kernel/FourCC.h"
#include "PlugIns/Interface/LMSuites.h"

#include <array>
#include <iosfwd>
#include <string>
#include <vector>

class Art;

// A kind of file that the program or one of its plug-ins reads or writes.
class FileFormat {
public:
    FileFormat(FourCharCode type, uint32_t options, std::string name, std::string extension,
               KVPlugin* plugin = nullptr);

    FourCharCode GetType() const { return type; }
    uint32_t GetOptions() const { return options; } // of LMFormatOption
    KVPlugin* GetPlugin() const { return plugin; }  // null for the program's own

    // The two halves of its entry in a file dialog's filter: "BMP Picture (*.bmp)|" and "*.bmp|".
    std::string GetName() const { return name + " (*." + extension + ")|"; }
    std::string GetExtension() const { return "*." + extension + '|'; }
    const std::string& PlainName() const { return name; }
    const std::string& PlainExtension() const { return extension; }

    // Sends its plug-in kLMCheckSelector or kLMGoSelector, and answers what that does, or why the message did not
    // arrive. `art` is the container that an import fills, or the picture to be exported; `stream` that of a 3DMF
    // document.
    KVErr Send(const char* selector, const std::string& path, uint32_t option, Art* art = nullptr,
               std::ios* stream = nullptr) const;

private:
    FourCharCode type;
    uint32_t options;
    std::string name;
    std::string extension;
    KVPlugin* plugin;
};

// That of the message being sent, if it has any.
Art* ArtOfFormatMessage();

constexpr KVErr kFormatPathTooLong = FourCC("PATH");

class FileFormatRegistry {
public:
    enum List { kDocumentChoice, kOpenable, kImportable, kSavable, kExportable, kListCount };

    void AddHostFormats();
    void Add(const FileFormat& format); // to the lists that its options name and whose commands can use it

    // Plug-ins add theirs while they start; from then on the formats stay where they are.
    const std::vector<FileFormat>& Formats(List list) const { return lists[list]; }
    const FileFormat* GetFormat(List list, int32_t index) const; // null outside the list
    const FileFormat* FindFormat(List list, FourCharCode type) const;

private:
    std::array<std::vector<FileFormat>, kListCount> lists;
};
