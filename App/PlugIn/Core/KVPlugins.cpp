/*
 * Keeps the records of plug-ins and finds their properties. AddPlugin makes a record for an
 * adapter that is already known, with properties from a PiPL body if there is one. KVAddHostPlugin
 * does the same for code within the program, and then asks that code for its exports. A property
 * is looked up in the plug-in's own list first, and only some plug-ins are asked for what is not
 * there.
 */
#include "App/PlugIn/Core/KVPlugins.h"

#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/KVProperties.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "App/PlugIn/Core/PiPL.h"

#include <utility>

// Looks only among the properties already in the list, for our vendor and the id 0; null if there
// is none.
const PIProperty* KVPlugin::ListedProperty(int32_t key) const
{
    const KVProperty* const property = KVFindProperty(properties, kKVVendor, key, 0);
    return property ? property->data : nullptr;
}

bool KVIsNativePlugin(const KVPlugin& plugin)
{
    return plugin.adapter->IsNative();
}

static KVErr AllocatePluginList(KVStringPool* pool, KVPluginList** list)
{
    const KVErr error = KVNew(list);
    if (!error)
        (*list)->pool = pool;
    return error;
}

static void FreeProperties(KVPlugin& plugin)
{
    // The pointer is cleared as the list is freed, so a second call does nothing.
    if (plugin.properties)
        kKVProperties.FreePropertyList(std::exchange(plugin.properties, nullptr));
}

void KVFreePluginProperties(KVPluginList& list)
{
    for (KVPlugin* plugin = list.first; plugin; plugin = plugin->next)
        FreeProperties(*plugin);
}

static KVErr AddPlugin(KVPluginList* list, const KVFileSpec* spec, const void* piplBody, const char* adapterName,
                       void* adapterInfo, KVPlugin** result)
{
    *result = nullptr;
    KVAdapter* adapter = nullptr;
    if (const KVErr error = kKVAdapters.FindAdapter(nullptr, adapterName, &adapter))
        return error;
    // An unknown name is no error to FindAdapter, which leaves the adapter null, so the error is
    // raised here.
    if (!adapter)
        return KVRaise(KVErrAdapterNotFound);

    KVPlugin* plugin = nullptr;
    if (const KVErr error = KVNew(&plugin))
        return error;
    KVErr error = KVNew(&plugin->properties);
    // A plug-in of the host has no PiPL, and starts with an empty list.
    if (!error && piplBody)
        error = kKVProperties.AddProperties(plugin->properties, piplBody, 0, 1);
    // The plug-in is not in the list yet, so freeing its properties and its record undoes
    // everything.
    if (error) {
        FreeProperties(*plugin);
        KVFreeObject(plugin);
        return error;
    }
    plugin->spec = *spec;
    plugin->adapter = adapter;
    plugin->adapterInfo = adapterInfo;
    // The newest plug-in comes first, and iterators already under way over this list become stale.
    KVPluginList::OrGlobal(list)->AddFirst(plugin);
    *result = plugin;
    return kKVNoError;
}

// Acquires a property from the plug-in, keeps it in the plug-in's list and releases it. The return
// value tells whether the messages and the keeping worked; what the plug-in itself said is in
// answer. The data handed out is that of the kept property, not the message's.
KVErr KVFetchProperty(KVPlugin& plugin, int32_t vendor, int32_t key, int32_t id, const PIProperty** data, KVErr* answer)
{
    *data = nullptr;
    KVPropertiesMessage message = {.header = {}, .vendor = vendor, .key = key, .id = id};
    if (const KVErr error = KVSendMessage(&plugin, kvCore.text.properties, kvCore.text.acquire, &message, answer))
        return error;
    KVErr kept = kKVNoError;
    // The property has to be kept before the release below, after which the plug-in may take its
    // data back.
    if (*answer == kKVNoError && plugin.properties) {
        KVProperty* property = nullptr;
        kept = kKVProperties.AddProperty(plugin.properties, vendor, key, id, message.property, message.refCon,
                                         message.cacheable, &property);
        *data = property ? property->data : nullptr;
    }
    // Sent even when the plug-in refused or the keeping failed, so that each acquire that went
    // through has its release. An error in keeping takes precedence over one in releasing.
    const KVErr released = KVSendMessage(&plugin, kvCore.text.properties, kvCore.text.release, &message, answer);
    return kept ? kept : released;
}

// Called for its effect on the list: the data and the plug-in's answer are dropped, so a plug-in
// that has no exports is no error.
static KVErr KVFetchExportsProperty(KVPlugin& plugin)
{
    const PIProperty* exports = nullptr;
    KVErr answer = kKVNoError;
    return KVFetchProperty(plugin, kKVVendor, kKVExportsProperty, 0, &exports, &answer);
}

KVErr KVAddHostPlugin(KVPluginList* list, KVEntry hostEntry, ModuleHandle hostModule, const char* adapterName,
                      void* adapterInfo, KVPlugin** plugin)
{
    *plugin = nullptr;
    // The host may let the program go on after the assertion, so the error must be returned as
    // well.
    if (!KVAssert(hostEntry, "Host entry must not be NULL"))
        return KVRaise(KVErrCannotLoad);
    KVFileSpec program;
    KVGetHostFileSpec(&program);
    if (const KVErr error = AddPlugin(list, &program, nullptr, adapterName, adapterInfo, plugin))
        return error;
    (*plugin)->hostEntry = hostEntry;
    (*plugin)->hostModule = hostModule;
    // Comes last, since the plug-in is sent messages here and its entry and module must already be
    // in the record.
    return KVFetchExportsProperty(**plugin);
}

static KVErr FindPluginProperty(KVPlugin* plugin, int32_t vendor, int32_t key, int32_t id, const PIProperty** data)
{
    const KVProperty* const listed = KVFindProperty(plugin->properties, vendor, key, id);
    *data = listed ? listed->data : nullptr;
    const bool answers = PropertyWord(plugin->ListedProperty(kKVOptionsProperty)) & kKVAnswersProperties;
    // Only a plug-in whose options say that it answers, or one of the host, is asked further. For
    // others a missing property gives null data and no error.
    if (listed || !(answers || plugin->hostEntry))
        return kKVNoError;

    KVAdapterMessage message = {.header = {}, .plugin = plugin, .vendor = vendor, .key = key, .id = id};
    const KVErr error = KVSendToAdapter(*plugin->adapter, kvCore.text.findProperty, message);
    *data = error ? nullptr : message.property;
    // Null data with kKVNoError means that there is no such property; after an error the data is
    // null too.
    return error;
}

template<bool KVPlugin::*flag>
static KVErr SetFlag(KVPlugin* plugin, int32_t value)
{
    // Only the lowest bit counts: 1 and 3 set the flag, 0 and 2 clear it.
    plugin->*flag = value & 1;
    return kKVNoError;
}

const KVPluginsSuite kKVPlugins = {
    .AllocatePluginList = AllocatePluginList,
    .FreePluginList = KVFreeList,
    .AddPlugin = AddPlugin,
    .NewPluginListIterator = KVNewIterator,
    .NextPlugin = KVNextItem,
    .DeletePluginListIterator = KVDeleteIterator,
    .GetPluginHostEntry = KVGet<&KVPlugin::hostEntry>,
    .GetPluginFileSpecification = KVGet<&KVPlugin::spec>,
    .GetPluginPropertyList = KVGet<&KVPlugin::properties>,
    .GetPluginGlobals = KVGet<&KVPlugin::globals>,
    .SetPluginGlobals = KVSet<&KVPlugin::globals>,
    .GetPluginStarted = KVGet<&KVPlugin::isStarted>,
    .SetPluginStarted = SetFlag<&KVPlugin::isStarted>,
    .GetPluginSkipShutdown = KVGet<&KVPlugin::skipsShutdown>,
    .SetPluginSkipShutdown = SetFlag<&KVPlugin::skipsShutdown>,
    .GetPluginBroken = KVGet<&KVPlugin::isBroken>,
    .SetPluginBroken = SetFlag<&KVPlugin::isBroken>,
    .GetPluginAdapter = KVGet<&KVPlugin::adapter>,
    .GetPluginAdapterInfo = KVGet<&KVPlugin::adapterInfo>,
    .SetPluginAdapterInfo = KVSet<&KVPlugin::adapterInfo>,
    .FindPluginProperty = FindPluginProperty,
};
