/*
 * Draws a tiny built-in alphabet in three forms: pixel maps, path outlines and PostScript text.
 * The callbacks are plain functions in a server table, and they find their font again through the
 * record that Text fills. The font's fields steer them and note what they did: making glyph maps
 * or an outline iterator raises the lock count, and the matching release lowers it. All three
 * forms put the bottom of the letters on the origin and step 6 squares per letter.
 */
#include "Tests/Graphics/Ports/FakeFont.h"

#include "Tests/Graphics/Ports/Page.h"

#include <cmath>
#include <memory>
#include <vector>

namespace {

constexpr int kColumns = 5, kRows = 7, kAdvance = 6;

// Rows from the top, the leftmost square in bit 4. Other letters are blank.
const uint8_t* LetterOf(char letter)
{
    // Static storage keeps the returned pointers valid after the call. The first byte of an entry
    // is the letter it is found by, so entry + 1 is its top row.
    static constexpr uint8_t kLetters[][1 + kRows] = {
        {'A', 0x0E, 0x11, 0x11, 0x1F, 0x11, 0x11, 0x11}, {'B', 0x1E, 0x11, 0x11, 0x1E, 0x11, 0x11, 0x1E},
        {'E', 0x1F, 0x10, 0x10, 0x1E, 0x10, 0x10, 0x1F}, {'I', 0x0E, 0x04, 0x04, 0x04, 0x04, 0x04, 0x0E},
        {'L', 0x10, 0x10, 0x10, 0x10, 0x10, 0x10, 0x1F}, {'N', 0x11, 0x19, 0x19, 0x15, 0x13, 0x13, 0x11},
        {'P', 0x1E, 0x11, 0x11, 0x1E, 0x10, 0x10, 0x10}, {'T', 0x1F, 0x04, 0x04, 0x04, 0x04, 0x04, 0x04},
        {'X', 0x11, 0x11, 0x0A, 0x04, 0x0A, 0x11, 0x11},
    };
    static constexpr uint8_t kBlank[kRows] = {};
    for (const auto& entry : kLetters)
        if (entry[0] == letter)
            return entry + 1;
    return kBlank;
}

FakeFont& FontOf(const PVXShowRecord* record)
{
    return *static_cast<FakeFont*>(record->font);
}

// The range tests come first, so a column or row outside the letter reads nothing and counts as
// blank. Column 0 shifts by 4 and column 4 by 0.
bool IsSet(const uint8_t* letter, int column, int row)
{
    return column >= 0 && column < kColumns && row >= 0 && row < kRows && letter[row] >> (kColumns - 1 - column) & 1;
}

// The map of a letter. Smooth ones have gray corners, so that they can be told from the others.
std::vector<uint8_t> MapOf(char letter, int square, int32_t kind)
{
    const int width = kColumns * square, height = kRows * square;
    const int bits = kind == kPVXGlyphs1 ? 1 : kind == kPVXGlyphs4 ? 4 : 8;
    // Rows are padded to whole bytes: at square 3 a row has 15 pixels, which take 2 bytes at 1 bit
    // and 8 bytes at 4 bits. A square of 0 gives a map of the head alone, and the loops below
    // never get to divide by it.
    const int rowBytes = (width * bits + 7) / 8, most = (1 << bits) - 1;
    const PVXGlyphMap head = {int16_t(rowBytes), int16_t(height)};
    std::vector<uint8_t> map(sizeof head + size_t(rowBytes * height));
    *reinterpret_cast<PVXGlyphMap*>(map.data()) = head;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (!IsSet(LetterOf(letter), x / square, y / square))
                continue;
            const bool isCorner = bits > 1 && x == 0 && y == 0;
            const int bit = x * bits;
            // Pixels fill a byte from its high bits: at 4 bits, pixel 3 starts at bit 12 and lands
            // in the low half of byte 1. They are or-ed in because several can share a byte. A
            // gray corner has 7 there instead of 15.
            map[sizeof head + size_t(y * rowBytes + bit / 8)] |=
                uint8_t((isCorner ? most / 2 : most) << (8 - bits - bit % 8));
        }
    }
    return map;
}

// Owns the maps that the glyph entries point into, so the entries are good only until the lock is
// released.
struct Lock {
    std::vector<std::vector<uint8_t>> maps;
};

double SquareInPixels(const PVXShowRecord* record, const PVXMatrix& matrix)
{
    const PVXExactPoint size = matrix.MapVectorExactly(FixedToDouble(record->fontMatrix[0]), 0);
    return std::hypot(size.x, size.y);
}

void MoveRight(PVXPoint* position, int64_t way)
{
    position->x = SaturateToFixed(position->x + way);
}

// A refusal comes before the lock is made, so it leaves nothing to release. The number of letters
// is written even when there is too little room, so that a caller can come back with enough.
int32_t RasterShow(void** lock, const PVXShowRecord* record, const PVXMatrix* matrix, const PVXRect16*, int32_t* count,
                   PVXGlyphEntry* entries, PVXPoint* position, uint32_t flags, int32_t, int32_t, int32_t)
{
    FakeFont& font = FontOf(record);
    font.lastFlags = flags;
    const double squareInPixels = std::round(SquareInPixels(record, *matrix));
    // Compared after rounding and before the cast to int: with a limit of 8, a square of 8.4
    // passes as 8 and one of 8.5 is refused as 9.
    if (squareInPixels > font.largestSquare)
        return kPVXGlyphsTooLarge;
    const int square = int(squareInPixels);
    const int32_t room = *count, letters = int32_t(record->byteLength);
    *count = letters;
    if (letters > room)
        return kPVXGlyphsNeedRoom;
    const int32_t kind = flags & kPVXRasterShowAntiAlias ? font.smoothKind : kPVXGlyphs1;
    auto* const held = new Lock;
    *lock = held;
    ++font.locks;
    for (int32_t i = 0; i < letters; ++i)
        held->maps.push_back(MapOf(static_cast<const char*>(record->glyphs)[i], square, kind));
    // Entries name the top left pixel: at square 2 and y 20 the top is 20 - 14 = 6, and the
    // letters lie 12 pixels apart.
    const int x = FixedFloor(position->x), y = FixedFloor(position->y);
    for (int32_t i = 0; i < letters; ++i)
        entries[i] = {int16_t(x + i * kAdvance * square), int16_t(y - kRows * square),
                      reinterpret_cast<const PVXGlyphMap*>(held->maps[size_t(i)].data())};
    if (flags & kPVXRasterShowAdvance)
        MoveRight(position, int64_t(letters) * kAdvance * square * kFixedOne);
    return kind;
}

void ReleaseShowGlyphMaps(void* lock, const PVXShowRecord* record)
{
    if (!lock)
        return;
    delete static_cast<Lock*>(lock);
    --FontOf(record).locks;
}

// The record is borrowed and must outlive the iterator; the origin is a copy, since the caller's
// position moves on at once.
struct Outlines {
    const PVXShowRecord* record;
    PVXPoint origin;
};

void NewShowOutlineIter(const PVXShowRecord* record, PVXPoint* position, void** iterator, void** glyphs)
{
    *iterator = new Outlines{record, *position};
    *glyphs = *iterator;
    ++FontOf(record).locks;
    MoveRight(position, int64_t(record->byteLength) * kAdvance * record->fontMatrix[0]);
}

void ShowOutlineToPath(PVXPort* port, void* iterator, uint32_t)
{
    const auto& outlines = *static_cast<const Outlines*>(iterator);
    const int64_t square = outlines.record->fontMatrix[0];
    const auto corner = [&](int column, int row) {
        return PVXPoint{SaturateToFixed(outlines.origin.x + column * square),
                        SaturateToFixed(outlines.origin.y + (row - kRows) * square)};
    };
    for (int i = 0; i < int(outlines.record->byteLength); ++i) {
        const uint8_t* letter = LetterOf(static_cast<const char*>(outlines.record->glyphs)[i]);
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                if (!IsSet(letter, column, row))
                    continue;
                const int x = i * kAdvance + column;
                const PVXPoint corners[] = {corner(x, row), corner(x + 1, row), corner(x + 1, row + 1),
                                            corner(x, row + 1)};
                PVXMoveTo(port, &corners[0]);
                for (int next = 1; next < 4; ++next)
                    PVXLineTo(port, &corners[next]);
                PVXClosePath(port);
            }
        }
    }
}

void DeleteShowOutlineIter(const PVXShowRecord* record, void* iterator, void*)
{
    delete static_cast<Outlines*>(iterator);
    --FontOf(record).locks;
}

// The squares of the text as the words of a path, from a place on the device, which is moved to its end.
std::string PostScriptOf(const PVXShowRecord* record, const PVXMatrix& matrix, PVXPoint& position)
{
    const double square = FixedToDouble(record->fontMatrix[0]);
    // Reads position by reference, so position may move only after the last corner is written.
    const auto corner = [&](int column, int row, const char* word) {
        const PVXExactPoint way = matrix.MapVectorExactly(column * square, (row - kRows) * square);
        return std::to_string(FixedToDouble(position.x) + way.x) + ' ' +
               std::to_string(FixedToDouble(position.y) + way.y) + word;
    };
    std::string path;
    // x runs over the whole line of text: 13 is column 1 of the third letter. Column 5 of a letter
    // is the gap, which IsSet calls blank.
    for (int x = 0; x < int(record->byteLength) * kAdvance; ++x)
        for (int y = 0; y < kRows; ++y)
            if (IsSet(LetterOf(static_cast<const char*>(record->glyphs)[x / kAdvance]), x % kAdvance, y))
                path += corner(x, y, " moveto ") + corner(x + 1, y, " lineto ") + corner(x + 1, y + 1, " lineto ") +
                        corner(x, y + 1, " lineto closepath\n");
    const PVXExactPoint advance = matrix.MapVectorExactly(record->byteLength * kAdvance * square, 0);
    // Both coordinates move, because under a rotated matrix the text also runs in y.
    position = {position.x + ToFixed(advance.x), position.y + ToFixed(advance.y)};
    return path;
}

void Replay(void* const* copies, int32_t count, PVXPSOutputRecord* output, PVXPSDevice*)
{
    std::string text = "% " + std::to_string(count) + " runs\n";
    // The unique_ptr takes over each string made by CopyShow and frees it once it is appended, so
    // a copy can be replayed only once.
    for (int32_t i = 0; i < count; ++i)
        text += *std::unique_ptr<std::string>(static_cast<std::string*>(copies[i])) + "fill\n";
    output->text->Write(text.data(), int32_t(text.size()));
}

void CopyShow(const SBFontServer*, const PVXShowRecord* record, const PVXMatrix* matrix, PVXPoint* position,
              PVXShowReplayProc* replayProc, void** copy)
{
    *copy = new std::string(PostScriptOf(record, *matrix, *position));
    *replayProc = Replay;
}

void PSShow(const SBFontServer*, const PVXShowRecord* record, PVXPort*, const PVXMatrix* matrix, PVXPoint* position,
            PVXPSOutputRecord* output, PVXPSDevice*, uint8_t* handled)
{
    // Leaves handled as the caller set it.
    if (!FontOf(record).writesPaths)
        return;
    // PostScriptOf moves the position it is given, so it gets a copy and the caller's stays where
    // it was.
    PVXPoint onDevice = *position;
    matrix->Map(onDevice);
    const std::string text = "% glyphs\n" + PostScriptOf(record, *matrix, onDevice);
    *handled = output->text->Write(text.data(), int32_t(text.size()));
}

} // namespace

FakeFont::FakeFont() : server()
{
    server.RasterShow = RasterShow;
    server.ReleaseShowGlyphMaps = ReleaseShowGlyphMaps;
    server.CopyShow = CopyShow;
    server.PSShow = PSShow;
    server.NewShowOutlineIter = NewShowOutlineIter;
    server.ShowOutlineToPath = ShowOutlineToPath;
    server.DeleteShowOutlineIter = DeleteShowOutlineIter;
}

PVXShowRecord FakeFont::Text(const std::string& text, double square, double x, double y) const
{
    PVXShowRecord record = {};
    // The callbacks change lastFlags and locks through this pointer, although Text itself is
    // const.
    record.font = const_cast<FakeFont*>(this);
    record.fontServer = &server;
    record.glyphs = text.data();
    record.byteLength = uint32_t(text.size());
    record.fontMatrix[0] = record.fontMatrix[3] = ToFixed(square);
    record.flags = kPVXShowAbsolute;
    record.origin = PointAt(x, y);
    return record;
}
