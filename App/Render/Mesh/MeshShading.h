#pragma once

#include <cstdint>

class PatMesh;
class ShadeContext;
struct RenderJob;

// A mesh is shaded with art: flat-coloured bands in its parameters, which are mapped onto its faces like any other.

// Puts the bands of that side, 0 or 1, in front of the side's list A. With kRenderDropListB the mapped art comes
// behind them, shaded too. A mesh that is straight in one direction gets stripes along it.
void ShadeIntoArt(PatMesh& mesh, const RenderJob& job, int side);

// Of a mesh with that attribute; at least 1.
int32_t CountShadingSteps(const ShadeContext& shading, int32_t attrIndex);
