#pragma once

#include "App/Art/Text/TextFont.h"
#include "App/System/OwningList.h"

#include <memory>
#include <string>

class StringList;

// A font as the program offers it.
struct FontRecord : public Allocated {
    TextFont font;                       // at 12 points
    const char* displayFamily = nullptr; // atoms of the font library
    const char* displayStyle = nullptr;
    bool isMultipleMaster = false;
    int16_t sortKey = 0; // orders the styles of a family from light to heavy
    bool isItalic = false;
    bool isCondensed = false;
    bool hasUnknownWord = false; // in its style
    int32_t packedId = 0;
    bool isDefault = false;
};

// Which names of a font a lookup reads.
enum FontNaming { kNamesOfFont = 0, kNamesShown = 1 };

// The fonts that text can use, by family and then from light to heavy. Built once at the program's start, which
// also starts the font library; the list ends it.
//
// Lookups answer the first font that fits and leave `out` alone when there is none.
class FontList : public Allocated {
public:
    static FontList* Build(); // null without any font
    FontList();
    FontList(const FontList&) = delete;
    FontList& operator=(const FontList&) = delete;
    ~FontList();

    const OwningList<FontRecord>& Records() const { return records; }
    const FontRecord* FindRecord(const TextFont& font) const;
    int32_t PackedIdOf(const TextFont& font) const;
    const char* AltNameOf(const TextFont& font) const; // the family shown; null for a font not in the list
    const char* StyleNameOf(const TextFont& font) const;

    // By the name in files, or by the family shown. Names that end in a character map of the font's script
    // are found without it.
    bool FindByName(const char* name, TextFont& out, FontNaming naming) const;
    bool FindByFamilyStyle(const char* family, const char* style, TextFont& out, FontNaming naming) const; // or null
    // The style of the family shown that comes closest to that of the font: upright or italic like it, then as wide,
    // and then as heavy.
    bool FindNearestStyle(const char* family, const TextFont& present, TextFont& out) const;

    // False when memory runs out.
    bool CollectFamilyNames(StringList& names, FontNaming naming) const;
    bool CollectStyleNames(const char* family, StringList& names, FontNaming naming) const;

    // The default font, whether it has the id, or the one that new text starts with.
    bool SetDefaultFont(int32_t packedId, TextFont& out) const;
    bool ChooseStartFont(TextFont& out) const;

private:
    struct Design;

    // These answer false when memory runs out. Fonts that can't be offered are passed over.
    bool Start();
    bool AddGroup(SBFontGroup* group);
    bool AddFontWithInstances(SBFont* font);
    bool AddFont(SBFont* font, const Design* design);
    bool Insert(std::unique_ptr<FontRecord> record);
    bool InsertAt(int32_t index, std::unique_ptr<FontRecord> record);
    void TellNamesApart();

    bool ChooseWesternFont(TextFont& out) const;
    bool ChooseJapaneseFont(TextFont& out) const;

    OwningList<FontRecord> records;
    PVXMemRecord memoryRecord;
    SBFontContext* context = nullptr;
    bool isStarted = false;
};

// The program's own, which it sets at its start. There is none without fonts: texts are kept, but can't be shown.
inline const FontList* programFonts = nullptr;
