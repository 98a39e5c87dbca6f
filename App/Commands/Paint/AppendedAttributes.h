#pragma once

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Commands/UndoList.h"

class Art;
class Object3D;

// The entries that one command appends to a document's paint attributes.
//
// All windows of the document share the table, and each has a history of its own. So Undo takes the entries out
// only when nobody else can have come to need them; otherwise they stay, and Redo finds them where they are.
class AppendedAttributes {
public:
    explicit AppendedAttributes(PaintAttributeTable& table) : table(table) {}
    ~AppendedAttributes();

    // Takes an attribute just made, which may be null for want of memory, before they are first appended.
    int Add(PaintAttribute* attribute);
    int32_t Count() const { return entries.Count(); }

    int CollectTiles(PtrList<Art>& tiles) const; // the artwork of their patterns, each once; 1 without memory

    int Append();                           // all, unless they are there; 1 without memory
    int32_t First() const { return first; } // the index of the first, which may be another after each Append
    void Withdraw();                        // when the command's own objects no longer use them

    PaintAttributeTable& table;

private:
    bool EndsTable() const;
    bool MayBeNeeded() const;

    PtrList<PaintAttribute> entries; // the table's while they are in it
    int32_t first = 0;
    bool isInTable = false;
    const uint64_t commandsBefore = UndoList::AddedSoFar();
};

// Whether anything in it is painted with an entry from `first` on. Without memory to tell, it is.
bool UsesAttributesFrom(const Art& art, int32_t first);
bool UsesAttributesFrom(const Object3D& object, int32_t first);
