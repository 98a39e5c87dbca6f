#pragma once

#include <cstdint>
#include <string>

// What art needs of the program's surroundings. By itself it stands for nobody there: nothing is shown,
// no one cancels, and questions are answered with yes.
class UserInterface {
public:
    virtual ~UserInterface() = default;

    virtual bool ProgressPollCancel() { return false; }
    virtual void ProgressSetValue(int32_t /*value*/) {}
    virtual void SpinBusyCursor() {}
    virtual void SplashStage(int /*stage*/, const char* /*text*/) {} // of the program's start; the text may be null

    virtual bool Confirm(int /*question*/) { return true; } // text group 150
    virtual std::string LoadUIString(int /*group*/, int /*index*/) { return {}; }
};

inline UserInterface nobody;
// Never null. The program sets it at its start.
inline UserInterface* userInterface = &nobody;
