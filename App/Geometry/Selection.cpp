/*
 * Adds entries to a list, compares two lists and walks one with a visitor; comparing and walking
 * recurse, because an entry may hold a list of its own.
 */
#include "App/Geometry/Selection.h"

#include <algorithm>

int Selection::AppendNew(SelectionState* entry)
{
    if (!entry)
        return 1;
    // A nonzero answer leaves the entry with us.
    if (entries.Append(entry)) {
        delete entry;
        return 1;
    }
    return 0;
}

bool Selection::EqualsWithBounds(const Selection& other) const
{
    return std::equal(entries.begin(), entries.end(), other.entries.begin(), other.entries.end(),
                      [](const SelectionState* a, const SelectionState* b) { return a->EqualsWithBounds(*b); });
}

bool Selection::Equals(const Selection& other) const
{
    return std::equal(entries.begin(), entries.end(), other.entries.begin(), other.entries.end(),
                      [](const SelectionState* a, const SelectionState* b) { return a->Equals(*b); });
}

int Selection::ForEach(SelectionVisitor visitor, void* data) const
{
    int answer = kVisitStop;
    for (const SelectionState* entry : entries) {
        answer = entry->Visit(visitor, data);
        // A stop among an entry's parts arrives here through Visit and ends this list too.
        if (answer == kVisitStop)
            break;
    }
    return answer;
}
