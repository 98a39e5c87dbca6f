#pragma once

#include "Graphics/Raster/Fixed.h"
#include "Graphics/Raster/Memory.h"

#include <cstdint>

// The font library as its clients see it: its fonts with their values, the ways from character codes to glyphs,
// and the outlines of these.
//
// Measures are 16.16. A matrix of four maps the em square to the result; both have y growing downwards, as on a
// device. So (size, 0, 0, size) gives text of that size on a device, and (size, 0, 0, -size) on a page whose y
// grows upwards.
#define SB_EXPORT extern "C" __attribute__((visibility("default")))

struct SBEncoding;
struct SBFont;
struct SBFontContext;
struct SBFontGroup;
struct SBFontInstance;
struct SBFontServer;
struct SBOutlineIter;

// ---- Start and end. Calls are counted: the library lives until every start has had its end.

// Only the first start takes the memory record, which it copies. With `scan` the installed fonts are looked up.
SB_EXPORT bool SBInit(const PVXMemRecord* memory, bool scan);
SB_EXPORT void SBCleanup();

// ---- Finding fonts. A context sees the fonts of no context and those that were added to it.

SB_EXPORT SBFontContext* SBCreateFontContext();
SB_EXPORT void SBDeleteFontContext(SBFontContext* context); // with its fonts; null is ignored
// The settings say how the folder is scanned: 1000 and 1.
SB_EXPORT void SBAddFontsInCurDirectory(SBFontContext* context, int32_t setting1, int32_t setting2);

// Groups hold the fonts that have the same text as the value of the key, such as "familyname". What lies beyond
// the last one is null.
SB_EXPORT int32_t SBGetNumFontGroups(SBFontContext* context, const char* key);
SB_EXPORT SBFontGroup* SBGetIndexedFontGroup(SBFontContext* context, const char* key, int32_t index, const char** name);
SB_EXPORT int32_t SBGetNumFontsInGroup(SBFontContext* context, SBFontGroup* group);
SB_EXPORT SBFont* SBGetIndexedFont(SBFontContext* context, SBFontGroup* group, int32_t index);

// ---- Values of fonts by name
//
//     "fontname" "familyname" "stylename"             texts with their closing zero; the first is the PostScript name
//     "technology" "writingscript" "numdesignaxes"    numbers of 32 bits
//     "fontbbox"                                      the lower left and the upper right corner, y upwards, in ems
//     "designaxes" "installedmminstancenames"         texts one behind another: for each axis its type, such as
//                                                     "Weight"; for each installed instance its name
//     "availableCMaps"                                the same, with an empty text at the end
//     "installedmminstances"                          how many numbers follow, then a number for each axis of each
//                                                     instance, all of 32 bits

SB_EXPORT int32_t SBGetValDataLength(SBFont* font, const char* key); // in bytes; 0 without such a value
// False, with the buffer untouched, when there is no such value or it does not fit.
SB_EXPORT bool SBGetVal(SBFont* font, const char* key, void* buffer, int32_t size);

// The one copy of the text, which lives as long as the library: equal texts have the same.
SB_EXPORT const char* SBMakeStringAtom(const char* text);

// ---- From character codes to glyphs. What is made new belongs to the caller, and is null without memory.

SB_EXPORT SBEncoding* SBGetPreDefinedEncoding(int32_t number); // the library's own
SB_EXPORT SBEncoding* SBNewEncoding();
SB_EXPORT void SBDeleteEncoding(SBEncoding* encoding);
// These two answer 0 on success. The first takes 256 glyph names, the second the name of a CMap.
SB_EXPORT int32_t SBSetType1Encoding(SBEncoding* encoding, const char* const* names, int32_t setting1,
                                     int32_t setting2);
SB_EXPORT int32_t SBSetCIDEncoding(SBEncoding* encoding, const char* map, int32_t setting);

struct SBGlyph {
    uint32_t id;
    PVXPoint location; // from the start of the run
    PVXPoint advance;
};

// The values on the axes of a multiple-master font.
struct SBDesignVector {
    static constexpr int32_t kMostAxes = 4;

    int32_t count;
    int32_t values[kMostAxes];
};

// These two answer 0 on success. `count` is the room in `glyphs`, then their number. Without a design vector the
// base design counts.
SB_EXPORT int32_t SBGetGlyphIDs(SBFont* font, const uint8_t* codes, int32_t byteLength, SBEncoding* encoding,
                                bool vertical, SBGlyph* glyphs, int32_t* count);
SB_EXPORT int32_t SBGetGlyphLocations(SBFont* font, SBGlyph* glyphs, int32_t count, const Fixed* matrix,
                                      const SBDesignVector* design);

// ---- Outlines

enum SBSegment : int32_t { // anything else is a failure
    kSBEnd = 0,
    kSBMoveTo = 2,
    kSBLineTo = 3,
    kSBCurveTo = 4, // three points; the others but the end of a contour have one
    kSBClosePath = 5,
};

// Walks the outlines of the glyphs at their locations. Null when the library has none for the font.
SB_EXPORT SBOutlineIter* SBCreateOutlineIter(SBFont* font, const Fixed* matrix, const SBDesignVector* design,
                                             const SBGlyph* glyphs, int32_t count, uint32_t setting);
SB_EXPORT int32_t SBNextOutlineSegment(SBOutlineIter* iterator, PVXPoint* points);
SB_EXPORT void SBDeleteOutlineIter(SBOutlineIter* iterator);

// ---- Showing text

SB_EXPORT void SBDeleteFontInstance(SBFontInstance* instance); // of a font at one size
SB_EXPORT const SBFontServer* SBGetPVXFontServer();            // for the show records of the graphics library
