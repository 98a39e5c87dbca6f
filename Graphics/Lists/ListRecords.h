#pragma once

#include "Graphics/Images/PVXImageRecord.h"

// The format of a display list. A record is a code and its operands, in 32-bit words of the machine's byte order; what
// has a length of its own follows without padding. Operands are those of the call unless they are told here.
enum class ListCode : uint32_t {
    AddComment, // kind, length, the bytes
    NewPath,
    MoveTo,
    RMoveTo,
    LineTo,
    CurveTo,
    CurveToV,
    ClosePath,
    MoveToFloat,
    LineToFloat,
    CurveToFloat,
    CurveToVFloat,
    HintedMoveTo, // for each point its size and its bytes
    HintedLineTo,
    HintedCurveTo,
    Clip,
    EOClip,
    StrokePathClip,
    GSave,
    GRestore,
    Concat, // six words, and whether they are floats
    Translate,
    Scale,
    SetLineWidth,
    SetLineDash,
    SetLineCap,
    SetLineJoin,
    SetMiterLimit,
    SetColor,      // a ListedColor; with a name, its size and its bytes, the zero included
    SetColorAlpha, // the same, with the alpha before the name's size
    SetGray,
    SetRGBColor,
    SetCMYKColor,
    SetCalGray,
    SetCalRGBColor,
    SetCalCMYKColor,
    SetLabColor,
    SetGrayCalibration,
    SetRGBCalibration,
    SetCMYKCalibration,
    SetLabCalibration,
    SetOverPrint,
    Fill,
    EOFill,
    Stroke,
    ImageAlpha, // a ListedImage, a ListedAlpha, matrix, flags; decode array, colours, rows; the alpha's rows and pair
    Show,       // flags, count; for each a ListedShow, its glyphs and its extras
    SetPattern, // a ListedReference, then as Concat
    SetColorServer,
    SetOpacity,
    SetAlphaServer,
    ClipAlpha,
    ClipAlphaServer,
    PopClipAlphaServer,
    ClipAlphaImage, // as ImageAlpha, without what belongs to the alpha
    StartTransparencyGroup,
};
static_assert(uint32_t(ListCode::StartTransparencyGroup) == 55);

// What stands for a pointer: an index into the table of the list's port.
using ListIndex = uint32_t;
constexpr ListIndex kListNull = 0;
constexpr ListIndex kListFollows = 1; // what it points to comes later in the record
constexpr ListIndex kListFirstObject = 2;

enum class ListedKind : uint32_t {
    server,
    pattern,
    lent, // a font, an encoding or a font server, which the client keeps alive
};

struct ListedReference {
    ListedKind kind;
    ListIndex object;
    int32_t previous; // the position of the one before, or -1
};

struct ListedColor {
    ListIndex name;
    Fixed tint;
    uint32_t model;
    uint32_t calibrated;
    Fixed component[4];
};

struct ListedImage {
    // Of the decode array, and of all colours. Both are 0 for a format that no image has.
    size_t DecodeSize() const { return decode ? size_t(DecodePairsOf(colorSpace)) * 2 * sizeof(Fixed) : 0; }
    size_t ColorTableSize() const { return DecodePairsOf(colorSpace) ? colorCount * ColorEntrySize(colorSpace) : 0; }
    size_t SizeOfRows(uint32_t each) const { return bounds.IsEmpty() ? 0 : size_t(bounds.Height()) * each; }

    PVXRect16 bounds;
    ListIndex base;
    uint32_t rowBytes;
    uint16_t colorSpace;
    int16_t bitsPerPixel;
    ListIndex decode;
    uint32_t colorCount;
    ListIndex colorTable;
};

struct ListedAlpha {
    ListIndex base;
    uint32_t rowBytes;
    uint32_t bits;
    ListIndex decode;
};

struct ListedShow {
    ListIndex next, font, encoding, fontServer, glyphs;
    uint32_t byteLength;
    Fixed fontMatrix[4];
    Fixed fontOffset[2];
    ListIndex extras;
    uint32_t extraCount;
    uint32_t flags;
    PVXPoint origin;
};

static_assert(sizeof(ListedColor) == 32 && sizeof(ListedImage) == 32 && sizeof(ListedShow) == 68);
