#include "Fonts/FontListFile.h"

#include "Fonts/FontTrap.h"
#include "Platform/Kernel/Files/UserFolders.h"

#include <filesystem>
#include <fstream>
#include <iomanip>
#include <limits>
#include <sstream>
#include <sys/stat.h>
#include <unistd.h>

// The list is a text:
//
//     %!Zentu-FontList 1.0
//     % 2
//     "/usr/share/fonts/truetype/Some.ttc" 1717 1700000000000000000 2
//     1 "SomeSans" "Some Sans" "Regular" -0.2 -0.25 1.1 0.9
//     1 "SomeSans-Bold" "Some Sans" "Bold" -0.2 -0.25 1.2 0.9
//
// The second line changes whenever names are read from the files in another way. Each file comes with its size, the
// time of its last change in nanoseconds, and the number of its faces; each face with its technology, names and box.

namespace {

constexpr std::string_view kHeading = "%!Zentu-FontList 1.0\n% 2\n";

struct FileState {
    int64_t size = -1, changed = 0;

    bool operator==(const FileState&) const = default;
};

FileState StateOf(const std::string& path)
{
    struct stat status;
    if (stat(path.c_str(), &status) != 0)
        return {};
    // Not the time of the last write: that stays when a file gets its rights, or is moved to where another one was.
    return {status.st_size, int64_t{status.st_ctim.tv_sec} * 1'000'000'000 + status.st_ctim.tv_nsec};
}

// A face as the list tells of it.
class ListedFont final : public SBFont {
public:
    ListedFont(FontTechnology technology, const std::string& path, size_t index)
        : SBFont(technology),
          path(path),
          index(index)
    {
    }

    uint32_t GlyphOf(uint8_t code, const SBEncoding& encoding) override { return Face().GlyphOf(code, encoding); }
    Outline ReadOutline(uint32_t glyph) override { return Face().ReadOutline(glyph); }
    bool DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image) override
    {
        return Face().DrawGlyph(glyph, toPixels, image);
    }

private:
    SBFont& Face()
    {
        if (!face) {
            FontFaces faces;
            OpenFontFile(path, faces);
            if (index >= faces.size()) // the file has changed since the start
                RaiseFontError();
            face = std::move(faces[index]);
        }
        return *face;
    }

    const std::string path;
    const size_t index;
    std::unique_ptr<SBFont> face;
};

struct ListedFile {
    FileState state;
    FontFaces faces;
};
using FontFileList = std::unordered_map<std::string, ListedFile>;

std::unique_ptr<SBFont> ReadFace(std::istream& list, const std::string& path, size_t index)
{
    int technology = 0;
    list >> technology;
    auto face = std::make_unique<ListedFont>(FontTechnology(technology), path, index);
    list >> std::quoted(face->postScriptName) >> std::quoted(face->family) >> std::quoted(face->style) >>
        face->lowerLeft.x >> face->lowerLeft.y >> face->upperRight.x >> face->upperRight.y;
    return face;
}

// As far as the list can be understood.
FontFileList ReadList(const std::string& path)
{
    FontFileList files;
    std::ifstream list(path, std::ios::binary);
    std::string heading(kHeading.size(), '\0');
    if (!list.read(heading.data(), heading.size()) || heading != kHeading)
        return files;
    for (std::string name; list >> std::quoted(name);) {
        ListedFile file;
        size_t count = 0;
        list >> file.state.size >> file.state.changed >> count;
        while (list && file.faces.size() < count)
            file.faces.push_back(ReadFace(list, name, file.faces.size()));
        if (list.get() == '\n') // or the last number may be cut off
            files[name] = std::move(file);
    }
    return files;
}

// What the list is made of: a file, and how many of the faces come from it.
struct FileEntry {
    std::string path;
    FileState state;
    size_t faceCount;
};

std::string WriteList(const std::vector<FileEntry>& files, std::span<const std::unique_ptr<SBFont>> faces)
{
    std::ostringstream list;
    list << kHeading << std::setprecision(std::numeric_limits<double>::max_digits10);
    for (const auto& [path, state, faceCount] : files) {
        list << std::quoted(path) << ' ' << state.size << ' ' << state.changed << ' ' << faceCount << '\n';
        for (const auto& face : faces.first(faceCount))
            list << face->technology << ' ' << std::quoted(face->postScriptName) << ' ' << std::quoted(face->family)
                 << ' ' << std::quoted(face->style) << ' ' << face->lowerLeft.x << ' ' << face->lowerLeft.y << ' '
                 << face->upperRight.x << ' ' << face->upperRight.y << '\n';
        faces = faces.subspan(faceCount);
    }
    return list.str();
}

// Other instances see the old list or the new one.
void ReplaceList(const std::string& path, const std::string& text)
{
    const std::string next = path + '.' + std::to_string(getpid());
    std::error_code ignored;
    if ((std::ofstream(next, std::ios::binary) << text).flush())
        std::filesystem::rename(next, path, ignored);
    else
        std::filesystem::remove(next, ignored);
}

} // namespace

void ListFonts(const std::vector<std::string>& paths, FontFaces& faces)
{
    const std::string folder = UserCacheFolder(), place = folder + "/FontList";
    FontFileList known = folder.empty() ? FontFileList() : ReadList(place);
    bool isCurrent = known.size() == paths.size();
    std::vector<FileEntry> files;
    const size_t first = faces.size();
    for (const std::string& path : paths) {
        const FileState state = StateOf(path);
        const size_t before = faces.size();
        if (const auto found = known.find(path); found != known.end() && found->second.state == state) {
            std::ranges::move(found->second.faces, std::back_inserter(faces));
        } else {
            OpenFontFile(path, faces);
            isCurrent = false;
        }
        files.push_back({path, state, faces.size() - before});
    }
    if (!isCurrent && !folder.empty())
        ReplaceList(place, WriteList(files, std::span(faces).subspan(first)));
}
