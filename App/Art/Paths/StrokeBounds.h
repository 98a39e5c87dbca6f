#pragma once

class PaintAttribute;
class Path2D;
class Rect2D;

// Makes the contour's exact bounds those of the contour with its stroke: its width, the caps of an open
// contour and the tips of mitred corners.
void GrowByStroke(Rect2D& bounds, const Path2D& contour, const PaintAttribute& paint);
