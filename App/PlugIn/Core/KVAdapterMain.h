#pragma once

#include "PlugIns/Interface/KVTypes.h"

// The entry of the core's own adapter, which finds, starts, stops and unloads the native plug-ins.
KVErr KVAdapterMain(const char* caller, const char* selector, void* message);
