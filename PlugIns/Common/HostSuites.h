#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"

// For the renderers, which stay loaded and never give a suite back. Each plug-in has a copy of its own.

inline const KVBasicSuite* BasicSuite = nullptr; // kept from the start-up message

// One of the host's own suites, which are there for as long as it runs.
template<class Suite>
const Suite& Host()
{
    static const Suite* suite = nullptr;
    if (!suite)
        BasicSuite->Acquire(suite);
    return *suite;
}
