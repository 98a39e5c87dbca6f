#pragma once

#include "App/Art/Paint/CCDict.h"

// The custom colours that new objects bring into a document. One that the document has by the same name takes their
// values, and all that is painted with it follows; Undo gives it back its own. Those that were new stay.
class MergedColors {
public:
    MergedColors(DocumentWindow* document, PaintAttributeTable& table) : document(document), table(table) {}

    int Reserve(int32_t count);                 // room for so many, after which merging cannot fail
    void Merge(OwningList<ColorValue>& colors); // takes them over
    void Exchange();                            // for Undo and Redo

private:
    void ExchangeValues(ColorValue& color) const;
    void Show() const;

    DocumentWindow* const document; // only passed on, may be null
    PaintAttributeTable& table;
    OwningList<ColorValue> others; // the values that the document's colours of these names have not got at present
};
