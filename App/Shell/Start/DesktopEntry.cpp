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

constexpr char kEntryHead[] = R"([Desktop Entry]
Type=Application
Name=Vertiscape
Comment=Turn drawings into solids, and solids into drawings
Icon=vertiscape
Categories=Graphics;3DGraphics;VectorGraphics;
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

std::vector<DesktopFile> DesktopFiles()
{
    const path data = UserDataFolder(), program = RealPath(ProgramFilePath().c_str());
    if (data.empty())
        return {};
    const path icons = data / "icons/hicolor", pictures = program.parent_path() / "Pictures/Icons";
    return {
        {data / "applications/vertiscape.desktop", kEntryHead + ("Exec=" + Quoted(program) + " %f\n")},
        {data / "mime/packages/vertiscape.xml", kDocumentType},
        {icons / "64x64/apps/vertiscape.png", ContentOf(pictures / "Program.png")},
        {icons / "32x32/mimetypes/application-x-vertiscape.png", ContentOf(pictures / "Document.png")},
    };
}

bool IsCurrent(const DesktopFile& file)
{
    return ContentOf(file.place) == file.content;
}

// The desktop reads caches, which its own programs renew. That can take seconds, and nobody here waits for it.
void TellDesktop()
{
    const path data = UserDataFolder();
    const auto renew = [&](const char* program, const char* folder) {
        if (!CurrentShellScript() && !FindProgram(program).empty())
            StartProgram({program, data / folder});
    };
    renew("update-mime-database", "mime");
    renew("update-desktop-database", "applications");
}

} // namespace

bool IsDesktopEntryCurrent()
{
    return std::ranges::all_of(DesktopFiles(), IsCurrent);
}

void WriteDesktopEntry()
{
    bool hasChanged = false;
    for (const DesktopFile& file : DesktopFiles()) {
        if (IsCurrent(file))
            continue;
        std::error_code ignored;
        std::filesystem::create_directories(file.place.parent_path(), ignored);
        hasChanged |= (std::ofstream(file.place, std::ios::binary) << file.content).flush().good();
    }
    if (hasChanged)
        TellDesktop();
}

void RemoveDesktopEntry()
{
    bool hasChanged = false;
    std::error_code ignored;
    for (const DesktopFile& file : DesktopFiles())
        hasChanged |= std::filesystem::remove(file.place, ignored);
    if (hasChanged)
        TellDesktop();
}
