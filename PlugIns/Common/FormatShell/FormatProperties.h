#pragma once

#include "PlugIns/Common/FormatShell/FormatHost.h"

constexpr int32_t kKVImportsProperty = FourCC("impt"); // laid out as kKVExportsProperty

// Tells which suites the plug-in needs and offers. Other questions stay unanswered, as all do without memory.
void FormatShellProperties(KVPropertiesMessage& message, FormatSuiteTable imports);
void FormatShellRelease(KVPropertiesMessage& message);
