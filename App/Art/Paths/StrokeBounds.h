#pragma once

class Art;
class PaintAttribute;
class Path2D;
class Rect2D;

// Makes the contour's exact bounds those of the contour with its stroke: its width, the caps of an open
// contour and the tips of mitred corners.
void GrowByStroke(Rect2D& bounds, const Path2D& contour, const PaintAttribute& paint);

// A lone anchor shows nothing, not even caps when it has a stroke. Mostly it is a click that the pen has left behind,
// and does not count for where a drawing is.
bool IsLoneAnchor(const Art& art);
