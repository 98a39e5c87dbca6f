#pragma once

#include <functional>
#include <string>

// While it exists, one of the calls that change something in the folder fails: the first one is number 1.
class FailingCall {
public:
    enum How {
        kFails, // as a broken disk does
        kFull,  // as a mounted server does that is full: closing a file cuts what was written
        kKills, // the program ends there
    };

    FailingCall(const std::string& folder, int number,
                How how); // the folder's real path, or how those of several begin
    // It succeeds, but somebody else comes first.
    FailingCall(const std::string& folder, int number, std::function<void()> visit);
    ~FailingCall();
    FailingCall(const FailingCall&) = delete;
    FailingCall& operator=(const FailingCall&) = delete;

    static std::string Struck(); // its name; empty when there were fewer calls
};
