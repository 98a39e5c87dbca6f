#pragma once

#include "Fonts/Type1/Hints/StemRecord.h"

#include <span>
#include <vector>

// Places stems so that the spaces between them get whole pixels, and those of nearly one width the same.
// `weight` is the part of a chain's span by which it may grow or shrink for that.

// For a chain that the glyph names: from its uppermost stem, down along the stems' links.
void SolveCounterChain(StemRecord& first, Fixed weight);

// The same for a chain that was found; it is centred by another rule, and may run the other way.
void SolveGroupChain(StemRecord& first, Fixed weight);

// Finds the chains among the counters itself, and leaves all stems placed.
void ApplyCounterControl(std::span<StemRecord> stems, std::vector<CounterRecord> counters, Fixed weight,
                         const StemScales& scales);

// After the chains: places the stems that are in none, and gives those of long chains their final widths.
void AdjustFreeStemWidths(std::span<StemRecord> stems, const StemScales& scales);
