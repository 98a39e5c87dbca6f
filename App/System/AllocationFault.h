#pragma once

#include <limits>

// Makes memory run out for a test: `successes` more requests are served, then `failures` requests are
// refused, as if the machine had nothing left. Every pool element, every block of the allocator and
// every MemAllocChecked counts as a request, so the same code meets the fault at the same place whatever
// ran before it. Memory that plain standard containers take does not count.
//
//     for (int successes = 0; ; ++successes) {
//         AllocationFault fault(successes);
//         ... run the operation, check that it failed cleanly when fault.Struck() ...
//         if (!fault.Struck())
//             break;
//     }
class AllocationFault {
public:
    explicit AllocationFault(int successes, int failures = std::numeric_limits<int>::max())
        : successes(successes),
          failures(failures),
          outer(active)
    {
        active = this;
    }
    ~AllocationFault() { active = outer; }
    AllocationFault(const AllocationFault&) = delete;
    AllocationFault& operator=(const AllocationFault&) = delete;

    // Whether a request has been refused.
    bool Struck() const { return struck; }

    // Asked by the allocator once for every request.
    static bool Strikes() { return active && active->RefuseNext(); }

private:
    bool RefuseNext()
    {
        if (successes > 0) {
            --successes;
            return false;
        }
        if (failures == 0)
            return false;
        --failures;
        return struck = true;
    }

    static inline AllocationFault* active = nullptr;

    int successes;
    int failures;
    bool struck = false;
    AllocationFault* outer;
};
