/*
 * Keeps tables in a linked list, the newest entry in front, so a search stops at the latest entry
 * of a key. NfTableCacheRef raises an entry's count of users and NfTableCacheRemove lowers it; at
 * zero, Drop unlinks the entry and releases the table. Searches are linear.
 */
#include "PlugIns/Raster/Tables/TableCache.h"

#include "PlugIns/Raster/Tables/Table.h"

#include <cstring>

namespace {

using Entry = NiTableCache::Entry;

// strcmp runs only with two texts; otherwise the pointers are compared, so null equals null and
// nothing else.
bool AreSame(const char* a, const char* b)
{
    return a && b ? std::strcmp(a, b) == 0 : a == b;
}

Entry* NiTableCacheLookup(const NiTableCache* cache, const char* name, const char* subName)
{
    Entry* entry = cache && name ? cache->entries : nullptr;
    while (entry && !(AreSame(entry->name.get(), name) && AreSame(entry->subName.get(), subName)))
        entry = entry->next;
    return entry;
}

// The entry must be in this cache, or the walk runs off the end. The table is released last, when
// the list is whole again and the entry is gone.
NiStatus Drop(NiTableCache* cache, Entry* entry)
{
    Entry** link = &cache->entries;
    while (*link != entry)
        link = &(*link)->next;
    *link = entry->next;
    NiTable* table = entry->table;
    cache->entryPool.Delete(entry);
    return NfTableRelease(table);
}

} // namespace

NiStatus NfTableCacheNew(NiTableCache*& cache)
{
    cache = NiRetain(NiObjectNew<NiTableCache>());
    return cache ? NI_OK : TABLE_ERROR | NO_MEMORY;
}

NiStatus NiTableCache::Clear()
{
    NiStatus status = NI_OK;
    // A failed release is remembered but doesn't keep the others from going.
    while (entries)
        status = NiFirstFailure(status, Drop(this, entries));
    return status;
}

NiStatus NfTableCacheFree(NiTableCache* cache)
{
    if (!cache)
        return NI_OK;
    const NiStatus status = cache->Clear();
    NiRelease(cache);
    return status;
}

NiStatus NfTableCacheAdd(NiTableCache* cache, const char* name, const char* subName, NiTable* table)
{
    if (!cache || !name || !table)
        return TABLE_ERROR | FAILURE;
    Entry made{NiCopyText(name), subName ? NiCopyText(subName) : nullptr, table, 1, nullptr};
    // A sub-name whose copy failed must not pass for a null one, which is a different key.
    Entry* entry = made.name && (made.subName || !subName) ? cache->entryPool.New(std::move(made)) : nullptr;
    if (!entry)
        return TABLE_ERROR | NO_MEMORY;

    NiRetain(table); // first: the older entry may be all that keeps it
    // Fails harmlessly if the key is new. An older entry with two users stays with one, hidden
    // behind the new entry until that one goes.
    NfTableCacheRemove(cache, name, subName);
    entry->next = std::exchange(cache->entries, entry);
    return NI_OK;
}

NiTable* NfTableCacheFind(const NiTableCache* cache, const char* name, const char* subName)
{
    const Entry* entry = NiTableCacheLookup(cache, name, subName);
    return entry ? entry->table : nullptr;
}

NiStatus NfTableCacheRef(NiTableCache* cache, const char* name, const char* subName)
{
    if (!cache || !name)
        return FAILURE;
    Entry* entry = NiTableCacheLookup(cache, name, subName);
    if (!entry)
        return TABLE_ERROR | FAILURE;
    ++entry->references;
    return NI_OK;
}

NiStatus NfTableCacheRemove(NiTableCache* cache, const char* name, const char* subName)
{
    Entry* entry = NiTableCacheLookup(cache, name, subName);
    if (!entry)
        return TABLE_ERROR | FAILURE;
    return --entry->references > 0 ? NI_OK : Drop(cache, entry);
}

NiStatus NfTableCacheCopy(const NiTableCache* from, NiTableCache* to)
{
    if (!from || !to)
        return TABLE_ERROR | FAILURE;
    for (const Entry* entry = from == to ? nullptr : from->entries; entry; entry = entry->next) {
        const char *name = entry->name.get(), *subName = entry->subName.get();
        // A hidden entry is not what the lookup finds for its key, so it is left out. Those copied
        // start with one user in `to`, whatever their count here.
        if (NiTableCacheLookup(from, name, subName) != entry)
            continue;
        if (NiStatus status = NfTableCacheAdd(to, name, subName, entry->table))
            return status;
    }
    return NI_OK;
}
