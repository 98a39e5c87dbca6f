#pragma once

#include "App/PlugIn/Core/KVList.h"

struct KVSuite {
    static constexpr char kTag[] = "an KVSuite";

    KVSuite* next;
    KVPlugin* provider; // null for those of the core
    const char* name;   // unique
    int32_t apiVersion;
    int32_t internalVersion; // tells implementations of one interface apart
    const void* procs;
    int32_t acquireCount;
    KVAccess* access; // keeps the provider loaded while the suite is acquired
};

struct KVSuiteList : KVList<KVSuite> {
    static constexpr char kTag[] = "an KVSuiteList";

    static KVSuiteList* OrGlobal(KVSuiteList* list) { return list ? list : kvCore.suites; }

    KVStringPool* pool = nullptr;
    KVPluginList* plugins = nullptr; // where exporters are looked for
};

struct KVSuiteListIterator : KVIterator<KVSuite, KVErrStaleIterator::suites> {
    static constexpr char kTag[] = "an KVSuiteListIterator";
};

extern const KVSuitesSuite kKVSuites;
extern const KVBasicSuite kKVBasic;

// A table under the name and version of its type.
struct PublishedSuite {
    template<class Suite>
    constexpr PublishedSuite(const Suite& suite) : name(Suite::kName),
                                                   version(Suite::kVersion),
                                                   procs(&suite)
    {
    }

    // To the global list, with internal version 1.
    KVErr Add(KVPlugin* provider) const;

    const char* name;
    int32_t version;
    const void* procs;
};

KVErr KVAddCoreSuites();
