/*
 * Finds the tables of a font through its directory and fetches their bytes from the client piece
 * by piece. IndexSfntDirectory has to run first, as the other methods rely on the locations and
 * the client it records. Fetches from tables pass through GetSfntTableRange, which checks them
 * against the table's length; glyphs that the client holds itself bypass it. Each FetchedBytes
 * points at the `client` member, so it must be gone before the tables are indexed anew or
 * destroyed.
 */
#include "Fonts/TrueType/Scaler/SfntTables.h"

#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/SfntDirectory.h"

#include <algorithm>

// In the order of SfntTableKind, since a tag's place here is its kind.
static constexpr std::array<const char*, kSfntTableKinds> kTags = {"head", "hhea", "loca", "maxp", "cvt ", "prep",
                                                                   "glyf", "gdir", "hmtx", "cmap", "fpgm"};

void SfntTables::IndexSfntDirectory(const SfntClient& newClient, std::string_view entries)
{
    client = newClient;
    locations = {};
    clientHoldsGlyphs = false;
    for (size_t entry = entries.size() / SfntEntry::kSize; entry-- > 0;) // so the first of two with one tag wins
        RecordTableSlot(entries.substr(entry * SfntEntry::kSize));
    // A 'glyf' table with any content takes precedence over 'gdir'. This can be settled only after
    // all entries are seen.
    clientHoldsGlyphs = clientHoldsGlyphs && locations[kGlyphTable].length == 0;
}

void SfntTables::RecordTableSlot(std::string_view bytes)
{
    const SfntEntry entry(bytes);
    const size_t kind = std::ranges::find(kTags, entry.tag) - kTags.begin();
    // An unknown tag is found at the end, which equals kSfntTableKinds, and is passed over.
    if (kind < kSfntTableKinds)
        locations[kind] = {entry.offset, entry.length};
    clientHoldsGlyphs |= kind == kGlyphDirectoryTable;
}

FetchedBytes SfntTables::GetSfntTable(SfntTableKind kind, TableNeed need) const
{
    // A table of length 0 counts as missing. The empty result has no client, so nothing is
    // released for it.
    if (locations[kind].length == 0 && need == TableNeed::optional)
        return {};
    return GetSfntTableRange(kind, {0, locations[kind].length});
}

FetchedBytes SfntTables::GetSfntTableRange(SfntTableKind kind, SfntRange range) const
{
    const SfntRange table = locations[kind];
    if (table.length == 0)
        RaiseFontError(kMissingTable, "sfnt: missing table");
    // Added in 64 bits, so that a large offset cannot wrap round to a small sum.
    if (uint64_t{range.offset} + range.length > table.length)
        RaiseFontError();
    const char* const bytes =
        client.access(client.data, uint64_t{table.offset} + range.offset, range.length, kTags[kind], range.offset);
    if (!bytes)
        RaiseFontError(kTableCallbackFailed, "sfnt: Callback for table failed");
    // The callback takes the length by reference, so the view has whatever length it left in this
    // copy of the range.
    return {client, {bytes, range.length}};
}

// Pairs of width and bearing; the glyphs behind them share the last width and have only a bearing, or not even that.
HorizontalMetrics SfntTables::ReadHorizontalMetrics(uint32_t glyph) const
{
    const FetchedBytes pair =
        GetSfntTableRange(kHorizontalMetricsTable, {4 * std::min(glyph, numberOfHMetrics - 1), 4});
    FontBytes words(pair);
    HorizontalMetrics metrics = {words.U16(), words.S16()};
    if (glyph >= numberOfHMetrics) {
        // With 3 pairs, glyph 5 takes its width from the pair at byte 8 and its bearing from byte
        // 2 * (5 + 3) = 16: 12 bytes of pairs, then two bearings to skip.
        const SfntRange bearing = {2 * (glyph + numberOfHMetrics), 2};
        const bool isListed = bearing.offset + bearing.length <= locations[kHorizontalMetricsTable].length;
        metrics.leftSideBearing = isListed ? FontBytes(GetSfntTableRange(kHorizontalMetricsTable, bearing)).S16() : 0;
    }
    return metrics;
}

SfntRange SfntTables::LocateGlyph(uint32_t glyph) const
{
    const uint32_t entrySize = hasLongOffsets ? 4 : 2;
    // A glyph ends where the next begins, so two entries are read; an index past the table raises.
    const FetchedBytes pair = GetSfntTableRange(kLocationTable, {glyph * entrySize, 2 * entrySize});
    FontBytes entries(pair);
    // Short entries hold half the offset: 100 and 150 mean 100 bytes from 200.
    const auto next = [&] { return hasLongOffsets ? entries.U32() : 2u * entries.U16(); };
    const uint32_t start = next(), end = next();
    // Offsets that run backwards make an empty glyph rather than an error.
    return {start, end > start ? end - start : 0};
}

// A 'gdir' table only tells that the client has the glyphs: addresses that a font names are never followed.
FetchedBytes SfntTables::GetGlyphData(uint32_t glyph) const
{
    if (!clientHoldsGlyphs) {
        const SfntRange range = LocateGlyph(glyph);
        // An empty glyph is answered without asking the client.
        return range.length ? GetSfntTableRange(kGlyphTable, range) : FetchedBytes();
    }
    uint32_t length = 0;
    const char* const bytes = client.access(client.data, glyph, length, "", 0);
    if (!bytes)
        RaiseFontError(kTableCallbackFailed, "sfnt: GlyphData unavailable");
    return {client, {bytes, length}};
}
