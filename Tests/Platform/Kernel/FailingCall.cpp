/*
 * Takes the place of the system calls that change files, counts those in one folder, and at the
 * chosen one fails, kills the program or lets a visitor in first. Each wrapper hands its path to
 * Strikes and goes on to the real function unless it is to fail. The state is static, so one
 * FailingCall is in force at a time, and a callsToGo of 0 means none.
 */
#include "Tests/Platform/Kernel/FailingCall.h"

#include <cerrno>
#include <csignal>
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

static std::string folderOfCalls, struck;
static FailingCall::How howCallFails;
static int callsToGo = 0;
static std::function<void()> visitBeforeCall;

FailingCall::FailingCall(const std::string& folder, int number, How how)
{
    folderOfCalls = folder;
    howCallFails = how;
    callsToGo = number;
    struck.clear();
}

FailingCall::FailingCall(const std::string& folder, int number, std::function<void()> visit)
    : FailingCall(folder, number, kFails)
{
    visitBeforeCall = std::move(visit);
}

// Leaves struck alone, so that Struck() still answers after the object is gone.
FailingCall::~FailingCall()
{
    callsToGo = 0;
    visitBeforeCall = nullptr;
}

std::string FailingCall::Struck()
{
    return struck;
}

static bool Strikes(const char* call, const std::string& path)
{
    // With number 3, two matching calls pass and bring callsToGo to 1; the third brings it to 0
    // and is struck. Nothing is counted after that, so a visitor can write in the same folder
    // without being struck.
    if (callsToGo == 0 || !path.starts_with(folderOfCalls) || --callsToGo > 0)
        return false;
    if (howCallFails == FailingCall::kKills)
        kill(getpid(), SIGKILL);
    struck = call;
    if (visitBeforeCall)
        visitBeforeCall();
    return !visitBeforeCall;
}

static std::string PathOf(int file)
{
    char path[4096];
    // readlink adds no terminating zero, so its size ends the string; when it fails the path is
    // empty.
    const ssize_t size = callsToGo ? readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path) : 0;
    return std::string(path, size < 0 ? 0 : size);
}

static int Fail()
{
    errno = howCallFails == FailingCall::kFull ? ENOSPC : EIO;
    return -1;
}

template<class Function>
static Function* Real(const char* name)
{
    // RTLD_NEXT looks behind this object; otherwise a wrapper would find itself and call itself
    // without end.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

// The program's libraries call these in place of the system's.
#define REPLACED extern "C" __attribute__((visibility("default")))

REPLACED ssize_t write(int file, const void* data, size_t size)
{
    static auto* const real = Real<ssize_t(int, const void*, size_t)>("write");
    return Strikes("write", PathOf(file)) ? Fail() : real(file, data, size);
}

REPLACED int fsync(int file)
{
    static auto* const real = Real<int(int)>("fsync");
    return Strikes("fsync", PathOf(file)) ? Fail() : real(file);
}

REPLACED int ftruncate(int file, off_t size) noexcept
{
    static auto* const real = Real<int(int, off_t)>("ftruncate");
    return Strikes("ftruncate", PathOf(file)) ? Fail() : real(file, size);
}

REPLACED int rename(const char* from, const char* to) noexcept
{
    static auto* const real = Real<int(const char*, const char*)>("rename");
    return Strikes("rename", to) ? Fail() : real(from, to);
}

REPLACED int unlink(const char* path) noexcept
{
    static auto* const real = Real<int(const char*)>("unlink");
    return Strikes("unlink", path) ? Fail() : real(path);
}

REPLACED int chmod(const char* path, mode_t mode) noexcept
{
    static auto* const real = Real<int(const char*, mode_t)>("chmod");
    return Strikes("chmod", path) ? Fail() : real(path, mode);
}

REPLACED int setxattr(const char* path, const char* name, const void* value, size_t size, int flags) noexcept
{
    static auto* const real = Real<int(const char*, const char*, const void*, size_t, int)>("setxattr");
    return Strikes("setxattr", path) ? Fail() : real(path, name, value, size, flags);
}

REPLACED int close(int file)
{
    static auto* const real = Real<int(int)>("close");
    struct stat status;
    // Closing a file that was open for reading cannot lose content and is not counted.
    const bool isWritten = callsToGo && (fcntl(file, F_GETFL) & O_ACCMODE) != O_RDONLY && fstat(file, &status) == 0;
    if (!isWritten || !S_ISREG(status.st_mode) || !Strikes("close", PathOf(file)))
        return real(file);
    // Cutting needs the descriptor, so it comes before the real close: of 150000 bytes 75000 stay.
    // Fail() comes last, so that its errno is the one seen.
    if (howCallFails == FailingCall::kFull)
        Real<int(int, off_t)>("ftruncate")(file, status.st_size / 2);
    real(file);
    return Fail();
}
