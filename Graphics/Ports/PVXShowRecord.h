#pragma once

#include "Graphics/PostScript/PVXPSOutputRecord.h"
#include "Graphics/Raster/Fixed.h"
#include "Graphics/Raster/Matrix.h"

#include <cstdint>

class PVXPort;
struct PVXShowRecord;

// How PVXShow draws text; exactly 9 fills and leaves the current point at the end of the text.
enum PVXShowFlags : uint32_t {
    kPVXShowFill = 1,
    kPVXShowStroke = 2,
    kPVXShowClip = 4,
    kPVXShowKeepEnd = 8,
};

// What SBFontServer::RasterShow answers; any other value is a failure.
enum PVXRasterShowResult : int32_t {
    kPVXGlyphs1 = 1, // 1-bit maps
    kPVXGlyphs4 = 2, // 4-bit maps
    kPVXGlyphs8 = 3, // 8-bit maps
    kPVXGlyphsNeedRoom = 4,
    kPVXGlyphsTooLarge = 6, // draw them as outlines
};

enum PVXRasterShowFlags : uint32_t {
    kPVXRasterShowAdvance = 1, // move the position past the glyphs
    kPVXRasterShowAntiAlias = 2,
};

// A glyph map begins with these words; the rows follow.
struct PVXGlyphMap {
    int16_t rowBytes;
    int16_t height;
};

// A glyph map and where its top left corner lies in device pixels.
struct PVXGlyphEntry {
    int16_t x;
    int16_t y;
    const PVXGlyphMap* map;
};

// Writes copies made by SBFontServer::CopyShow as PostScript text, in the colour that the output has, and frees them.
using PVXShowReplayProc = void (*)(void* const* copies, int32_t count, PVXPSOutputRecord* output, PVXPSDevice* device);

// The font library's procs, in table order.
struct SBFontServer {
    // `count` is the room in `entries`, then the number of glyphs, or of those needed.
    int32_t (*RasterShow)(void** glyphLock, const PVXShowRecord* record, const PVXMatrix* matrix, const PVXRect16* clip,
                          int32_t* count, PVXGlyphEntry* entries, PVXPoint* position, uint32_t flags,
                          int32_t antiAliasLevel, int32_t originX, int32_t originY);
    void (*ReleaseShowGlyphMaps)(void* glyphLock, const PVXShowRecord* record);
    // A copy that needs nothing of the record, and the proc that writes it; both null when nothing is to be drawn. The
    // text begins at `position`, in device space, which is moved to its end.
    void (*CopyShow)(const SBFontServer* server, const PVXShowRecord* record, const PVXMatrix* matrix,
                     PVXPoint* position, PVXShowReplayProc* replayProc, void** copy);
    // Writes what makes the outlines the printer's path, and sets `handled`; or leaves both alone. The position is in
    // user space here and for the outline iterator, and is moved to the end too.
    void (*PSShow)(const SBFontServer* server, const PVXShowRecord* record, PVXPort* port, const PVXMatrix* matrix,
                   PVXPoint* position, PVXPSOutputRecord* output, PVXPSDevice* device, uint8_t* handled);
    void (*ShowBounds)();
    void (*GDIShow)();
    void (*NewShowOutlineIter)(const PVXShowRecord* record, PVXPoint* position, void** iterator, void** glyphs);
    void (*ShowOutlineToPath)(PVXPort* port, void* iterator, uint32_t goOn);
    void (*DeleteShowOutlineIter)(const PVXShowRecord* record, void* iterator, void* glyphs);
};

// Values of PVXShowRecord::flags.
enum PVXShowOrigin : uint32_t {
    kPVXShowAbsolute = 1,     // the origin stands for itself
    kPVXShowRelative = 2,     // the origin is an offset from the end of the previous record
    kPVXShowTwoByteCodes = 4, // the text is in codes of two bytes
};

// A piece of text in one font; the pieces of a text form a list.
struct PVXShowRecord {
    PVXShowRecord* next;
    void* font;
    void* encoding;
    const SBFontServer* fontServer;
    const void* glyphs; // character codes, or glyph records
    uint32_t byteLength;
    Fixed fontMatrix[4];
    Fixed fontOffset[2]; // 0 when made from floats
    uint32_t extraCount;
    const Fixed* extras; // one for each glyph
    uint32_t flags;
    PVXPoint origin; // user space
};

// The same for the float calls.
struct PVXFloatShowRecord {
    PVXFloatShowRecord* next;
    void* font;
    void* encoding;
    const SBFontServer* fontServer;
    const void* glyphs;
    uint32_t byteLength;
    float fontMatrix[4];
    float fontOffset[2];
    uint32_t extraCount;
    const float* extras;
    uint32_t flags;
    float originX;
    float originY;
};
