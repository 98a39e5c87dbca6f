#pragma once

#include "App/Art/Lists/ArtList.h"

class ArtPath;

// What the shapes of a compound paint together, and what they leave out. All but the last run inside a FailureTrap.

// Makes one shape of those that cross, as the letters of many scripts do. Where a shape covers itself, only the edges
// of what it paints are left of its contours.
void UniteOverlaps(ArtList& shapes);

// The same of the shapes that lie in the largest one, wherever they come from. They come to lie over the others.
void UniteHoles(ArtList& shapes);

// The largest contour keeps its direction, and the others run against it: they are holes in it. But what lies in an odd
// number of the others is a hole in them. A shape comes apart where others lie between its contours.
void CutHoles(ArtList& shapes);

// Whether a path is a hole in the compound that it is part of, which is painted on its outer side. Without memory the
// answer is false.
bool IsHole(const ArtPath& part);
