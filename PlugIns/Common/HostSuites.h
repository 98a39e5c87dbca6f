#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVCoreSuites.h"
#include "PlugIns/Interface/KVMessages.h"
#include "PlugIns/Interface/ZVObjectSuite.h"

#include <span>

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
};

template<class Suite>
inline constinit FormatSuiteEntry heldSuite = {Suite::kName, Suite::kVersion};

// For a plug-in that holds suites only around a call, or wants to hear of one that is missing.
using SuiteTable = std::span<FormatSuiteEntry* const>;
template<class... Suites>
inline constexpr FormatSuiteEntry* kSuiteTable[] = {&heldSuite<Suites>...};

// Both stop at the first failure. What is held already is not acquired twice, so one release gives all back.
KVErr FormatShellAcquireSuites(SuiteTable suites);
KVErr FormatShellReleaseSuites(SuiteTable suites);

// One of the host's own suites, which are there for as long as it runs. One that is not held is acquired, and kept.
template<class Suite>
const Suite& Host()
{
    if (!heldSuite<Suite>.procs)
        BasicSuite->AcquireSuite(Suite::kName, Suite::kVersion, &heldSuite<Suite>.procs);
    return *static_cast<const Suite*>(heldSuite<Suite>.procs);
}

inline const ZVBaseObjectSuite& Objects()
{
    return Host<ZVBaseObjectSuite>();
}

// At the start. The host will keep pointers into the plug-in's code, which a flush must therefore not unload.
inline void StayWithHost(const KVMessageHeader& startup)
{
    MeetHost(startup);
    KVAccess* access = nullptr;
    Host<KVAccessSuite>().AcquireAccess(startup.self, &access);
}
