/*
 * Lets a second start pass its files to the running program and decides which start becomes the
 * program. The sender takes the turn, finds the frame, puts the paths in a shared section and
 * sends a message; the receiver reads them back with HandedOverPaths. If the answer is to ask
 * again, the sender gives up its turn, pauses and begins anew with a fresh search for the frame.
 */
#include "App/Shell/Start/HandOver.h"

#include "Platform/Kernel/InstanceMutex.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/SharedMemory.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/User.h"

#include <chrono>
#include <cstring>
#include <thread>
#include <utility>

namespace {

// The shared section, open and mapped for as long as it exists.
class SectionView {
public:
    // The fields are set in the order of their declaration, and that order matters: the last error
    // must be read right after the section is created, before mapping the view can change it.
    SectionView(std::size_t size, uint32_t access)
        : section(CreateFileMappingA(PAGE_READWRITE, static_cast<uint32_t>(size), kHandOverSection)),
          existed(section && GetLastError() == ERROR_ALREADY_EXISTS),
          bytes(static_cast<char*>(MapViewOfFile(section, access)))
    {
    }

    ~SectionView()
    {
        UnmapViewOfFile(bytes);
        if (section)
            CloseHandle(section);
    }

    std::size_t Size() const { return MappedViewSize(bytes); }

    const KernelHandle section;
    const bool existed;
    char* const bytes;
};

// False when it is to be tried again.
bool SendFiles(WindowHandle frame, const StartupFileList& files)
{
    std::string list;
    // "C:\a" and "C:\b" make 4 + 1 + 4 + 1 + 1 = 11 bytes. Without files the list is a single NUL.
    for (const std::string& path : files.paths)
        list += path + '\0';
    list += '\0';

    const SectionView shared(list.size(), FILE_MAP_WRITE);
    // Another sender's section is still open under this name, and its list must not be
    // overwritten.
    if (shared.existed)
        return false;
    if (shared.Size() < list.size())
        return true; // there is no room to hand anything over
    std::memcpy(shared.bytes, list.data(), list.size());
    // Sending waits for the answer, so the section stays open while the receiver reads it.
    const LRESULT answer = SendMessageA(frame, MessageFor(files), 0, static_cast<LPARAM>(files.paths.size()));
    // Zero is the ordinary answer, but also what a failed send returns; the last error tells them
    // apart.
    const bool hasGone = answer == 0 && GetLastError() != 0;
    return !hasGone && answer != kAskAgain;
}

std::vector<std::string> SharedPaths()
{
    constexpr std::size_t kAnySize = 4096; // it has its own already
    const SectionView shared(kAnySize, FILE_MAP_READ);
    std::vector<std::string> paths;
    if (!shared.existed || !shared.bytes)
        return paths;
    std::string_view list(shared.bytes, shared.Size());
    // Stops at the empty path that closes the list. A path without its NUL is dropped.
    for (std::size_t end; (end = list.find('\0')) != 0 && end != list.npos; list.remove_prefix(end + 1))
        paths.emplace_back(list.substr(0, end));
    return paths;
}

} // namespace

void StartTurn::Await()
{
    mutex = TakeMutex("Start");
}

void StartTurn::End()
{
    // Clears the handle, so that the destructor finds nothing left to close after an earlier End.
    CloseHandle(std::exchange(mutex, nullptr));
}

bool HandOverToRunningInstance(const StartupFileList& files, StartTurn& turn)
{
    constexpr auto kPause = std::chrono::milliseconds(200);
    for (bool isShown = false;; isShown = true) {
        turn.Await();
        const WindowHandle frame = FindWindowA(kFrameClassName, nullptr);
        if (!frame) {
            // Returns with the turn still held, so that no other start can become the program
            // meanwhile.
            AwaitEndOfOthers();
            return false;
        }
        if (!isShown) {
            SetForegroundWindow(frame);
            ShowWindow(frame, SW_SHOWNORMAL);
        }
        const bool isDone = SendFiles(frame, files); // also without any, it answers whether it stays
        turn.End();
        if (isDone)
            return true;
        std::this_thread::sleep_for(kPause);
    }
}

std::vector<std::string> HandedOverPaths(WPARAM list, const StartupFileList& ownFiles)
{
    if (list == 0)
        return SharedPaths();
    // The number is only compared with the own address and never followed as a pointer. An unknown
    // one gives no files.
    return FromParam<const StartupFileList*>(list) == &ownFiles ? ownFiles.paths : std::vector<std::string>();
}
