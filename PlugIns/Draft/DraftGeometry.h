#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <optional>

// A flat artwork lies within a clear margin, so that lines along its edges, or of which it consists, get their pixels.
// `extent` is its width or height; answers in texels, on either side.
int32_t MarginOfArt(float extent);

enum DraftProgress { kDraftSilently, kDraftWithProgress }; // only the second can be cancelled

// Of a solid, with a surface for each of its own, or of an artwork. Curves become four chords. Nothing after a cancel.
std::optional<Clump> DraftMakeClump(ZVObject* object, DraftProgress progress);
