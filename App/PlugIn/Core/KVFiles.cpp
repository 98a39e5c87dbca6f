/*
 * Collects the files that may hold plug-ins, and later makes plug-ins from their PiPL resources.
 * Adding a folder walks it with all its subfolders and appends a record for each wanted file.
 * KVScanPluginFiles then goes through the global list, opens each file as data and adds a plug-in
 * for every fitting resource. The native adapter must exist by then, because AddPlugin looks it
 * up.
 */
#include "App/PlugIn/Core/KVFiles.h"

#include "App/PlugIn/Core/KVPlugins.h"
#include "App/PlugIn/Core/PiPL.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Modules/Resources.h"

#include <cstring>
#include <filesystem>
#include <set>

namespace {

// Without a backslash rfind answers npos, and adding 1 makes that 0, so the whole path is the
// name.
std::string_view KVFileNamePart(std::string_view path)
{
    return path.substr(path.rfind('\\') + 1);
}

// False for what the host wants passed over. A shortcut becomes what it leads to.
bool IsWanted(KVFileSpec& spec, std::string_view name)
{
    const KVHostProcs& host = *kvCore.host;
    if (host.skipFile(&spec))
        return false;
    if (!host.resolveShortcut || (name.find(".lnk") == name.npos && name.find(".LNK") == name.npos))
        return true;
    KVFileSpec resolved;
    host.resolveShortcut(&spec, &resolved);
    spec = resolved;
    // Asked again, because the target has a name of its own that may be put aside.
    return !host.skipFile(&spec);
}

KVErr KVNewFile(KVFileList& list, const KVFileSpec& spec, uint32_t attributes, FileTime created)
{
    KVFile* file = nullptr;
    if (const KVErr error = KVNew(&file))
        return error;
    file->spec = spec;
    // The extension points into the record's own path, not into the caller's spec, which may be
    // gone sooner. It is null without a dot. A dot in a folder's name counts too: "C:\a.b\c" gives
    // ".b\c", which matches no extension.
    file->info = {attributes, created.low, created.high, std::strrchr(file->spec.path, '.')};
    // Appends: the link to fill is the last item's next, or first while the list is empty.
    list.Insert(list.last ? list.last->next : list.first, file);
    list.last = file;
    return kKVNoError;
}

class FolderScan {
public:
    explicit FolderScan(KVFileList& list) : list(list) {}

    KVErr KVScanFolder(const std::string& folder)
    {
        std::error_code ignored;
        // canonical resolves links, so that two paths to one folder count as one. A folder met
        // again is no error.
        if (!visited.insert(std::filesystem::canonical(RealPath(folder.c_str()), ignored)).second)
            return kKVNoError;
        FoundFile found;
        const FindHandle search = FindFirstFileA((folder + "\\*.*").c_str(), &found);
        if (!search)
            return KVRaise(KVErrFolderUnreadable);
        KVErr error = kKVNoError;
        // An error from a subfolder comes back through here and ends the scans above it too, each
        // closing its own search.
        do
            error = AddEntry(folder, found);
        while (!error && FindNextFileA(search, &found));
        FindClose(search);
        return error;
    }

private:
    KVErr AddEntry(const std::string& folder, const FoundFile& found)
    {
        const std::string& name = found.name;
        const std::string path = folder + '\\' + name;
        KVFileSpec spec;
        // The path must fit with its closing zero, or strcpy would write past the record; longer
        // ones are passed over.
        if (name == "." || name == ".." || path.size() >= sizeof spec.path)
            return kKVNoError;
        std::strcpy(spec.path, path.c_str());
        if (!IsWanted(spec, name))
            return kKVNoError;
        if (found.attributes & FILE_ATTRIBUTE_DIRECTORY)
            return KVScanFolder(spec.path);
        return KVNewFile(list, spec, found.attributes, found.created);
    }

    KVFileList& list;
    std::set<std::filesystem::path> visited; // links can lead to a folder twice, or in a circle
};

KVErr KVAddFileSpec(KVFileList* givenList, KVFileSpec* spec)
{
    KVFileList& list = *KVFileList::OrGlobal(givenList);
    // The attributes are read after IsWanted, which may have put a shortcut's target into spec.
    const uint32_t attributes = IsWanted(*spec, spec->path) ? GetFileAttributesA(spec->path) : kNoFileAttributes;
    if (attributes == kNoFileAttributes)
        return kKVNoError;
    if (attributes & FILE_ATTRIBUTE_DIRECTORY)
        return FolderScan(list).KVScanFolder(spec->path);

    FileTime created;
    // Access 0 is enough to ask for the time. A file that cannot be opened is still listed, and
    // the error is raised afterwards.
    const FileHandle file = CreateFileA(spec->path, 0, FILE_SHARE_READ, OPEN_EXISTING, 0);
    const bool isReadable = file && GetFileTime(file, &created, nullptr, nullptr);
    if (file)
        CloseHandle(file);
    const KVErr error = KVNewFile(list, *spec, attributes, created);
    return error || isReadable ? error : KVRaise(KVErrFolderUnreadable);
}

// What a file turns out to be, beside its resources.
struct Scanned {
    const KVFile& file;
    bool isPlugIn = false;
};

// Called for each PiPL resource of a file. It answers true in every case, because false would end
// the enumeration.
bool KVReadPiPLResource(ModuleHandle module, NameOrNumber type, NameOrNumber name, LPARAM scanned)
{
    constexpr uint32_t kHeaderWordSize = 2;
    const ResourceHandle resource = FindResourceA(module, name, type);
    // A resource that was not found has size 0 and is passed over here, as is one with nothing
    // after its header.
    if (SizeofResource(module, resource) <= kHeaderWordSize)
        return true;
    const char* const body = static_cast<const char*>(LockResource(LoadResource(module, resource))) + kHeaderWordSize;
    KVPlugin* plugin = nullptr;
    auto& [file, isPlugIn] = *FromParam<Scanned*>(scanned);
    if (KVHasKindProperty(body)) {
        // Set even if adding the plug-in fails, so that the file is not reported as having no
        // resource.
        isPlugIn = true;
        kKVPlugins.AddPlugin(nullptr, &file.spec, body, kKVNativeAdapter, nullptr, &plugin);
    }
    FreeResource(resource);
    return true;
}

} // namespace

int32_t KVSkipFileDefault(const KVFileSpec* file)
{
    const std::string_view name = KVFileNamePart(file->path);
    // "(Old)" passes the first test. "(tiff).zvp" is cut at its last dot to "(tiff)" and passes
    // the second. "(a) b.zvp" becomes "(a) b" and is not skipped.
    return name.starts_with('(') && (name.ends_with(')') || name.substr(0, name.rfind('.')).ends_with(')'));
}

KVErr KVScanPluginFiles()
{
    for (KVFile* file = kvCore.files->first; file; file = file->next) {
        Scanned scanned = {*file};
        const ModuleHandle module = LoadLibraryExA(file->spec.path, LOAD_LIBRARY_AS_DATAFILE);
        if (module) {
            EnumResourceNamesA(module, "PiPL", KVReadPiPLResource, AsParam(&scanned));
            FreeLibrary(module);
        }
        // Only files that claim to be plug-ins by this exact extension are complained about;
        // others may lie in the folder unmentioned.
        if (!scanned.isPlugIn && file->info.extension && std::strcmp(file->info.extension, ".zvp") == 0)
            KVExplain(file->spec, module ? "has no PiPL resource" : "is damaged, or no plug-in");
    }
    return kKVNoError;
}

const KVFilesSuite kKVFiles = {
    .AllocateFileList = KVNew,
    .FreeFileList = KVFreeList,
    .AddFiles = KVAddFileSpec,
    .NewFileListIterator = KVNewIterator,
    .NextFile = KVNextItem,
    .DeleteFileListIterator = KVDeleteIterator,
    .GetFileSpecification = KVGet<&KVFile::spec>,
    .GetFileInfo = KVGet<&KVFile::info>,
};
