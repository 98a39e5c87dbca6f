/*
 * Finds a glyph by walking the records of the 'cmap' table, keeping the best kind of map, and
 * looking the code up in that one alone. LookUp branches on the format in the map's first word.
 * Numbers are read through FontBytes, and a glyph of 0 means that nothing was found.
 */
#include "Fonts/TrueType/CharacterMap.h"

#include "Fonts/FontBytes.h"

namespace {

enum Platform { kUnicodePlatform = 0, kMacintoshPlatform = 1, kWindowsPlatform = 3 };
enum Format { kByteFormat = 0, kSegmentFormat = 4, kTrimmedFormat = 6, kGroupFormat = 12 };

// From the worst to the best.
enum MapKind { kNoMap, kAsciiMap, kSymbolMap, kUnicodeMap };

MapKind KindOf(uint16_t platform, uint16_t encoding)
{
    // Encoding 5 of the Unicode platform lists variation sequences, which don't map single
    // characters to glyphs.
    constexpr uint16_t kVariationSequences = 5;
    if (platform == kWindowsPlatform)
        return encoding == 0 ? kSymbolMap : encoding == 1 || encoding == 10 ? kUnicodeMap : kNoMap;
    if (platform == kUnicodePlatform)
        return encoding < kVariationSequences ? kUnicodeMap : kNoMap;
    return platform == kMacintoshPlatform && encoding == 0 ? kAsciiMap : kNoMap;
}

// Four arrays with a word for each segment: its last code, its first, what is added, and where its glyphs are listed.
uint32_t LookUpInSegments(std::string_view map, uint32_t code)
{
    constexpr size_t kArrays = 14;
    // The size is in bytes, two for each segment, and so is also the step from an entry in one
    // array to its counterpart in the next.
    const size_t arraySize = FontBytes(map, 6).U16();
    for (size_t at = kArrays; at < kArrays + arraySize; at += 2) {
        // Segments are sorted by their last code, so the first that reaches the code decides. A
        // code above 0xFFFF passes them all and gets 0.
        if (FontBytes(map, at).U16() < code)
            continue;
        // The extra 2 skips a padding word between the last codes and the first ones.
        const size_t firstAt = at + arraySize + 2, listAt = firstAt + 2 * arraySize;
        const uint16_t first = FontBytes(map, firstAt).U16(), delta = FontBytes(map, firstAt + arraySize).U16();
        const uint16_t list = FontBytes(map, listAt).U16();
        if (code < first)
            return 0;
        // The offset to the listed glyphs counts from the place of its own word, not from the
        // start of the map.
        const uint16_t listed = list ? FontBytes(map, listAt + list + 2 * (code - first)).U16() : code;
        // The sum wraps at 16 bits, which lets a delta be negative: 0x41 + 0xFFE0 gives 0x21. A
        // listed 0 means no glyph and must not have the delta added.
        return list && !listed ? 0 : uint16_t(listed + delta);
    }
    return 0;
}

uint32_t LookUpInGroups(std::string_view map, uint32_t code)
{
    FontBytes groups(map, 12);
    for (uint32_t count = groups.U32(); count > 0; --count) {
        const uint32_t first = groups.U32(), last = groups.U32(), glyph = groups.U32();
        // Groups are sorted too. With codes 0x20 to 0x7E starting at glyph 3, code 0x41 gives 3 +
        // 0x21 = 36.
        if (code <= last)
            return code < first ? 0 : glyph + code - first;
    }
    return 0;
}

uint32_t LookUp(std::string_view map, uint32_t code)
{
    FontBytes bytes(map);
    switch (bytes.U16()) {
    case kByteFormat:
        return code <= 0xFF ? bytes.Skip(4 + code).U8() : 0;
    case kSegmentFormat:
        return LookUpInSegments(map, code);
    case kTrimmedFormat: {
        // A code below the first one wraps to a huge index, so the single comparison with the
        // count rejects it as well.
        const uint32_t index = code - bytes.Skip(4).U16();
        return index < bytes.U16() ? bytes.Skip(2 * index).U16() : 0;
    }
    case kGroupFormat:
        return LookUpInGroups(map, code);
    default:
        return 0;
    }
}

} // namespace

uint32_t LookUpCharacter(std::string_view table, char32_t character, uint8_t code)
{
    MapKind best = kNoMap;
    std::string_view map;
    FontBytes records(table, 2);
    for (uint16_t count = records.U16(); count > 0; --count) {
        const uint16_t platform = records.U16(), encoding = records.U16();
        const uint32_t offset = records.U32();
        // Only a strictly better kind replaces the map, so the first of equal ones wins. A record
        // whose offset lies outside the table is passed over.
        if (KindOf(platform, encoding) > best && offset < table.size()) {
            best = KindOf(platform, encoding);
            map = table.substr(offset);
        }
    }
    if (best == kSymbolMap) {
        // Symbol fonts usually place their codes from 0xF000 on; the bare code is tried when that
        // finds nothing.
        constexpr uint32_t kPrivateCodes = 0xF000;
        const uint32_t glyph = LookUp(map, kPrivateCodes + code);
        return glyph ? glyph : LookUp(map, code);
    }
    // The Macintosh map agrees with Unicode only in the ASCII range, so other characters get 0
    // from it.
    return best == kUnicodeMap || (best == kAsciiMap && character < 0x80) ? LookUp(map, character) : 0;
}
