/*
 * Brings the plug-in core up and down around one global record, kvCore. KVInit settles the host's
 * procedures and then builds the string pool, the protocol's texts, the lists, the core's suites
 * and the native adapter, in that order, because later steps use what earlier ones made.
 * KVStartupPlugins then starts the adapters; KVShutdownPlugins and the last KVTerminate undo this
 * in two stages, foreign adapters before the native one. Errors, failed assertions and reports go
 * out through the host's procedures, which kvCore holds from the start.
 */
#include "App/PlugIn/Core/KVCore.h"

#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Core/KVAdapterMain.h"
#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/KVFiles.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "App/PlugIn/Core/KVStringPool.h"
#include "App/PlugIn/Core/KVSuites.h"
#include "Platform/Kernel/Files/Paths.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>

// What a host gets for each procedure it leaves null. With these, a failed assertion ends the
// program with exit status 0, while raised errors and reports go unheard.
static constexpr KVHostProcs kDefaultProcs = {
    .allocateBlock = [](int32_t size, void*) { return std::malloc(size); },
    .freeBlock = [](void* block, void*) { std::free(block); },
    .reallocateBlock = [](void* block, int32_t size, void*) { return std::realloc(block, size); },
    .allocateRecord = [](int32_t size, void*) { return std::malloc(size); },
    .freeRecord = [](void* block, void*) { std::free(block); },
    .reallocateRecord = [](void* block, int32_t size, void*) { return std::realloc(block, size); },
    .pluginStarted = [](KVPlugin*, void*) {},
    .pluginStopped = [](KVPlugin*, void*) {},
    .assertionFailed = [](const char*, void*) { std::exit(0); },
    .raise = [](KVErr, void*) {},
    .report = [](const char*, void*) {},
    .newStringPool = KVNewStringPool,
    .disposeStringPool = KVDisposeStringPool,
    .makeUniqueString = KVMakeUniqueStringDefault,
    .skipFile = KVSkipFileDefault,
    .vetoStart = [](KVPlugin*) { return 0; },
};

// A copy that can be written to, as kvCore.host points to a record that FillInDefaults changes;
// the constant stays as the source of the defaults.
static KVHostProcs ownProcs = kDefaultProcs;
// The host is set here already, so that KVAssert and KVRaise can be called before the first
// KVInit.
KVCoreState kvCore = {.host = &ownProcs, .pluginsFolder = {}};

KVErr KVRaise(KVErr error)
{
    // If the host lets the program go on, kKVNoError is still raised and returned, and the caller
    // would take its failure for a success.
    KVAssert(error != kKVNoError, "throwing kKVNoError");
    kvCore.host->raise(error, kvCore.host->hostData);
    return error;
}

bool KVAssert(bool condition, const char* message)
{
    if (!condition)
        kvCore.host->assertionFailed(message, kvCore.host->hostData);
    return condition;
}

void KVReport(const char* message)
{
    kvCore.host->report(message, kvCore.host->hostData);
}

void KVExplain(const KVFileSpec& plugIn, const std::string& whatIsWrong)
{
    std::fprintf(stderr, "%s %s\n", RealPath(plugIn.path).c_str(), whatIsWrong.c_str());
}

std::string KVErrorText(KVErr code)
{
    // The highest byte comes first: 0x41424344 gives "ABCD". The code 5 gives the bytes 0, 0, 0
    // and 5, which cannot be printed, so the answer is "5".
    const std::string characters = {char(code >> 24), char(code >> 16), char(code >> 8), char(code)};
    // Taken as unsigned, because isprint is undefined for the negative values that a plain char
    // may have.
    const bool isReadable = std::ranges::all_of(characters, [](unsigned char each) { return std::isprint(each); });
    return isReadable ? characters : std::to_string(code);
}

// Empty when it does not fit: a path that was cut would name another file.
KVErr KVGetHostFileSpec(KVFileSpec* spec)
{
    // One byte longer than spec->path, so that a name too long for the record is still too long
    // for it after being cut to this buffer.
    char module[sizeof spec->path + 1];
    GetModuleFileNameA(nullptr, module, sizeof module);
    if (!GetFullPathNameA(module, sizeof spec->path, spec->path, nullptr))
        *spec = {};
    return kKVNoError;
}

// Writes into the host's own record. Each field is filled by itself, so a host that brings its own
// allocator must give the allocating, freeing and reallocating procedures together, or its blocks
// would end in std::free.
static void FillInDefaults(KVHostProcs& procs)
{
    using P = KVHostProcs;
    const auto fill = [&](auto... field) {
        ((procs.*field = procs.*field ? procs.*field : kDefaultProcs.*field), ...);
    };
    // A new procedure must be added here and to kDefaultProcs, or it stays null. sharedStringPool
    // and resolveShortcut are left out on purpose: null has a meaning there, and their users test
    // for it.
    fill(&P::allocateBlock, &P::freeBlock, &P::reallocateBlock, &P::allocateRecord, &P::freeRecord,
         &P::reallocateRecord, &P::pluginStarted, &P::pluginStopped, &P::assertionFailed, &P::raise, &P::report,
         &P::newStringPool, &P::disposeStringPool, &P::makeUniqueString, &P::skipFile, &P::vetoStart);
}

// Each row pairs a text with its place in kvCore.text. A member of KVProtocol without a row would
// stay null and match no message.
static KVErr MakeProtocolUnique()
{
    KVProtocol& text = kvCore.text;
    const std::pair<const char*, const char**> texts[] = {
        {kKVPropertiesCaller, &text.properties},
        {kKVAcquireSelector, &text.acquire},
        {kKVReleaseSelector, &text.release},
        {kKVInterfaceCaller, &text.interface},
        {kKVStartupSelector, &text.startup},
        {kKVShutdownSelector, &text.shutdown},
        {kKVAboutSelector, &text.about},
        {kKVAdaptersCaller, &text.adapters},
        {kKVStartUpAdapterSelector, &text.startUpAdapter},
        {kKVShutDownAdapterSelector, &text.shutDownAdapter},
        {kKVDisposeInfoSelector, &text.disposeInfo},
        {kKVFindPropertySelector, &text.findProperty},
        {kKVFlushSelector, &text.flush},
        {kKVAcquireSuiteSelector, &text.acquireSuite},
        {kKVReleaseSuiteSelector, &text.releaseSuite},
        {kKVAccessCaller, &text.access},
        {kKVReloadSelector, &text.reload},
        {kKVUnloadSelector, &text.unload},
        {kKVNativeAdapter, &text.nativeAdapter},
        {kKVFlushAccessCaller, &text.flushAccess},
    };
    for (const auto& [string, unique] : texts) {
        if (const KVErr error = KVMakeUniqueString(nullptr, string, unique))
            return error;
    }
    return kKVNoError;
}

// After the first error the remaining steps are skipped, and their lists stay null, which
// FreeGlobalLists allows for.
static KVErr MakeGlobalLists()
{
    kvCore.pool = kvCore.host->sharedStringPool;
    KVErr error = kvCore.pool ? kKVNoError : kvCore.host->newStringPool(&kvCore.pool);
    error = error ? error : MakeProtocolUnique();
    error = error ? error : kKVFiles.AllocateFileList(&kvCore.files);
    error = error ? error : kKVAdapters.AllocateAdapterList(nullptr, &kvCore.adapters);
    error = error ? error : kKVPlugins.AllocatePluginList(nullptr, &kvCore.plugins);
    error = error ? error : kKVSuites.AllocateSuiteList(nullptr, nullptr, &kvCore.suites);
    return error ? error : KVAddCoreSuites();
}

// Also clears up after a KVInit that failed halfway, hence the tests for null. The plug-ins go
// before the adapters they point to, and the string pool goes last.
static void FreeGlobalLists()
{
    KVForgetAccesses();
    if (kvCore.plugins) {
        // Freeing the list frees only the records in it, so the property lists they own must go
        // first.
        KVFreePluginProperties(*kvCore.plugins);
        kKVPlugins.FreePluginList(kvCore.plugins);
    }
    if (kvCore.adapters)
        kKVAdapters.FreeAdapterList(kvCore.adapters);
    if (kvCore.files)
        kKVFiles.FreeFileList(kvCore.files);
    if (kvCore.suites)
        kKVSuites.FreeSuiteList(kvCore.suites);
    // A shared pool belongs to the host and is left to it.
    if (kvCore.pool && kvCore.pool != kvCore.host->sharedStringPool)
        kvCore.host->disposeStringPool(kvCore.pool);
    // Back to a count of zero, so that KVInit can start afresh. The host is kept for assertions
    // that come later.
    kvCore = {.host = kvCore.host, .pluginsFolder = {}};
}

// The adapter must be in its list first, because KVAddHostPlugin looks it up by name. The plug-in
// that serves it is the program's own KVAdapterMain.
static KVErr AddNativeAdapter()
{
    KVAdapter* adapter = nullptr;
    if (const KVErr error = kKVAdapters.AddAdapter(nullptr, nullptr, kKVNativeAdapter, 1, &adapter))
        return error;
    return KVAddHostPlugin(nullptr, KVAdapterMain, nullptr, kKVNativeAdapter, nullptr, &adapter->plugin);
}

KVErr KVInit(KVHostProcs* procs, const KVFileSpec* pluginsFolder, uint32_t flags)
{
    // The arguments of a further call are ignored; it only has to be matched by one more
    // KVTerminate.
    if (kvCore.initCount > 0) {
        ++kvCore.initCount;
        return kKVNoError;
    }
    kvCore.host = procs ? procs : &ownProcs;
    FillInDefaults(*kvCore.host);

    // A copy, because adding it may replace a shortcut with its target. kvCore.pluginsFolder gets
    // the folder as the caller gave it.
    KVFileSpec folder = pluginsFolder ? *pluginsFolder : KVFileSpec();
    // Comes before the lists, so that their records are already allocated with debugging on.
    KVErr error = flags & kKVDebugBlocks ? kKVBlockDebug.SetDebug(1) : kKVNoError;
    error = error ? error : MakeGlobalLists();
    if (!error && pluginsFolder)
        error = kKVFiles.AddFiles(nullptr, &folder);
    error = error ? error : AddNativeAdapter();
    error = error ? error : kKVBasic.Acquire(kvCore.basic);
    if (error) {
        FreeGlobalLists();
        return error;
    }
    kvCore.pluginsFolder = pluginsFolder ? *pluginsFolder : KVFileSpec();
    // Set only after everything has succeeded: a failed KVInit leaves zero and needs no
    // KVTerminate.
    kvCore.initCount = 1;
    return kKVNoError;
}

// Starts over from the first adapter after each one started. If A adds C while it starts, the next
// round passes over A by its flag and still reaches C and B, wherever they now stand.
KVErr KVStartupPlugins()
{
    KVAdapter* adapter = kvCore.adapters ? kvCore.adapters->first : nullptr;
    while (adapter) {
        if (adapter->isStarted || !adapter->plugin) {
            adapter = adapter->next;
            continue;
        }
        // Set before the message is sent, so that the next round, or a call from within the start,
        // does not start it again. It stays set after an error too.
        adapter->isStarted = true;
        KVAdapterMessage message;
        const KVErr error = KVSendToAdapter(*adapter, kvCore.text.startUpAdapter, message);
        if (error && error != KVErrBusy)
            return error;
        adapter = kvCore.adapters->first; // plug-ins that start may add adapters, and looking for one reorders them
    }
    return kKVNoError;
}

// Needs the adapter list, so both callers check initCount first. isStarted is left as it is, which
// lets the shutdown message and the later dispose message reach the same adapters. An error other
// than KVErrBusy stops the round.
static KVErr TellForeignAdapters(const char* selector)
{
    for (KVAdapter* adapter = kvCore.adapters->first; adapter; adapter = adapter->next) {
        if (!adapter->isStarted || !adapter->plugin || adapter->IsNative())
            continue;
        KVAdapterMessage message;
        message.flushProc = KVFlushAlways;
        const KVErr error = KVSendToAdapter(*adapter, selector, message);
        if (error && error != KVErrBusy)
            return error;
    }
    return kKVNoError;
}

KVErr KVShutdownPlugins()
{
    if (kvCore.initCount == 0)
        return kKVNoError;
    // Stays true until FreeGlobalLists resets the state.
    kvCore.isShuttingDown = true;
    return TellForeignAdapters(kvCore.text.shutDownAdapter);
}

static KVErr KVDisposeAdapterInfo()
{
    return TellForeignAdapters(kvCore.text.disposeInfo);
}

// The adapter is there, as KVInit does not succeed without it. Errors are dropped, so that the
// core is taken down regardless.
static void KVShutdownNativeAdapter()
{
    KVAdapter* adapter = nullptr;
    kKVAdapters.FindAdapter(nullptr, kvCore.text.nativeAdapter, &adapter);
    KVAdapterMessage message;
    message.flushProc = KVFlushAlways;
    KVSendToAdapter(*adapter, kvCore.text.shutDownAdapter, message);
    KVSendToAdapter(*adapter, kvCore.text.disposeInfo, message);
}

// After two calls of KVInit, the first call here only lowers the count from 2 to 1, and the second
// takes the core down. It does not send foreign adapters the shutdown message; KVShutdownPlugins
// has to come before it for that.
KVErr KVTerminate()
{
    if (!KVAssert(kvCore.initCount > 0, "Kivvet already terminated"))
        return kKVNoError;
    if (kvCore.initCount > 1) {
        --kvCore.initCount;
        return kKVNoError;
    }
    // On an error the count is still 1 and everything still stands, so the call can be repeated.
    if (const KVErr error = KVDisposeAdapterInfo())
        return error;
    KVShutdownNativeAdapter();
    kKVBasic.Release(kvCore.basic);
    FreeGlobalLists();
    return kKVNoError;
}

// Binds KVGet to kvCore, since the suite's functions take only the place for the value.
template<auto field, class Value>
static KVErr GetRuntime(Value* value)
{
    return KVGet<field>(&kvCore, value);
}

const KVRuntimeSuite kKVRuntime = {
    .GetRuntimeStringPool = GetRuntime<&KVCoreState::pool>,
    .GetRuntimeSuiteList = GetRuntime<&KVCoreState::suites>,
    .GetRuntimeFileList = GetRuntime<&KVCoreState::files>,
    .GetRuntimePluginList = GetRuntime<&KVCoreState::plugins>,
    .GetRuntimeAdapterList = GetRuntime<&KVCoreState::adapters>,
    .GetRuntimeHostProcs = GetRuntime<&KVCoreState::host>,
    .GetPluginsFolder = GetRuntime<&KVCoreState::pluginsFolder>,
    .GetHostFileSpecification = KVGetHostFileSpec,
};
