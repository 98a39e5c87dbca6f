#pragma once

#include <cstdint>

class PatMesh;
class Point2D;
class ShadeContext;
struct RenderJob;

// A mesh is shaded with art: flat-coloured bands in its parameters, which are mapped onto its faces like any other.

// Puts the bands of that side, 0 or 1, in front of the side's list A. With kRenderDropListB the mapped art comes
// behind them, shaded too. A mesh that is straight in one direction gets stripes along it.
void ShadeIntoArt(PatMesh& mesh, const RenderJob& job, int side);

// From 0 to kShadeRange, for a mesh in view space.
float ShadeValueAt(const PatMesh& mesh, const Point2D& parameters, ShadeContext& shading, int side);
