#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <optional>

// What the texture of a flat artwork shows of its plane. Around the art is a clear margin, so that lines along its
// edges, or of which it consists, get their pixels.
ZVBox2D DraftArtFrame(ZVObject* object);
// Whether an artwork has been scaled since its clump was made, so that its texture would be coarse, or its margin
// narrow.
bool DraftHasOtherFrame(const Clump& clump);

enum DraftProgress { kDraftSilently, kDraftWithProgress }; // only the second can be cancelled

// Of a solid, with a surface for each of its own, or of an artwork. Curves become four chords. Nothing after a cancel.
std::optional<Clump> DraftMakeClump(ZVObject* object, DraftProgress progress);
