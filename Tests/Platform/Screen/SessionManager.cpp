/*
 * Plays a session manager over libSM and ICE for a program under test. The constructor forks; in
 * the child, Serve listens and lets ICE pass messages to the callbacks that Accept has set, while
 * the parent reads from a pipe the lines that Tell writes. The first line is the manager's
 * address, which the constructor puts into SESSION_MANAGER; the later ones are the program's steps
 * in order.
 */
#include "Tests/Platform/Screen/SessionManager.h"

#include <X11/SM/SMlib.h>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

// Everything here but the class itself runs in the manager's process.

static int toTest = -1;
static bool isStopped = false; // the logout, by another program, once this one has agreed to it

// write keeps nothing back in the process, so a line is not lost when _exit follows at once.
static void Tell(const std::string& what)
{
    const std::string line = what + '\n';
    [[maybe_unused]] const ssize_t written = write(toTest, line.data(), line.size());
}

// The client gets its ID first, then a request for a local save without shutdown or questions. Its
// answer to that arrives in TakeSaved.
static Status Register(SmsConn connection, SmPointer, char*)
{
    SmsRegisterClientReply(connection, SmsGenerateClientID(connection));
    SmsSaveYourself(connection, SmSaveLocal, False, SmInteractStyleNone, False); // how the protocol greets
    return True;
}

static void TakeProperties(SmsConn, SmPointer, int count, SmProp** properties)
{
    for (int i = 0; i < count; ++i)
        if (std::strcmp(properties[i]->name, SmRestartStyleHint) == 0 &&
            *static_cast<char*>(properties[i]->vals->value) == SmRestartNever)
            Tell("never restarted");
}

// Called for each finished save. The first answers Register's greeting and starts the logout, a
// save with shutdown in which the program may ask its user. The next one answers the logout: it is
// reported, and the program is told to end.
static void TakeSaved(SmsConn connection, SmPointer, Bool isSaved)
{
    static bool isLoggingOut = false;
    if (isLoggingOut) {
        Tell(isSaved ? "saved" : "not saved");
        if (isStopped)
            SmsShutdownCancelled(connection);
        return SmsDie(connection);
    }
    isLoggingOut = true;
    SmsSaveYourself(connection, SmSaveBoth, True, SmInteractStyleAny, False);
}

// The mask names the callbacks that are filled in here. Messages that do not matter to the test
// get empty functions, so that libSM has something to call for them.
static Status Accept(SmsConn, SmPointer, unsigned long* mask, SmsCallbacks* calls, char**)
{
    *mask = SmsRegisterClientProcMask | SmsInteractRequestProcMask | SmsInteractDoneProcMask |
            SmsSaveYourselfRequestProcMask | SmsSaveYourselfP2RequestProcMask | SmsSaveYourselfDoneProcMask |
            SmsCloseConnectionProcMask | SmsSetPropertiesProcMask | SmsDeletePropertiesProcMask |
            SmsGetPropertiesProcMask;
    calls->register_client.callback = Register;
    calls->set_properties.callback = TakeProperties;
    calls->save_yourself_done.callback = TakeSaved;
    // Reported before the leave is given, so that "asks" stands in the pipe ahead of what the
    // program does next.
    calls->interact_request.callback = [](SmsConn connection, SmPointer, int) {
        Tell("asks");
        SmsInteract(connection);
    };
    calls->interact_done.callback = [](SmsConn, SmPointer, Bool stops) {
        Tell(stops ? "stops the logout" : "may end");
    };
    calls->close_connection.callback = [](SmsConn, SmPointer, int, char**) {
        Tell("left");
        _exit(0);
    };
    calls->save_yourself_request.callback = [](SmsConn, SmPointer, int, Bool, int, Bool, Bool) {};
    calls->save_yourself_phase2_request.callback = [](SmsConn, SmPointer) {};
    calls->delete_properties.callback = [](SmsConn, SmPointer, int, char**) {};
    calls->get_properties.callback = [](SmsConn, SmPointer) {};
    return True;
}

static void Serve()
{
    char error[256];
    int count = 0;
    IceListenObj* listeners = nullptr;
    SmsInitialize(
        "Test", "1", Accept, nullptr, [](char*) -> Bool { return True; }, sizeof error, error);
    if (!IceListenForConnections(&count, &listeners, sizeof error, error))
        return;
    // Sent only when the listeners exist, so that a program given this address can connect at
    // once.
    Tell(IceComposeNetworkIdList(count, listeners));
    std::vector<pollfd> sources;
    for (int i = 0; i < count; ++i) {
        // Lets in a program that brings no authentication data, so the test needs no authority
        // file.
        IceSetHostBasedAuthProc(listeners[i], [](char*) -> Bool { return True; });
        sources.push_back({IceGetListenConnectionNumber(listeners[i]), POLLIN, 0});
    }
    // Waits without limit for the first program; the loop below then handles its messages until
    // the connection fails.
    poll(sources.data(), sources.size(), -1);
    IceAcceptStatus status;
    for (int i = 0; i < count; ++i)
        if (sources[i].revents)
            for (const IceConn program = IceAcceptConnection(listeners[i], &status); program;)
                if (IceProcessMessages(program, nullptr, nullptr) != IceProcessMessagesSuccess)
                    return Tell("left");
}

SessionManager::SessionManager(bool isLogoutStopped)
{
    int ends[2];
    if (pipe(ends) != 0)
        return;
    process = fork();
    if (process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        toTest = ends[1];
        isStopped = isLogoutStopped;
        Serve();
        _exit(0);
    }
    // Once this copy of the write end is closed, the pipe ends with the child, and Next returns
    // without waiting out its time.
    close(ends[1]);
    news = ends[0];
    setenv("SESSION_MANAGER", Next().c_str(), 1);
}

SessionManager::~SessionManager()
{
    unsetenv("SESSION_MANAGER");
    close(news);
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

std::string SessionManager::Next() const
{
    constexpr int kPatience = 30000; // milliseconds, on a machine that runs other tests meanwhile
    std::string line;
    pollfd source = {news, POLLIN, 0};
    // Reads single bytes, so that nothing of the following line is taken and lost. The patience
    // starts anew for each byte; a timeout or the pipe's end gives back what has come so far.
    for (char next = 0; poll(&source, 1, kPatience) == 1 && read(news, &next, 1) == 1 && next != '\n';)
        line += next;
    return line;
}
