/*
 * Keeps property records in a list, each with its own copy of the data, so that a record does not
 * depend on the memory it was read from. Records come either from a whole PiPL body, walked by
 * PiPLReader, or one at a time; both ways pass through CopyData and then AddRecord. From there on
 * the list owns the copies, and FreePropertyList has to give them back along with the records.
 */
#include "App/PlugIn/Core/KVProperties.h"

#include "App/PlugIn/Core/PiPL.h"

#include <algorithm>
#include <cstring>

KVProperty* KVFindProperty(const KVPropertyList* list, int32_t vendor, int32_t key, int32_t id)
{
    if (!list)
        return nullptr;
    return list->Find(
        [&](const KVProperty& each) { return each.vendor == vendor && each.key == key && each.id == id; });
}

static KVErr CopyData(const PIProperty& head, const char* data, PIProperty** copy)
{
    // A negative length counts as no data. The room is rounded up to whole words but just the
    // stated bytes are copied: a length of 5 reserves 8 bytes behind the head and fills 5.
    const size_t length = std::max(head.length, 0);
    void* place = nullptr;
    if (const KVErr error = KVAllocateObject(sizeof head + PaddedLength(length), "a PIProperty", &place))
        return error;
    *copy = new (place) PIProperty(head);
    std::memcpy((*copy)->Data(), data, length);
    return kKVNoError;
}

// The list takes a record like `model` with its data, or the data are freed.
static KVErr AddRecord(KVPropertyList& list, const KVProperty& model)
{
    KVProperty* property = nullptr;
    if (const KVErr error = KVNew(&property)) {
        // The copy has no other owner yet, so it would leak if the record could not be made.
        KVFreeObject(model.data);
        return error;
    }
    *property = model;
    list.AddFirst(property);
    return kKVNoError;
}

// Each record goes to the front, so the body's last property ends up first. An error stops the
// walk, and the records added before it stay in the list.
static KVErr AddProperties(KVPropertyList* list, const void* body, intptr_t refCon, int32_t cacheable)
{
    PiPLReader reader(body);
    PIProperty head;
    const char* data;
    while (reader.Next(head, data)) {
        PIProperty* copy = nullptr;
        if (const KVErr error = CopyData(head, data, &copy))
            return error;
        if (const KVErr error = AddRecord(*list, {nullptr, head.vendor, head.key, head.id, copy, refCon, cacheable}))
            return error;
    }
    return kKVNoError;
}

static KVErr AddProperty(KVPropertyList* list, int32_t vendor, int32_t key, int32_t id, const PIProperty* data,
                         intptr_t refCon, int32_t cacheable, KVProperty** property)
{
    PIProperty* copy = nullptr;
    KVErr error = data ? CopyData(*data, data->Data(), &copy) : kKVNoError;
    // The error of the copying is kept and no record is made after it. On success the new record
    // is the first of the list, which is where `property` gets it from.
    error = error ? error : AddRecord(*list, {nullptr, vendor, key, id, copy, refCon, cacheable});
    *property = error ? nullptr : list->first;
    return error;
}

static KVErr FreePropertyList(KVPropertyList* list)
{
    // The data are allocations of their own, so they are freed while the records that point to
    // them still exist.
    for (const KVProperty* property = list->first; property; property = property->next) {
        if (property->data)
            KVFreeObject(property->data);
        else
            KVReport("A property was not copied!");
    }
    return KVFreeList(list);
}

const KVPropertiesSuite kKVProperties = {
    .AllocatePropertyList = KVNew,
    .FreePropertyList = FreePropertyList,
    .AddProperties = AddProperties,
    .AddProperty = AddProperty,
    .FindProperty =
        [](KVPropertyList* list, int32_t vendor, int32_t key, int32_t id, KVProperty** property) {
            *property = KVFindProperty(list, vendor, key, id);
            return kKVNoError;
        },
    .NewPropertyListIterator = KVNewIterator,
    .NextProperty = KVNextItem,
    .DeletePropertyListIterator = KVDeleteIterator,
    .GetPropertyPIProperty = KVGet<&KVProperty::data>,
    .GetPropertyRefCon = KVGet<&KVProperty::refCon>,
    .GetPropertyCacheable = KVGet<&KVProperty::cacheable>,
    .GetPropertyAllocatedByPlugin =
        [](KVProperty*, int32_t* allocated) {
            *allocated = 0; // the core copies every property
            return kKVNoError;
        },
};
