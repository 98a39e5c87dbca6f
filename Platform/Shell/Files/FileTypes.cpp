/*
 * Turns the filter string of a file dialog into named groups of patterns and judges file names and
 * extensions by them. ReadFileTypes walks the string and builds the groups, whose Fits tries the
 * patterns one after another. IsKnownExtension looks through the patterns first and asks the
 * registry only when none has the extension.
 */
#include "Platform/Shell/Files/FileTypes.h"

#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Registry.h"

#include <algorithm>
#include <cstring>
#include <sstream>
#include <strings.h>

bool FileType::Fits(const std::string& fileName) const
{
    return std::any_of(patterns.begin(), patterns.end(),
                       [&](const std::string& pattern) { return MatchesPattern(fileName, pattern); });
}

std::string FileType::Extension() const
{
    const std::string extension = patterns.empty() ? "" : ExtensionOf(patterns[0]);
    // "*.*" would give "*" here, which can't be put at the end of a name.
    return extension.find_first_of("*?") == std::string::npos ? extension : "";
}

std::vector<FileType> ReadFileTypes(const char* filter)
{
    std::vector<FileType> types;
    while (filter && *filter) {
        FileType type;
        type.name = filter;
        filter += type.name.size() + 1;
        std::istringstream patterns(filter);
        for (std::string pattern; std::getline(patterns, pattern, ';');) {
            type.patterns.push_back(pattern);
            if (pattern == "*.tif") // which scanners and other programs write out in full
                type.patterns.push_back("*.tiff");
        }
        // The stream read a copy, so filter still stands at the start of the patterns.
        filter += std::strlen(filter) + 1;
        types.push_back(std::move(type));
    }
    return types;
}

std::string ExtensionOf(const std::string& fileName)
{
    const size_t dot = fileName.rfind('.');
    // The dot of ".profile" starts a hidden name, so it has no extension; "a.tar.gz" gives "gz".
    return dot == std::string::npos || dot == 0 ? "" : fileName.substr(dot + 1);
}

bool IsKnownExtension(const std::string& extension, const std::vector<FileType>& types)
{
    if (extension.empty())
        return false;
    for (const FileType& type : types)
        for (const std::string& pattern : type.patterns)
            if (strcasecmp(ExtensionOf(pattern).c_str(), extension.c_str()) == 0)
                return true;
    RegistryKey key = nullptr;
    const bool isRegistered = RegOpenKeyExA(HKEY_CLASSES_ROOT, ('.' + extension).c_str(), &key) == 0;
    if (isRegistered)
        RegCloseKey(key);
    return isRegistered;
}
