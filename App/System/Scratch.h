#pragma once

// Scratch mode: while an operation runs that can fail as a whole, everything allocated is recorded,
// so that a failure frees all of it at once and success keeps all of it. Operations enter it through
// FailureTrap.

// The nesting depth of traps; 0 while scratch mode is off or suspended.
unsigned GetScratchLevel();

int BeginScratch();
void EndScratch();
void AbortScratch();

void SuspendScratch();
void ResumeScratch();

// The art keeps a list of the pictures that received pixels during the operation. `release` deletes
// them when the operation fails, before its memory goes; `forget` leaves them to their owners.
void SetRasterArtListProcedures(void (*release)(), void (*forget)());

// Brackets the making of objects that must outlive a failure of the running operation.
class ScratchSuspension {
public:
    ScratchSuspension() : suspended(GetScratchLevel() != 0)
    {
        if (suspended)
            SuspendScratch();
    }
    ~ScratchSuspension()
    {
        if (suspended)
            ResumeScratch();
    }
    ScratchSuspension(const ScratchSuspension&) = delete;
    ScratchSuspension& operator=(const ScratchSuspension&) = delete;

private:
    bool suspended;
};
