/*
 * Keeps the edited colours by name: insertion walks back from the end to the right place, and both
 * searches share one loop that differs only in which name of an entry it compares.
 */
#include "App/Commands/Paint/NameList.h"

#include <string_view>

static std::string_view NameOf(const ColorValue& color)
{
    return color.NameOrEmpty();
}

template<class Name>
static int32_t FindNamed(const NameList& list, const ColorValue& color, Name nameOf)
{
    // A colour without a name matches nothing.
    for (int32_t i = 0; color.GetName() && i < list.Count(); i++)
        if (nameOf(*list[i]) == color.GetName())
            return i;
    return -1;
}

int NameList::InsertSorted(ChangedColor* entry)
{
    if (!entry)
        return 1;
    // With A and C in the list, a new B stops at index 0 and goes in behind A. Equal names land
    // behind those already there.
    int32_t before = Count() - 1;
    while (before >= 0 && NameOf(*(*this)[before]->color) > NameOf(*entry->color))
        before--;
    SetCursor(before);
    const int failure = InsertAfterCursor(entry);
    if (failure)
        delete entry;
    return failure;
}

void NameList::RemoveByName(const ColorValue& color)
{
    SetCursor(Find(color));
    delete RemoveAtCursor();
}

int32_t NameList::Find(const ColorValue& color) const
{
    return FindNamed(*this, color, [](const ChangedColor& entry) { return NameOf(*entry.color); });
}

int32_t NameList::FindByEntryName(const ColorValue& color) const
{
    return FindNamed(*this, color, [](const ChangedColor& entry) {
        return entry.formerName.empty() ? NameOf(*entry.color) : std::string_view(entry.formerName);
    });
}
