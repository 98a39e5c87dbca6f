#pragma once

class ArtPath;
class Rect2D;

// The outlines that the shape tools draw into a rectangle. Null without memory.
ArtPath* MakeRectanglePath(const Rect2D& rect);
ArtPath* MakeRoundedRectPath(const Rect2D& rect);
ArtPath* MakeEllipsePath(const Rect2D& rect);
