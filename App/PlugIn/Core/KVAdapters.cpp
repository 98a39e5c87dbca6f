/*
 * Keeps lists of adapters, found by name and held at most once per name. Names go through the
 * list's string pool first, so equal names share one address and comparing pointers is enough. A
 * null list stands for the global one.
 */
#include "App/PlugIn/Core/KVAdapters.h"

#include "App/PlugIn/Core/KVStringPool.h"

static KVErr AllocateAdapterList(KVStringPool* pool, KVAdapterList** list)
{
    const KVErr error = KVNew(list);
    if (!error)
        (*list)->pool = pool;
    return error;
}

static KVErr FindAdapter(KVAdapterList* list, const char* name, KVAdapter** adapter)
{
    *adapter = nullptr;
    list = KVAdapterList::OrGlobal(list);
    if (const KVErr error = KVMakeUniqueString(list->pool, name, &name))
        return error;
    *adapter = list->Find([&](const KVAdapter& each) { return each.name == name; });
    // A found adapter moves to the front, so repeated lookups of it are short.
    if (*adapter)
        list->MoveToFront(*adapter);
    return kKVNoError;
}

// A higher version takes over the record of a lower one, and so its plug-ins, and is started anew.
static KVErr AddAdapter(KVAdapterList* list, KVPlugin* plugin, const char* name, int32_t version, KVAdapter** result)
{
    *result = nullptr;
    list = KVAdapterList::OrGlobal(list);
    KVAdapter* adapter = nullptr;
    KVErr error = KVMakeUniqueString(list->pool, name, &name);
    error = error ? error : FindAdapter(list, name, &adapter);
    if (error)
        return error;
    // With version 2 listed, adding 1 or 2 is refused, while 3 goes on to replace it.
    if (adapter && adapter->version >= version)
        return KVRaise(KVErrAdapterExists);

    // Unlinked before the assignment below, which overwrites next. The record keeps its address,
    // so pointers to the adapter remain valid.
    if (adapter)
        list->Remove(adapter);
    else if ((error = KVNew(&adapter)))
        return error;
    *adapter = {nullptr, name, version, plugin, false};
    list->AddFirst(adapter);
    *result = adapter;
    return kKVNoError;
}

const KVAdaptersSuite kKVAdapters = {
    .AllocateAdapterList = AllocateAdapterList,
    .FreeAdapterList = KVFreeList,
    .AddAdapter = AddAdapter,
    .FindAdapter = FindAdapter,
    .NewAdapterListIterator = KVNewIterator,
    .NextAdapter = KVNextItem,
    .DeleteAdapterListIterator = KVDeleteIterator,
    .GetAdapterPlugin = KVGet<&KVAdapter::plugin>,
    .GetAdapterName = KVGet<&KVAdapter::name>,
    .GetAdapterVersion = KVGet<&KVAdapter::version>,
};
