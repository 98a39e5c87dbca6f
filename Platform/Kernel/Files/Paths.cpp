/*
 * Translates between the program's paths, with drive C: and backslashes, and the system's, which
 * begin at "/". AbsoluteNames cuts a program path into the names from the root on, starting at the
 * current folder where the path is relative, and PathOf builds the real path from them, name by
 * name. RealPath only converts each name, while FindPath also searches each folder for an entry
 * that differs in case. ProgramPath goes the other way. Steps back are taken in the list of names,
 * before the system sees the path, and a path that can't be translated gives an empty string.
 */
#include "Platform/Kernel/Files/Paths.h"

#include "Platform/Kernel/Files/Directory.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <optional>
#include <sys/stat.h>
#include <vector>

namespace {

using Names = std::vector<std::string>;

bool IsSeparator(char character)
{
    return character == '\\' || character == '/';
}

// Cuts at the separators, and goes back by one name for each "..", which never leaves the root.
void AddNames(std::string_view path, char separator, Names& names)
{
    while (!path.empty()) {
        // Without a further separator the rest is the last name; the same limit below keeps the
        // cut within the text.
        const size_t length = std::min(path.find(separator), path.size());
        const std::string_view name = path.substr(0, length);
        if (name == "..") {
            // With "x" in the list, "a\\..\\..\\..\\b" leaves only "b": the last step back finds
            // nothing to remove.
            if (!names.empty())
                names.pop_back();
        } else if (!name.empty() && name != ".")
            names.emplace_back(name);
        path.remove_prefix(std::min(length + 1, path.size()));
    }
}

std::string Join(const Names& names, char separator)
{
    std::string path;
    for (const std::string& name : names)
        path += separator + name;
    // No names mean the root, which is the separator alone.
    return path.empty() ? std::string(1, separator) : path;
}

Names ProgramNames(const std::string& realPath)
{
    Names names;
    AddNames(realPath, '/', names);
    for (std::string& name : names)
        name = ProgramFileName(name);
    return names;
}

// The names from the root on. Nothing for drives that there are not and for other machines.
std::optional<Names> AbsoluteNames(std::string_view path)
{
    std::string text(path);
    std::replace(text.begin(), text.end(), '/', '\\');
    std::string_view rest = text;
    // The slashes are backslashes by now, so "//server" is turned down here like "\\\\server".
    if (rest.empty() || rest.starts_with("\\\\"))
        return {};
    if (rest.size() >= 2 && rest[1] == ':') {
        if (UpperCase(rest[0]) != 'C')
            return {};
        rest.remove_prefix(2);
    }
    Names names;
    // A drive alone doesn't make a path absolute: "C:a.txt" and "C:" start at the current folder,
    // "C:\\a.txt" and "\\a.txt" at the root.
    if (rest.empty() || !IsSeparator(rest[0]))
        names = ProgramNames(CurrentDirectory());
    AddNames(rest, '\\', names);
    return names;
}

bool Exists(const std::string& realPath)
{
    struct stat status;
    return lstat(realPath.c_str(), &status) == 0;
}

// The first, in the order of their bytes, of the entries whose name differs in case only; else the name itself.
std::string FindEntry(const std::string& folder, const std::string& name)
{
    const std::string exact = RealFileName(name);
    // An exact match wins over others and saves reading the folder.
    if (Exists(folder + exact))
        return exact;
    const std::string wanted = UpperCase(name);
    std::string best;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string candidate = entry->path().filename().string();
        // A folder is listed in no certain order, so the smallest name is taken to get the same
        // answer each time: for "readme.txt", "README.TXT" comes before "Readme.txt". The
        // comparison is made in the program's encoding, as `wanted` is.
        if (UpperCase(ProgramFileName(candidate)) == wanted && (best.empty() || candidate < best))
            best = candidate;
    }
    return best.empty() ? exact : best;
}

uint32_t CopyPath(const std::string& path, uint32_t size, char* buffer)
{
    // The closing zero needs room too: a path of 10 bytes takes a buffer of 11. If it doesn't fit,
    // the buffer stays as it was.
    if (path.size() >= size) {
        SetLastError(ENAMETOOLONG);
        return 0;
    }
    std::memcpy(buffer, path.c_str(), path.size() + 1);
    return static_cast<uint32_t>(path.size());
}

} // namespace

template<class NameIn>
static std::string PathOf(const char* path, NameIn nameIn)
{
    const std::optional<Names> names = AbsoluteNames(path);
    if (!names)
        return {};
    std::string real = "/";
    // `real` ends with a slash at each step, so FindEntry can put a name right behind it, and
    // searches in the folder that was found for the name before.
    for (const std::string& name : *names)
        real += nameIn(real, name) + '/';
    // The root keeps its slash.
    if (real.size() > 1)
        real.pop_back();
    return real;
}

std::string RealPath(const char* path)
{
    return PathOf(path, [](const std::string&, const std::string& name) { return RealFileName(name); });
}

std::string FindPath(const char* path)
{
    return PathOf(path, FindEntry);
}

// To the system, ".." behind a linked folder leads to where that folder lies, not to where the link does.
static std::string WithoutStepsBack(const std::string& realPath)
{
    const std::filesystem::path path = realPath;
    std::error_code error;
    // Only the folder is resolved. The last name may be a link itself and keeps its own name.
    const std::filesystem::path folder = std::filesystem::canonical(path.parent_path(), error);
    return error ? path : folder / path.filename();
}

std::string ProgramPath(const std::string& realPath)
{
    const std::string path = realPath.find("/../") == realPath.npos ? realPath : WithoutStepsBack(realPath);
    // A relative real path is taken from the current folder.
    return "C:" + Join(ProgramNames(path.starts_with('/') ? path : CurrentDirectory() + '/' + path), '\\');
}

std::string FinalPath(const char* path)
{
    constexpr int kMostLinks = 40; // more than that go in a circle
    std::error_code error;
    std::filesystem::path real = RealPath(path);
    // Links are followed by hand because the last one may lead to a file that doesn't exist yet. A
    // relative link counts from the folder it lies in: "/d/a" that leads to "../e/b" gives
    // "/d/../e/b", and the step below makes "/e/b" of it if "/d" is a real folder. An absolute one
    // replaces the whole path.
    for (int links = 0; links < kMostLinks && std::filesystem::is_symlink(real, error); ++links)
        real = real.parent_path() / std::filesystem::read_symlink(real, error);
    const std::filesystem::path folder = std::filesystem::canonical(real.parent_path(), error);
    return error ? real : folder / real.filename();
}

std::string ShownPath(const char* path)
{
    return ProgramFileName(RealPath(path));
}

std::string FolderPart(std::string_view path)
{
    // The backslash stays with the folder, so this and NamePart together give the path again:
    // "C:\\a\\" and "b.txt". Without one the folder is empty and the name is everything.
    return std::string(path.substr(0, path.rfind('\\') + 1));
}

std::string NamePart(std::string_view path)
{
    return std::string(path.substr(path.rfind('\\') + 1));
}

uint32_t GetFullPathNameA(const char* path, uint32_t size, char* buffer, char** namePart)
{
    // Only the text is worked on; the file need not exist.
    const std::optional<Names> names = AbsoluteNames(path);
    if (!names) {
        SetLastError(ENOENT);
        return 0;
    }
    const uint32_t length = CopyPath("C:" + Join(*names, '\\'), size, buffer);
    // The name part points into the caller's buffer and is null for the root, which has no name.
    // After a failure it isn't touched.
    if (length && namePart)
        *namePart = names->empty() ? nullptr : std::strrchr(buffer, '\\') + 1;
    return length;
}
