#pragma once

#include "App/System/Allocation.h"
#include "Fonts/SB.h"

#include <memory>
#include <string>

class ArtCompound;
class PaintAttribute;

// Of a font at its size, in points. The descent is positive.
struct FontBBox {
    float ascent = 0;
    float descent = 0;
    float height = 0;
    float width = 0;
};

// A font of the font library at a point size, as text uses it. It knows how character codes become glyphs: of
// one byte, or of two in Japanese fonts.
class TextFont : public Allocated {
public:
    TextFont() = default; // no font at all
    TextFont(const TextFont& other) { Assign(other); }
    TextFont& operator=(const TextFont& other);

    // At 12 points, horizontal. The names are atoms of the library.
    static TextFont TextFontFrom(SBFont* font, const char* postScriptName, const char* family, const char* style);
    void Assign(const TextFont& other);
    void Clear(); // gives back what was made for showing text; the font, its names and its size stay

    SBFont* GetFont() const { return font; }
    const char* GetPostScriptName() const { return postScriptName; } // null without a font
    const char* GetFamily() const { return family; }
    const char* GetStyle() const { return style; }
    // Not so for two faces that only share their PostScript name.
    bool IsSameFaceAs(const TextFont& other) const
    {
        return font == other.font && postScriptName == other.postScriptName;
    }

    // The font is the one that is shown. Documents call it by this name, which is that of the font that is meant: its
    // own, unless it stands in for one that is missing. Null without any.
    const char* GetNameInFiles() const { return nameInFiles; }
    void SetNameInFiles(const std::string& name); // its own, where that serves another face too
    void StandInFor(const std::string& missing);
    bool IsStandIn() const { return isStandIn; }

    int32_t GetTechnology() const; // 0 when the font does not tell, as in the next one
    int32_t GetWritingScript() const;
    bool IsJapanese() const;
    bool GetFontBBox(FontBBox& out) const; // false, with nothing written, when the font has none

    int16_t GetSize() const { return size; }
    void SetSize(int16_t points);
    void SetMode(bool vertical);
    bool GetMode() const { return isVertical; }
    // The "matrix" is the design of a multiple-master font; without values, its base design. The count is kept as is.
    void SetMatrix(int32_t count, const int32_t* values);
    const int32_t* GetMatrix() const { return DesignVector() ? design.values : nullptr; }
    int32_t GetMatrixCount() const { return design.count; }
    bool IsMatrixSet() const { return isDesignSet; }

    // How far the character moves the pen to the right in horizontal text, and down in vertical text. What the
    // font can't tell is 0; both stay as they are when it lacks the character. Leaves the font in the mode given.
    void GlyphAdvances(uint16_t code, float& advanceX, float& advanceY, bool horizontal);
    // The character at the origin of a page, for the font's mode; null when the font lacks it. `failed` is set,
    // never cleared, when memory runs out or the outline is damaged.
    ArtCompound* GlyphToOutline(const PaintAttribute& paint, uint16_t code, bool& failed);
    // Whether it gives an outline for the code, be it that of its box for what it lacks. A font whose file is gone or
    // damaged gives none.
    bool CanRead(uint16_t code) const;

    // For whoever shows text with the font
    SBEncoding* GetEncoding() const { return isVertical ? verticalEncoding : horizontalEncoding; }
    bool TakesTwoBytes() const { return takesTwoBytes; }
    void SetInstance(SBFontInstance* made) { instance.reset(made); } // for this size; the font owns it
    SBFontInstance* GetInstance() const { return instance.get(); }

private:
    struct Deleter {
        void operator()(SBEncoding* encoding) const { SBDeleteEncoding(encoding); }
        void operator()(SBOutlineIter* iterator) const { SBDeleteOutlineIter(iterator); }
        void operator()(SBFontInstance* made) const { SBDeleteFontInstance(made); }
    };
    using OwnedEncoding = std::unique_ptr<SBEncoding, Deleter>;
    struct GlyphRun { // of one character: as a rule a single glyph
        static constexpr int32_t kRoom = 4;

        SBGlyph glyphs[kRoom] = {};
        int32_t count = 0;
    };

    void BuildEncodings();
    void UseCMaps();
    template<class SetUp>
    SBEncoding* MakeEncoding(int direction, SetUp setUp);
    const SBDesignVector* DesignVector() const { return isDesignSet && hasDesignValues ? &design : nullptr; }
    bool FindGlyphs(uint16_t code, GlyphRun& run) const; // for its mode

    SBFont* font = nullptr;
    const char* postScriptName = nullptr;
    const char* family = nullptr;
    const char* style = nullptr;
    const char* nameInFiles = nullptr; // lives as long as the program
    bool isStandIn = false;
    int16_t size = 0;
    std::unique_ptr<SBFontInstance, Deleter> instance;

    bool takesTwoBytes = false;
    bool isVertical = false;
    SBEncoding* horizontalEncoding = nullptr;
    SBEncoding* verticalEncoding = nullptr;
    OwnedEncoding madeEncodings[2]; // of these; the library owns the others

    SBDesignVector design{};
    bool isDesignSet = false;
    bool hasDesignValues = false;
};

// The PostScript name without what would end it in a file.
std::string NameForFiles(std::string postScriptName);

// The code as text for the library: one byte, or the high and the low one, with a closing zero. Answers the
// length.
int32_t PackCharCode(uint16_t code, uint8_t (&bytes)[3]);
