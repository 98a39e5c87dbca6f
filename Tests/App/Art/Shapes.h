#pragma once

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"

#include <initializer_list>
#include <string>

class RasterArt;

// Art for tests. What these make is the caller's.
ArtPath* NewSquare(float x, float y, float size = 10);     // (x, y) is the lower left corner
ArtPath* NewPath(const char* contour, uint32_t flags = 0); // see TextContour
RasterArt* NewBlankPicture(const Rect2D& place);
ArtGroup* NewGroup(std::initializer_list<Art*> children = {});

// A tree as text. A path is the lower left corner of its bounds, a container its children in brackets: ()
// for a group, {} for a compound, "" for a text. Behind it stand * for selected, + for partly selected,
// L for locked, H for hidden and M for a mask: "(0,0* 20,0L)+".
std::string Describe(const Art& art);
std::string Describe(const ArtList& list);

// Elements of art and of its geometry in use, for tests that look for leaks.
unsigned CountArtObjects();
