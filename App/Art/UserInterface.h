#pragma once

#include <cstdint>
#include <string>

// What the model needs of the program's surroundings. By itself it stands for nobody there: nothing is shown,
// no one cancels, and questions are answered with yes.
class UserInterface {
public:
    virtual ~UserInterface() = default;

    virtual bool ProgressPollCancel() { return false; }
    virtual int32_t ProgressGetValue() { return 0; }
    virtual void ProgressSetValue(int32_t /*value*/) {}
    virtual void ProgressAdd(int32_t /*steps*/) {}
    void ProgressIncrement() { ProgressAdd(1); }
    virtual void ProgressSetTotal(int32_t /*total*/) {}
    virtual void ProgressSetMessage(int /*message*/) {} // counted from 0 in text group 264
    virtual void ProgressSetMessageDirect(int /*message*/, int32_t /*total*/) {}

    virtual void BeginBusyCursor() {}
    virtual void SpinBusyCursor() {}
    virtual void EndBusyCursor() {}
    virtual void SplashStage(int /*stage*/, const char* /*text*/) {} // of the program's start; the text may be null

    virtual bool Confirm(int /*question*/) { return true; } // text group 150
    virtual void ErrorAlert(int /*error*/) {}               // text group 151
    virtual void FailureAlert(int /*failure*/) {}           // text group 153
    virtual void NoMemoryAlert() {}
    virtual std::string LoadUIString(int /*group*/, int /*index*/) { return {}; }

    // Where the custom colours of new documents are kept: the user's own, or those that come with the program.
    virtual std::string UserColorsPath() { return {}; }
    virtual std::string FactoryColorsPath() { return {}; }
    virtual void RefreshCustomColors() {} // in the colour palette, after a file has added some
};

inline UserInterface nobody;
// Never null. The program sets it at its start.
inline UserInterface* userInterface = &nobody;

// Shows the busy cursor while it exists.
class BusyCursorGuard {
public:
    BusyCursorGuard() { userInterface->BeginBusyCursor(); }
    ~BusyCursorGuard() { userInterface->EndBusyCursor(); }
    BusyCursorGuard(const BusyCursorGuard&) = delete;
    BusyCursorGuard& operator=(const BusyCursorGuard&) = delete;
};
