/*
 * Declares tables of function pointers through which the plug-in core's lists and objects are
 * used. KVBasicSuite::Acquire asks for a table by its type's kName and kVersion and casts the
 * untyped pointer it gets, so the order and signatures of the members have to agree with what the
 * provider publishes, and the compiler cannot check it. The functions return an error and answer
 * through pointers. A string pool goes into the plug-in, adapter and suite lists, and
 * KVRuntimeSuite hands out lists to use with the other suites.
 */
#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVMessages.h"

// The services of the plug-in core. A call that fails leaves its answers cleared. An iterator answers null behind the
// last item, and then starts again.

struct KVBlocksSuite {
    // Adding, moving or retyping a member under the same name and version would send calls through
    // the wrong slot of a table built without that change.
    static constexpr char kName[] = "KV Blocks Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*AllocateBlock)(int32_t size, const char* debugName, void** block);
    KVErr (*FreeBlock)(void* block);
    // As a failure clears `result`, it should not be the address of the only pointer to the old
    // block. The debug names set this function and AllocateBlock apart from their namesakes in
    // KVBasicSuite, which take fewer arguments.
    KVErr (*ReallocateBlock)(void* block, int32_t newSize, const char* debugName, void** result);
};

struct KVBlockDebugSuite {
    static constexpr char kName[] = "KV Block Debug Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*GetDebug)(int32_t* isOn);
    KVErr (*SetDebug)(int32_t isOn);      // only while no block is allocated
    KVErr (*GetFirstBlock)(void** block); // the newest
    // The block itself marks the place in the walk, and there is no iterator to delete. Whoever
    // frees blocks on the way asks for the next one first.
    KVErr (*GetNextBlock)(void* block, void** next);
    KVErr (*GetBlockDebugName)(void* block, const char** name);
    // A table initialized with just its functions gets null here; the slot still counts in the
    // layout.
    void* unused = nullptr;
};

struct KVStringsSuite {
    static constexpr char kName[] = "KV Strings Suite";
    static constexpr int32_t kVersion = 2;

    // Comes before the plug-in, adapter and suite lists, whose allocation takes a pool.
    KVErr (*AllocateStringPool)(KVStringPool** pool);
    KVErr (*FreeStringPool)(KVStringPool* pool);
    KVErr (*MakeUniqueString)(KVStringPool* pool, const char* string, const char** unique);
    void* unused = nullptr;
};

struct KVPropertiesSuite {
    static constexpr char kName[] = "KV Properties Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*AllocatePropertyList)(KVPropertyList** list);
    KVErr (*FreePropertyList)(KVPropertyList* list);
    // The body is a PiPL resource behind its first two bytes: a version, a count, and the properties.
    KVErr (*AddProperties)(KVPropertyList* list, const void* body, intptr_t refCon, int32_t cacheable);
    // Vendor, key and id together name a property, here as in FindProperty. AddProperties answers
    // no handles, so what it added is reached through FindProperty or an iterator.
    KVErr (*AddProperty)(KVPropertyList* list, int32_t vendor, int32_t key, int32_t id, const PIProperty* data,
                         intptr_t refCon, int32_t cacheable, KVProperty** property);
    KVErr (*FindProperty)(KVPropertyList* list, int32_t vendor, int32_t key, int32_t id, KVProperty** property);
    KVErr (*NewPropertyListIterator)(KVPropertyList* list, KVPropertyListIterator** iterator);
    // Null ends a walk. As asking once more begins it anew, a loop that does not stop there never
    // ends. The iterator is deleted by a call of its own, also when the walk is left early.
    KVErr (*NextProperty)(KVPropertyListIterator* iterator, KVProperty** property);
    KVErr (*DeletePropertyListIterator)(KVPropertyListIterator* iterator);
    KVErr (*GetPropertyPIProperty)(KVProperty* property, const PIProperty** data);
    KVErr (*GetPropertyRefCon)(KVProperty* property, intptr_t* refCon);
    KVErr (*GetPropertyCacheable)(KVProperty* property, int32_t* cacheable);
    KVErr (*GetPropertyAllocatedByPlugin)(KVProperty* property, int32_t* allocated);
};

struct KVFilesSuite {
    static constexpr char kName[] = "KV Files Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*AllocateFileList)(KVFileList** list);
    KVErr (*FreeFileList)(KVFileList* list);
    KVErr (*AddFiles)(KVFileList* list, KVFileSpec* path); // a file, or all below a folder; a shortcut is resolved
    KVErr (*NewFileListIterator)(KVFileList* list, KVFileListIterator** iterator);
    KVErr (*NextFile)(KVFileListIterator* iterator, KVFile** file);
    KVErr (*DeleteFileListIterator)(KVFileListIterator* iterator);
    // The caller provides the structure that is filled. Handles, such as the file from NextFile,
    // are answered through a pointer to a pointer instead.
    KVErr (*GetFileSpecification)(KVFile* file, KVFileSpec* spec);
    KVErr (*GetFileInfo)(KVFile* file, KVFileInfo* info);
};

struct KVPluginsSuite {
    static constexpr char kName[] = "KV Plug-ins Suite";
    static constexpr int32_t kVersion = 3;

    KVErr (*AllocatePluginList)(KVStringPool* pool, KVPluginList** list);
    // Whoever is to free the property lists as well fetches them with GetPluginPropertyList before
    // this, while the plug-ins can still be asked.
    KVErr (*FreePluginList)(KVPluginList* list); // not the plug-ins' property lists
    // The adapter is given by its name here, while GetPluginAdapter answers the object.
    KVErr (*AddPlugin)(KVPluginList* list, const KVFileSpec* spec, const void* piplBody, const char* adapterName,
                       void* adapterInfo, KVPlugin** plugin);
    KVErr (*NewPluginListIterator)(KVPluginList* list, KVPluginListIterator** iterator);
    KVErr (*NextPlugin)(KVPluginListIterator* iterator, KVPlugin** plugin);
    KVErr (*DeletePluginListIterator)(KVPluginListIterator* iterator);
    KVErr (*GetPluginHostEntry)(KVPlugin* plugin, KVEntry* entry);
    KVErr (*GetPluginFileSpecification)(KVPlugin* plugin, KVFileSpec* spec);
    KVErr (*GetPluginPropertyList)(KVPlugin* plugin, KVPropertyList** list);
    // The pointer is untyped, so those who set and read it must agree on what it points to.
    KVErr (*GetPluginGlobals)(KVPlugin* plugin, void** globals);
    KVErr (*SetPluginGlobals)(KVPlugin* plugin, void* globals);
    KVErr (*GetPluginStarted)(KVPlugin* plugin, int32_t* flag);
    KVErr (*SetPluginStarted)(KVPlugin* plugin, int32_t flag);
    KVErr (*GetPluginSkipShutdown)(KVPlugin* plugin, int32_t* flag);
    KVErr (*SetPluginSkipShutdown)(KVPlugin* plugin, int32_t flag);
    KVErr (*GetPluginBroken)(KVPlugin* plugin, int32_t* flag);
    KVErr (*SetPluginBroken)(KVPlugin* plugin, int32_t flag);
    KVErr (*GetPluginAdapter)(KVPlugin* plugin, KVAdapter** adapter);
    KVErr (*GetPluginAdapterInfo)(KVPlugin* plugin, void** info);
    KVErr (*SetPluginAdapterInfo)(KVPlugin* plugin, void* info);
    // Leads from a plug-in to the data in one call, instead of through GetPluginPropertyList,
    // FindProperty and GetPropertyPIProperty.
    KVErr (*FindPluginProperty)(KVPlugin* plugin, int32_t vendor, int32_t key, int32_t id, const PIProperty** data);
    void* unused = nullptr;
};

struct KVAdaptersSuite {
    static constexpr char kName[] = "KV Adapters Suite";
    static constexpr int32_t kVersion = 3;

    KVErr (*AllocateAdapterList)(KVStringPool* pool, KVAdapterList** list);
    KVErr (*FreeAdapterList)(KVAdapterList* list);
    KVErr (*AddAdapter)(KVAdapterList* list, KVPlugin* plugin, const char* name, int32_t version, KVAdapter** adapter);
    // Searches by name alone; a caller that needs a certain version checks it with
    // GetAdapterVersion.
    KVErr (*FindAdapter)(KVAdapterList* list, const char* name, KVAdapter** adapter);
    KVErr (*NewAdapterListIterator)(KVAdapterList* list, KVAdapterListIterator** iterator);
    KVErr (*NextAdapter)(KVAdapterListIterator* iterator, KVAdapter** adapter);
    KVErr (*DeleteAdapterListIterator)(KVAdapterListIterator* iterator);
    KVErr (*GetAdapterPlugin)(KVAdapter* adapter, KVPlugin** plugin);
    KVErr (*GetAdapterName)(KVAdapter* adapter, const char** name);
    KVErr (*GetAdapterVersion)(KVAdapter* adapter, int32_t* version);
};

struct KVAccessInfo {
    // Naming the struct here is enough to declare it, so the pointer can be passed on without its
    // definition.
    struct ModuleRecord* module; // where its code lies, or a built-in plug-in's resources
    void* accessData;
};

struct KVAccessSuite {
    static constexpr char kName[] = "KV Access Suite";
    static constexpr int32_t kVersion = 3;

    KVErr (*AcquireAccess)(KVPlugin* plugin, KVAccess** access);   // loads its code
    KVErr (*ReleaseAccess)(KVAccess* access);                      // the code stays until a flush
    KVErr (*GetPluginAccess)(KVPlugin* plugin, KVAccess** access); // null while it is not loaded
    KVErr (*GetAccessPlugin)(KVAccess* access, KVPlugin** plugin);
    KVErr (*GetAccessEntry)(KVAccess* access, KVEntry* entry);
    KVErr (*GetAccessRefCount)(KVAccess* access, int32_t* count);
    KVErr (*GetAccessInfo)(KVAccess* access, KVAccessInfo* info);
    KVErr (*GetPluginAccessData)(KVPlugin* plugin, void** data);
    KVErr (*SetPluginAccessData)(KVPlugin* plugin, void* data);
    // Takes an access, so AcquireAccess comes first, and ReleaseAccess once the call is over. As
    // with SendMessage, there are two errors to look at, the returned one and `result`.
    KVErr (*CallPlugin)(KVAccess* access, const char* caller, const char* selector, void* message, KVErr* result);
    KVErr (*GetCurrentPlugin)(KVPlugin** plugin);
    // Whoever changes it just for a while reads the former one with GetCurrentPlugin first, to put
    // it back.
    KVErr (*SetCurrentPlugin)(KVPlugin* plugin);
};

// An internal version of 0 asks for the highest.
struct KVSuitesSuite {
    // Unlike those of KVBasicSuite, these functions work on a given list and tell an API version
    // from an internal one.
    static constexpr char kName[] = "KV Suites Suite";
    static constexpr int32_t kVersion = 2;

    KVErr (*AllocateSuiteList)(KVStringPool* pool, KVPluginList* plugins, KVSuiteList** list);
    KVErr (*FreeSuiteList)(KVSuiteList* list);
    KVErr (*AddSuite)(KVSuiteList* list, KVPlugin* provider, const char* name, int32_t apiVersion,
                      int32_t internalVersion, const void* procs, KVSuite** suite);
    KVErr (*AcquireSuite)(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion,
                          const void** procs);
    // Takes the same list, name and versions as the acquisition that it undoes.
    KVErr (*ReleaseSuite)(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion);
    KVErr (*FindSuite)(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion,
                       KVSuite** suite);
    KVErr (*NewSuiteListIterator)(KVSuiteList* list, KVSuiteListIterator** iterator);
    KVErr (*NextSuite)(KVSuiteListIterator* iterator, KVSuite** suite);
    KVErr (*DeleteSuiteListIterator)(KVSuiteListIterator* iterator);
    KVErr (*GetSuiteHost)(KVSuite* suite, KVPlugin** provider);
    KVErr (*GetSuiteName)(KVSuite* suite, const char** name);
    KVErr (*GetSuiteAPIVersion)(KVSuite* suite, int32_t* version);
    KVErr (*GetSuiteInternalVersion)(KVSuite* suite, int32_t* version);
    KVErr (*GetSuiteProcs)(KVSuite* suite, const void** procs);
    KVErr (*GetSuiteAcquireCount)(KVSuite* suite, int32_t* count);
};

struct KVInterfaceSuite {
    static constexpr char kName[] = "KV Interface Suite";
    static constexpr int32_t kVersion = 2;

    // The plug-in's answer goes to `result`; the call's own says whether the message arrived.
    KVErr (*SendMessage)(KVPlugin* plugin, const char* caller, const char* selector, void* message, KVErr* result);
    // Comes before SendMessage, and EmptyMessage after it. PlugInMain receives an untyped pointer
    // and may read it as a KVMessageHeader, so a message has to begin with its header.
    KVErr (*SetupMessage)(KVPlugin* plugin, KVMessageHeader* header);
    KVErr (*EmptyMessage)(KVPlugin* plugin, KVMessageHeader* header); // keeps the globals
    KVErr (*StartSuiteExporter)(KVPluginList* list, const char* name, int32_t apiVersion, int32_t* started);
};

struct KVRuntimeSuite {
    static constexpr char kName[] = "KV Runtime Suite";
    static constexpr int32_t kVersion = 4;

    KVErr (*GetRuntimeStringPool)(KVStringPool** pool);
    // The answer fits the first parameter of KVSuitesSuite's AcquireSuite and FindSuite. This
    // suite has no function that gives a list back.
    KVErr (*GetRuntimeSuiteList)(KVSuiteList** list);
    KVErr (*GetRuntimeFileList)(KVFileList** list);
    KVErr (*GetRuntimePluginList)(KVPluginList** list);
    KVErr (*GetRuntimeAdapterList)(KVAdapterList** list);
    KVErr (*GetRuntimeHostProcs)(KVHostProcs** procs);
    KVErr (*GetPluginsFolder)(KVFileSpec* spec);
    KVErr (*GetHostFileSpecification)(KVFileSpec* spec);
};

struct KVCachesSuite {
    static constexpr char kName[] = "KV Caches Suite";
    static constexpr int32_t kVersion = 2;

    // This is the flush that released code waits for: giving up the last access with ReleaseAccess
    // does not unload it yet.
    KVErr (*FlushCaches)(KVFlushProc flushProc, int32_t* flushed); // null unloads all that nobody holds
};
