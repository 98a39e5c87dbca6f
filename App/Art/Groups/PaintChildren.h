#pragma once

#include "App/Art/Groups/ArtComplex.h"

// How containers paint on ports.

// Paints the children in order, with the container's visibility and, if it is a mask's group (kArtMask), its
// masks: each clips what comes behind it in the container.
int PaintChildren(ArtComplex& container, GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode,
                  ViewMapping* guides, bool (*isMask)(const Art& child));
void OutlineChildren(ArtComplex& container, GfxPort& port);

// Whether a container takes part in what the port draws.
bool IsPainted(const Art& art, const GfxPort& port);
