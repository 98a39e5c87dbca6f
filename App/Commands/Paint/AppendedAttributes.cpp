/*
 * Gathers the paint attributes that one command makes, puts them at the end of a shared table in
 * one go, and takes them out again when nothing speaks against it. Until they are appended, and
 * again after they are withdrawn, the list owns them and frees them at the end; in between the
 * table does. The two functions at the end tell whether art or an object is painted with an entry
 * from a given index on.
 */
#include "App/Commands/Paint/AppendedAttributes.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Object3D.h"

#include <algorithm>

AppendedAttributes::~AppendedAttributes()
{
    if (!isInTable)
        for (const PaintAttribute* entry : entries)
            delete entry;
}

int AppendedAttributes::Add(PaintAttribute* attribute)
{
    if (attribute && entries.Append(attribute) == 0)
        return 0;
    // Reached with null or when the list could not grow. The attribute is freed here, so the
    // caller has nothing to clean up.
    delete attribute;
    return 1;
}

int AppendedAttributes::CollectTiles(PtrList<Art>& tiles) const
{
    for (const PaintAttribute* entry : entries)
        for (const Pattern* pattern : {entry->fillColor.pattern, entry->strokeColor.pattern})
            if (pattern && pattern->artwork && std::find(tiles.begin(), tiles.end(), pattern->artwork) == tiles.end() &&
                tiles.Append(pattern->artwork))
                return 1;
    return 0;
}

int AppendedAttributes::Append()
{
    if (isInTable)
        return 0;
    // Room for all is made first, so that a failure leaves the table without any of them.
    if (table.Reserve(Count()))
        return 1;
    first = table.Count();
    for (PaintAttribute* entry : entries)
        table.AppendNew(entry);
    isInTable = true;
    return 0;
}

bool AppendedAttributes::EndsTable() const
{
    if (table.Count() != first + Count())
        return false;
    // Addresses are compared, not looks: with first = 10 and two entries, the table must have 12,
    // and 10 and 11 must still be these very objects. An entry that was exchanged for another
    // stops the withdrawal.
    for (int32_t i = 0; i < Count(); i++)
        if (&table[first + i] != entries[i])
            return false;
    return true;
}

// A later command of any window may hold copies that are painted with them, also while it is undone.
bool AppendedAttributes::MayBeNeeded() const
{
    // The one is for this command itself: if 7 were added before it, it is the 8th, and only 9 or
    // more means a later one.
    const bool hasLaterCommand = UndoList::AddedSoFar() > commandsBefore + 1;
    return hasLaterCommand || table.currentIndex >= first || workspace->ShowsAttributesFrom(table, first);
}

void AppendedAttributes::Withdraw()
{
    if (!isInTable || entries.IsEmpty() || !EndsTable() || MayBeNeeded())
        return;
    while (table.Count() > first)
        table.TakeLast();
    // From here the list owns them again, and a later Append puts the same objects back, perhaps
    // from another index on.
    isInTable = false;
}

static bool HasIndexFrom(const IntList& indexes, int32_t first)
{
    return std::any_of(indexes.begin(), indexes.end(), [first](int32_t index) { return index >= first; });
}

bool UsesAttributesFrom(const Art& art, int32_t first)
{
    IntList indexes;
    return art.CollectAttrIndexes(indexes, false) || HasIndexFrom(indexes, first);
}

bool UsesAttributesFrom(const Object3D& object, int32_t first)
{
    IntList indexes;
    return object.CollectAllAttrIndexes(indexes) || HasIndexFrom(indexes, first);
}
