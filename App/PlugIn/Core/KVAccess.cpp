/*
 * Loads the code of native plug-ins, calls their entry functions and unloads them again. Acquiring
 * reuses the access of a plug-in or loads its code and sends the reload message; releasing merely
 * lowers the count. Unloading is left to a dispose or flush, which first sends the unload message
 * and respects an objection. The list is kept in order of last use, and currentPlugin tells whose
 * code is running.
 */
#include "App/PlugIn/Core/KVAccess.h"

#include "App/PlugIn/Core/KVExceptions.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "App/PlugIn/Core/PiPL.h"
#include "App/System/ScopedValue.h"
#include "Platform/Kernel/Files/Paths.h"

#include <csetjmp>
#include <cxxabi.h>
#include <exception>
#include <set>
#include <string>

static constexpr KVErr kHasThrown = FourCC("Thrw"); // the answer of a plug-in that has let out an exception

static KVList<KVAccess> accesses; // the one acquired last comes first
static KVPlugin* currentPlugin = nullptr;

KVAccess* KVAccessOf(const KVPlugin& plugin)
{
    return accesses.Find([&](const KVAccess& access) { return access.plugin == &plugin; });
}

KVPlugin* KVCurrentPlugin()
{
    return currentPlugin;
}

// The return value reports no error even if the call goes wrong; what the plug-in answered is in
// *result. An exception from its code is stopped here and turned into kHasThrown, so it does not
// travel through the core.
static KVErr CallPlugin(KVAccess* access, const char* caller, const char* selector, void* message, KVErr* result)
{
    const ScopedValue called(currentPlugin, access->plugin);
    try {
        *result = access->entry(caller, selector, message);
    } catch (...) {
        *result = kHasThrown;
        KVNameException(RealPath(access->plugin->spec.path));
    }
    return kKVNoError;
}

// A plug-in's objection is raised.
static KVErr KVSendAccessMessage(KVAccess* access, const char* selector)
{
    KVPlugin& plugin = *access->plugin;
    KVAccessMessage message;
    // A started plug-in is told it is running even during shutdown; the other two states are for
    // plug-ins not started yet or already stopped.
    message.state = plugin.isStarted ? kKVRunning : kvCore.isShuttingDown ? kKVShuttingDown : kKVStartingUp;
    KVErr answer = kKVNoError;
    // Keeps KVFlushAccesses from unloading this plug-in if a flush happens while its code is still
    // handling the message.
    plugin.isInAccessCall = true;
    kKVInterface.SetupMessage(&plugin, &message.header);
    CallPlugin(access, kvCore.text.access, selector, &message, &answer);
    kKVInterface.EmptyMessage(&plugin, &message.header);
    plugin.isInAccessCall = false;
    return answer ? KVRaise(answer) : kKVNoError;
}

static void KVUnloadPluginCode(KVAccess& access)
{
    // A built-in plug-in's module was not loaded here, so it is not freed here either.
    if (!access.plugin->hostEntry && KVAssert(access.module, "bad kivvet access"))
        FreeLibrary(access.module);
}

// Loading runs code of the plug-in already. Most systems' loaders let no exception through, and it would end the
// program there. So the loader is left by a jump. Its lock stays with this thread, the only one that loads any.
static std::jmp_buf beforeLoading;
static const KVFileSpec* loading = nullptr;

// What was left half loaded would not begin anew, for another plug-in in the same file.
static std::set<std::string>& LeftHalfLoaded()
{
    // Allocated and never deleted, so the set outlives static destruction and can be used until
    // the process ends.
    static auto& paths = *new std::set<std::string>;
    return paths;
}

// Only while its exception is caught, if there is one.
static void GiveUpLoading()
{
    LeftHalfLoaded().insert(loading->path);
    if (!std::current_exception())
        return KVExplain(*loading, "wanted to end the program");
    try {
        KVNameException(RealPath(loading->path));
    } catch (...) {
        // it has been named
    }
}

// Serves as the terminate handler, which takes no arguments and must not return, so the file comes
// from `loading`. The exception has to be named before its catch is ended. The jump then makes
// setjmp in LoadModule answer 1.
[[noreturn]] static void LeaveLoader()
{
    GiveUpLoading();
    if (std::current_exception())
        abi::__cxa_end_catch(); // or the exception would count as caught for ever
    std::longjmp(beforeLoading, 1);
}

// Covers loaders that do let the exception through; with the others LeaveLoader gets control
// instead.
static ModuleHandle LoadOrGiveUp()
{
    try {
        return LoadLibraryA(loading->path);
    } catch (...) {
        GiveUpLoading();
        return nullptr;
    }
}

static ModuleHandle LoadModule(const KVFileSpec& spec)
{
    if (LeftHalfLoaded().contains(spec.path))
        return nullptr;
    loading = &spec;
    const std::terminate_handler before = std::set_terminate(LeaveLoader);
    // The first pass answers 0 and goes on to load; a jump from LeaveLoader comes back here with
    // 1. `before` is not changed after setjmp, so its value is still good then, and both ways out
    // restore the old handler.
    if (setjmp(beforeLoading) != 0) {
        std::set_terminate(before);
        return nullptr;
    }
    const ModuleHandle module = LoadOrGiveUp();
    std::set_terminate(before);
    return module;
}

static KVErr KVLoadPluginCode(KVAccess& access)
{
    const KVPlugin& plugin = *access.plugin;
    if (plugin.hostEntry) {
        access.entry = plugin.hostEntry;
        access.module = plugin.hostModule;
        return kKVNoError;
    }
    const char* const entryName = PropertyText(plugin.ListedProperty(kKVEntryProperty));
    // A plug-in that names no entry function is not loaded at all and ends in the same error as a
    // failed load.
    access.module = entryName ? LoadModule(plugin.spec) : nullptr;
    if (!access.module)
        return KVRaise(KVErrCannotLoad);
    access.entry = reinterpret_cast<KVEntry>(GetProcAddress(access.module, entryName));
    if (access.entry)
        return kKVNoError;
    KVExplain(plugin.spec, std::string("has no function ") + entryName);
    KVUnloadPluginCode(access);
    return KVRaise(KVErrCannotLoad);
}

static KVErr KVNewAccess(KVPlugin& plugin, KVAccess** access)
{
    if (const KVErr error = KVNew(access))
        return error;
    (*access)->plugin = &plugin;
    if (const KVErr error = KVLoadPluginCode(**access)) {
        KVFreeObject(*access);
        return error;
    }
    // Listed before the message goes out, so KVAccessOf finds the access while the plug-in is
    // handling it.
    accesses.AddFirst(*access);
    return KVSendAccessMessage(*access, kvCore.text.reload);
}

static KVErr AcquireAccess(KVPlugin* plugin, KVAccess** result)
{
    *result = nullptr;
    if (!KVIsNativePlugin(*plugin))
        return KVRaise(KVErrNotNative);
    KVAccess* access = KVAccessOf(*plugin);
    if (access) {
        accesses.MoveToFront(access);
    } else if (const KVErr error = KVNewAccess(*plugin, &access)) {
        // Only a failed load marks the plug-in as broken; an objection with another error does
        // not.
        plugin->isBroken |= error == KVErrCannotLoad;
        return error;
    }
    ++access->refCount;
    *result = access;
    return kKVNoError;
}

static KVErr ReleaseAccess(KVAccess* access)
{
    if (access->refCount == 0)
        return KVRaise(KVErrAccessReleased);
    // Reaching 0 does not unload; it makes the access eligible for the next flush.
    --access->refCount;
    return kKVNoError;
}

static void Forget(KVAccess* access)
{
    // Comes first because it still reads the module and plug-in from the record.
    KVUnloadPluginCode(*access);
    accesses.Remove(access);
    KVFreeObject(access);
}

KVErr KVDisposeAccess(KVAccess* access)
{
    const KVErr error = KVSendAccessMessage(access, kvCore.text.unload);
    if (!error)
        Forget(access);
    return error;
}

void KVForgetAccesses()
{
    while (accesses.first)
        Forget(accesses.first);
}

KVErr KVFlushAlways(const char*, KVAccess*, int32_t* unload)
{
    *unload = 1;
    return kKVNoError;
}

KVErr KVFlushAccesses(KVFlushProc flushProc, int32_t* count)
{
    *count = 0;
    for (KVAccess *access = accesses.first, *next; access; access = next) {
        // Read in advance, since disposing frees the access.
        next = access->next;
        if (access->refCount > 0 || access->plugin->isInAccessCall)
            continue;
        int32_t unload = 0;
        KVErr error = (flushProc ? flushProc : KVFlushAlways)(kvCore.text.flushAccess, access, &unload);
        if (!error && unload)
            error = KVDisposeAccess(access);
        if (error)
            return error;
        *count += unload != 0;
        // Looks for next by address alone, without reading it, as it may have been freed during
        // the unload message. At the end of the list next is null, is not found either, and the
        // loop stops.
        if (!accesses.Find([&](const KVAccess& each) { return &each == next; })) // the plug-in may have flushed too
            break;
    }
    return kKVNoError;
}

static KVErr GetAccessInfo(KVAccess* access, KVAccessInfo* info)
{
    *info = {access->module, access->plugin->accessData};
    return kKVNoError;
}

ModuleHandle GetPluginResourceHandle(KVPlugin* plugin)
{
    const KVAccess* const access = KVAccessOf(*plugin);
    if (!access)
        return nullptr;
    // Access data set for the plug-in takes precedence over the module its code came from.
    return plugin->accessData ? static_cast<ModuleHandle>(plugin->accessData) : access->module;
}

const KVAccessSuite kKVAccess = {
    .AcquireAccess = AcquireAccess,
    .ReleaseAccess = ReleaseAccess,
    .GetPluginAccess =
        [](KVPlugin* plugin, KVAccess** access) {
            *access = KVAccessOf(*plugin);
            return kKVNoError;
        },
    .GetAccessPlugin = KVGet<&KVAccess::plugin>,
    .GetAccessEntry = KVGet<&KVAccess::entry>,
    .GetAccessRefCount = KVGet<&KVAccess::refCount>,
    .GetAccessInfo = GetAccessInfo,
    .GetPluginAccessData = KVGet<&KVPlugin::accessData>,
    .SetPluginAccessData = KVSet<&KVPlugin::accessData>,
    .CallPlugin = CallPlugin,
    .GetCurrentPlugin =
        [](KVPlugin** plugin) {
            *plugin = currentPlugin;
            return kKVNoError;
        },
    .SetCurrentPlugin =
        [](KVPlugin* plugin) {
            currentPlugin = plugin;
            return kKVNoError;
        },
};
