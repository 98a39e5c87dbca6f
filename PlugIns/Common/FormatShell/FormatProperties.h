#pragma once

#include "PlugIns/Common/HostSuites.h"

constexpr int32_t kKVImportsProperty = FourCC("impt"); // laid out as kKVExportsProperty

// Tells which suites the plug-in needs and offers. Other questions stay unanswered, as all do without memory.
void FormatShellProperties(KVPropertiesMessage& message, SuiteTable imports);
void FormatShellRelease(KVPropertiesMessage& message);
