#pragma once

#include <string>
#include <vector>

// What the dialogs for files know of names: "*.vsc;*.ps" and the like. Extensions are without their dot.
struct FileType {
    std::string name;
    std::vector<std::string> patterns;

    bool Fits(const std::string& fileName) const;
    std::string Extension() const; // of the first pattern; empty when that fits any
};

// Pairs of a name and patterns joined by ";", each ended by a NUL; one more at the end.
std::vector<FileType> ReadFileTypes(const char* filter);

std::string ExtensionOf(const std::string& fileName);
// Whether the end of a name means a kind of file, to these types or to the desktop, and is not just a part of the name.
bool IsKnownExtension(const std::string& extension, const std::vector<FileType>& types);
