#pragma once

#include "App/Art/Paint/CCDict.h"
#include "App/Commands/Paint/AppendedAttributes.h"

// The custom colours in the paint that new objects bring into a document. Where the document has one of the same name,
// the new paint takes that one's values: only the user changes them. The others are added to it, and stay after Undo.
class MergedColors {
public:
    explicit MergedColors(const AppendedAttributes& paint) : paint(paint) {}

    int Reserve(int32_t count);                 // room for so many, after which merging cannot fail
    void Merge(OwningList<ColorValue>& colors); // takes them over; the paint has been appended
    void Follow();                              // for Redo: the document's may have changed meanwhile

private:
    const AppendedAttributes& paint;
};
