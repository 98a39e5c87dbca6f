#pragma once

#include "PlugIns/Interface/KVCoreSuites.h"

#include <string>

// The plug-in core finds plug-ins, loads them when they are needed, passes messages to them, and lets everybody publish
// and acquire suites. It allocates, asserts and reports only through its host's procedures.

constexpr uint32_t kKVDebugBlocks = 1;

// Only the first call does the work, and only the last KVTerminate undoes it. The record is completed with the
// defaults and must last that long; record and folder may be null.
KVErr KVInit(KVHostProcs* procs, const KVFileSpec* pluginsFolder, uint32_t flags);
KVErr KVStartupPlugins();
KVErr KVShutdownPlugins(); // those of other adapters; ours go with KVTerminate
KVErr KVTerminate();

// The core's unique copies of the texts of its protocol: it compares them by address.
struct KVProtocol {
    const char *properties, *acquire, *release;
    const char *interface, *startup, *shutdown, *about;
    const char *adapters, *startUpAdapter, *shutDownAdapter, *disposeInfo, *findProperty, *flush;
    const char *acquireSuite, *releaseSuite;
    const char *access, *reload, *unload;
    const char *nativeAdapter, *flushAccess;
};

struct KVCoreState {
    int32_t initCount = 0;
    bool isShuttingDown = false;
    KVHostProcs* host = nullptr;
    KVStringPool* pool = nullptr;
    KVFileList* files = nullptr;
    KVAdapterList* adapters = nullptr;
    KVPluginList* plugins = nullptr;
    KVSuiteList* suites = nullptr;
    const KVBasicSuite* basic = nullptr;
    KVFileSpec pluginsFolder;
    KVProtocol text = {};
};

extern KVCoreState kvCore;
extern const KVRuntimeSuite kKVRuntime;

// Tells the host and answers the code.
KVErr KVRaise(KVErr error);
// Answers the condition; the host may let the program go on.
bool KVAssert(bool condition, const char* message);
void KVReport(const char* message);
// For whoever wrote the plug-in and started the program from a terminal: one line, with the file's name.
void KVExplain(const KVFileSpec& plugIn, const std::string& whatIsWrong);
std::string KVErrorText(KVErr code); // four characters where it has them, else the number

KVErr KVGetHostFileSpec(KVFileSpec* spec);
