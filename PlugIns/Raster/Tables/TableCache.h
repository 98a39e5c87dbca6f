#pragma once

#include "PlugIns/Raster/Library/Core/BlockPool.h"

struct NiTable;

// Tables by name and sub-name; no sub-name and an empty one are different keys. An entry holds one reference to its
// table and counts its own users. A newer entry hides an older one of the same key that is still in use.
struct NiTableCache : NiObject {
    struct Entry {
        NiText name;
        NiText subName; // may be null
        NiTable* table;
        int32_t references;
        Entry* next;
    };

    static constexpr int kEntriesPerChunk = 20;

    ~NiTableCache() { Clear(); }
    NiStatus Clear();

    Entry* entries = nullptr; // the newest first
    NiPool<Entry> entryPool{kEntriesPerChunk, kEntriesPerChunk};
};

NiStatus NfTableCacheNew(NiTableCache*& cache);
// Lets go of every entry, however many users it has. Whoever may still release a table into the cache holds an
// NiRef to it, and finds it empty.
NiStatus NfTableCacheFree(NiTableCache* cache);

struct NiTableCacheFreer {
    void operator()(NiTableCache* cache) const { NfTableCacheFree(cache); }
};
using NiOwnedTableCache = std::unique_ptr<NiTableCache, NiTableCacheFreer>;

// The new entry has one user; an entry that had the key loses one.
NiStatus NfTableCacheAdd(NiTableCache* cache, const char* name, const char* subName, NiTable* table);
// Adds no reference.
NiTable* NfTableCacheFind(const NiTableCache* cache, const char* name, const char* subName);
NiStatus NfTableCacheRef(NiTableCache* cache, const char* name, const char* subName);
// One user fewer; with the last one the entry goes.
NiStatus NfTableCacheRemove(NiTableCache* cache, const char* name, const char* subName);
// Adds every table that `from` would find.
NiStatus NfTableCacheCopy(const NiTableCache* from, NiTableCache* to);
