#pragma once

#include "App/Geometry/Rect2D.h"

class Art;
class ArtComplex;
class ArtList;
class PaintAttributeTable;

// Where a drawing is for the eye.

// The bounds of what drawing the list shows: its exact bounds with the strokes, less what masks hide. Artwork that is
// wrapped around a solid reaches far beyond each face that it is masked to.
Rect2D ShownBoundsOf(const ArtList& list, const PaintAttributeTable& attributes);
Rect2D Clipped(const Rect2D& rect, const Rect2D& clip); // turned inside out when nothing is left

// The middle of what the eye takes for the shape: neither handles nor what masks hide shift it, nor do strokes.
Point2D CentreOfShape(const Art& art);
Point2D CentreOfMovable(const ArtComplex& container); // of the selected art in it that is neither hidden nor locked

// A lone anchor shows nothing, not even caps when it has a stroke. Mostly it is a click that the pen has left behind,
// and does not count for where a drawing is. Nor does a path that was averaged to one point: its copies, and documents,
// have only the anchor.
bool IsLoneAnchor(const Art& art);
