#pragma once

#include <cstdint>
#include <span>

// Fills `target`, with zeros behind an early end code. False for a code that means nothing, or when they run out.
bool DecodeLzw(std::span<const uint8_t> source, std::span<uint8_t> target);

// Turns differences from the pixel to the left into samples.
void UndoPredictor(std::span<uint8_t> row, uint32_t samples);
