#pragma once

#include <functional>

// The session that a desktop's session manager keeps. Before it ends, each program is asked, and the logout waits for
// the answer. Where there is no such manager, nothing happens here.
class DesktopSession {
public:
    // Returns at once: it has a thread of its own, on which `ask` is called when the program should end.
    explicit DesktopSession(std::function<void()> ask);
    ~DesktopSession(); // a logout no longer waits
    DesktopSession(const DesktopSession&) = delete;
    void operator=(const DesktopSession&) = delete;

    void Answer(bool mayEnd); // false stops the logout; ignored when nobody has asked

private:
    int line = -1; // to the thread
};
