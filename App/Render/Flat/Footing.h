#pragma once

#include "App/Render/Items/PlanarRenderItem.h"

#include <vector>

struct Cutter;
struct RenderJob;

// A face may reach into another, its ground, by a little.
// - By less than the half of its outline that shows on it: of that line only a thread would be left, dotted on every
//   screen. So the face stands on the ground instead: it ends there, with all of its line.
// - By little more: its line should be hidden, but lies so close behind the edge of what hides it that pixels of it
//   would peek out. So the face is cut there.
// In both cases the ground stays whole.

// Whether one of the two stands on the other in this way. Then nothing else has to be cut where they meet.
bool AreStanding(const Cutter& a, const Cutter& b, const RenderJob& job);

// The face's item, cut at its grounds; none when it stands on nothing.
std::vector<PlanarItem> StandingParts(const PlanarRenderItem& item, const Cutter& face, const RenderJob& job);
