#pragma once

#include "Graphics/Ports/PVXShowRecord.h"
#include "Graphics/Raster/RunArray.h"

// These add a glyph map to a mask, at its place; what lies beside the mask is left out.

void MergeGlyphBits(const PVXGlyphEntry& glyph, PVXRunArray& mask); // 1 bit into a mask of bits
// Into a mask of alpha, from maps of 1, 4 and 8 bits. Where glyphs overlap, both count.
void MergeGlyphBitsToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask);
void MergeGlyph4ToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask);
void MergeGlyph8ToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask);
