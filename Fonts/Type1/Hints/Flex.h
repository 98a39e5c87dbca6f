#pragma once

#include "Fonts/Type1/Hints/RasterTransform.h"
#include "Fonts/Type1/Raster/Type1Rasterizer.h"

// Two curves that make a shallow bump, in the glyph's own space.
struct FlexRecord {
    PVXPoint reference; // on the flat line, beside the joint
    PVXPoint firstControls[2];
    PVXPoint joint;
    PVXPoint secondControls[2];
    PVXPoint end;
};

// Draws a glyph's points into a sink, through a transform.
class DevicePen {
public:
    DevicePen(const RasterTransform& transform, PathSink& sink) : transform(transform), sink(sink) {}

    void MoveTo(PVXPoint point) { sink.RasterMoveTo(current = transform.ToDevice(point)); }
    void LineTo(PVXPoint point) { sink.RasterLineTo(current = transform.ToDevice(point)); }
    void DrawBezierDevice(PVXPoint first, PVXPoint second, PVXPoint end)
    {
        const PVXPoint start = current;
        current = transform.ToDevice(end);
        sink.RasterCurveTo(start, transform.ToDevice(first), transform.ToDevice(second), current);
    }

    const RasterTransform& transform;

private:
    PathSink& sink;
    PVXPoint current = {};
};

// Where the flat line is taken to lie: on the edges of pixels, or half a pixel off because the outline is spread.
enum class FlexRounding { toEdges, toCentres };

// Flat when it is less deep than `threshold` hundredths of a pixel, and else at least a whole pixel deep.
void RenderFlex(FlexRecord flex, Fixed threshold, DevicePen& pen, FlexRounding rounding = FlexRounding::toEdges);

void DrawFlexCurves(const FlexRecord& flex, DevicePen& pen); // as designed
