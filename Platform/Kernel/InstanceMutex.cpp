/*
 * Makes a mutex between processes from an exclusive flock on a file of the display's, which lasts
 * as long as the descriptor in the returned KernelObject stays open.
 */
#include "Platform/Kernel/InstanceMutex.h"

#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/KernelObject.h"
#include "Platform/Kernel/LastError.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>

KernelHandle TakeMutex(const char* name)
{
    const std::string path = UserSessionFile(std::string("mutex-") + name);
    const int file = path.empty() ? -1 : open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    int result = file;
    // A signal can interrupt the wait, which then starts again.
    while (file >= 0 && (result = flock(file, LOCK_EX)) != 0 && errno == EINTR)
        ;
    if (result >= 0)
        return new KernelObject(file);
    SetLastError(errno);
    if (file >= 0)
        close(file);
    return nullptr;
}
