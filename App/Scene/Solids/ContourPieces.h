#pragma once

#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/Paths/Path3D.h"

#include <vector>

// The art that a builder is given, as contours: the path itself, or those of a compound. Paths without
// segments are left out.
std::vector<ArtPath*> PathsOf(Art& art);
std::vector<const Path2D*> ContoursOf(const std::vector<ArtPath*>& paths);

// As much of a contour as one surface is swept from: a straight segment, or the curves between two corners.
struct ContourPiece {
    int32_t first; // its segments
    int32_t count;
    bool straight;
    bool smoothStart; // whether it goes on into its neighbours without a crease
    bool smoothEnd;
    bool isLoop; // it is the whole of a closed contour
};

// Marks the contour's corners first.
std::vector<ContourPiece> CutIntoPieces(Path2D& contour);

// The control points of a straight segment divide it into thirds.
Bezier2D CubicOf(const Path2D& contour, int32_t segment);

inline const Point2D& ControlPoint(const Bezier2D& curve, int index)
{
    return index == 0 ? curve.p0 : index == 1 ? curve.p1 : index == 2 ? curve.p2 : curve.p3;
}

// Appends the contour, whose points `place` takes into space, behind a straight joint if it starts elsewhere.
// Runs inside a FailureTrap.
template<class Place>
void AppendPlaced(Path3D& outline, const Path2D& contour, const Place& place)
{
    outline.AppendLine(place(contour.start));
    for (const Segment2D* segment : contour.segments) {
        if (segment->IsCurve())
            outline.AppendCurve(place(segment->GetPoint(0)), place(segment->GetPoint(1)), place(segment->GetPoint(2)));
        else
            outline.AppendLine(place(segment->GetEndPoint()));
    }
}
