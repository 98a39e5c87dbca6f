#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Scan/Edges.h"

enum NiSpanFlag : uint16_t {
    SPAN_HAS_DELTAS = 0x1,
    SPAN_NEW_NEIGHBOR = 0x2, // the span in front of it is another than when its event was computed
    SPAN_BACK_FACING = 0x4,
    SPAN_OVERLAY = 0x8,
    SPAN_SEE_THROUGH = 0x10,
};

constexpr NiFixed kNiSamePlace = 100; // polygons whose ends are this close on the screen join

// Where surfaces let less through than this, what lies behind them changes no pixel.
constexpr float kNiNothing = 1.0f / 65536;

constexpr int kNiShadedAhead = 8; // pixels of a layer among others

// Surfaces that face away from the eye have negative ids.
constexpr bool NiIsBackSurface(int32_t surfaceId)
{
    return surfaceId < 0;
}

// The part of a row that one polygon covers.
struct NiSpan {
    NiSpan() {} // most spans are never shaded: their floats stay unwritten

    // The values are those of its two edges, and must last for the row.
    void Set(NiPrimitive& owner, NiVertexFormat vertexFormat, const NiRowValues& atLeft, const NiRowValues& atRight)
    {
        primitive = &owner;
        format = vertexFormat;
        leftValues = atLeft;
        rightValues = atRight;
        edgeX = leftX = atLeft[0];
        leftZ = atLeft[2];
        rightX = atRight[0];
        rightZ = atRight[2];
    }

    bool Has(uint16_t anyOf) const { return (flags & anyOf) != 0; }

    // Variable i at x is start[i] + PixelsTo(x) * deltas[i], once NiSetDeltas has run.
    void NiSetDeltas();
    float PixelsTo(NiFixed x) const { return std::max(0.0f, float(int64_t(x) - leftX) / kNiFixedOne); }
    float NiSpanAt(int variable, float pixels) const { return start[variable] + pixels * deltas[variable]; }
    const NiColorSample* ShadedAt(int pixel) const { return shaded + (pixel - firstShaded); }

    // In the order of depth, the nearest first.
    NiSpan* next = nullptr;
    NiSpan* previous = nullptr;

    uint16_t flags = 0;
    float letsThrough = 0; // at most, of what lies behind it
    NiFixed edgeX = 0;     // where its left edge is; it may begin before that
    NiFixed leftX = 0, rightX = 0;
    NiFixed leftZ = 0, rightZ = 0;
    NiFixed eventX = 0;    // where it ends, or passes in front of its neighbour, or of the cover
    uint32_t hiddenBy = 0; // the number of that cover
    NiFixed key = 0;       // its depth where the segment starts
    NiFixed slope = 0;
    float floatSlope = 0;
    int32_t surfaceId = 0;

    NiPrimitive* primitive = nullptr;
    NiVertexFormat format;
    NiRowValues leftValues, rightValues;
    float start[kNiMaxVertexSize], deltas[kNiMaxVertexSize];

    int firstShaded = 0, endShaded = 0; // pixels
    NiColorSample shaded[kNiShadedAhead];
};

// A stretch of a row, seen as the pixels that it touches. The first and the last may be covered in part.
struct NiPiece {
    int FirstPixel() const { return x0 / kNiFixedOne; }
    int PixelCount() const { return (x1 + (kNiFixedOne - 1)) / kNiFixedOne - FirstPixel(); }
    // Where its pixel i begins.
    NiFixed Border(int i) const { return std::clamp((FirstPixel() + i) * kNiFixedOne, x0, x1); }
    NiFixed Coverage(int i) const { return Border(i + 1) - Border(i); }
    // As near to the pixel's centre as the piece reaches.
    NiFixed SampleX(int i) const { return std::clamp((FirstPixel() + i) * kNiFixedOne + kNiFixedOne / 2, x0, x1); }

    NiFixed x0, x1; // neither is negative
};

// Calls `visit(NiPiece)` for parts of at most `pixels` pixels, until one fails.
template<class Visit>
NiStatus NiRunSplit(NiPiece rest, int pixels, Visit visit)
{
    while (rest.x0 < rest.x1) {
        const NiFixed cut = rest.PixelCount() > pixels ? rest.Border(pixels) : rest.x1;
        if (NiStatus status = visit(NiPiece{rest.x0, cut}))
            return status;
        rest.x0 = cut;
    }
    return NI_OK;
}
