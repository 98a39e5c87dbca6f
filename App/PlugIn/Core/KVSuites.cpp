/*
 * Registers tables of procedures under a name and two versions, and lends them out by count. A
 * request goes through FindSuite, which makes the name unique, searches the list and, failing
 * that, starts the plug-ins that export the suite and searches again. AcquireSuite then secures
 * the provider: a native plug-in by an access held as long as the count is above 0, one of another
 * adapter by a message to that adapter. ReleaseSuite undoes this. A null list stands for the
 * global one, and KVAddCoreSuites fills that with the core's own tables.
 */
#include "App/PlugIn/Core/KVSuites.h"

#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/KVFiles.h"
#include "App/PlugIn/Core/KVProperties.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "App/PlugIn/Core/KVStringPool.h"

#include <cstdio>
#include <cstring>
#include <utility>

// As a request it means the highest internal version there is. AddSuite therefore refuses it as
// the version of a suite.
static constexpr int32_t kHighestVersion = 0;

static KVErr AllocateSuiteList(KVStringPool* pool, KVPluginList* plugins, KVSuiteList** list)
{
    if (const KVErr error = KVNew(list))
        return error;
    (*list)->pool = pool;
    (*list)->plugins = plugins;
    return kKVNoError;
}

static KVErr AddSuite(KVSuiteList* list, KVPlugin* provider, const char* name, int32_t apiVersion,
                      int32_t internalVersion, const void* procs, KVSuite** suite)
{
    *suite = nullptr;
    if (internalVersion == kHighestVersion)
        return KVRaise(KVErrBadInternalVersion);
    list = KVSuiteList::OrGlobal(list);
    // From here on `name` is the pool's copy. KVFindSuiteInList compares addresses, so a suite
    // stored under another copy would not be found.
    if (const KVErr error = KVMakeUniqueString(list->pool, name, &name))
        return error;
    if (const KVErr error = KVNew(suite))
        return error;
    **suite = {nullptr, provider, name, apiVersion, internalVersion, procs, 0, nullptr};
    list->AddFirst(*suite);
    if (provider)
        provider->providesSuites = true;
    return kKVNoError;
}

// The name must come from the list's pool. With internal versions 1 and 3 in the list, a request
// for 0 gives 3, one for 1 gives 1, and one for 2 gives null.
static KVSuite* KVFindSuiteInList(KVSuiteList& list, const char* name, int32_t apiVersion, int32_t internalVersion)
{
    KVSuite* found = nullptr;
    for (KVSuite* suite = list.first; suite; suite = suite->next) {
        if (suite->name != name || suite->apiVersion != apiVersion)
            continue;
        const bool isBetter = internalVersion == kHighestVersion
                                  ? !found || suite->internalVersion >= found->internalVersion
                                  : !found && suite->internalVersion == internalVersion;
        if (isBetter)
            found = suite;
    }
    // Moved after the loop, as the search is still following the links before that. The order of
    // the list thus changes with each successful search.
    if (found)
        list.MoveToFront(found);
    return found;
}

// Finding nothing is no error here: the result is then success with a null suite, which the caller
// must test for.
static KVErr FindSuite(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion,
                       KVSuite** suite)
{
    *suite = nullptr;
    list = KVSuiteList::OrGlobal(list);
    if (const KVErr error = KVMakeUniqueString(list->pool, name, &name))
        return error;
    *suite = KVFindSuiteInList(*list, name, apiVersion, internalVersion);
    if (*suite)
        return kKVNoError;
    int32_t started = 0;
    // A plug-in may add its suites while it starts, so the list is searched again. That search
    // decides, whatever `started` says.
    if (const KVErr error = kKVInterface.StartSuiteExporter(list->plugins, name, apiVersion, &started))
        return error;
    *suite = KVFindSuiteInList(*list, name, apiVersion, internalVersion);
    return kKVNoError;
}

static KVErr ReportMissing(const char* name, int32_t apiVersion)
{
    const KVPlugin* const asker = KVCurrentPlugin();
    // Room for a path and some more; snprintf cuts off what does not fit.
    char text[2 * sizeof(KVFileSpec)];
    std::snprintf(text, sizeof text, "Suite not found: %s asked for %s version %ld", asker ? asker->spec.path : "NULL",
                  name, long{apiVersion});
    KVReport(text);
    // With no plug-in running there is nobody to hold the explanation against, so the report alone
    // is made.
    if (asker)
        KVExplain(asker->spec,
                  std::string("asked for a suite that is not here: ") + name + ' ' + std::to_string(apiVersion));
    return KVRaise(KVErrSuiteNotFound);
}

static bool IsForeign(const KVSuite& suite)
{
    // The core's own suites have no provider, and for them no adapter is asked.
    return suite.provider && !KVIsNativePlugin(*suite.provider);
}

static KVAdapterMessage MessageAbout(KVSuiteList* list, KVSuite& suite)
{
    return {.header = {}, .suiteList = KVSuiteList::OrGlobal(list), .suite = &suite, .provider = suite.provider};
}

static KVErr AcquireFromAdapter(KVSuiteList* list, KVSuite& suite)
{
    KVAdapterMessage message = MessageAbout(list, suite);
    KVErr answer = kKVNoError;
    if (const KVErr error = KVSendToAdapter(*suite.provider->adapter, kvCore.text.acquireSuite, message, &answer))
        return error;
    // The adapter has to confirm the acquisition in the message; an answer without error is not
    // enough.
    if (!message.acquired)
        return KVErrSuiteNotFound;
    // An adapter may supply the table only now. If it gives none, the one from AddSuite stays.
    if (message.procs)
        suite.procs = message.procs;
    return answer;
}

static KVErr AcquireSuite(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion,
                          const void** procs)
{
    *procs = nullptr;
    KVSuite* suite = nullptr;
    KVErr error = FindSuite(list, name, apiVersion, internalVersion, &suite);
    if (error)
        return error;
    if (!suite)
        return ReportMissing(name, apiVersion);

    if (IsForeign(*suite))
        error = AcquireFromAdapter(list, *suite);
    else if (suite->provider && suite->acquireCount == 0)
        error = kKVAccess.AcquireAccess(suite->provider, &suite->access);
    if (error)
        return error;
    // Counted after all that can fail, so a failed acquisition must not be followed by a release.
    ++suite->acquireCount;
    *procs = suite->procs;
    return kKVNoError;
}

static KVErr ReleaseSuite(KVSuiteList* list, const char* name, int32_t apiVersion, int32_t internalVersion)
{
    KVSuite* suite = nullptr;
    if (const KVErr error = FindSuite(list, name, apiVersion, internalVersion, &suite))
        return error;
    if (!suite)
        return KVRaise(KVErrSuiteNotFound);
    // Keeps the count from falling below 0 when a suite is released more often than it was
    // acquired.
    if (suite->acquireCount < 1)
        return KVRaise(KVErrSuiteReleased);

    --suite->acquireCount;
    if (IsForeign(*suite)) {
        KVAdapterMessage message = MessageAbout(list, *suite);
        KVErr ignored = kKVNoError;
        // The adapter's answer goes into `ignored`, so an error returned here is one of the
        // sending. The count is lowered in either case.
        return KVSendToAdapter(*suite->provider->adapter, kvCore.text.releaseSuite, message, &ignored);
    }
    if (suite->acquireCount == 0 && suite->access)
        return kKVAccess.ReleaseAccess(std::exchange(suite->access, nullptr));
    return kKVNoError;
}

const KVSuitesSuite kKVSuites = {
    .AllocateSuiteList = AllocateSuiteList,
    .FreeSuiteList = KVFreeList,
    .AddSuite = AddSuite,
    .AcquireSuite = AcquireSuite,
    .ReleaseSuite = ReleaseSuite,
    .FindSuite = FindSuite,
    .NewSuiteListIterator = KVNewIterator,
    .NextSuite = KVNextItem,
    .DeleteSuiteListIterator = KVDeleteIterator,
    .GetSuiteHost = KVGet<&KVSuite::provider>,
    .GetSuiteName = KVGet<&KVSuite::name>,
    .GetSuiteAPIVersion = KVGet<&KVSuite::apiVersion>,
    .GetSuiteInternalVersion = KVGet<&KVSuite::internalVersion>,
    .GetSuiteProcs = KVGet<&KVSuite::procs>,
    .GetSuiteAcquireCount = KVGet<&KVSuite::acquireCount>,
};

// The short form for plug-ins: suites come from the global list in their highest internal version,
// and blocks are made with an empty text in place of a tag.
const KVBasicSuite kKVBasic = {
    .AcquireSuite = [](const char* name, int32_t version,
                       const void** procs) { return AcquireSuite(nullptr, name, version, kHighestVersion, procs); },
    .ReleaseSuite = [](const char* name,
                       int32_t version) { return ReleaseSuite(nullptr, name, version, kHighestVersion); },
    .IsEqual = [](const char* a, const char* b) -> int32_t { return std::strcmp(a, b) == 0; },
    .AllocateBlock = [](int32_t size, void** block) { return kKVBlocks.AllocateBlock(size, "", block); },
    .FreeBlock = [](void* block) { return kKVBlocks.FreeBlock(block); },
    .ReallocateBlock = [](void* block, int32_t size,
                          void** result) { return kKVBlocks.ReallocateBlock(block, size, "", result); },
    .SuiteUnloaded =
        [] {
            KVAssert(false, "Suite Unloaded");
            return kKVNoError;
        },
};

KVErr PublishedSuite::Add(KVPlugin* provider) const
{
    KVSuite* suite = nullptr;
    // The internal version is 1 because AddSuite refuses 0. The suite it hands back is not needed
    // here.
    return AddSuite(nullptr, provider, name, version, 1, procs, &suite);
}

KVErr KVAddCoreSuites()
{
    // Each table turns into a PublishedSuite, which takes name and version from the table's type
    // and keeps a pointer to it. The tables must therefore outlive the list.
    const PublishedSuite suites[] = {kKVAccess,  kKVAdapters, kKVBasic,     kKVBlocks,  kKVBlockDebug,
                                     kKVCaches,  kKVFiles,    kKVInterface, kKVPlugins, kKVProperties,
                                     kKVRuntime, kKVStrings,  kKVSuites};
    for (const PublishedSuite& suite : suites) {
        if (const KVErr error = suite.Add(nullptr))
            return error;
    }
    return kKVNoError;
}
