#pragma once

#include "Fonts/Type1/Raster/RunList.h"

#include <optional>

class RasterTransform;

// What a glyph is drawn into, in 16.16 pixels with y upwards.
class PathSink {
public:
    virtual void RasterMoveTo(PVXPoint point) = 0;
    virtual void RasterLineTo(PVXPoint point) = 0;
    virtual void RasterCurveTo(PVXPoint from, PVXPoint first, PVXPoint second, PVXPoint to) = 0;
    virtual void RasterClosePath() = 0;

protected:
    ~PathSink() = default;
};

enum RasterResult : int32_t {
    kRasterOk = 0,
    kRasterCannotClipColumns = -2,
    kRasterOutOfMemory = -4,
    kRasterTooLarge = -9,
};

struct RasterRequest {
    static constexpr PixelBounds kNoClip = {INT16_MIN, INT16_MAX, INT16_MIN, INT16_MAX};

    std::span<EdgeRecord> edgeBuffer;
    Fixed size = 0; // pixels to the em
    Fixed flatness = kFixedHalf;
    PixelBounds rowClip = kNoClip;
    // With it, small glyphs are cleared of strokes that touch by chance; it tells which way is up for them.
    const RasterTransform* patternCorrection = nullptr;
    // With it, slanted strokes are made thinner.
    std::optional<Fixed> adjustmentWeight = {};
};

// The vertices where contours turn back in x.
struct Extrema {
    std::vector<EdgeRecord*> minima, maxima;
};

// Fills Type 1 outlines by the even-odd rule, so that even their thinnest parts hang together. All that takes
// records raises kEdgeMemoryExhausted when the request's buffer is too small.
class Type1Rasterizer final : public PathSink {
public:
    static constexpr Fixed kLargestCoordinate = 16000 * kFixedOne; // beyond it, points are drawn there

    void RasterBeginGlyph(const RasterRequest& request);
    void RasterMoveTo(PVXPoint point) override;
    void RasterLineTo(PVXPoint point) override;
    void RasterCurveTo(PVXPoint from, PVXPoint first, PVXPoint second, PVXPoint to) override; // RasterCurves.cpp
    void RasterClosePath() override;
    RasterResult FinishGlyphRuns(RunList& runs);

    static PVXPoint Limited(PVXPoint point)
    {
        return {std::clamp(point.x, -kLargestCoordinate, kLargestCoordinate),
                std::clamp(point.y, -kLargestCoordinate, kLargestCoordinate)};
    }

private:
    // -1, 0 or 1 in each coordinate.
    struct Heading {
        int x = 0, y = 0;

        bool operator==(const Heading&) const = default;
    };

    // The contour that is being converted.
    struct Contour {
        EdgeRecord* head = nullptr; // its first link
        PVXPoint start = {}, pen = {};
        Heading firstHeading, heading;
        size_t earlierMinima = 0, earlierMaxima = 0;
    };

    // ---- From points to records (RasterEdges.cpp)
    void FlushContourPoints();
    void SegmentsToCrossings(std::span<const PVXPoint> ends);
    void AddVertex(Heading onward);
    void FileExtremum(EdgeRecord* vertex, Heading before, Heading after);
    void AddCrossings(PVXPoint from, PVXPoint to);
    void CloseContourRing();

    RasterRequest request;
    bool isSmall = false;
    SlopeAdjustments adjustments = {};

    std::array<PVXPoint, 70> points;
    size_t pointCount = 0;
    Contour contour;
    Fixed lowestY = 0, highestY = 0;

    EdgePool pool;
    Extrema extrema;
    SpanRows rows{pool};
};
