#pragma once

#include "App/Art/Paint/ColorValue.h"
#include "App/System/OwningList.h"

#include <string>

// A custom colour that has been edited.
struct ChangedColor : Allocated {
    explicit ChangedColor(const ColorValue& color) : color(&color) {}

    const ColorValue* color; // as it is now; not owned
    std::string formerName;  // empty while it has kept its name
};

// The custom colours whose names or values have changed, entered in the order of their names. They may be renamed
// afterwards, so no search relies on that order.
class NameList : public OwningList<ChangedColor> {
public:
    static void SetEntryName(ChangedColor& entry, const char* name) { entry.formerName = name ? name : ""; }

    // Takes an entry just made, which may be null for want of memory. On failure it is deleted and the answer is 1.
    int InsertSorted(ChangedColor* entry);
    void RemoveByName(const ColorValue& color);

    // The index of the entry whose colour has the name of this one, or had it before the changes; -1 without one.
    int32_t Find(const ColorValue& color) const;
    int32_t FindByEntryName(const ColorValue& color) const;
};
