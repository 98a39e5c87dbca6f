#pragma once

#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/Scaler/ScalerMatrix.h"
#include "Fonts/TrueType/Scaler/Zone.h"

// The records of the 'glyf' table. Everything raises when they are damaged.

struct MaxProfile;

struct SimpleGlyph {
    Zone zone; // with room for the phantom points; only the unscaled places are set
    std::string_view instructions;
};

// Reads what follows a glyph's header into the start of `room`.
SimpleGlyph ParseSimpleGlyph(FontBytes& data, int contourCount, const MaxProfile& limits, const Zone& room);

// What stands for a glyph without data: one point at the origin.
SimpleGlyph MakeEmptyGlyph(const Zone& room);

enum ComponentFlag : uint16_t {
    kWordArguments = 0x1,
    kArgumentsAreOffsets = 0x2, // else the numbers of two points that are to meet
    kRoundOffsetToGrid = 0x4,
    kHasScale = 0x8,
    kDoesNotOverlap = 0x10,
    kMoreComponents = 0x20,
    kHasTwoScales = 0x40,
    kHasMatrix = 0x80,
    kInstructionsFollow = 0x100,
    kUseMyMetrics = 0x200,
    kScaledOffset = 0x800,
};

struct GlyphComponent {
    explicit GlyphComponent(FontBytes& data);

    bool IsTransformed() const { return flags & (kHasScale | kHasTwoScales | kHasMatrix); }

    uint16_t flags;
    uint16_t glyph;
    ScalerVector arguments;
    ScalerMatrix matrix;
};

std::string_view ReadInstructions(FontBytes& data);
