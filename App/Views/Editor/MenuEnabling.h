#pragma once

#include "App/Framework/Services/Menu.h"

#include <initializer_list>

// What the windows of documents and of objects both do to the menus.

// How the objects of the top level stand to one flag.
struct FlagCensus {
    void Count(bool isSelected, bool hasFlag)
    {
        (isSelected ? hasFlag ? selectedWith : selectedWithout : hasFlag ? otherWith : otherWithout) = true;
    }
    // For those whose members have flags of their own.
    void CountMembers(bool anySelectedHas, bool anyHas)
    {
        selectedMemberWith |= anySelectedHas;
        memberWith |= anyHas;
    }
    bool AnySelected() const { return selectedWith || selectedMemberWith; }
    bool Any() const { return selectedWith || otherWith || memberWith; }
    bool All() const { return !selectedWithout && !otherWithout; }

    bool selectedWith = false, selectedWithout = false;
    bool otherWith = false, otherWithout = false;
    bool selectedMemberWith = false, memberWith = false;
};

void Enable(Menu& menu, std::initializer_list<uint16_t> items, bool enable);
void OfferChoice(Menu& menu, int firstItem, int count, int chosen);
void Withdraw(Menu& menu, int firstItem, int lastItem); // gray and without a check mark

// All four of each are gray unless `edits`.
void EnableHidingItems(Menu& menu, const FlagCensus& hidden, bool edits);
void EnableLockingItems(Menu& menu, const FlagCensus& locked, bool edits);
