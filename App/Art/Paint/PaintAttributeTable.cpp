/*
 * Stores paint attributes by position and finds equal ones through an index of their hashes. The
 * index covers the entries from the first up to its own count; AddUnique brings it up to date
 * before it searches, and FindEqual compares the entries beyond it one by one. Whatever may
 * change, remove or replace an entry clears the index first, while appending leaves it valid but
 * short.
 */
#include "App/Art/Paint/PaintAttributeTable.h"

#include "App/Art/Paint/Pattern.h"
#include <unordered_map>

#include "App/Art/Paint/CCDict.h"

PaintAttributeTable::~PaintAttributeTable()
{
    DeleteAll();
    delete dictionary;
}

PaintAttributeTable* PaintAttributeTable::Clone() const
{
    std::unique_ptr<PaintAttributeTable> copy(new PaintAttributeTable);
    if (!copy || copy->entries.Reserve(Count()))
        return nullptr;
    copy->currentIndex = currentIndex;
    for (const PaintAttribute* attribute : entries)
        if (copy->AppendNew(attribute->Clone()))
            return nullptr;
    return copy.release();
}

bool PaintAttributeTable::GiveOwnPatterns()
{
    // Keyed by the shared pattern, so attributes that had one pattern in common share one copy
    // afterwards. The map's own references go when it is destroyed. On failure the entries already
    // handled keep their new patterns.
    std::unordered_map<const Pattern*, ColorValue> copies; // each colour holds a reference to one
    for (int32_t i = 0; i < Count(); i++) {
        for (ColorValue PaintAttribute::*paint : {&PaintAttribute::fillColor, &PaintAttribute::strokeColor}) {
            const Pattern* const shared = ((*this)[i].*paint).pattern;
            if (!shared)
                continue;
            ColorValue& copy = copies[shared];
            if (!copy.pattern && !(copy.pattern = shared->Clone()))
                return false;
            (Edit(i).*paint).SetPattern(copy.pattern);
        }
    }
    return true;
}

void PaintAttributeTable::DeleteAll()
{
    index.Clear();
    entries.DeleteAll();
}

const PaintAttribute& PaintAttributeTable::operator[](int32_t position) const
{
    // For -1 or a position past the end: white with a black stroke, as the default constructor
    // makes it.
    static const PaintAttribute absent;
    return position >= 0 && position < Count() ? *entries[position] : absent;
}

PaintAttribute& PaintAttributeTable::Edit(int32_t position)
{
    // The caller may change what the hash was made from.
    index.Clear();
    return *entries[position];
}

int32_t PaintAttributeTable::FindEqual(const PaintAttribute& attribute) const
{
    const auto isEqual = [&](int32_t position) { return entries[position]->Equals(attribute); };
    const int32_t found = index.Find(attribute.Hash(), isEqual);
    if (found >= 0)
        return found;
    // With 10 entries of which 7 are indexed, positions 7, 8 and 9 are compared here.
    for (int32_t position = index.Count(); position < Count(); ++position)
        if (isEqual(position))
            return position;
    return kNoIndex;
}

void PaintAttributeTable::CompleteIndex()
{
    if (index.Count() == Count())
        return;
    const LastingMemory lasting(age);
    // Entries are hashed in order, so a place in the index is also the entry's position. If the
    // index can't grow, the loop just stops: searches get slower but stay correct.
    while (index.Count() < Count() && index.Add(entries[index.Count()]->Hash())) {
    }
}

int32_t PaintAttributeTable::AddUnique(PaintAttribute* attribute)
{
    std::unique_ptr<PaintAttribute> made(attribute);
    if (!made)
        return kNoIndex;
    CompleteIndex();
    const int32_t equal = FindEqual(*made);
    // The attribute handed in is deleted on return, as the table already has its equal.
    if (equal != kNoIndex)
        return equal;
    return AppendNew(made.release()) ? kNoIndex : Count() - 1;
}

int32_t PaintAttributeTable::AddForColor(const ColorValue& fill)
{
    return AddFromTemplate(fill, ColorValue(), PaintAttribute());
}

int32_t PaintAttributeTable::AddFillStroke(const ColorValue& fill, const ColorValue& stroke, float width)
{
    PaintAttribute source;
    source.lineWidth = width;
    return AddFromTemplate(fill, stroke, source);
}

int32_t PaintAttributeTable::AddFromTemplate(const ColorValue& fill, const ColorValue& stroke,
                                             const PaintAttribute& source)
{
    std::unique_ptr<PaintAttribute> made(source.Clone());
    // A colour that lost its name counts as a failure, so no incomplete attribute gets into the
    // table.
    if (!made || made->fillColor.AssignFrom(fill) || made->strokeColor.AssignFrom(stroke))
        return kNoIndex;
    return AddUnique(made.release());
}

int PaintAttributeTable::AppendNew(PaintAttribute* attribute)
{
    return StoreNew(age, attribute, [this](PaintAttribute* kept) { return entries.Append(kept); });
}

PaintAttribute* PaintAttributeTable::TakeLast()
{
    index.Clear();
    entries.SetCursor(Count() - 1);
    return entries.RemoveAtCursor();
}

PaintAttribute* PaintAttributeTable::Exchange(int32_t position, PaintAttribute* attribute)
{
    index.Clear();
    PaintAttribute* const former = entries[position];
    entries[position] = attribute;
    return former;
}

void PaintAttributeTable::Swap(PtrList<PaintAttribute>& others)
{
    index.Clear();
    entries.Swap(others);
}

void PaintAttributeTable::Swap(PaintAttributeTable& other)
{
    // The other overload clears only this table's index.
    other.index.Clear();
    Swap(other.entries);
    std::swap(dictionary, other.dictionary);
}

void PaintAttributeTable::ClearMarks()
{
    for (PaintAttribute* attribute : entries)
        attribute->marks &= ~kAttributeInUse;
}
