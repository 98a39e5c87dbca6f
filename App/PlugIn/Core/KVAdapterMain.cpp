#include "App/PlugIn/Core/KVAdapterMain.h"

#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Core/KVFiles.h"
#include "App/PlugIn/Core/KVProperties.h"
#include "App/PlugIn/Core/KVSendMessage.h"

// Until the step answers an error. The step may move its plug-in to the front.
template<class Step>
static KVErr ForEachNativePlugin(Step step)
{
    for (KVPlugin *plugin = kvCore.plugins->first, *next; plugin; plugin = next) {
        next = plugin->next;
        if (const KVErr error = KVIsNativePlugin(*plugin) ? step(*plugin) : kKVNoError)
            return error;
    }
    return kKVNoError;
}

// Built-in plug-ins start before those in files, and of each kind first those that export suites.
static KVErr KVAdapterStartup(KVAdapterMessage&)
{
    const KVHostProcs& host = *kvCore.host;
    if (const KVErr error = host.collectPlugins ? host.collectPlugins() : KVScanPluginFiles())
        return error;
    ForEachNativePlugin([](KVPlugin& plugin) {
        if (KVFindProperty(plugin.properties, kKVVendor, kKVExportsProperty, 0))
            kvCore.plugins->MoveToFront(&plugin);
        return kKVNoError;
    });
    ForEachNativePlugin([](KVPlugin& plugin) {
        if (plugin.hostEntry)
            KVStartPlugin(plugin);
        return kKVNoError;
    });
    return ForEachNativePlugin([&](KVPlugin& plugin) {
        if (!plugin.hostEntry && !host.vetoStart(&plugin))
            KVStartPlugin(plugin);
        return kKVNoError;
    });
}

// One that is busy, as one that never loaded is for good, must not keep the others from their end.
static KVErr SendShutdown(KVPlugin& plugin)
{
    plugin.isStarted = false;
    if (plugin.skipsShutdown)
        return kKVNoError;
    KVErr ignored = kKVNoError;
    const KVErr error = KVSendMessage(&plugin, kvCore.text.interface, kvCore.text.shutdown, nullptr, &ignored);
    return error == KVErrBusy ? kKVNoError : error;
}

static KVErr KVShutdownPlugin(KVPlugin& plugin)
{
    if (const KVErr error = SendShutdown(plugin))
        return error;
    KVAccess* const access = KVAccessOf(plugin);
    return access && access->refCount == 0 ? KVDisposeAccess(access) : kKVNoError;
}

// Those that provide suites stop last.
static KVErr KVAdapterShutdown(KVAdapterMessage&)
{
    const KVErr error = ForEachNativePlugin(
        [](KVPlugin& plugin) { return plugin.isStarted && !plugin.providesSuites ? KVShutdownPlugin(plugin) : 0; });
    if (error)
        return error;
    return ForEachNativePlugin(
        [](KVPlugin& plugin) { return plugin.isStarted && !plugin.skipsShutdown ? SendShutdown(plugin) : 0; });
}

static KVErr KVAdapterFindProperty(KVAdapterMessage& message)
{
    return KVFetchProperty(*message.plugin, message.vendor, message.key, message.id, &message.property,
                           &message.result);
}

static KVErr KVAdapterFlush(KVAdapterMessage& message)
{
    return KVFlushAccesses(message.flushProc, &message.flushed);
}

// A plug-in that is unloaded may let go of others' suites, so that these can go in the next pass.
static KVErr KVAdapterDisposeInfo(KVAdapterMessage& message)
{
    constexpr int kMostPasses = 6;
    message.flushed = 0;
    int32_t flushed = 1;
    for (int pass = 0; pass < kMostPasses && flushed > 0; ++pass) {
        KVFlushAccesses(message.flushProc, &flushed);
        message.flushed += flushed;
    }
    KVFreePluginProperties(*kvCore.plugins);
    return kKVNoError;
}

static KVErr KVAdapterAbout(KVAdapterMessage& message)
{
    return KVSendMessage(message.plugin, kvCore.text.interface, kvCore.text.about, nullptr, &message.result);
}

KVErr KVAdapterMain(const char* caller, const char* selector, void* message)
{
    const KVProtocol& text = kvCore.text;
    const std::pair<const char*, KVErr (*)(KVAdapterMessage&)> handlers[] = {
        {text.startUpAdapter, KVAdapterStartup},    {text.shutDownAdapter, KVAdapterShutdown},
        {text.findProperty, KVAdapterFindProperty}, {text.flush, KVAdapterFlush},
        {text.disposeInfo, KVAdapterDisposeInfo},   {text.about, KVAdapterAbout},
    };
    for (const auto& [handled, handler] : handlers) {
        if (caller == text.adapters && selector == handled)
            return handler(*static_cast<KVAdapterMessage*>(message));
    }
    return kKVNoError;
}
