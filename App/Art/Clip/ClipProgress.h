#pragma once

#include <cstdint>
#include <limits>

// How far the clipping and warping of art has come. Whoever starts a long operation sets it up.
class ClipProgressRecord {
public:
    // While it is active: raises the cancel failure when the user has given up. File and line serve the
    // reader of a debugger.
    void PollCancel(const char* file, int line);

    void Raise(int32_t units); // up to the maximum
    // These do nothing while it is not active. The first is shown at once.
    void Add(int32_t units);
    // These pace what comes in large numbers. Groups count objects that they leave out; leaves count
    // themselves.
    void AdvancePast(int32_t units);
    void CountStep(int32_t units);

    bool active = false; // a progress dialog is up
    int32_t value = 0;
    int32_t maximum = 9999999;
    int32_t divider = 1;   // steps that count as one; anything below 1 is 1
    int32_t countdown = 0; // steps until the next one counts
    uint32_t callCount = 0;
    int32_t updatePeriod = 3; // every how many steps the value is shown

private:
    int32_t Divider() const { return divider < 1 ? 1 : divider; }
    bool IsTimeToShow();
};

inline ClipProgressRecord ClipProgress;
