#pragma once

#include "App/System/Scratch.h"

#include <cstdint>
#include <optional>

// The number of the operation that is running and can fail as a whole; 0 while there is none, or while
// scratch mode is suspended.
uint32_t RunningOperation();

// When an object was made. One that is older than the running operation must not keep memory that goes
// when the operation fails: it takes what it keeps under a LastingMemory.
class ObjectAge {
public:
    bool IsOlderThanOperation() const { return RunningOperation() != 0 && RunningOperation() != madeBy; }

private:
    uint32_t madeBy = RunningOperation();
};

class LastingMemory {
public:
    explicit LastingMemory(const ObjectAge& holder)
    {
        if (holder.IsOlderThanOperation())
            suspension.emplace();
    }

private:
    std::optional<ScratchSuspension> suspension;
};
