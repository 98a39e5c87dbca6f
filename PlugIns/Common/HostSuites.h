#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVCoreSuites.h"
#include "PlugIns/Interface/KVMessages.h"
#include "PlugIns/Interface/ZVObjectSuite.h"

#include <span>
#include <utility>

// The host as a plug-in sees it. Each plug-in has a copy of its own of all this.

inline const KVBasicSuite* BasicSuite = nullptr;
inline KVPlugin* ThisPlugIn = nullptr;

// With every message, unless the plug-in stays: its code may have been unloaded since the last one.
inline void MeetHost(const KVMessageHeader& message)
{
    BasicSuite = message.basic;
    ThisPlugIn = message.self;
}

// A suite, with its functions while it is held.
struct FormatSuiteEntry {
    const char* name;
    int32_t version;
    const void* procs = nullptr;
    FormatSuiteEntry* nextCalled = nullptr;
};

template<class Suite>
inline constinit FormatSuiteEntry heldSuite = {Suite::kName, Suite::kVersion};

// All that the plug-in's code calls through Host. Each is listed while the code is loaded.
inline constinit FormatSuiteEntry* calledSuites = nullptr;
template<class Suite>
inline const bool isListed = [] {
    heldSuite<Suite>.nextCalled = std::exchange(calledSuites, &heldSuite<Suite>);
    return true;
}();

// For a plug-in that holds suites only around a call, or wants to hear of one that is missing.
using SuiteTable = std::span<FormatSuiteEntry* const>;
template<class... Suites>
inline constexpr FormatSuiteEntry* kSuiteTable[] = {&heldSuite<Suites>...};

// Both stop at the first failure. What is held already is not acquired twice, so one release gives all back.
KVErr FormatShellAcquireSuites(SuiteTable suites);
KVErr FormatShellReleaseSuites(SuiteTable suites);

// Every suite that the plug-in calls anywhere, so that one which this host lacks shows at the start. An error is the
// plug-in's answer.
[[nodiscard]] KVErr AcquireCalledSuites();

struct MissingSuite {
    KVErr error;
};

// One of the host's own suites, which are there for as long as it runs. One that is not held is acquired, and kept.
// Throws MissingSuite when this host has none such, which can't happen once AcquireCalledSuites has answered 0.
template<class Suite>
const Suite& Host()
{
    [[maybe_unused]] const bool* const listed = &isListed<Suite>;
    FormatSuiteEntry* const entry = &heldSuite<Suite>;
    if (!entry->procs) [[unlikely]] {
        if (const KVErr error = FormatShellAcquireSuites({&entry, 1}))
            throw MissingSuite{error};
    }
    return *static_cast<const Suite*>(entry->procs);
}

inline const ZVBaseObjectSuite& Objects()
{
    return Host<ZVBaseObjectSuite>();
}

// At the start, before anything else; acquires the called suites too. The host will keep pointers into the plug-in's
// code, which a flush must therefore not unload.
[[nodiscard]] KVErr StayWithHost(const KVMessageHeader& startup);
