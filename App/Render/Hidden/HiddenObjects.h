#pragma once

#include <span>
#include <unordered_set>

class Camera;
class GObject;
class Object3D;
class ShadeContext;

// Those of the objects, which lie in view space and wholly beyond the near plane, that the opaque surfaces of others
// hide all over. Not all of them are found. Without them the picture is the same.
std::unordered_set<const Object3D*> FindHiddenObjects(std::span<GObject* const> objects, const Camera& camera,
                                                      const ShadeContext& shading);
