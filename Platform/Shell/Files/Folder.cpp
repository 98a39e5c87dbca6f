/*
 * Lists folders for the file dialogs and translates between what users type and the paths that the
 * program uses. ReadFolder runs a search, filters what it finds, turns size and time into text and
 * sorts the rest. TypedPath and UsualPlaces put paths together in the system's form with "/" and
 * pass them through ProgramPath, so that callers get the program's form.
 */
#include "Platform/Shell/Files/Folder.h"

#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <fstream>

namespace {

std::string SizeText(const FoundFile& file)
{
    constexpr const char* kUnits[] = {"bytes", "KB", "MB", "GB"};
    auto size = static_cast<double>(uint64_t{file.sizeHigh} << 32 | file.sizeLow);
    size_t unit = 0;
    for (; size >= 1000 && unit + 1 < std::size(kUnits); ++unit)
        size /= 1000;
    char text[32];
    // From 9.95 on, one decimal would round up to "10.0", so the decimals stop there. 1234567
    // bytes are divided twice and become "1.2 MB"; 12345 bytes become "12 KB". Plain bytes have no
    // decimals.
    std::snprintf(text, sizeof text, unit && size < 9.95 ? "%.1f %s" : "%.0f %s", size, kUnits[unit]);
    return text;
}

std::string TimeText(const FileTime& time)
{
    constexpr int64_t kPerSecond = 10'000'000, kFrom1601To1970 = 11'644'473'600;
    // File times count steps of 100 ns from 1601, time_t counts seconds from 1970.
    const time_t seconds = static_cast<int64_t>(uint64_t{time.high} << 32 | time.low) / kPerSecond - kFrom1601To1970;
    tm parts = {};
    char text[32] = "";
    if (localtime_r(&seconds, &parts))
        std::strftime(text, sizeof text, "%Y-%m-%d  %H:%M", &parts);
    return text;
}

// "Sketch 9" before "Sketch 10".
bool ComesBefore(const FolderEntry& a, const FolderEntry& b)
{
    if (a.isFolder != b.isFolder)
        return a.isFolder;
    // strverscmp compares runs of digits as numbers; upper case on both sides keeps "b" from
    // landing after "C".
    return strverscmp(UpperCase(a.name).c_str(), UpperCase(b.name).c_str()) < 0;
}

std::string Home()
{
    const char* const home = std::getenv("HOME");
    return home && *home == '/' ? home : "/";
}

} // namespace

bool ReadFolder(const std::string& folder, const FileType* type, std::vector<FolderEntry>& entries)
{
    entries.clear();
    FoundFile file;
    const FindHandle search = FindFirstFileA(JoinPath(folder, "*.*").c_str(), &file);
    if (!search)
        return false;
    do {
        const std::string name = file.name;
        const bool isFolder = file.attributes & FILE_ATTRIBUTE_DIRECTORY;
        if (name == "." || name == ".." || (file.attributes & FILE_ATTRIBUTE_HIDDEN) ||
            (!isFolder && type && !type->Fits(name)))
            continue;
        entries.push_back({name, isFolder, isFolder ? "" : SizeText(file), TimeText(file.written)});
    } while (FindNextFileA(search, &file));
    FindClose(search);
    std::stable_sort(entries.begin(), entries.end(), ComesBefore);
    return true;
}

std::string JoinPath(const std::string& folder, const std::string& name)
{
    return folder.ends_with('\\') ? folder + name : folder + '\\' + name;
}

std::string FolderOf(const std::string& path)
{
    constexpr size_t kRootLength = 3; // "C:\"
    const size_t cut = path.rfind('\\');
    // The root keeps its backslash: "C:\a" is cut at 2 but gives "C:\", while "C:\a\b" gives
    // "C:\a".
    return cut == std::string::npos ? path : path.substr(0, std::max(cut, kRootLength));
}

bool IsFolder(const std::string& path)
{
    const uint32_t attributes = GetFileAttributesA(path.c_str());
    return attributes != kNoFileAttributes && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool IsFile(const std::string& path)
{
    const uint32_t attributes = GetFileAttributesA(path.c_str());
    return attributes != kNoFileAttributes && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

std::string TypedPath(const std::string& folder, const std::string& text)
{
    if (text.size() > 2 && text[1] == ':' && text[2] == '\\')
        return text; // the program's own
    std::string typed = RealFileName(text);
    // Only a "~" alone or before "/" means home; "~ann" stays a name in the folder.
    if (typed == "~" || typed.starts_with("~/"))
        typed.replace(0, 1, Home());
    return ProgramPath(typed.starts_with('/') ? typed : RealPath(folder.c_str()) + '/' + typed);
}

std::vector<UserPlace> UsualPlaces()
{
    const std::string home = Home();
    std::vector<UserPlace> places = {{ProgramPath(home), "Home", UserPlace::kHome}};
    const char* const config = std::getenv("XDG_CONFIG_HOME");
    // XDG_PICTURES_DIR="$HOME/Pictures"
    std::ifstream file((config && *config == '/' ? config : home + "/.config") + "/user-dirs.dirs");
    std::vector<std::string> folders;
    for (std::string line; std::getline(file, line);) {
        const size_t start = line.find("=\"$HOME/");
        // The 8 skips ="$HOME/ and the 9 leaves out the closing quote as well. In the example
        // above start is 16 and the line has 33 characters, so 8 are taken: Pictures.
        if (line.starts_with("XDG_") && start != std::string::npos && line.ends_with('"'))
            folders.push_back(line.substr(start + 8, line.size() - start - 9));
    }
    if (folders.empty())
        folders = {"Desktop", "Documents", "Downloads", "Pictures"};
    // An entry that is just "$HOME/" leaves an empty name, which would list home a second time.
    for (const std::string& folder : folders)
        if (const std::string path = ProgramPath(home + '/' + folder); !folder.empty() && IsFolder(path))
            places.push_back({path, NamePart(path), UserPlace::kFolder});
    places.push_back({ProgramPath("/"), "File system", UserPlace::kDisk});
    return places;
}
