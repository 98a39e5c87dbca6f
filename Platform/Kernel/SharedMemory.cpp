/*
 * Shares memory between processes by mapping files whose locks tell whether anybody still has them
 * open. CreateFileMappingA opens the file of a name, lets OpenSection find out by the locks
 * whether it is the first there, and wraps the descriptor in a Section, whose Close deletes the
 * file with the last handle. MapViewOfFile maps that descriptor and notes the size in Views(),
 * where UnmapViewOfFile finds it again.
 */
#include "Platform/Kernel/SharedMemory.h"

#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/FileState.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/KernelObject.h"
#include "Platform/Kernel/LastError.h"

#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <map>
#include <sys/mman.h>
#include <sys/stat.h>
#include <thread>

namespace {

// A section is a file of the session. Each handle holds a read lock on it, so that whoever gets the write
// lock knows that nobody has it open; what an instance left behind that crashed counts as nothing.
bool Lock(int file, short type)
{
    // Start and length of zero cover the whole file. The lock belongs to the open file
    // description, so two handles within one process count separately, and a refused lock returns
    // at once instead of waiting.
    struct flock lock = {};
    lock.l_type = type;
    lock.l_whence = SEEK_SET;
    return fcntl(file, F_OFD_SETLK, &lock) == 0;
}

struct Section : KernelObject {
    Section(int file, const std::string& path) : KernelObject(file), path(path) {}

    bool Close() override
    {
        if (Lock(file, F_WRLCK) && IsFileAt(path, file))
            unlink(path.c_str());
        return KernelObject::Close();
    }

    const std::string path;
};

enum class Opened { No, New, Existing, Busy };

Opened OpenSection(int file, const std::string& path, uint32_t size)
{
    const bool isFirst = Lock(file, F_WRLCK);
    // The path is compared only after locking: a file opened just before its last handle unlinked
    // it can still be locked, but nobody else would find it.
    if ((!isFirst && !Lock(file, F_RDLCK)) || !IsFileAt(path, file))
        return Opened::Busy; // somebody is making it or taking it away, or has done so
    if (!isFirst)
        return Opened::Existing;
    // Cutting to zero first wipes what a crash left, so a new section starts as zeros. Reserving
    // the space now lets a full disk fail here and not at a later write to the memory.
    const bool isMade = ftruncate(file, 0) == 0 && posix_fallocate(file, 0, size) == 0;
    if (!isMade)
        unlink(path.c_str());
    return isMade && Lock(file, F_RDLCK) ? Opened::New : Opened::No;
}

std::map<const void*, size_t>& Views()
{
    static auto& views = *new std::map<const void*, size_t>;
    return views;
}

} // namespace

KernelHandle CreateFileMappingA(uint32_t protection, uint32_t size, const char* name)
{
    constexpr int kTries = 100;
    constexpr auto kPause = std::chrono::milliseconds(5);
    const std::string path = UserSessionFile("section-" + RealFileName(name));
    SetLastError(EINVAL);
    if (protection != PAGE_READWRITE || size == 0 || path.empty())
        return nullptr;

    // Only Busy is tried again: 100 times with pauses of 5 ms, so about half a second in all.
    for (int i = 0; i < kTries; ++i) {
        const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
        if (file < 0) {
            SetLastError(errno);
            return nullptr;
        }
        const Opened opened = OpenSection(file, path, size);
        if (opened == Opened::New || opened == Opened::Existing) {
            SetLastError(opened == Opened::Existing ? ERROR_ALREADY_EXISTS : 0);
            return new Section(file, path);
        }
        close(file);
        if (opened == Opened::No) {
            SetLastError(ENOSPC);
            return nullptr;
        }
        std::this_thread::sleep_for(kPause);
    }
    SetLastError(EBUSY);
    return nullptr;
}

void* MapViewOfFile(KernelHandle section, uint32_t access)
{
    struct stat status;
    // The size comes from the file, since an existing section may differ from what this caller
    // asked for.
    if (!section || fstat(section->file, &status) != 0 || status.st_size == 0)
        return nullptr;
    const int protection = access & FILE_MAP_WRITE ? PROT_READ | PROT_WRITE : PROT_READ;
    void* const view = mmap(nullptr, status.st_size, protection, MAP_SHARED, section->file, 0);
    if (view == MAP_FAILED) {
        SetLastError(errno);
        return nullptr;
    }
    Views()[view] = status.st_size;
    return view;
}

size_t MappedViewSize(const void* view)
{
    const auto found = Views().find(view);
    return found == Views().end() ? 0 : found->second;
}

bool UnmapViewOfFile(const void* view)
{
    const auto found = Views().find(view);
    if (found == Views().end())
        return false;
    munmap(const_cast<void*>(view), found->second);
    Views().erase(found);
    return true;
}
