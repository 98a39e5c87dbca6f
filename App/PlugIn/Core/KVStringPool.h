#pragma once

#include "App/PlugIn/Core/KVCore.h"

// A pool keeps one copy of each text, so that names can be compared by their addresses.

extern const KVStringsSuite kKVStrings;

// Through the host's procedure.
KVErr KVMakeUniqueString(KVStringPool* pool, const char* string, const char** unique);

// What the host's procedures are unless it has its own.
KVErr KVNewStringPool(KVStringPool** pool);
KVErr KVDisposeStringPool(KVStringPool* pool);
KVErr KVMakeUniqueStringDefault(KVStringPool* pool, const char* string, const char** unique);
