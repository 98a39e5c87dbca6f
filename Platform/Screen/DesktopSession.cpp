/*
 * Two ends of a socket pair join the program to a detached thread that talks to the X session
 * manager. The thread polls its end and the manager's connection: a byte on the line is the user's
 * answer, and messages from the manager run the callbacks, which move a small state machine and
 * call `hear`. A request to save leads to a request to interact, then to the question, then to the
 * answer. The member's state belongs to that thread alone, so it needs no lock.
 */
#include "Platform/Screen/DesktopSession.h"

#include <X11/SM/SMlib.h>
#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

static constexpr int kPatience = 1000; // milliseconds, at the end, with a manager that hangs
static constexpr char kMayEnd = 'y', kStays = 'n';

namespace {

// The program as a member of the session. Only the thread uses it.
class Member {
public:
    explicit Member(std::function<void(SessionCall)> hear);
    ~Member();

    void Serve(int line); // until the program closes its end of the line, or the manager is gone

private:
    // A logout goes from kIdle through kWantsToAsk, until the manager gives this program its turn,
    // to kAsks and, after a yes, kMayEnd. A refusal leads back to kIdle.
    enum class State { kIdle, kWantsToAsk, kAsks, kMayEnd };

    void Introduce();
    void Save(int, Bool isLogout, int interactStyle, Bool);
    void Ask();
    void Stay();
    void Die() { hear(state == State::kMayEnd ? SessionCall::kIsOver : SessionCall::kDismisses); }
    void Answer(bool mayEnd);

    // The library takes plain functions with an untyped pointer, so each method gets one that
    // turns the pointer back into the member.
    template<auto Method, class... Arguments>
    static void Call(SmcConn, SmPointer member, Arguments... arguments)
    {
        (static_cast<Member*>(member)->*Method)(arguments...);
    }

    const std::function<void(SessionCall)> hear;
    SmcConn connection = nullptr;
    State state = State::kIdle;
    bool isStopped = false; // by another program, while the user is being asked
};

Member::Member(std::function<void(SessionCall)> hear) : hear(std::move(hear))
{
    // The library would end the program when the manager does.
    IceSetIOErrorHandler([](IceConn) {});
    IceSetErrorHandler([](IceConn, Bool, int, unsigned long, int, int, IcePointer) {});
    SmcSetErrorHandler([](SmcConn, Bool, int, unsigned long, int, int, SmPointer) {});

    SmcCallbacks calls = {};
    calls.save_yourself = {Call<&Member::Save>, this};
    calls.die = {Call<&Member::Die>, this};
    calls.save_complete = {Call<&Member::Stay>, this}; // so some managers tell that the logout was stopped
    calls.shutdown_cancelled = {Call<&Member::Stay>, this};
    char* id = nullptr;
    connection = SmcOpenConnection(nullptr, nullptr, SmProtoMajor, SmProtoMinor,
                                   SmcSaveYourselfProcMask | SmcDieProcMask | SmcSaveCompleteProcMask |
                                       SmcShutdownCancelledProcMask,
                                   &calls, nullptr, &id, 0, nullptr);
    free(id);
    if (!connection)
        return;
    // Otherwise programs started from here would inherit the connection and hold it open.
    fcntl(IceConnectionNumber(SmcGetIceConnection(connection)), F_SETFD, FD_CLOEXEC);
    Introduce();
}

Member::~Member()
{
    if (connection)
        SmcCloseConnection(connection, 0, nullptr);
}

// The next login does not start the program again, but every member has to say how that would be done.
void Member::Introduce()
{
    char name[] = "Vertiscape", program[] = "/proc/self/exe", never = SmRestartNever;
    std::string path(4096, '\0');
    // readlink writes no terminator and returns -1 on failure, which becomes an empty path.
    path.resize(std::max<ssize_t>(0, readlink(program, path.data(), path.size())));
    std::string user = std::to_string(getuid());
    SmPropValue nameValue = {sizeof name - 1, name}, pathValue = {static_cast<int>(path.size()), path.data()},
                userValue = {static_cast<int>(user.size()), user.data()}, neverValue = {1, &never};
    const auto property = [](const char* of, const char* type, SmPropValue& value) {
        return SmProp{const_cast<char*>(of), const_cast<char*>(type), 1, &value};
    };
    SmProp properties[] = {property(SmProgram, SmARRAY8, nameValue), property(SmUserID, SmARRAY8, userValue),
                           property(SmRestartCommand, SmLISTofARRAY8, pathValue),
                           property(SmCloneCommand, SmLISTofARRAY8, pathValue),
                           property(SmRestartStyleHint, SmCARD8, neverValue)};
    SmProp* list[std::size(properties)];
    std::ranges::transform(properties, list, [](SmProp& each) { return &each; });
    SmcSetProperties(connection, std::size(list), list);
}

void Member::Save(int, Bool isLogout, int interactStyle, Bool)
{
    const int dialog = interactStyle == SmInteractStyleAny ? SmDialogNormal : SmDialogError;
    // Ask runs later, at the manager's permission. With nothing to ask, or when the request fails,
    // the save is reported done at once, since the manager waits for that.
    if (isLogout && interactStyle != SmInteractStyleNone &&
        SmcInteractRequest(connection, dialog, Call<&Member::Ask>, this))
        state = State::kWantsToAsk;
    else
        SmcSaveYourselfDone(connection, True);
}

void Member::Ask()
{
    state = State::kAsks;
    isStopped = false;
    hear(SessionCall::kAsks);
}

// Another program has stopped the logout. Who is being asked already may still answer.
void Member::Stay()
{
    isStopped = true;
    // kAsks is kept. The old state tells whether the question was still queued; then nobody will
    // answer it, so the save is closed here. After a yes, kMayEnd falls to kIdle, and a later Die
    // is heard as kDismisses.
    if (std::exchange(state, state == State::kAsks ? state : State::kIdle) == State::kWantsToAsk)
        SmcSaveYourselfDone(connection, True);
}

void Member::Answer(bool mayEnd)
{
    if (state != State::kAsks)
        return;
    // A yes that comes after the logout was stopped does not lead to kMayEnd, though the manager
    // still gets its replies.
    state = mayEnd && !isStopped ? State::kMayEnd : State::kIdle;
    SmcInteractDone(connection, !mayEnd);
    SmcSaveYourselfDone(connection, mayEnd);
}

void Member::Serve(int line)
{
    if (!connection)
        return;
    const IceConn ice = SmcGetIceConnection(connection);
    for (pollfd sources[] = {{line, POLLIN, 0}, {IceConnectionNumber(ice), POLLIN, 0}}; poll(sources, 2, -1) >= 0;) {
        char answer = 0;
        // A read of 0 bytes, the end of the stream, is how the destructor stops this loop.
        if (sources[0].revents && read(line, &answer, 1) <= 0)
            return;
        if (sources[0].revents)
            Answer(answer == kMayEnd);
        if (sources[1].revents && IceProcessMessages(ice, nullptr, nullptr) != IceProcessMessagesSuccess)
            return;
    }
}

} // namespace

DesktopSession::DesktopSession(std::function<void(SessionCall)> hear)
{
    int ends[2];
    if (!std::getenv("SESSION_MANAGER") || socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        return;
    line = ends[0];
    std::thread([hear = std::move(hear), end = ends[1]] {
        // The temporary member lives until Serve returns, so the manager's connection is closed
        // before this end of the line.
        Member(hear).Serve(end);
        close(end);
    }).detach();
}

DesktopSession::~DesktopSession()
{
    if (line < 0)
        return;
    // Closing only the writing half ends the thread's read, yet lets this end see when the thread
    // closes its own. A thread stuck with the manager is left behind after kPatience.
    shutdown(line, SHUT_WR);
    pollfd thread = {line, POLLIN, 0};
    poll(&thread, 1, kPatience);
    close(line);
}

void DesktopSession::Answer(bool mayEnd)
{
    const char answer = mayEnd ? kMayEnd : kStays;
    // The thread may have gone already; the flag keeps the write from raising SIGPIPE.
    if (line >= 0)
        send(line, &answer, 1, MSG_NOSIGNAL);
}
