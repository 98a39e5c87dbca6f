#pragma once

#include "PlugIns/Interface/KVTypes.h"

// What the core sends to a plug-in's entry. Plug-ins compare callers and selectors as texts.

struct KVBasicSuite;

constexpr int32_t kKVCheckCode = FourCC("KVCk");

struct KVMessageHeader {
    int32_t check = 0;
    KVPlugin* self = nullptr;
    void* globals = nullptr; // the plug-in's own; what it stores here comes back with the next message
    const KVBasicSuite* basic = nullptr;
};

// With the header alone.
constexpr char kKVInterfaceCaller[] = "KV Interface";
constexpr char kKVStartupSelector[] = "Startup";
constexpr char kKVShutdownSelector[] = "Shutdown";
constexpr char kKVAboutSelector[] = "About";

constexpr char kKVAccessCaller[] = "KV Access";
constexpr char kKVReloadSelector[] = "Reload";
constexpr char kKVUnloadSelector[] = "Unload";

enum KVAccessState : int32_t { kKVStartingUp = 0, kKVRunning = 1, kKVShuttingDown = 2 };

struct KVAccessMessage {
    KVMessageHeader header;
    KVAccessState state = kKVStartingUp;
};

constexpr char kKVPropertiesCaller[] = "KV Properties";
constexpr char kKVAcquireSelector[] = "Acquire";
constexpr char kKVReleaseSelector[] = "Release";

struct KVPropertiesMessage {
    KVMessageHeader header;
    int32_t vendor = 0, key = 0, id = 0;
    // The answer; the property stays the plug-in's.
    PIProperty* property = nullptr;
    intptr_t refCon = 0;
    int32_t cacheable = 0;
};

// To the plug-in that implements an adapter; it also gets kKVAboutSelector.
constexpr char kKVAdaptersCaller[] = "KV Adapters";
constexpr char kKVStartUpAdapterSelector[] = "Start up";
constexpr char kKVShutDownAdapterSelector[] = "Shut down";
constexpr char kKVFindPropertySelector[] = "Find property";
constexpr char kKVFlushSelector[] = "Flush";
constexpr char kKVDisposeInfoSelector[] = "Dispose info";
constexpr char kKVAcquireSuiteSelector[] = "Acquire Suite";
constexpr char kKVReleaseSuiteSelector[] = "Release Suite";

constexpr char kKVNativeAdapter[] = "Kivvet 2 Adapter";
constexpr char kKVFlushAccessCaller[] = "KV Flush Access";

struct KVAdapterMessage {
    KVMessageHeader header;
    KVAdapter* adapter = nullptr;
    KVPlugin* plugin = nullptr;
    KVErr result = 0; // of the plug-in, to a message that the adapter passes on

    int32_t vendor = 0, key = 0, id = 0;
    const PIProperty* property = nullptr; // answer

    KVFlushProc flushProc = nullptr;
    int32_t flushed = 0; // answer

    KVSuiteList* suiteList = nullptr;
    KVSuite* suite = nullptr;
    KVPlugin* provider = nullptr;
    const void* procs = nullptr; // answer
    int32_t acquired = 0;        // answer
};
