/*
 * Loads libraries and resource files as ModuleRecord objects, whose addresses serve as handles.
 * LoadLibraryExA settles the path, reads the resources and only then runs code through dlopen;
 * what passes goes into `loaded` as a plain pointer. FreeLibrary moves the record to a list that
 * is never emptied, so an old handle still points to a record, marked as freed and without
 * resources. The null handle stands for the program, whose own record is made at first use and
 * isn't in `loaded`.
 */
#include "Platform/Kernel/Modules/Modules.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/Modules/ModuleRecord.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <unistd.h>
#include <utility>
#include <vector>

static SystemVersion systemVersion;
static std::vector<ModuleRecord*> loaded;

static bool ReadResources(ModuleRecord& module)
{
    const int file = open(module.realPath.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK); // a pipe would keep us waiting
    const bool isGood = file >= 0 && module.resources.ReadFile(file);
    if (file >= 0)
        close(file);
    return isGood;
}

ModuleRecord& ModuleOrProgram(ModuleHandle module)
{
    static ModuleRecord& program = *[] {
        auto* record = new ModuleRecord;
        std::error_code error;
        // If the link can't be read, the path stays empty and the program's record has no
        // resources.
        record->realPath = std::filesystem::read_symlink("/proc/self/exe", error).string();
        ReadResources(*record);
        return record;
    }();
    return module ? *module : program;
}

const std::vector<ModuleRecord*>& LoadedModules()
{
    return loaded;
}

// A library of the program's own: never one that happens to lie in the current folder or somewhere in the system.
static std::string PathBesideProgram(std::string name)
{
    constexpr std::string_view kLibraryEnding = ".DLL";
    const std::string program = ProgramPath(ModuleOrProgram(nullptr).realPath);
    const std::string folder = FolderPart(program);
    const std::string path = FindPath((folder + name).c_str());
    // The name as given comes first. Only if nothing is there and it ends in ".DLL", in capitals
    // or not, are those four characters cut: "ZVRes.dll" then leads to "ZVRes".
    if (access(path.c_str(), F_OK) == 0 || !UpperCase(name).ends_with(kLibraryEnding))
        return path;
    name.resize(name.size() - kLibraryEnding.size());
    return FindPath((folder + name).c_str());
}

// Code that is loaded runs already, and may leave by a jump: its record is held here meanwhile, and is then kept.
static void LoadCode(std::unique_ptr<ModuleRecord>& module)
{
    static auto& loading = *new std::vector<std::unique_ptr<ModuleRecord>>;
    ModuleRecord* const record = module.get();
    loading.push_back(std::move(module));
    record->code = dlopen(record->realPath.c_str(), RTLD_NOW | RTLD_LOCAL);
    // Searched for anew, because code that runs during dlopen may load libraries itself and so
    // change the list.
    const auto held = std::ranges::find(loading, record, &std::unique_ptr<ModuleRecord>::get);
    module = std::move(*held);
    loading.erase(held);
}

ModuleHandle LoadLibraryExA(const char* path, uint32_t flags)
{
    auto module = std::make_unique<ModuleRecord>();
    // With a backslash, slash or colon it is a path and is taken as such; a bare name is looked
    // for beside the program.
    module->realPath = std::strpbrk(path, "\\/:") ? FindPath(path) : PathBesideProgram(path);
    if (!ReadResources(*module)) {
        SetLastError(ENOEXEC);
        return nullptr;
    }
    // Otherwise `code` stays null, for which GetProcAddress answers null and FreeLibrary skips
    // dlclose.
    if (module->resources.HasCode() && !(flags & LOAD_LIBRARY_AS_DATAFILE)) {
        LoadCode(module);
        if (!module->code) {
            std::fprintf(stderr, "Vertiscape can't load %s\n", dlerror()); // which begins with the file's name
            SetLastError(ENOEXEC);
            return nullptr;
        }
    }
    loaded.push_back(module.get());
    return module.release();
}

ModuleHandle LoadLibraryA(const char* path)
{
    return LoadLibraryExA(path, 0);
}

bool FreeLibrary(ModuleHandle module)
{
    // Handles are never used again: what others made from a module's resources is remembered under them.
    static auto& freed = *new std::vector<std::unique_ptr<ModuleRecord>>;
    // The mark can still be read after freeing because the record lives on; without this check a
    // second call would give it a second owner.
    if (!module || module->isFreed)
        return false;
    freed.emplace_back(module);
    std::erase(loaded, module);
    module->isFreed = true;
    module->resources.Clear();
    // `code` is cleared before dlclose runs the library's closing code, so that nothing looks up
    // functions in it from then on.
    return !module->code || dlclose(std::exchange(module->code, nullptr)) == 0;
}

void* GetProcAddress(ModuleHandle module, const char* name)
{
    return module && module->code ? dlsym(module->code, name) : nullptr;
}

uint32_t GetModuleFileNameA(ModuleHandle module, char* buffer, uint32_t size)
{
    const std::string path = ProgramPath(ModuleOrProgram(module).realPath);
    if (size == 0)
        return 0;
    // With size 8, at most 7 characters are copied and the NUL takes the last place. Size 0 has to
    // leave earlier, as size - 1 would wrap around.
    const size_t length = std::min<size_t>(path.size(), size - 1);
    std::memcpy(buffer, path.data(), length);
    buffer[length] = 0;
    return static_cast<uint32_t>(length);
}

bool GetVersionExA(SystemVersion* version)
{
    *version = systemVersion;
    return true;
}

void SetSystemVersion(const SystemVersion& version)
{
    systemVersion = version;
}
