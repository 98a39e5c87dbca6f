/*
 * Keeps the tables that turn character codes into glyph names and characters. Two lists of names
 * are split into arrays when first needed. The Western table is one shared object:
 * SBGetPreDefinedEncoding hands it out, StandardGlyphName borrows its lower half, and
 * SBSetType1Encoding looks up characters in it by name. The calls that change or delete an
 * encoding therefore leave it alone.
 */
#include "Fonts/Encoding.h"

#include "Fonts/SB.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <new>

namespace {

constexpr int32_t kWesternEncoding = 3;

// The names of one code after another; "-" is none.
constexpr uint8_t kFirstWesternCode = 0x20;
// The space after the last name is needed too, as Split removes one behind every name.
constexpr std::string_view kWesternNames =
    "space exclam quotedbl numbersign dollar percent ampersand quotesingle parenleft parenright asterisk plus comma "
    "hyphen period slash zero one two three four five six seven eight nine colon semicolon less equal greater "
    "question at A B C D E F G H I J K L M N O P Q R S T U V W X Y Z bracketleft backslash bracketright asciicircum "
    "underscore grave a b c d e f g h i j k l m n o p q r s t u v w x y z braceleft bar braceright asciitilde - "
    "Euro - quotesinglbase florin quotedblbase ellipsis dagger daggerdbl circumflex perthousand Scaron "
    "guilsinglleft OE - Zcaron - - quoteleft quoteright quotedblleft quotedblright bullet endash emdash tilde "
    "trademark scaron guilsinglright oe - zcaron Ydieresis space exclamdown cent sterling currency yen brokenbar "
    "section dieresis copyright ordfeminine guillemotleft logicalnot hyphen registered macron degree plusminus "
    "twosuperior threesuperior acute mu paragraph periodcentered cedilla onesuperior ordmasculine guillemotright "
    "onequarter onehalf threequarters questiondown Agrave Aacute Acircumflex Atilde Adieresis Aring AE Ccedilla "
    "Egrave Eacute Ecircumflex Edieresis Igrave Iacute Icircumflex Idieresis Eth Ntilde Ograve Oacute Ocircumflex "
    "Otilde Odieresis multiply Oslash Ugrave Uacute Ucircumflex Udieresis Yacute Thorn germandbls agrave aacute "
    "acircumflex atilde adieresis aring ae ccedilla egrave eacute ecircumflex edieresis igrave iacute icircumflex "
    "idieresis eth ntilde ograve oacute ocircumflex otilde odieresis divide oslash ugrave uacute ucircumflex "
    "udieresis yacute thorn ydieresis ";

// Below these it differs from the Western one only in two quotation marks.
constexpr uint8_t kFirstStandardCode = 0xA0;
constexpr std::string_view kStandardNames =
    "- exclamdown cent sterling fraction yen florin section currency quotesingle quotedblleft guillemotleft "
    "guilsinglleft guilsinglright fi fl - endash dagger daggerdbl periodcentered - paragraph bullet quotesinglbase "
    "quotedblbase quotedblright guillemotright ellipsis perthousand - questiondown - grave acute circumflex tilde "
    "macron breve dotaccent dieresis - ring cedilla - hungarumlaut ogonek caron emdash - - - - - - - - - - - - - - "
    "- - AE - ordfeminine - - - - Lslash Oslash OE ordmasculine - - - - - ae - - - dotlessi - - lslash oslash oe "
    "germandbls - - - - ";

// Gives the names to the codes in turn: a list that begins with space and exclam fills 0x20 and
// 0x21 when firstCode is 0x20. A "-" uses up its code but leaves it empty, like the codes below
// firstCode. More than 256 - firstCode names would run past the array.
std::array<std::string, 256> Split(std::string_view list, size_t firstCode)
{
    std::array<std::string, 256> names;
    for (size_t code = firstCode; !list.empty(); ++code) {
        const std::string_view name = list.substr(0, list.find(' '));
        names[code] = name == "-" ? "" : name;
        list.remove_prefix(name.size() + 1);
    }
    return names;
}

SBEncoding& Western()
{
    static SBEncoding encoding = [] {
        SBEncoding made = {Split(kWesternNames, kFirstWesternCode)};
        // Codes below 0x20 keep the character 0, which SBSetType1Encoding relies on.
        for (size_t code = kFirstWesternCode; code < made.names.size(); ++code)
            made.characters[code] = ToCodePoint(static_cast<char>(code));
        return made;
    }();
    return encoding;
}

} // namespace

std::string_view StandardGlyphName(uint8_t code)
{
    static const std::array<std::string, 256> upper = Split(kStandardNames, kFirstStandardCode);
    // At these two codes the Western list has quotesingle and grave, which the standard one puts
    // at 0xA9 and 0xC1.
    if (code == '\'' || code == '`')
        return code == '`' ? "quoteleft" : "quoteright";
    // Codes from 0x80 to 0x9F come out empty, as the upper list starts at 0xA0. The views point
    // into arrays that last until the program ends.
    return code < 0x80 ? Western().names[code] : upper[code];
}

SBEncoding* SBGetPreDefinedEncoding(int32_t number)
{
    return number == kWesternEncoding ? &Western() : nullptr;
}

SBEncoding* SBNewEncoding()
{
    return new (std::nothrow) SBEncoding;
}

void SBDeleteEncoding(SBEncoding* encoding)
{
    // A predefined encoding may be passed here like one from SBNewEncoding, and null does nothing.
    if (encoding != &Western())
        delete encoding;
}

int32_t SBSetType1Encoding(SBEncoding* encoding, const char* const* names, int32_t, int32_t)
{
    const SBEncoding& known = Western();
    if (!encoding || !names || encoding == &known)
        return 1;
    for (size_t code = 0; code < encoding->names.size(); ++code) {
        // There must be 256 entries, of which null ones mean no glyph. The text is copied.
        encoding->names[code] = names[code] ? names[code] : "";
        // An empty name matches code 0 and so gets the character 0. Names listed twice take their
        // first place: hyphen is found at 0x2D, not at 0xAD.
        const auto found = std::ranges::find(known.names, encoding->names[code]);
        encoding->characters[code] = found == known.names.end() ? 0 : known.characters[found - known.names.begin()];
    }
    return 0;
}

int32_t SBSetCIDEncoding(SBEncoding*, const char*, int32_t)
{
    return 1; // the library reads no CID fonts, and so has no maps for them
}
