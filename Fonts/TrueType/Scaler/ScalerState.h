#pragma once

#include "Fonts/FontTrap.h"
#include "Fonts/TrueType/Bytecode/Interpreter.h"
#include "Fonts/TrueType/Scaler/SfntTables.h"
#include "Fonts/TrueType/Scan/ScanConverter.h"

#include <functional>

// What 'maxp' says that the font needs at most.
struct MaxProfile {
    uint16_t numGlyphs, maxPoints, maxContours, maxCompositePoints, maxCompositeContours, maxZones, maxTwilightPoints,
        maxStorage, maxFunctionDefs, maxInstructionDefs, maxStackElements;
};

enum class Hinting { off, on };

// Sees a hinted glyph before it is turned, slanted or mirrored, and may move its points.
using OutlineFilter = std::function<void(const Zone& glyph, bool isUniform)>;

// The TrueType scaler with one font. Scaler.h has the steps that drive it; what is here raises.
struct ScalerState {
    // ---- The font (ScalerState.cpp)
    void AllocatePrivateFontSpace(); // what lives from glyph to glyph
    void AllocateWorkSpace();        // what one glyph needs
    void RunFontProgram(TraceCallback trace);
    void RunControlValueProgram(TraceCallback trace);
    void RunGlyphProgram(const Zone& glyph, std::string_view program, TraceCallback trace);

    // ---- The selected glyph (GlyphFitting.cpp)
    void GridFitGlyph(TraceCallback trace, Hinting hinting);

    uint32_t stages = 0; // the steps that are done

    SfntTables tables;
    MaxProfile maxProfile = {};
    uint16_t unitsPerEm = 0;
    bool wantsWholeSizes = false;
    bool isFontProgramPending = false;
    ScalerError fontProgramError = kScalerOk;

    ScalerMatrix transform;
    Fixed workingScale = 0; // the size in pixels, never rounded
    Fixed pixelDiameter = 0;
    OutlineFilter outlineFilter;
    bool isControlValueProgramPending = false;
    ScalerError controlValueProgramError = kScalerOk;
    GlobalGraphicsState global;
    ZoneLayout twilightLayout, glyphLayout;

    uint32_t glyphIndex = 0;
    Zone glyph;                // with its phantom points
    uint16_t advanceWidth = 0; // its own, or that of the component whose metrics it uses
    uint32_t scanControl = 0;
    GlyphBitmapInfo bitmapInfo;
    ScanConverter scanConverter;

private:
    void ScaleControlValues();
    void ClearTwilightZone();
};
