#pragma once

#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Pixels/PixelBlock.h"

#include <vector>

// Reads pixels as a bitmap header describes them. Their rows may run upward; here they count from the top.
class DibLayout {
public:
    explicit DibLayout(const BITMAPINFOHEADER* header);

    // Not when it is null, compressed or of a depth or size that there is none of.
    bool IsGood() const { return isGood; }
    PixelSize Size() const { return size; }
    size_t RowBytes() const { return rowBytes; }
    size_t ColorTableBytes() const { return colorCount * size_t(4); }

    // Rows `first` to `end` from the top, of pixels that begin with the scan line `firstScan`.
    std::vector<uint32_t> Decode(const void* pixels, uint32_t firstScan, int32_t first, int32_t end) const;

    // The scan line that holds the row, and back.
    int32_t Flip(int32_t row) const { return runsUpward ? size.height - 1 - row : row; }
    bool RunsUpward() const { return runsUpward; }

private:
    void DecodeRow(const uint8_t* row, uint32_t* out) const;

    const BITMAPINFOHEADER* header;
    PixelSize size;
    size_t rowBytes = 0;
    uint32_t colorCount = 0;
    bool runsUpward = true;
    bool isGood = false;
};
