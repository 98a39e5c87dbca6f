#pragma once

#include "App/PlugIn/Core/KVList.h"

// The handler of one kind of plug-in, itself implemented by a plug-in. The core can load and call only those of its
// own, the native one.
struct KVAdapter {
    static constexpr char kTag[] = "an KVAdapter";

    bool IsNative() const { return name == kvCore.text.nativeAdapter; }

    KVAdapter* next;
    const char* name; // unique
    int32_t version;
    KVPlugin* plugin;
    bool isStarted;
};

struct KVAdapterList : KVList<KVAdapter> {
    static constexpr char kTag[] = "an KVAdapterList";

    static KVAdapterList* OrGlobal(KVAdapterList* list) { return list ? list : kvCore.adapters; }

    KVStringPool* pool = nullptr;
};

struct KVAdapterListIterator : KVIterator<KVAdapter, KVErrStaleIterator::adapters> {
    static constexpr char kTag[] = "an KVAdapterListIterator";
};

extern const KVAdaptersSuite kKVAdapters;
