/*
 * Offers registry calls on top of a RegistryFile. Reading calls load the file afresh, and changing
 * calls go through Change, which locks, reads, alters and writes it in one go. While a
 * RegistryChanges lives, both use the one copy in `gathered` instead, and its destructor writes
 * that copy. An open key is only a name, so it keeps neither the file nor the lock.
 */
#include "Platform/Kernel/Registry.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/Processes.h"
#include "Platform/Kernel/RegistryFile.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <optional>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

// The name is the whole path from the root. A key handle therefore stays usable after its key has
// been deleted; calls on it look the name up again.
struct RegistryNode {
    std::string name; // empty for the root
};

static RegistryNode classesRoot;
const RegistryKey HKEY_CLASSES_ROOT = &classesRoot;

namespace {

std::string fileInPlace;

// The file itself where the user has put a link to it.
std::string RegistryPath()
{
    if (!fileInPlace.empty())
        return fileInPlace;
    const std::string folder = UserConfigFolder();
    if (folder.empty())
        return {};
    std::error_code error;
    // Links must be resolved here, because RegistryFile::Write renames a new file over this path
    // and would otherwise replace the link. The weak form also accepts a file that does not exist
    // yet.
    const std::string path = std::filesystem::weakly_canonical(folder + "/registry", error).string();
    return error ? "" : path;
}

// Other instances wait while one changes the file; none holds it for more than a moment.
class RegistryLock {
public:
    // The lock is on a file of its own since every write replaces the registry file, and a lock on
    // the replaced one would keep nobody out. O_CLOEXEC keeps programs that we start from
    // inheriting the descriptor, and the lock with it.
    explicit RegistryLock(const std::string& path)
        : file(open((path + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600))
    {
        // 1000 tries with pauses of 10 ms: after about ten seconds it gives up and IsHeld stays
        // false.
        constexpr int kTries = 1000;
        constexpr auto kPause = std::chrono::milliseconds(10);
        for (int i = 0; i < kTries && file >= 0 && !isHeld; ++i) {
            isHeld = flock(file, LOCK_EX | LOCK_NB) == 0;
            if (!isHeld)
                std::this_thread::sleep_for(kPause);
        }
    }
    ~RegistryLock()
    {
        // Closing the file also releases the lock.
        if (file >= 0)
            close(file);
    }
    RegistryLock(const RegistryLock&) = delete;
    void operator=(const RegistryLock&) = delete;

    bool IsHeld() const { return isHeld; }

private:
    const int file;
    bool isHeld = false;
};

// The file, kept from others until its changes are written.
struct OpenRegistry {
    explicit OpenRegistry(const std::string& path) : path(path), lock(path), isRead(lock.IsHeld() && file.Read(path)) {}

    // The order of these members matters, as they are initialised in it: the lock must be held
    // before `isRead` reads into `file`.
    const std::string path;
    const RegistryLock lock;
    RegistryFile file;
    const bool isRead;
    bool hasChanged = false;
};
std::optional<OpenRegistry> gathered;

int32_t Change(const std::function<bool(RegistryFile& file)>& change)
{
    const std::string path = RegistryPath();
    if (path.empty())
        return ENOENT;
    std::optional<OpenRegistry> own;
    // `own` lives to the end of the function, so the lock covers everything from reading to
    // writing. With `gathered` no second lock may be taken: it would wait for the one that this
    // process already holds, and fail.
    OpenRegistry& registry = gathered ? *gathered : own.emplace(path);
    // Writing after a failed read would lose what the file holds.
    if (!registry.isRead)
        return EACCES;
    if (!change(registry.file))
        return ENOENT;
    registry.hasChanged = true;
    // While changes are gathered, 0 means only that the change is in memory.
    return gathered || registry.file.Write(path) ? 0 : EIO;
}

RegistryFile ReadRegistry()
{
    // Returns a copy that includes changes not yet written. Otherwise the file is read without the
    // lock, which works because Write swaps in a complete file by renaming.
    if (gathered)
        return gathered->isRead ? gathered->file : RegistryFile();
    RegistryFile file;
    const std::string path = RegistryPath();
    if (path.empty() || !file.Read(path))
        return {};
    return file;
}

// What the desktop knows: who opens pages.
std::string AskDesktop(const std::string& key)
{
    // The answers form a chain: `.htm` leads to `Desktop.Page`, and the command below that names
    // the opener. Without xdg-open there are no answers at all.
    const std::string name = UpperCase(key), opener = FindProgram("xdg-open");
    if (opener.empty())
        return {};
    if (name == ".HTM" || name == ".HTML")
        return "Desktop.Page";
    return name == "DESKTOP.PAGE\\SHELL\\OPEN\\COMMAND" ? ProgramPath(opener) + " %1" : "";
}

std::string JoinNames(const std::string& parent, const char* name)
{
    std::string joined = parent;
    // Empty parts are dropped: `a` and `\b\\c` give `a\b\c`. The step at the end skips the
    // backslash but not the final NUL. A null name gives the parent itself.
    for (const char* at = name ? name : ""; *at;) {
        const size_t length = std::strcspn(at, "\\");
        if (length)
            joined += (joined.empty() ? "" : "\\") + std::string(at, length);
        at += length + (at[length] != 0);
    }
    return joined;
}

} // namespace

int32_t RegCreateKeyExA(RegistryKey parent, const char* name, RegistryKey* key)
{
    const std::string joined = JoinNames(parent->name, name);
    // A key that is already there, or the root, needs no change, so nothing is locked or written.
    // The node belongs to the caller until RegCloseKey.
    const int32_t result = joined.empty() || ReadRegistry().HasKey(joined) ? 0 : Change([&](RegistryFile& file) {
        file.AddKey(joined);
        return true;
    });
    *key = result == 0 ? new RegistryNode{joined} : nullptr;
    return result;
}

int32_t RegOpenKeyExA(RegistryKey parent, const char* name, RegistryKey* key)
{
    const std::string joined = JoinNames(parent->name, name);
    const bool isThere = joined.empty() || ReadRegistry().HasKey(joined) || !AskDesktop(joined).empty();
    *key = isThere ? new RegistryNode{joined} : nullptr;
    return isThere ? 0 : ENOENT;
}

int32_t RegSetValueExA(RegistryKey key, const char* value, uint32_t type, const void* data, uint32_t size)
{
    if (type != REG_SZ)
        return EINVAL;
    const auto* const text = static_cast<const char*>(data);
    return Change([&](RegistryFile& file) {
        // The text ends at its first NUL or after `size` bytes, so the data need not hold a NUL.
        file.SetValue(key->name, value ? value : "", std::string(text, strnlen(text, size)));
        return true;
    });
}

int32_t RegQueryValueExA(RegistryKey key, const char* value, uint32_t* type, void* data, uint32_t* size)
{
    const bool isDefault = !value || !*value;
    std::string text;
    // The file comes first. The desktop is asked only for a default value that the file lacks.
    if (const auto found = ReadRegistry().GetValue(key->name, isDefault ? "" : value))
        text = *found;
    else if (!isDefault || (text = AskDesktop(key->name)).empty())
        return ENOENT;

    if (type)
        *type = REG_SZ;
    // `size` is set before the room is checked, so that a caller learns what is needed: for `abc`
    // it becomes 4, and with room for 3 the answer is ERANGE and nothing is copied. Null data asks
    // for the size alone.
    const uint32_t room = *size;
    *size = static_cast<uint32_t>(text.size()) + 1;
    if (data && room < *size)
        return ERANGE;
    if (data)
        std::memcpy(data, text.c_str(), *size);
    return 0;
}

int32_t RegCloseKey(RegistryKey key)
{
    // The root is a static object and must not be deleted.
    if (key != HKEY_CLASSES_ROOT)
        delete key;
    return 0;
}

int32_t RegDeleteKeyA(RegistryKey parent, const char* name)
{
    const std::string joined = JoinNames(parent->name, name);
    // An empty name would mean the root, which cannot be deleted. For a key that is not there the
    // change answers false, so nothing is written and the result is ENOENT.
    return joined.empty() ? EINVAL : Change([&](RegistryFile& file) {
        const bool isThere = file.HasKey(joined);
        file.RemoveKey(joined);
        return isThere;
    });
}

RegistryChanges::RegistryChanges()
{
    if (const std::string path = RegistryPath(); !path.empty())
        gathered.emplace(path);
}

RegistryChanges::~RegistryChanges()
{
    // The write must come before the reset, which gives up the lock.
    if (gathered && gathered->hasChanged)
        gathered->file.Write(gathered->path);
    gathered.reset();
}

void SetRegistryFile(const char* realPath)
{
    // A RegistryChanges that is already alive keeps the path it began with.
    fileInPlace = realPath ? realPath : "";
}
