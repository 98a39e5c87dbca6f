#pragma once

#include "PlugIns/Common/PlugInStrings.h"

constexpr PlugInString kMetafileName = {100, 1}, kMetafileWriting = {100, 2};

constexpr KVErr kMetafilePlugInNoMemory = 60001; // the library has a code of its own

// The plug-in's entry.
KVErr MetafileMain(const char* caller, const char* selector, void* message);

// Both work on the current document, and on a stream that the host has opened.
KVErr MetafileExport(ZVStream* output); // kLMStopped when the user cancels
KVErr MetafileImport(ZVStream* input);  // what was added before a failure stays
