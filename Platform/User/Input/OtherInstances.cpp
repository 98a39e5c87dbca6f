#include "Platform/User/Input/OtherInstances.h"

#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"

#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <optional>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

namespace {

// Marks the handles of windows that are not ours; the rest is the handle that the other instance knows.
constexpr uintptr_t kElsewhere = uintptr_t{1} << 63;

struct Request {
    enum Kind : uint32_t { kFind, kSend, kRaise, kShow };

    Kind kind = kFind;
    uint32_t message = 0; // of kSend; the command of kShow
    uint64_t window = 0, wParam = 0;
    int64_t lParam = 0;
    uint8_t hasClass = 0, hasTitle = 0;
    char className[256] = "", title[256] = "";
};

class Descriptor {
public:
    explicit Descriptor(int value) : value(value) {}
    ~Descriptor()
    {
        if (value >= 0)
            close(value);
    }
    Descriptor(const Descriptor&) = delete;
    void operator=(const Descriptor&) = delete;

    const int value;
};

bool isAnswering = false;

std::string SocketPath()
{
    return UserSessionFile("instance");
}

std::optional<sockaddr_un> SocketAddress(const std::string& path)
{
    sockaddr_un address = {AF_UNIX, ""};
    if (path.empty() || path.size() >= sizeof address.sun_path)
        return {};
    path.copy(address.sun_path, path.size());
    return address;
}

const sockaddr* General(const sockaddr_un& address)
{
    return reinterpret_cast<const sockaddr*>(&address);
}

void CopyText(char (&to)[256], const char* text)
{
    std::strncpy(to, text, sizeof to - 1);
}

// The side that asks. It waits as long as the other instance lives, and answers 0 with a last error when that has gone.
int64_t Ask(const Request& request)
{
    SetLastError(ESRCH);
    const std::optional<sockaddr_un> address = SocketAddress(SocketPath());
    const Descriptor connection(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0));
    if (!address || connect(connection.value, General(*address), sizeof *address) != 0 ||
        send(connection.value, &request, sizeof request, MSG_NOSIGNAL) != sizeof request)
        return 0;
    int64_t answer = 0;
    ssize_t size;
    do
        size = recv(connection.value, &answer, sizeof answer, 0);
    while (size < 0 && errno == EINTR);
    if (size != sizeof answer)
        return 0;
    SetLastError(0);
    return answer;
}

int64_t AskAbout(WindowHandle window, Request request)
{
    request.window = reinterpret_cast<uintptr_t>(window) & ~kElsewhere;
    return Ask(request);
}

// Who asks for a window's normal size wants to see it, also when it is minimized. A maximized one is seen as it is.
int32_t ShownBy(int32_t command, WindowHandle window)
{
    return command == SW_SHOWNORMAL && IsZoomed(window) ? SW_SHOW : command;
}

// The side that answers, on the thread of its windows.
int64_t Obey(const Request& request)
{
    const auto window = FromParam<WindowHandle>(request.window & ~kElsewhere); // or it would ask itself
    switch (request.kind) {
    case Request::kFind:
        return AsParam(
            FindWindowA(request.hasClass ? request.className : nullptr, request.hasTitle ? request.title : nullptr));
    case Request::kSend: // the system's own messages may bring addresses, which mean nothing here
        return request.message >= WM_USER ? SendMessageA(window, request.message, request.wParam, request.lParam) : 0;
    case Request::kRaise:
        return SetForegroundWindow(window);
    case Request::kShow:
        return ShowWindow(window, ShownBy(static_cast<int32_t>(request.message), window));
    }
    return 0;
}

bool IsOfThisUser(int connection)
{
    ucred peer = {};
    socklen_t size = sizeof peer;
    return getsockopt(connection, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == geteuid();
}

void Serve(int listener)
{
    constexpr timeval kPatience = {1, 0}; // with one that connects and says nothing
    for (;;) {
        const auto connection = std::make_shared<Descriptor>(accept4(listener, nullptr, nullptr, SOCK_CLOEXEC));
        if (connection->value < 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            continue;
        }
        setsockopt(connection->value, SOL_SOCKET, SO_RCVTIMEO, &kPatience, sizeof kPatience);
        Request request;
        if (!IsOfThisUser(connection->value) || recv(connection->value, &request, sizeof request, 0) != sizeof request)
            continue;
        request.className[sizeof request.className - 1] = request.title[sizeof request.title - 1] = 0;
        RunOnWindowThread([connection, request] {
            const int64_t answer = Obey(request);
            send(connection->value, &answer, sizeof answer, MSG_NOSIGNAL);
        });
    }
}

int OpenLock(const std::string& path)
{
    return open((path + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
}

// One instance holds the lock as long as it lives, so a socket that it finds belongs to nobody.
int Listen(const std::string& path)
{
    const std::optional<sockaddr_un> address = SocketAddress(path);
    const int lock = address ? OpenLock(path) : -1;
    if (lock < 0)
        return -1;
    if (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        close(lock);
        return -1;
    }
    unlink(address->sun_path);
    const int listener = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
    if (listener >= 0 && bind(listener, General(*address), sizeof *address) == 0 && listen(listener, SOMAXCONN) == 0)
        return listener;
    if (listener >= 0)
        close(listener);
    close(lock);
    return -1;
}

} // namespace

WindowHandle FindOtherWindow(const char* className, const char* title)
{
    if (isAnswering || HasTestScreen())
        return nullptr;
    Request request;
    request.hasClass = className != nullptr;
    request.hasTitle = title != nullptr;
    CopyText(request.className, className ? className : "");
    CopyText(request.title, title ? title : "");
    const int64_t found = Ask(request);
    return found ? FromParam<WindowHandle>(static_cast<uintptr_t>(found) | kElsewhere) : nullptr;
}

void AwaitEndOfOthers()
{
    if (const std::string path = SocketPath(); !isAnswering && !path.empty()) {
        const Descriptor lock(OpenLock(path));
        while (lock.value >= 0 && flock(lock.value, LOCK_EX) != 0 && errno == EINTR) {
        }
    }
}

bool IsOtherWindow(WindowHandle window)
{
    return reinterpret_cast<uintptr_t>(window) & kElsewhere;
}

LRESULT SendToOtherWindow(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return AskAbout(window, {.kind = Request::kSend, .message = message, .wParam = wParam, .lParam = lParam});
}

bool RaiseOtherWindow(WindowHandle window)
{
    return AskAbout(window, {.kind = Request::kRaise});
}

bool ShowOtherWindow(WindowHandle window, int32_t command)
{
    return AskAbout(window, {.kind = Request::kShow, .message = static_cast<uint32_t>(command)});
}

void AnswerOtherInstances()
{
    if (isAnswering || HasTestScreen())
        return;
    const int listener = Listen(SocketPath());
    if (listener < 0)
        return;
    isAnswering = true;
    std::thread(Serve, listener).detach();
}
