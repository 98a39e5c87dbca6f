#pragma once

#include <cstdint>

class ArtList;
class Camera;
class PaintAttributeTable;
class Scene3D;
class ShadeContext;

// Appends the scene, as the camera shows it, to the output: from back to front one object of art for each set of
// objects that overlap in space, or one for the whole scene with kRenderOutline. The art's paint is entered in
// `attributes`, which begins with the scene's. Runs inside a FailureTrap.
void GScnRndr(Scene3D& scene, Camera& camera, uint32_t flags, ShadeContext& shading, ArtList& output,
              PaintAttributeTable& attributes);
