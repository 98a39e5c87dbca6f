#pragma once

#include "App/System/Failure.h"
#include "App/System/Scratch.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <utility>

// When an object was made. An object that is older than the running operation must not hold memory that
// goes when the operation fails.
class ObjectAge {
public:
    bool IsOlderThanOperation() const { return RunningOperation() != 0 && RunningOperation() != madeBy; }

private:
    uint32_t madeBy = RunningOperation();
};

// While it exists, memory lasts as long as an object of that age.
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

// Hands an object just made, which may be null for want of memory, to a holder of that age. `store` takes
// the object, or a copy that lasts, and answers 1 when it can't; then the object is deleted.
template<class T, class Store>
int StoreNew(const ObjectAge& holder, T* object, Store store)
{
    std::unique_ptr<T> made(object);
    const auto hand = [&store](std::unique_ptr<T> owned) {
        if (!owned || store(owned.get()))
            return 1;
        owned.release();
        return 0;
    };
    if (!made || !holder.IsOlderThanOperation())
        return hand(std::move(made));

    int failure;
    {
        const ScratchSuspension lasting;
        failure = hand(std::unique_ptr<T>(made->Clone()));
    }
    if (failure)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return 0;
}
