/*
 * Keeps the table that turns object pointers into list indices and back. Add takes a reference to
 * servers and patterns, which the destructor gives back; lent objects are stored without one.
 */
#include "Graphics/Lists/ListedObjects.h"

#include "Graphics/Ports/PVXPort.h"

ListedObjects::~ListedObjects()
{
    while (!entries.IsEmpty()) {
        const auto [kind, object] = entries[entries.Count() - 1];
        // The entry is copied and removed before its object is released, so the table no longer
        // names it by then.
        entries.RemoveLast();
        if (kind == ListedKind::pattern)
            static_cast<PVXPort*>(object)->Release();
        else if (kind == ListedKind::server)
            static_cast<PVXServer*>(object)->Release(static_cast<PVXServer*>(object));
    }
}

bool ListedObjects::Add(ListedKind kind, void* object, ListIndex& index)
{
    constexpr int32_t kRecent = 16; // a text names the same few again and again; others may stand here twice
    index = kListNull;
    if (!object)
        return true;
    for (int32_t i = std::max(entries.Count() - kRecent, 0); i < entries.Count(); ++i) {
        if (entries[i].object == object && entries[i].kind == kind) {
            index = kListFirstObject + ListIndex(i);
            return true;
        }
    }
    // Room is made sure of before the reference is taken, so a failure leaves nothing to undo.
    if (!entries.Reserve(1))
        return false;
    index = kListFirstObject + ListIndex(entries.Count());
    entries.Add({kind, object});
    if (kind == ListedKind::pattern)
        static_cast<PVXPort*>(object)->AddRef();
    else if (kind == ListedKind::server)
        static_cast<PVXServer*>(object)->AddRef(static_cast<PVXServer*>(object));
    return true;
}

const ListedObjects::Entry* ListedObjects::EntryAt(ListIndex index) const
{
    // In 64 bits the indices 0 and 1 become -2 and -1 and find no entry, instead of wrapping.
    const int64_t place = int64_t(index) - kListFirstObject;
    return place >= 0 && place < entries.Count() ? &entries[int32_t(place)] : nullptr;
}
