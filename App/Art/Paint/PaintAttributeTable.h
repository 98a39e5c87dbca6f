#pragma once

#include "App/Art/Lists/PositionIndex.h"
#include "App/Art/ObjectAge.h"
#include "App/Art/Paint/PaintAttribute.h"
#include "App/System/OwningList.h"

class CCDict;
class OStrm3D;

// A document's paint attributes, each kept once. Art and surfaces refer to them by their indexes, which
// stay valid while the table grows.
class PaintAttributeTable : public Allocated {
public:
    static constexpr int32_t kNoIndex = -1;

    PaintAttributeTable() = default;
    PaintAttributeTable(const PaintAttributeTable&) = delete;
    PaintAttributeTable& operator=(const PaintAttributeTable&) = delete;
    ~PaintAttributeTable();

    PaintAttributeTable* Clone() const; // without the dictionary
    // A clone shares its patterns, whose artwork has to keep the indexes of the original. False without memory.
    bool GiveOwnPatterns();
    void DeleteAll();

    int32_t Count() const { return entries.Count(); }
    // Any other index, kNoIndex too, answers a default attribute.
    const PaintAttribute& operator[](int32_t index) const;
    // To be changed before the table is asked for anything else; the index must be valid.
    PaintAttribute& Edit(int32_t index);

    int32_t FindEqual(const PaintAttribute& attribute) const; // the first; kNoIndex without one
    // Takes an attribute just made, which may be null for want of memory, and answers where the table has
    // it or its equal; kNoIndex when it can't be stored.
    int32_t AddUnique(PaintAttribute* attribute);
    // The same for a default attribute with these colours, or for a copy of another one.
    int32_t AddForColor(const ColorValue& fill); // without a stroke
    int32_t AddFillStroke(const ColorValue& fill, const ColorValue& stroke, float width);
    int32_t AddFromTemplate(const ColorValue& fill, const ColorValue& stroke, const PaintAttribute& source);
    // Takes an attribute whatever the table has already. On failure it is deleted and the answer is 1.
    int AppendNew(PaintAttribute* attribute);

    // --- For commands that are undone. What leaves the table is the caller's.
    int Reserve(int32_t more) { return entries.Reserve(more); }
    PaintAttribute* TakeLast();
    PaintAttribute* Exchange(int32_t index, PaintAttribute* attribute);

    // For all entries. Which of them are deleted, and who renumbers their users, is the caller's.
    void Swap(PtrList<PaintAttribute>& others);
    void Swap(PaintAttributeTable& other); // with the dictionaries
    void ClearMarks();

    // The records of all but the first attribute in a document (App/IO/Native)
    void WriteNative(OStrm3D& stream) const;

    int32_t currentIndex = 0;
    CCDict* dictionary = nullptr; // the document's custom colours; owned

private:
    void CompleteIndex();

    OwningList<PaintAttribute> entries;
    PositionIndex index; // of the entries; it may lack the last ones
    ObjectAge age;
};
