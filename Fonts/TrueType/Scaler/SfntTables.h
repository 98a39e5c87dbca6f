#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// Answers `length` bytes from that place of the file, or null. Glyph data that the client holds itself is asked for
// with an empty tag and the glyph's index as the place; the client then sets the length.
using TableAccessCallback = const char* (*)(void* client, uint64_t fileOffset, uint32_t& length, const char* tag,
                                            uint32_t offsetInTable);
using ReleaseCallback = void (*)(void* client, const char* bytes);

// Who has the font's bytes. The scaler keeps none of them between its steps.
struct SfntClient {
    void* data = nullptr;
    TableAccessCallback access = nullptr;
    ReleaseCallback release = nullptr; // may be null
};

// Bytes of the client's, which go back to it at the end.
class FetchedBytes {
public:
    FetchedBytes() = default;
    FetchedBytes(const SfntClient& client, std::string_view bytes) : client(&client), bytes(bytes) {}
    FetchedBytes(const FetchedBytes&) = delete;
    ~FetchedBytes()
    {
        if (client && client->release)
            client->release(client->data, bytes.data());
    }

    operator std::string_view() const { return bytes; }

private:
    const SfntClient* client = nullptr;
    std::string_view bytes;
};

enum SfntTableKind {
    kHeadTable,
    kHorizontalHeaderTable,
    kLocationTable,
    kMaxProfileTable,
    kControlValueTable,
    kControlValueProgramTable,
    kGlyphTable,
    kGlyphDirectoryTable,
    kHorizontalMetricsTable,
    kCharacterMapTable,
    kFontProgramTable,
    kSfntTableKinds
};

enum class TableNeed { optional, required };

struct SfntRange {
    uint32_t offset = 0, length = 0;
};

struct HorizontalMetrics { // in the font's units
    uint16_t advanceWidth = 0;
    int16_t leftSideBearing = 0;
};

// The scaler's way to the tables of one face. Everything raises when the font is damaged.
class SfntTables {
public:
    // `entries` are the 16-byte entries of the table directory, as in the file.
    void IndexSfntDirectory(const SfntClient& client, std::string_view entries);

    SfntRange GetTableLocation(SfntTableKind kind) const { return locations[kind]; }
    FetchedBytes GetSfntTable(SfntTableKind kind, TableNeed need) const; // empty when there is none
    FetchedBytes GetSfntTableRange(SfntTableKind kind, SfntRange range) const;

    HorizontalMetrics ReadHorizontalMetrics(uint32_t glyph) const;
    SfntRange LocateGlyph(uint32_t glyph) const;
    FetchedBytes GetGlyphData(uint32_t glyph) const;

    // Whoever opens the font reads these from 'head' and 'hhea'.
    bool hasLongOffsets = false;
    uint32_t numberOfHMetrics = 1;

private:
    void RecordTableSlot(std::string_view entry);

    SfntClient client;
    std::array<SfntRange, kSfntTableKinds> locations;
    bool clientHoldsGlyphs = false;
};
