/*
 * Maps the words of the format to their codes, and tells the variants of native files apart by how
 * they begin. ReadFirstLine looks for the magic or the word "version"; three callers then judge
 * the digits behind it, each with its own strictness. The magic alone settles the newest variant,
 * whose version number is not looked at.
 */
#include "App/IO/Native/NativeFormat.h"

#include "App/IO/Scanning/Scanner.h"

// clang-format off
constexpr auto kKeywords = SortKeywords({
    {"version", kTagVersion}, {"pagerect", kTagPageRect}, {"printrect", kTagPrintRect},
    {"camera", kTagCamera}, {"camera2", kTagCamera2}, {"attribute", kTagAttribute},
    {"light", kTagLight}, {"spot", kTagSpot}, {"local", kTagLocal}, {"infinite", kTagInfinite},
    {"phong", kWordPhong}, {"metal", kWordMetal}, {"flat", kWordFlat}, {"diffuse", kWordDiffuse},
    {"ggroup", kTagGGroup}, {"gobject", kTagGObject}, {"capobject", kTagCapObject}, {"artgobject", kTagArtGObject},
    {"patchmesh", kTagPatchMesh}, {"polygon3D", kTagPolygon3D}, {"region3D", kTagRegion3D},
    {"region2D", kTagRegion2D}, {"polymesh", kTagPolyMesh},
    {"xform", kTagXform}, {"bbox", kTagBBox}, {"artwork", kTagArtwork}, {"end", kTagEnd},
});
// clang-format on

constinit const std::span<const Keyword> NativeKeywords = kKeywords;

// The result of the search is used unchecked, so a new NativeKeyword needs its row in the table.
std::string_view WordOf(NativeKeyword keyword)
{
    return std::ranges::find(kKeywords, int{keyword}, &Keyword::code)->word;
}

int32_t VersionOfVariant(FourCharCode variant)
{
    switch (variant) {
    case kFileTypeZV3D:
        return kVersionZV3D;
    case kFileTypeZV3E:
        return kVersionZV3E;
    case kFileTypeZV3F:
        return kVersionZV3F;
    default:
        return 0;
    }
}

// --- Recognition

namespace {

enum class FirstLine { kOther, kMagic, kVersion };

constexpr std::string_view kStarts = "%vV";
// The 3 ends the search as well, and a text that has one before any other stop is kOther.
constexpr std::string_view kStartsOrMetafile = "%vV3";

// Stops at the first of those bytes. Of a version line it takes all but the line's end.
FirstLine ReadFirstLine(CheckedInput& input, std::string_view stops)
{
    constexpr int kLongestPreamble = 100;
    int byte = kEndOfInput;
    for (int count = 0; count < kLongestPreamble; ++count) {
        byte = input.Get();
        if (byte == UINT8_MAX || stops.find(static_cast<char>(byte)) != std::string_view::npos)
            break;
    }
    // The stopping byte is already taken, so the comparison begins at the second character. There
    // is one try only: "vector" before "version" gives kOther.
    if (byte == '%' && input.TakeText(kNativeMagic.substr(1)))
        return FirstLine::kMagic;
    if ((byte != 'v' && byte != 'V') || !input.TakeText(WordOf(kTagVersion).substr(1)))
        return FirstLine::kOther;
    input.SkipWhile([](int next) { return !IsLineEnd(next); });
    return FirstLine::kVersion;
}

// OStrm3D puts the number on the line after the word, behind a blank; both the line end and the
// blank are skipped here.
int TakeFirstDigit(CheckedInput& input)
{
    input.SkipWhile([](int byte) { return IsOfClass(byte, kWhiteSpace); });
    return input.Get();
}

} // namespace

FourCharCode RecognizeNativeFile(std::istream& stream)
{
    CheckedInput input(stream);
    const FirstLine line = ReadFirstLine(input, kStartsOrMetafile);
    if (line != FirstLine::kVersion)
        return line == FirstLine::kMagic ? kFileTypeZV3F : 0;
    // One digit is enough to tell 9 from 17, but any number that begins with 1 passes for ZV3E.
    const int digit = TakeFirstDigit(input);
    return digit == '9' ? kFileTypeZV3D : digit == '1' ? kFileTypeZV3E : 0;
}

FourCharCode GuessNativeFile(std::istream& stream)
{
    CheckedInput input(stream);
    const FirstLine line = ReadFirstLine(input, kStartsOrMetafile);
    if (line != FirstLine::kVersion)
        return line == FirstLine::kMagic ? kFileTypeZV3F : 0;
    // Takes one byte of line end and skips no blanks. A 9 right behind it means ZV3D; " 9", as
    // OStrm3D writes it, gives ZV3E, like anything else.
    input.Get();
    return input.Get() == '9' ? kFileTypeZV3D : kFileTypeZV3E;
}

bool CheckNativeHeader(std::istream& stream, FourCharCode variant)
{
    CheckedInput input(stream);
    const FirstLine line = ReadFirstLine(input, kStarts);
    if (line != FirstLine::kVersion)
        return line == FirstLine::kMagic && variant == kFileTypeZV3F;
    const int digit = TakeFirstDigit(input);
    // Of the numbers that begin with 1, those that go on with 6 or 7 are accepted, so version 12
    // is refused.
    if (variant == kFileTypeZV3E)
        return digit == '1' && (input.Peek() == '6' || input.Peek() == '7');
    return variant == kFileTypeZV3D && digit == '9';
}
