#pragma once

#include "Platform/Kernel/FourCC.h"

// The records and codes of the plug-in core.

using KVErr = int32_t;

constexpr KVErr kKVNoError = 0;
constexpr KVErr KVErrCannotLoad = FourCC("!Acq");
constexpr KVErr KVErrNotNative = FourCC("NKVP"); // the plug-in belongs to another adapter
constexpr KVErr KVErrBusy = FourCC("LMSC");      // it is inside a call that forbids nesting
constexpr KVErr KVErrAccessReleased = FourCC("AlRl");
constexpr KVErr KVErrSuiteNotFound = FourCC("S!Fd");
constexpr KVErr KVErrSuiteReleased = FourCC("SRel");
constexpr KVErr KVErrBadInternalVersion = FourCC("SIVs");
constexpr KVErr KVErrAdapterExists = FourCC("AdEx");
constexpr KVErr KVErrAdapterNotFound = FourCC("?Adp");
constexpr KVErr KVErrNotNow = FourCC("!Now");
constexpr KVErr KVErrNoBlockDebug = FourCC("!Nbl");
constexpr KVErr KVErrFolderUnreadable = FourCC("TAdd");
constexpr KVErr KVErrOutOfMemory = -148;

// The list has changed since the iterator was made.
struct KVErrStaleIterator {
    static constexpr KVErr suites = FourCC("SLIt");
    static constexpr KVErr plugins = FourCC("PiLI");
    static constexpr KVErr adapters = FourCC("BdAL");
    static constexpr KVErr properties = FourCC("BPrI");
    static constexpr KVErr files = FourCC("BFIt");
};

// The core's own; plug-ins only hand them back. A null list or pool means the global one.
struct KVAccess;
struct KVAdapter;
struct KVAdapterList;
struct KVAdapterListIterator;
struct KVFile;
struct KVFileList;
struct KVFileListIterator;
struct KVPlugin;
struct KVPluginList;
struct KVPluginListIterator;
struct KVProperty;
struct KVPropertyList;
struct KVPropertyListIterator;
struct KVStringPool;
struct KVSuite;
struct KVSuiteList;
struct KVSuiteListIterator;

// A path as the program writes them, with a drive and backslashes. CreateFileA and its kin (Platform/Kernel/Files) take
// it; RealPath there gives the one that the system's own calls take, such as fopen.
struct KVFileSpec {
    char path[300] = "";
};

struct KVFileInfo {
    uint32_t attributes;
    uint32_t createdLow, createdHigh;
    const char* extension; // the last full stop of the record's path, or null
};

// The data follow it, padded to a multiple of four bytes.
struct PIProperty {
    int32_t vendor;
    int32_t key;
    int32_t id;
    int32_t length;

    const char* Data() const { return reinterpret_cast<const char*>(this + 1); }
    char* Data() { return reinterpret_cast<char*>(this + 1); }
};

constexpr int32_t kKVVendor = FourCC("ZNTU");
constexpr int32_t kKVKindProperty = FourCC("kind");
constexpr int32_t kKVKind = FourCC("KVEA");
constexpr int32_t kKVEntryProperty = FourCC("wx86");   // the name of the entry function
constexpr int32_t kKVExportsProperty = FourCC("expt"); // a count, then for each suite: length, padded name, version
constexpr int32_t kKVOptionsProperty = FourCC("AcpM");
enum KVPluginOptions : uint32_t { kKVAnswersProperties = 1, kKVNoShutdown = 2 };

// Every message begins with a KVMessageHeader. No exception may leave it.
using KVEntry = KVErr (*)(const char* caller, const char* selector, void* message);

// A non-zero `unload` asks for the plug-in's code to be unloaded.
using KVFlushProc = KVErr (*)(const char* caller, KVAccess* access, int32_t* unload);

// What the core asks of its host. It fills in defaults for those that are null, but for the pool, the collecting and
// the resolving.
struct KVHostProcs {
    void* hostData = nullptr;
    void* (*allocateBlock)(int32_t size, void* hostData) = nullptr;
    void (*freeBlock)(void* block, void* hostData) = nullptr;
    void* (*reallocateBlock)(void* block, int32_t newSize, void* hostData) = nullptr;
    void* (*allocateRecord)(int32_t size, void* hostData) = nullptr;
    void (*freeRecord)(void* block, void* hostData) = nullptr;
    void* (*reallocateRecord)(void* block, int32_t newSize, void* hostData) = nullptr;
    void (*pluginStarted)(KVPlugin* plugin, void* hostData) = nullptr;
    void (*pluginStopped)(KVPlugin* plugin, void* hostData) = nullptr; // the core never calls it
    void (*assertionFailed)(const char* message, void* hostData) = nullptr;
    void (*raise)(KVErr error, void* hostData) = nullptr;
    void (*report)(const char* message, void* hostData) = nullptr;
    KVErr (*newStringPool)(KVStringPool** pool) = nullptr;
    KVErr (*disposeStringPool)(KVStringPool* pool) = nullptr;
    KVErr (*makeUniqueString)(KVStringPool* pool, const char* string, const char** unique) = nullptr;
    KVStringPool* sharedStringPool = nullptr;
    int32_t (*skipFile)(const KVFileSpec* file) = nullptr;
    KVErr (*collectPlugins)() = nullptr; // in place of the scan
    int32_t (*vetoStart)(KVPlugin* plugin) = nullptr;
    void (*resolveShortcut)(const KVFileSpec* shortcut, KVFileSpec* resolved) = nullptr;
};
