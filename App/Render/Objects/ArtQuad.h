#pragma once

#include "App/Scene/Surfaces/Polygon3D.h"

#include <memory>

class ArtGObject;

// The polygon that covers that rectangle of a render's copy of placed art, seen from both sides. Its owner is the
// object in the scene. Null when the rectangle is a point. Runs inside a FailureTrap.
std::unique_ptr<Polygon3D> NewArtQuad(const ArtGObject& copy, const Rect2D& rect);
