#pragma once

#include "App/PlugIn/Core/KVList.h"
#include "Platform/Kernel/Modules/Modules.h"

// A file with a PiPL resource, or a built-in plug-in whose entry lies in the program.
struct KVPlugin {
    static constexpr char kTag[] = "an KVPlugin";

    // One of our own properties as its list has it, without asking the plug-in; null when there are no data.
    const PIProperty* ListedProperty(int32_t key) const;

    KVPlugin* next;
    KVFileSpec spec;
    KVEntry hostEntry;       // of a built-in plug-in
    ModuleHandle hostModule; // and where its resources are
    KVPropertyList* properties;
    bool isStarted;
    bool isBroken; // its code did not load
    bool providesSuites;
    bool isInAccessCall;
    bool isInInterfaceCall; // or in a call for its properties
    bool skipsShutdown;
    void* globals;
    KVAdapter* adapter;
    void* adapterInfo;
    void* accessData;
};

// The newest first.
struct KVPluginList : KVList<KVPlugin> {
    static constexpr char kTag[] = "an KVPluginList";

    static KVPluginList* OrGlobal(KVPluginList* list) { return list ? list : kvCore.plugins; }

    KVStringPool* pool = nullptr;
};

struct KVPluginListIterator : KVIterator<KVPlugin, KVErrStaleIterator::plugins> {
    static constexpr char kTag[] = "an KVPluginListIterator";
};

extern const KVPluginsSuite kKVPlugins;

bool KVIsNativePlugin(const KVPlugin& plugin);

// Asks it at once which suites it exports.
KVErr KVAddHostPlugin(KVPluginList* list, KVEntry hostEntry, ModuleHandle hostModule, const char* adapterName,
                      void* adapterInfo, KVPlugin** plugin);

// Asks a native plug-in for a property, and keeps a copy of what it answers in its list. `answer` is the plug-in's.
KVErr KVFetchProperty(KVPlugin& plugin, int32_t vendor, int32_t key, int32_t id, const PIProperty** data,
                      KVErr* answer);

void KVFreePluginProperties(KVPluginList& list);
