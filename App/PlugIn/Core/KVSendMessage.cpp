/*
 * Carries messages to plug-ins and starts those that export a wanted suite. KVSendMessage turns
 * away a busy plug-in, sends one of another adapter through that adapter, and leaves the rest to
 * Deliver. Deliver takes access, fills the header, calls, saves the globals and gives the access
 * back, in that order. KVStartPlugin and KVSendToAdapter build on KVSendMessage, and
 * StartSuiteExporter and FlushCaches build on these two.
 */
#include "App/PlugIn/Core/KVSendMessage.h"

#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/PiPL.h"

#include <string_view>

static KVErr SetupMessage(KVPlugin* plugin, KVMessageHeader* header)
{
    if (!KVIsNativePlugin(*plugin))
        return KVRaise(KVErrNotNative);
    *header = {kKVCheckCode, plugin, plugin->globals, kvCore.basic};
    return kKVNoError;
}

static KVErr EmptyMessage(KVPlugin* plugin, KVMessageHeader* header)
{
    if (!KVIsNativePlugin(*plugin))
        return KVRaise(KVErrNotNative);
    // What the plug-in left in the header becomes its globals, and SetupMessage hands them back
    // with the next message.
    plugin->globals = header->globals;
    return kKVNoError;
}

static KVErr Deliver(KVPlugin* plugin, const char* caller, const char* selector, void* message, KVErr* result)
{
    KVMessageHeader headerAlone;
    // A plug-in gets a header even when the sender has no message, since its globals travel in it.
    auto* const header = message ? static_cast<KVMessageHeader*>(message) : &headerAlone;
    KVAccess* access = nullptr;
    // Without access there is no call, and `result` keeps the value it had.
    if (const KVErr error = kKVAccess.AcquireAccess(plugin, &access))
        return error;
    SetupMessage(plugin, header);
    kKVAccess.CallPlugin(access, caller, selector, header, result);
    EmptyMessage(plugin, header);
    return kKVAccess.ReleaseAccess(access);
}

// All that a plug-in of another adapter can be asked is to show its About box, and that through its adapter.
static KVErr SendToForeignPlugin(KVPlugin* plugin, std::string_view caller, std::string_view selector, KVErr* result)
{
    if (caller != kKVInterfaceCaller || selector != kKVAboutSelector || !plugin->adapter->plugin)
        return KVRaise(KVErrNotNative);
    KVAdapterMessage message = {.header = {}, .adapter = plugin->adapter, .plugin = plugin};
    return Deliver(plugin->adapter->plugin, kvCore.text.adapters, kvCore.text.about, &message, result);
}

KVErr KVSendMessage(KVPlugin* plugin, const char* caller, const char* selector, void* message, KVErr* result)
{
    *result = kKVNoError;
    if (!KVIsNativePlugin(*plugin))
        return SendToForeignPlugin(plugin, caller, selector, result);
    // A plug-in in the midst of such a call is not entered again. KVErrBusy is returned without
    // being raised, and StartSuiteExporter and FlushCaches pass over it.
    if (plugin->isInAccessCall || plugin->isInInterfaceCall)
        return KVErrBusy;

    // The caller is compared by address with the core's own texts. Under another caller the flag
    // stays down, so a plug-in may get a further message while it handles one of those.
    plugin->isInInterfaceCall = caller == kvCore.text.interface || caller == kvCore.text.properties;
    const KVErr error = Deliver(plugin, caller, selector, message, result);
    if (!error) // one that could not be loaded stays busy, and so is not tried again
        plugin->isInInterfaceCall = false;
    return error;
}

KVErr KVSendToAdapter(KVAdapter& adapter, const char* selector, KVAdapterMessage& message, KVErr* answer)
{
    if (!adapter.plugin)
        return KVRaise(KVErrAdapterNotFound);
    message.adapter = &adapter;
    KVErr ownAnswer = kKVNoError;
    const KVErr error =
        KVSendMessage(adapter.plugin, kvCore.text.adapters, selector, &message, answer ? answer : &ownAnswer);
    // With `answer` given, `ownAnswer` stays at no error and the return value tells of the sending
    // alone. Without it, an answer of 5 to a message that was delivered comes back as 5.
    return error ? error : ownAnswer;
}

void KVStartPlugin(KVPlugin& plugin)
{
    if (plugin.isStarted)
        return;
    // Set before the message goes out: if the plug-in's startup asks for a suite,
    // StartSuiteExporter then skips this plug-in instead of starting it a second time.
    plugin.isStarted = true;
    kvCore.host->pluginStarted(&plugin, kvCore.host->hostData);
    KVErr answer = kKVNoError;
    KVSendMessage(&plugin, kvCore.text.interface, kvCore.text.startup, nullptr, &answer);
    if (answer) // the others start all the same
        KVExplain(plugin.spec, "did not start: " + KVErrorText(answer));
    if (PropertyWord(plugin.ListedProperty(kKVOptionsProperty)) & kKVNoShutdown)
        plugin.skipsShutdown = true;
}

static KVErr StartSuiteExporter(KVPluginList* list, const char* name, int32_t apiVersion, int32_t* started)
{
    *started = 0;
    for (KVPlugin* plugin = KVPluginList::OrGlobal(list)->first; plugin; plugin = plugin->next) {
        if (plugin->isStarted || !KVIsNativePlugin(*plugin))
            continue;
        const PIProperty* exports = nullptr;
        const KVErr error = kKVPlugins.FindPluginProperty(plugin, kKVVendor, kKVExportsProperty, 0, &exports);
        // A busy plug-in cannot be asked now, and that does not end the search; another error
        // does.
        if (error && error != KVErrBusy)
            return error;
        // The loop goes on after a match, so each plug-in not yet started that exports the suite
        // is started, not just the first.
        if (ExportsSuite(exports, name, apiVersion)) {
            KVStartPlugin(*plugin);
            *started = 1;
        }
    }
    return kKVNoError;
}

// Until the first adapter has unloaded something.
static KVErr FlushCaches(KVFlushProc flushProc, int32_t* flushed)
{
    *flushed = 0;
    for (KVAdapter* adapter = kvCore.adapters->first; adapter && *flushed == 0; adapter = adapter->next) {
        KVAdapterMessage message = {.header = {}, .flushProc = flushProc ? flushProc : KVFlushAlways};
        // An adapter without a plug-in has nobody to ask; its message keeps `flushed` as it was
        // initialized, and the next one gets its turn.
        const KVErr error = adapter->plugin ? KVSendToAdapter(*adapter, kvCore.text.flush, message) : kKVNoError;
        if (error && error != KVErrBusy)
            return error;
        *flushed = message.flushed;
    }
    return kKVNoError;
}

const KVInterfaceSuite kKVInterface = {
    .SendMessage = KVSendMessage,
    .SetupMessage = SetupMessage,
    .EmptyMessage = EmptyMessage,
    .StartSuiteExporter = StartSuiteExporter,
};

const KVCachesSuite kKVCaches = {.FlushCaches = FlushCaches};
