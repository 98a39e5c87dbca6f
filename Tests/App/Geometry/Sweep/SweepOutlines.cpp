/*
 * Builds outlines from the numbers of a Draw; the caller owns each contour returned, and a Draw in
 * the same state gives the same outline again.
 */
#include "Tests/App/Geometry/Sweep/SweepOutlines.h"

#include <cmath>
#include <memory>

SweepContour* Tangle(Draw& draw, int count, uint32_t mark)
{
    VertexList vertices;
    for (int i = 0; i < count; ++i) {
        // x is drawn in a statement of its own because the language does not fix the order of
        // arguments, and outlines must repeat.
        const double x = draw.Between(0, 100);
        vertices.emplace_back(x, draw.Between(0, 100), mark);
    }
    return new SweepContour(vertices);
}

SweepContour* GridTangle(Draw& draw, int count, uint32_t mark)
{
    VertexList vertices;
    for (int i = 0; i < count; ++i) {
        const double x = 20 * draw.Below(6);
        vertices.emplace_back(x, 20 * draw.Below(6), mark);
    }
    return new SweepContour(vertices);
}

SweepContour* Star(Draw& draw, double x, double y, double radius, int count, uint32_t mark)
{
    VertexList vertices;
    const double turn = draw.Below(2) ? 2 * M_PI : -2 * M_PI;
    for (int i = 0; i < count; ++i) {
        // The angle only moves on around the centre, so the spikes vary in length without the
        // outline crossing itself.
        const double r = radius * draw.Between(0.4, 1);
        vertices.emplace_back(x + r * std::cos(turn * i / count), y + r * std::sin(turn * i / count), mark);
    }
    return new SweepContour(vertices);
}

SweepContour* GridRectangle(Draw& draw, uint32_t mark)
{
    const double x0 = 10 * draw.Below(6);
    const double y0 = 10 * draw.Below(6);
    // Sides are 10 to 40 long, so the far corner stays at 90 or less.
    const double x1 = x0 + 10 + 10 * draw.Below(4);
    const double y1 = y0 + 10 + 10 * draw.Below(4);
    return new SweepContour{{x0, y0, mark}, {x0, y1, mark}, {x1, y1, mark}, {x1, y0, mark}};
}

SweepContour* Closed(SweepContour* contour)
{
    // Takes over the contour and deletes it on return. It must have at least one vertex for
    // front().
    const std::unique_ptr<SweepContour> open(contour);
    VertexList vertices(open->begin(), open->end());
    vertices.push_back(vertices.front());
    return new SweepContour(vertices);
}
