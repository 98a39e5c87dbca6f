#pragma once

#include "App/Art/ObjectAge.h"
#include "App/Art/Paint/ColorValue.h"
#include "App/System/OwningList.h"
#include "Platform/Kernel/FourCC.h"

class DocumentWindow;
class FileSpec;
class PaintAttributeTable;

enum ColorReading { kColorsRead = 0, kColorsFailed = 1, kColorsOfUnknownFile = 4, kColorsFileNotOpened = 5 };

// The custom colours of a document, in the order of their names.
class CCDict : public Allocated {
public:
    CCDict() = default;
    CCDict(const CCDict&) = delete;
    CCDict& operator=(const CCDict&) = delete;

    CCDict* Clone() const;
    void DeleteAll() { entries.DeleteAll(); }

    int32_t Find(const ColorValue& color) const; // the index of the entry with its name, or -1
    // Takes the colour over, which is dropped when there is no memory. Colours of one name stay side by side.
    void InsertSorted(ColorValue* color);
    // Takes the colour over and answers 0. With `replace` a colour of the same name changes to its values;
    // otherwise, when these differ, the answer is 1 and the colour stays the caller's.
    int Add(ColorValue* color, bool replace);
    void ClearFlags(uint16_t bits);

    // Has everything that uses a changed colour follow it: the attributes, and what the program shows.
    void UpdateColors(DocumentWindow* document, PaintAttributeTable& attributes) const;
    // The same for one colour; answers whether it changed.
    bool UpdateColor(ColorValue& color) const;

    // --- From files (App/IO/Import/ColorFiles.cpp). Colours that are here already take the file's values.

    // Into the table's dictionary: the user's colours, or the program's when these are asked for or the user has
    // none. Answers 0, or 1 without a word to the user; a missing file counts only when it was asked for.
    static int LoadArtworkColors(PaintAttributeTable& attributes, bool useDefaults);
    // The colours of an artwork file or a document that the user has chosen; type 0 has the file looked at. The user
    // is told what goes wrong.
    ColorReading ReadFromDocument(const FileSpec& file, FourCharCode type);

    OwningList<ColorValue> entries;

private:
    // The last entry that does not come behind the colour, or -1; `found` when it has its name.
    int32_t FindPlace(const ColorValue& color, bool& found) const;
    void InsertBehind(int32_t place, ColorValue* color);

    ObjectAge age;
};

// Has the colour palette and the document's views follow changed colours. The program sets it at its start.
inline void (*ShowChangedColors)(DocumentWindow* document, const CCDict& colors) = nullptr;
