#pragma once

#include <cstdint>
#include <utility>

// Scratch mode: while an operation runs that can fail as a whole, everything allocated is recorded,
// so that a failure frees all of it at once and success keeps all of it. Operations enter it through
// FailureTrap.

struct ScratchState {
    unsigned level = 0;     // the nesting depth of traps
    uint32_t operation = 0; // its number; later ones have higher numbers
};

// All zero while scratch mode is off or suspended.
inline ScratchState scratchState;

inline unsigned GetScratchLevel()
{
    return scratchState.level;
}

inline uint32_t RunningOperation()
{
    return scratchState.operation;
}

int BeginScratch();
void EndScratch();
void AbortScratch();

// The art keeps a list of the pictures that received pixels during the operation. `release` deletes
// them when the operation fails, before its memory goes; `forget` leaves them to their owners.
void SetRasterArtListProcedures(void (*release)(), void (*forget)());

// Brackets the making of objects that must outlive a failure of the running operation. What begins meanwhile is an
// operation of its own.
class ScratchSuspension {
public:
    ScratchSuspension() : suspended(SuspendScratch()) {}
    ~ScratchSuspension() { ResumeScratch(); }
    ScratchSuspension(const ScratchSuspension&) = delete;
    ScratchSuspension& operator=(const ScratchSuspension&) = delete;

private:
    static ScratchState SuspendScratch() { return std::exchange(scratchState, {}); }
    void ResumeScratch() const { scratchState = suspended; }

    const ScratchState suspended;
};
