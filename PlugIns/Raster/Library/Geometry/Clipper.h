#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Library/Geometry/Vertex.h"
#include "PlugIns/Raster/Library/Geometry/ViewBox.h"

// Takes world vertices to the screen, cutting off what lies outside the view box. It keeps its room from one polygon to
// the next.
class NiClipper {
public:
    explicit NiClipper(const NiViewBox& viewBox) : viewBox(viewBox) {}

    // Each fails only for lack of memory. What is cut away entirely leaves no vertices.
    NiStatus Project(const float* vertices, int count, NiVertexFormat format); // of a polygon known to be inside
    NiStatus NiClipPolygon(const float* vertices, int count, NiVertexFormat format);
    NiStatus NiClipLine(const NiVector& from, const NiVector& to);

    int Count() const { return count; }
    const float* Vertex(int index) const { return current.data() + index * format.size; }
    const NiFixed* InFixedPoint(int index) const { return fixed.data() + index * format.size; } // not of lines

private:
    enum class Shape { Polygon, Line };

    NiStatus Clip(const float* vertices, int count, NiVertexFormat format, Shape shape);
    bool Load(const float* vertices, int count, NiVertexFormat format);
    void DivideByW();
    NiStatus ToFixed();
    bool NiClipSlab(int axis, Shape shape);
    void Interpolate(const float* a, const float* b, int axis, float limit, float* out) const;

    const NiViewBox& viewBox;
    NiVertexFormat format;
    int count = 0;
    NiArray<float> current, next;
    NiArray<NiFixed> fixed;
};
