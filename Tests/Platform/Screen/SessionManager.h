#pragma once

#include <string>
#include <sys/types.h>

// A session manager in a process of its own, whose user logs out as soon as the first program has joined the session.
// At last it tells that one to end.
// SESSION_MANAGER names it until it ends.
class SessionManager {
public:
    explicit SessionManager(bool isLogoutStopped); // by another program, once the first one has answered
    ~SessionManager();

    // The next thing that the program did: "never restarted", "asks", "stops the logout", "may end", "saved", "not
    // saved" or "left". Empty when nothing comes for a while.
    std::string Next() const;

private:
    pid_t process = 0;
    int news = -1;
};
