/*
 * Describes the desktop files in memory, with their full content, and compares that with what is
 * on disk. Checking, writing and removing all start from the same list, so a file added to
 * DesktopFiles takes part in all three. The desktop's caches are judged separately, by file times,
 * and renewed by the desktop's own tools. Files must therefore be written before the caches are
 * looked at.
 */
#include "App/Shell/Start/DesktopEntry.h"

#include "App/Framework/Application/DataFiles.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/Processes.h"
#include "Platform/Shell/ShellScript.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

using std::filesystem::path;

// Ends with a line break, since DesktopFiles appends the Exec line with the program's present
// path.
constexpr char kEntryHead[] = R"([Desktop Entry]
Type=Application
Name=Vertiscape
Comment=Turn drawings into solids, and solids into drawings
Icon=vertiscape
Categories=Graphics;2DGraphics;3DGraphics;VectorGraphics;
MimeType=application/x-vertiscape;
)";

constexpr char kDocumentType[] = R"(<?xml version="1.0" encoding="UTF-8"?>
<mime-info xmlns="http://www.freedesktop.org/standards/shared-mime-info">
  <mime-type type="application/x-vertiscape">
    <comment>Vertiscape document</comment>
    <glob pattern="*.vsc"/>
  </mime-type>
</mime-info>
)";

struct DesktopFile {
    path place;
    std::string content;
};

// A file that can't be opened gives an empty text, just like an empty one. So when a picture is
// missing beside the program, an absent icon counts as current. Binary mode keeps the comparison
// exact to the byte.
std::string ContentOf(const path& file)
{
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return content.str();
}

// As one argument of a command. The desktop takes backslashes off twice: for the line, and inside the quotes.
std::string Quoted(const std::string& argument)
{
    std::string quoted = "\"";
    for (const char character : argument) {
        // Four backslashes in the file become two when the line is read and one inside the quotes.
        // By the same rule a dollar sign is written with two backslashes before it.
        if (character == '\\')
            quoted += R"(\\\\)";
        else if (character == '\n')
            quoted += R"(\n)";
        else if (character == '%')
            quoted += "%%";
        else if (character == '"' || character == '`' || character == '$')
            quoted += {'\\', '\\', character};
        else
            quoted += character;
    }
    return quoted + '"';
}

// Some desktops look for a program whose name has a percent sign as it is quoted, and hide the entry then.
std::string CommandFor(const std::string& program)
{
    return (program.find('%') == std::string::npos ? "" : "env ") + Quoted(program) + " %f";
}

std::vector<DesktopFile> DesktopFiles()
{
    const path data = UserDataFolder(), program = RealPath(ProgramFilePath().c_str());
    // Without a data folder the list is empty: nothing is written or removed, and the comparison
    // of files passes.
    if (data.empty())
        return {};
    const path icons = data / "icons/hicolor", pictures = program.parent_path() / "Pictures/Icons";
    return {
        {data / "applications/vertiscape.desktop", kEntryHead + ("Exec=" + CommandFor(program) + '\n')},
        {data / "mime/packages/vertiscape.xml", kDocumentType},
        {icons / "64x64/apps/vertiscape.png", ContentOf(pictures / "Program.png")},
        {icons / "32x32/mimetypes/application-x-vertiscape.png", ContentOf(pictures / "Document.png")},
    };
}

bool IsCurrent(const DesktopFile& file)
{
    return ContentOf(file.place) == file.content;
}

// The desktop reads caches, which its own programs make of such files. They may be installed later than this one.
struct DesktopCache {
    const char* program;
    const char* folder;
    const char* source; // in the folder, as the next
    const char* cache;
};
constexpr DesktopCache kCaches[] = {
    {"update-mime-database", "mime", "packages/vertiscape.xml", "mime.cache"},
    {"update-desktop-database", "applications", "vertiscape.desktop", "mimeinfo.cache"},
};

bool CanRenew(const DesktopCache& cache)
{
    return !CurrentShellScript() && !FindProgram(cache.program).empty();
}

bool IsOutdated(const DesktopCache& cache)
{
    const path folder = path(UserDataFolder()) / cache.folder;
    std::error_code noSource, noCache;
    const auto written = std::filesystem::last_write_time(folder / cache.source, noSource);
    const auto renewed = std::filesystem::last_write_time(folder / cache.cache, noCache);
    // A source written at 12:05 with a cache of 12:00 is outdated, as is one with no cache at all;
    // equal times are not. Where the tool can't be run the answer is false, or the registration
    // would never count as current and would be repeated at each start.
    return !noSource && (noCache || renewed < written) && CanRenew(cache);
}

// That can take seconds, and nobody here waits for it.
void Renew(const DesktopCache& cache)
{
    StartProgram({cache.program, path(UserDataFolder()) / cache.folder});
}

} // namespace

bool IsDesktopEntryCurrent()
{
    return std::ranges::all_of(DesktopFiles(), IsCurrent) && std::ranges::none_of(kCaches, IsOutdated);
}

void WriteDesktopEntry()
{
    for (const DesktopFile& file : DesktopFiles()) {
        if (IsCurrent(file))
            continue;
        std::error_code ignored;
        std::filesystem::create_directories(file.place.parent_path(), ignored);
        // The stream is a temporary and closes at the end of this statement, so the file has its
        // new time before IsOutdated reads it below.
        std::ofstream(file.place, std::ios::binary) << file.content;
    }
    for (const DesktopCache& cache : kCaches)
        if (IsOutdated(cache))
            Renew(cache);
}

void RemoveDesktopEntry()
{
    bool hasChanged = false;
    std::error_code ignored;
    // The operator doesn't stop at the first true, so removal is tried for each file.
    for (const DesktopFile& file : DesktopFiles())
        hasChanged |= std::filesystem::remove(file.place, ignored);
    for (const DesktopCache& cache : kCaches)
        if (hasChanged && CanRenew(cache))
            Renew(cache);
}
