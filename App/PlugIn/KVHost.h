#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"

// Starts the plug-in core, the built-in plug-ins and those in the folder beside the program. The registries of file
// formats and view types must exist. Failures are shown to the user, and the program goes on.
KVErr KVHostStartup();
KVErr KVHostShutdown();

// Through which the host's own modules acquire suites; null before the start.
inline const KVBasicSuite* hostBasicSuite = nullptr;

// The first built-in plug-in, which publishes the host's suites.
KVErr BootstrapPluginMain(const char* caller, const char* selector, void* message);
