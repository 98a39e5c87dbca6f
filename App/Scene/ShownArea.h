#pragma once

#include "App/Geometry/Rect2D.h"

#include <optional>

class Camera;
class Scene3D;

// The rectangle of the page around what the camera shows of the scene, or of its selection: of all that is painted and
// not hidden, to a hundredth of a point. Nothing when nothing shows.
std::optional<Rect2D> ShownAreaOf(Scene3D& scene, const Camera& camera, bool selectedOnly);
