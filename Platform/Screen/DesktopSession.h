#pragma once

#include <functional>

// What the session's manager wants of the program.
enum class SessionCall {
    kAsks,     // whether the session may end. Another program may say no, so this one stays until it is told to end
    kIsOver,   // to end, as it has answered
    kDismisses // to end without having been asked, or after a logout that came to nothing
};

// The session that a desktop's session manager keeps. Before it ends, each program is asked, and the logout waits for
// the answer. Where there is no such manager, nothing happens here.
class DesktopSession {
public:
    // Returns at once: it has a thread of its own, on which `hear` is called.
    explicit DesktopSession(std::function<void(SessionCall)> hear);
    ~DesktopSession(); // a logout no longer waits
    DesktopSession(const DesktopSession&) = delete;
    void operator=(const DesktopSession&) = delete;

    void Answer(bool mayEnd); // false stops the logout; ignored when nobody has asked

private:
    int line = -1; // to the thread
};
