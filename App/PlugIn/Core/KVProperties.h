#pragma once

#include "App/PlugIn/Core/KVList.h"

struct KVProperty {
    static constexpr char kTag[] = "an KVProperty";

    KVProperty* next;
    int32_t vendor, key, id;
    PIProperty* data; // the core's own copy; null when a plug-in answered without any
    intptr_t refCon;
    int32_t cacheable;
};

// What a plug-in says of itself, the latest first.
struct KVPropertyList : KVList<KVProperty> {
    static constexpr char kTag[] = "an KVPropertyList";

    static KVPropertyList* OrGlobal(KVPropertyList* list) { return list; } // there is no global one
};

struct KVPropertyListIterator : KVIterator<KVProperty, KVErrStaleIterator::properties> {
    static constexpr char kTag[] = "an KVPropertyListIterator";
};

extern const KVPropertiesSuite kKVProperties;

// Null when there is none, or no list.
KVProperty* KVFindProperty(const KVPropertyList* list, int32_t vendor, int32_t key, int32_t id);
