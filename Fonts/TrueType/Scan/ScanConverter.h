#pragma once

#include "Fonts/TrueType/Scan/CrossingList.h"
#include "Fonts/TrueType/Scan/GlyphBitmapInfo.h"

#include <array>

// What becomes of the parts of a glyph that pass between the centres of pixels. A stub is the loose end of one.
enum class Dropouts { ignored, filled, filledButStubs };

using VectorBuffer = std::array<ScalerVector, 262>;

// Sets the pixels whose centres a TrueType outline winds around. It keeps its memory from glyph to glyph.
class ScanConverter {
public:
    // The glyph has been measured. `bitmap` is for the rows of the band, which lies within the glyph's, and is all of
    // them unless dropouts are ignored. Raises kTooManyVectors when a line is crossed more often than was measured.
    void ScanConvertGlyph(const Zone& glyph, const GlyphBitmapInfo& info, RowBand band, Dropouts dropouts,
                          uint8_t* bitmap);

private:
    // ---- From contours to crossings (ScanContours.cpp)
    void WalkContour(std::span<const ZonePoint> points);
    void SubdivideQuadratic(ScalerVector start, ScalerVector control, ScalerVector end, int depth);
    void AddVector(ScalerVector to);
    void ConvertVectors();

    // ---- From crossings to pixels (ScanConverter.cpp)
    void FillBitmapRows(const GlyphBitmapInfo& info, uint8_t* bitmap);
    void ApplyDropoutControl(const GlyphBitmapInfo& info, Dropouts dropouts, uint8_t* bitmap);

    CrossingTable rows, columns; // no columns without dropout control
    VectorBuffer vectors;
    size_t vectorCount = 0;
    ScalerVector secondOfContour;
    bool isContourBegun = false; // its first vectors have left the buffer
};
