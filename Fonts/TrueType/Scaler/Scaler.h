#pragma once

#include "Fonts/TrueType/Scaler/ScalerState.h"

// The steps of the TrueType scaler, in their order. Each answers kStepOutOfOrder when one before it is missing or
// has failed; any may be done again. None raises.

// What a client with memory of its own sets aside for a scaler, in bytes. Ours owns typed storage instead.
struct ScalerMemorySizes {
    int32_t ScalerStateSize = 532;
    int32_t InstructionTableSize = 1024;
    int32_t VectorBufferSize = sizeof(VectorBuffer);
};

constexpr ScalerMemorySizes ScalerInitialize()
{
    return {};
}

void ScalerSetUp(ScalerState& state);

// `directory` holds the entries of the face's table directory.
ScalerError ScalerOpenFont(ScalerState& state, const SfntClient& client, std::string_view directory);

struct TransformationRequest {
    static constexpr Fixed kPixelDiagonal = 92682;

    // From ems to pixels, y upwards.
    TransformationRequest(Fixed a, Fixed b, Fixed c, Fixed d)
        : matrix{{{a, b, 0}, {c, d, 0}, {0, 0, kFontFractOne}}},
          pointSize(SaturateToFixed(std::max(Magnitude(c), Magnitude(d))))
    {
    }

    ScalerMatrix matrix;
    Fixed pointSize;
    Fixed pixelDiameter = kPixelDiagonal;
    TraceCallback trace = nullptr; // with one, the control value program runs at once and not before the first glyph
};

// When one of the font's programs fails, that is the answer here or of every hinted glyph; unhinted ones can be had.
ScalerError ScalerSetTransformation(ScalerState& state, const TransformationRequest& request);

ScalerError ScalerSelectGlyph(ScalerState& state, uint32_t glyph);

struct ScalerMetrics {                     // unhinted, 16.16
    ScalerVector advance, leftSideBearing; // in pixels
    Fixed advanceInEms, leftSideBearingInEms;
};

ScalerError ScalerGlyphMetrics(ScalerState& state, ScalerMetrics& metrics);

// Leaves the outline in `state.glyph`.
ScalerError ScalerFitGlyph(ScalerState& state, Hinting hinting, TraceCallback trace = nullptr);

// Leaves the measures in `state.bitmapInfo`.
ScalerError ScalerMeasureBitmap(ScalerState& state);

// Fills the rows of the band, or all rows when it is empty. Only a whole bitmap has dropout control.
ScalerError ScalerScanGlyph(ScalerState& state, uint8_t* bitmap, RowBand band = {});

// What the glyph's programs ask for at this size and angle.
Dropouts DropoutMode(const ScalerState& state);
