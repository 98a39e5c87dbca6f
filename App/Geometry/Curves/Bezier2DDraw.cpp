/*
 * Draws a cubic, its anchor marks and its handles through a ViewMapping, which receives the points
 * as they are stored. Comparisons between points are exact.
 */
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/View/ViewMapping.h"

void Bezier2D::Draw(ViewMapping& mapping) const
{
    const bool isPoint = p0 == p1 && p0 == p2 && p0 == p3;
    // All four points coincide here, so the line has no length and stands for a dot.
    if (isPoint)
        mapping.DrawLine(p0, p3);
    else
        mapping.DrawCurve(*this);
}

void Bezier2D::DrawStartMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const
{
    mapping.DrawHandle(p0, selected, locked, corner);
}

void Bezier2D::DrawEndMark(ViewMapping& mapping, bool selected, bool locked, bool corner) const
{
    mapping.DrawHandle(p3, selected, locked, corner);
}

void Bezier2D::DrawStartHandle(ViewMapping& mapping) const
{
    // A handle lying on its anchor has no line to show.
    if (p1 != p0)
        mapping.DrawLineWithDot(p0, p1);
}

void Bezier2D::DrawEndHandle(ViewMapping& mapping) const
{
    if (p2 != p3)
        mapping.DrawLineWithDot(p3, p2);
}
