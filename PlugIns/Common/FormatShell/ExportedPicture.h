#pragma once

#include "PlugIns/Common/FormatShell/ByteOrder.h"
#include "PlugIns/Interface/KVTypes.h"

// The picture that the host wants written. Its pixels stay the host's.
struct ExportedPicture {
    static constexpr int kPixelBytes = 4, kChannels = 3;
    static constexpr uint32_t kRowsBetweenPolls = 40; // for the user's cancel

    KVErr Fetch(uint32_t longestSide); // kLMTooLarge beyond it

    // The red of the row's first pixel; green and blue follow it.
    const uint8_t* Red(uint32_t row) const { return pixels + uint64_t{row} * rowBytes + 1; }

    // The 16 bytes in which both formats note the resolution for programs that edit pictures.
    FieldWriter ResolutionRecord(std::endian order) const;

    uint32_t width = 0, height = 0;
    uint32_t resolution = 0; // pixels per inch
    uint8_t* pixels = nullptr;
    int32_t rowBytes = 0;
};
