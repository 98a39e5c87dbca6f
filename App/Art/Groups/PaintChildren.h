#pragma once

#include "App/Art/Groups/ArtComplex.h"

class HitPort;

// How containers paint on ports.

// Paints the children in order, with the container's visibility and, if it is a mask's group (kArtMask), its
// masks: each clips what comes behind it in the container.
int PaintChildren(ArtComplex& container, GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode,
                  ViewMapping* guides, bool (*isMask)(const Art& child));
// How many children masks leave visible at the place that the port tests: those up to the first mask that hides it.
int32_t CountUnmasked(const ArtComplex& container, HitPort& port);
void OutlineChildren(ArtComplex& container, GfxPort& port);

// Whether art takes part in what the port draws. Masks clip although they are hidden.
bool IsPainted(const Art& art, const GfxPort& port, DrawMode mode);
// Fills what the art has put into the port's path. Answers kPainted when the port reports it, else 0.
int FillShape(const Art& art, GfxPort& port);
// Whether what a mask shows of the stroke is thinner than a pixel, and would have gaps. Such a stroke is painted
// without its mask, as a line of one pixel.
bool IsThinInnerStroke(const Art& art, const GfxPort& port, const PaintAttributeTable& attributes);
