#pragma once

#include "App/Render/Items/PlanarRenderItem.h"

#include <vector>

class FlatSurface;
struct RenderJob;

// A face may reach into another by a little: less, as the eye sees it, than the half of its outline that shows on it.
// Of that line only a thread would be left, dotted on every screen. So the face stands on the other instead: it ends
// there, with all of its line, and the other stays whole.

// Whether one of the two stands on the other, so that neither is cut where they meet.
bool AreStanding(const FlatSurface& a, const FlatSurface& b, const RenderJob& job);

// The face's item, without what would reach into the grounds; none when it stands on nothing.
std::vector<PlanarItem> StandingParts(const PlanarRenderItem& item, const FlatSurface& face, const RenderJob& job);
