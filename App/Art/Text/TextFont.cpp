/*
 * Describes a font at a size, in a writing direction and possibly with a design of its axes, and
 * turns character codes into glyphs and advances. BuildEncodings chooses an encoding for each
 * direction from the font's technology and script; FindGlyphs passes the one in use to the
 * library, and GlyphAdvances adds up what the glyphs measure. Encodings made here belong to this
 * object, while the predefined ones are the library's, so a copy builds its own instead of sharing
 * them.
 */
#include "App/Art/Text/TextFont.h"

#include "App/Art/Text/FontValue.h"
#include "App/Art/Text/GlyphNames.h"

#include <algorithm>
#include <set>
#include <string_view>

namespace {

constexpr int32_t kJapaneseScript = 1;
constexpr int32_t kWesternEncoding = 3; // of the library's own
constexpr int16_t kUsualSize = 12;

enum Technology { kType1Font = 0, kCIDFont = 2, kTwoByteFont = 4 };

} // namespace

// --- The font

TextFont& TextFont::operator=(const TextFont& other)
{
    Assign(other);
    return *this;
}

TextFont TextFont::TextFontFrom(SBFont* font, const char* postScriptName, const char* family, const char* style)
{
    TextFont made;
    made.font = font;
    made.postScriptName = postScriptName;
    made.family = family;
    made.style = style;
    made.size = kUsualSize;
    if (postScriptName)
        made.SetNameInFiles(postScriptName);
    made.BuildEncodings();
    return made;
}

void TextFont::Assign(const TextFont& other)
{
    // Clear would wipe the design before it could be copied from the same object.
    if (&other == this)
        return;
    Clear();
    font = other.font;
    postScriptName = other.postScriptName;
    family = other.family;
    style = other.style;
    nameInFiles = other.nameInFiles;
    isStandIn = other.isStandIn;
    size = other.size;
    isVertical = other.isVertical;
    design = other.design;
    isDesignSet = other.isDesignSet;
    hasDesignValues = other.hasDesignValues;
    // Comes last, as it asks the font that has just been taken over.
    BuildEncodings();
}

void TextFont::Clear()
{
    instance.reset();
    // These may point to encodings in madeEncodings, so they are dropped along with them.
    horizontalEncoding = nullptr;
    verticalEncoding = nullptr;
    for (OwnedEncoding& made : madeEncodings)
        made.reset();
    takesTwoBytes = false;
    design = {};
    isDesignSet = false;
    hasDesignValues = false;
}

void TextFont::SetSize(int16_t points)
{
    if (points == size)
        return;
    instance.reset();
    size = points;
}

void TextFont::SetMode(bool vertical)
{
    isVertical = vertical;
    // With no encoding for either direction, another attempt is made on each change of mode.
    if (!horizontalEncoding && !verticalEncoding)
        BuildEncodings();
}

void TextFont::SetMatrix(int32_t count, const int32_t* values)
{
    design = {};
    design.count = count;
    isDesignSet = true;
    // Null values still count as setting a design, just one without values.
    hasDesignValues = values != nullptr;
    if (values)
        std::copy_n(values, std::clamp(count, 0, SBDesignVector::kMostAxes), design.values);
}

// --- Its name in files

std::string NameForFiles(std::string postScriptName)
{
    constexpr std::string_view kDelimiters = "%()/<>[]{}";
    // Takes out control characters, blanks and the delimiters of PostScript, so "Sample (New)"
    // becomes "SampleNew". The cast keeps bytes above 0x7F, which would be negative as signed
    // characters and fall below the blank.
    std::erase_if(postScriptName, [=](char c) {
        return static_cast<uint8_t>(c) <= ' ' || kDelimiters.find(c) != std::string_view::npos;
    });
    return postScriptName;
}

void TextFont::SetNameInFiles(const std::string& name)
{
    static std::set<std::string> names; // the library has none for us when there are no fonts
    // A set doesn't move its strings when others are added, and none is removed here, so the
    // pointer stays good while the program runs and Assign can simply copy it.
    nameInFiles = names.insert(NameForFiles(name)).first->c_str();
}

void TextFont::StandInFor(const std::string& missing)
{
    SetNameInFiles(missing);
    isStandIn = true;
}

// --- What the font tells

int32_t TextFont::GetTechnology() const
{
    return ReadFontNumber(font, "technology");
}

int32_t TextFont::GetWritingScript() const
{
    return ReadFontNumber(font, "writingscript");
}

bool TextFont::IsJapanese() const
{
    return GetWritingScript() == kJapaneseScript;
}

bool TextFont::GetFontBBox(FontBBox& out) const
{
    struct {
        PVXPoint lowerLeft, upperRight;
    } box;
    if (!font || !SBGetVal(font, "fontbbox", &box, sizeof box))
        return false;
    const auto points = [this](double ems) { return static_cast<float>(ems / kFixedOne * size); };
    // The box comes in fractions of an em: a lower edge of -0.25 at 12 points gives a descent of
    // 3, positive downwards.
    out.descent = -points(box.lowerLeft.y);
    out.ascent = points(box.upperRight.y) * (GetTechnology() == kCIDFont ? 0.5f : 1.0f);
    out.height = out.descent + out.ascent;
    // Widened before the subtraction, so that the difference can't overflow.
    out.width = points(static_cast<double>(box.upperRight.x) - box.lowerLeft.x);
    return true;
}

// --- From codes to glyphs

void TextFont::BuildEncodings()
{
    if (!font)
        return;
    const int32_t technology = GetTechnology();
    const bool isJapanese = IsJapanese();
    // A CID font gets an encoding here if it is Japanese; otherwise both stay null, and FindGlyphs
    // answers false.
    if (technology == kCIDFont) {
        if (isJapanese)
            UseCMaps();
        return;
    }
    takesTwoBytes = isJapanese || technology == kTwoByteFont;
    if (technology == kType1Font && isJapanese)
        horizontalEncoding =
            MakeEncoding(0, [](SBEncoding* made) { return SBSetType1Encoding(made, GlyphNames, 1, 0); });
    else
        horizontalEncoding = SBGetPreDefinedEncoding(kWesternEncoding);
    verticalEncoding = horizontalEncoding;
}

void TextFont::UseCMaps()
{
    const std::vector<std::string> maps = ReadFontTexts(font, "availableCMaps");
    const auto make = [&](int direction, const char* map) -> SBEncoding* {
        // A map is set up if the font lists it. Without the vertical one, vertical text uses the
        // horizontal encoding.
        if (std::find(maps.begin(), maps.end(), map) == maps.end())
            return nullptr;
        takesTwoBytes = true;
        return MakeEncoding(direction, [map](SBEncoding* made) { return SBSetCIDEncoding(made, map, 0); });
    };
    horizontalEncoding = make(0, "90ms-RKSJ-H");
    verticalEncoding = make(1, "90ms-RKSJ-V");
    if (!verticalEncoding)
        verticalEncoding = horizontalEncoding;
}

// The slot for the direction owns the result and frees the one it held. When the set-up answers
// other than 0, the encoding is freed and null comes back.
template<class SetUp>
SBEncoding* TextFont::MakeEncoding(int direction, SetUp setUp)
{
    OwnedEncoding& made = madeEncodings[direction];
    made.reset(SBNewEncoding());
    if (made && setUp(made.get()) != 0)
        made.reset();
    return made.get();
}

// 0x82A0 becomes 82 A0 00 with a length of 2, and 0x41 becomes 41 00 with a length of 1; the
// closing zero isn't counted.
int32_t PackCharCode(uint16_t code, uint8_t (&bytes)[3])
{
    int32_t length = 0;
    if (code > 0xFF)
        bytes[length++] = static_cast<uint8_t>(code >> 8);
    bytes[length++] = static_cast<uint8_t>(code);
    bytes[length] = 0;
    return length;
}

bool TextFont::FindGlyphs(uint16_t code, GlyphRun& run) const
{
    uint8_t bytes[3];
    const int32_t length = PackCharCode(code, bytes);
    // Goes in as the room for glyphs and comes back as their number, which is clamped so that
    // loops over the run stay inside it.
    run.count = GlyphRun::kRoom;
    SBEncoding* const encoding = GetEncoding();
    if (!encoding || SBGetGlyphIDs(font, bytes, length, encoding, isVertical, run.glyphs, &run.count) != 0)
        return false;
    run.count = std::clamp(run.count, 0, GlyphRun::kRoom);
    return true;
}

void TextFont::GlyphAdvances(uint16_t code, float& advanceX, float& advanceY, bool horizontal)
{
    const Fixed scale = size * kFixedOne;
    const Fixed matrix[] = {scale, 0, 0, scale};
    // Answers whether the font has the character in the mode.
    const auto measure = [&](bool vertical) {
        SetMode(vertical);
        GlyphRun run;
        if (!FindGlyphs(code, run))
            return false;
        // When the library can't give the locations, the advance is 0, yet the character still
        // counts as found.
        const bool isKnown = SBGetGlyphLocations(font, run.glyphs, run.count, matrix, DesignVector()) == 0;
        double advance = 0;
        for (int32_t i = 0; isKnown && i < run.count; i++)
            advance += vertical ? run.glyphs[i].advance.y : run.glyphs[i].advance.x;
        (vertical ? advanceY : advanceX) = static_cast<float>(advance / kFixedOne);
        return true;
    };
    // The lambda takes whether to measure vertically, so horizontal text is measured vertically
    // first and in its own direction second. If the first finds no glyphs, the second is left out,
    // and the caller's advances stay as they came in.
    if (measure(horizontal))
        measure(!horizontal);
    // Leaves the font in the direction of the text, also when the second measuring didn't take
    // place.
    SetMode(!horizontal);
}
