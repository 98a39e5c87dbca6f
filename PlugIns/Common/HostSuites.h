#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVCoreSuites.h"
#include "PlugIns/Interface/KVMessages.h"
#include "PlugIns/Interface/ZVObjectSuite.h"

// For the renderers, which stay loaded and never give a suite back. Each plug-in has a copy of its own.

inline const KVBasicSuite* BasicSuite = nullptr;

// One of the host's own suites, which are there for as long as it runs.
template<class Suite>
const Suite& Host()
{
    static const Suite* suite = nullptr;
    if (!suite)
        BasicSuite->Acquire(suite);
    return *suite;
}

inline const ZVBaseObjectSuite& Objects()
{
    return Host<ZVBaseObjectSuite>();
}

// At the start. The host will keep pointers into the plug-in's code, which a flush must therefore not unload.
inline void StayWithHost(const KVMessageHeader& startup)
{
    BasicSuite = startup.basic;
    KVAccess* access = nullptr;
    Host<KVAccessSuite>().AcquireAccess(startup.self, &access);
}
