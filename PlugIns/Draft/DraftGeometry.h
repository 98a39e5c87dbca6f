#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <optional>

// A flat artwork lies within a margin of so many texels, so that lines along its edges get their pixels there.
constexpr int32_t kArtMargin = KitTexture::kSide / 32;

enum DraftProgress { kDraftSilently, kDraftWithProgress }; // only the second can be cancelled

// Of a solid, with a surface for each of its own, or of an artwork. Curves become four chords. Nothing after a cancel.
std::optional<Clump> DraftMakeClump(ZVObject* object, DraftProgress progress);
