/*
 * Collects a glyph's path, in pixels, into a small buffer of points, which is converted to
 * crossings of pixel rows whenever it fills up or a contour ends. RasterBeginGlyph must come
 * first, since it resets the state that the path calls add to. FinishGlyphRuns comes last: it
 * sorts the crossings into rows, makes spans of them, mends and corrects these, and writes them
 * out as runs.
 */
#include "Fonts/Type1/Raster/Type1Rasterizer.h"

#include "Fonts/Type1/Raster/ConnectivityRepair.h"
#include "Fonts/Type1/Raster/PatternCorrection.h"

namespace {

constexpr Fixed kSmallBelow = 34 * kFixedOne;
// That is, sizes strictly between 6.5 and 17.5 pixels to the em.
constexpr Fixed kCorrectedAbove = 13 * kFixedHalf, kCorrectedBelow = 35 * kFixedHalf;

SlopeAdjustments AdjustmentsFor(Fixed weight)
{
    SlopeAdjustments adjustments = {0, -4096, -19195, -23988, -28454, -32768};
    if (weight > kFixedOne) {
        // A weight of 1.5 doubles the adjustments: -4096 becomes -8192, and -32768 reaches the
        // limit of -1.0.
        for (Fixed& each : adjustments)
            each = std::max(FontFixedMultiply(each, 2 * weight - kFixedOne), -kFixedOne);
    }
    return adjustments;
}

} // namespace

void Type1Rasterizer::RasterBeginGlyph(const RasterRequest& newRequest)
{
    request = newRequest;
    isSmall = request.size < kSmallBelow;
    adjustments = request.adjustmentWeight ? AdjustmentsFor(*request.adjustmentWeight) : SlopeAdjustments();
    pointCount = 0;
    contour = {};
    // An empty range, lowest above highest, tells FinishGlyphRuns that nothing was drawn.
    lowestY = INT32_MAX;
    highestY = INT32_MIN;
    extrema.minima.clear();
    extrema.maxima.clear();
    pool.Reset(request.edgeBuffer);
}

void Type1Rasterizer::RasterMoveTo(PVXPoint point)
{
    if (pointCount == 1 || pointCount == 2)
        --pointCount;
    RasterLineTo(point);
}

void Type1Rasterizer::RasterLineTo(PVXPoint point)
{
    point = Limited(point);
    if (point.y - FloorToWhole(point.y) == kFixedHalf) // no vertex lies on the centre line of a row
        ++point.y;
    points[pointCount++] = point;
    if (pointCount == points.size())
        FlushContourPoints();
}

void Type1Rasterizer::RasterClosePath()
{
    // Fewer than three points, with nothing converted before them, enclose no area and are
    // dropped.
    if (contour.head || pointCount >= 3) {
        FlushContourPoints();
        SegmentsToCrossings({&contour.start, 1});
        CloseContourRing();
    }
    pointCount = 0;
}

RasterResult Type1Rasterizer::FinishGlyphRuns(RunList& runs)
{
    const PixelBounds& clip = request.rowClip;
    runs.Clear();
    // Clipping works on rows alone, so a limit on columns is refused, with the runs already
    // emptied.
    if (clip.xMin != RasterRequest::kNoClip.xMin || clip.xMax != RasterRequest::kNoClip.xMax)
        return kRasterCannotClipColumns;
    RasterClosePath(); // an open contour would leave rows with a crossing that has no partner
    if (lowestY > highestY ||
        !rows.BucketCrossings(std::max(FixedFloor(lowestY), clip.yMin), std::min(FixedFloor(highestY), clip.yMax)))
        return kRasterOk;

    rows.ComputeSpanPixels(adjustments);
    RepairConnectivity(rows, extrema);
    if (request.patternCorrection && request.size > kCorrectedAbove && request.size < kCorrectedBelow)
        CorrectPatterns(rows, *request.patternCorrection);

    PixelBounds bounds = rows.bounds;
    bounds.yMin = std::max(bounds.yMin, clip.yMin);
    bounds.yMax = std::min(bounds.yMax, clip.yMax);
    if (!bounds.IsEmpty())
        EmitRuns(rows, bounds, runs);
    return kRasterOk;
}
